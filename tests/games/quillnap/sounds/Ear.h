#pragma once

#include <map>

#include "engine/audio/AudioOutput.h"
#include "games/quillnap/sounds/EggSounds.h"
#include "games/quillnap/views/LivingRoom.h"
#include "platform/audio/AudioDirector.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/core/ZuvoInput.h"

namespace Zuvo::Games::Quillnap::Testing
{

using namespace Platform;

/// A living room that somebody listens to: "me", who has hands and ears. Everything heard is written down.
class Ear : public LivingRoom
{
protected:
    using Kind = Logic::SimEventKind;

    struct Sound
    {
        std::string Id;
        double At;    ///< Of this test's clock.
        float Volume;
    };

    ~Ear() override { _listening.Reset(); }

    void Furnish(World& client) override
    {
        client.Frame(60);    // the app has been open for a minute
        Object& root = client.Create("App");
        client.Keep(root);
        _app = std::make_unique<App>(root);
        _app->Input.SetActive(ActiveInput::Touch);
        _output.emplace(client, AudioSettings{.To = AudioSettings::Sink::Caller});
        root.Add<AudioDirector>(_app->Settings).SceneSource = [] { return AudioDirector::SceneNow{.Name = "quillnap"}; };
        _listening = Speaker::Heard.Subscribe([this](const Cue& cue) { Heard.push_back({std::string(cue.Id), Clock::Time(), cue.Volume}); });
    }

    /// Nothing is drawn, and nothing comes by itself.
    void Begin(double dayTime = 60)
    {
        Open();
        _app->CurrentCamera()->Owner().Get<Zuvo::Camera>()->SetEnabled(false);
        EggSim& sim = Room.Sim();
        SetClock(dayTime);
        for (double* next : {&sim.Nesting.NextRareAt, &sim.Bloom.NextAt, &sim.Rift.NextAt, &sim.Raid.NextAt, &sim.Butterflies.NextAt,
                             &sim.Stars.NextAt, &sim.Pumpkins.NextAt})
            *next = sim.Now + 1e5;
        sim.Rift.Reset();
        sim.Raid.Reset();
    }
    void Push(const Vec2& stick) { _app->Input.TouchMove = stick; }
    void GoTo(const Vec3& place, double seconds = 0.6)
    {
        Put("me", place);
        Pass(seconds);
    }

    /// Something that the simulation would leave to chance, or to hours of play: the room tells its players.
    template <Kind What>
    void Happens(const EventTable::Of<What>& values = {}, const std::string& who = "me")
    {
        Room.Sim().Emit<What>(who, values);
    }

    std::map<std::string, int> Tally() const
    {
        std::map<std::string, int> tally;
        for (const Sound& sound : Heard)
            ++tally[sound.Id];
        return tally;
    }
    /// Seconds since then at which it was heard first, or -1.
    double HeardAfter(double then, std::string_view id) const
    {
        for (const Sound& sound : Heard)
            if (sound.At >= then && sound.Id == id)
                return sound.At - then;
        return -1;
    }

    std::vector<Sound> Heard;

private:
    std::unique_ptr<App> _app;
    std::optional<AudioOutput> _output;
    Subscription _listening;
};

}
