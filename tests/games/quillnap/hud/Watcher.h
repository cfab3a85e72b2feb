#pragma once

#include <cstdlib>
#include <filesystem>

#include <fmt/format.h>

#include "engine/device/Device.h"
#include "engine/device/DeviceEvents.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/world/Files.h"
#include "games/quillnap/controls/EggLocalControls.h"
#include "games/quillnap/hud/EggHud.h"
#include "games/quillnap/session/Valley.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/ui/Handset.h"

namespace Zuvo::Games::Quillnap::Testing
{

using namespace Platform;

using Platform::Testing::Handset;

/// A player in a living room, and all that their HUD says. ZUVO_PICTURES names the folder for pictures of it.
class Watcher
{
public:
    Watcher(const Handset& handset, std::function<void(SimPlayer&)> prepare = [](SimPlayer&) {}, double dayTime = 60) : _handset(handset)
    {
        Clock::Skip(2000);    // so late by the server's clock that the room may have begun at any hour
        Room.Pass(0.1);       // While nobody is there: players would find a special egg that this leap has brought.
        handset.SetScreen();
        Device::SetHeadless(true);
        _me = &Room.Enter("Nika");
        if (_folder)
            _drawing.emplace(_me->Here);
        Object& root = _me->Here.Create("App");
        _me->Here.Keep(root);
        _app = std::make_unique<App>(root);
        handset.Show(*_app);

        const auto arrived = [this]
        {
            return EggLocalControls::Active() && Seen().ClientWorldReady() && Body().PlotIndex() >= 0 &&
                   Seen().Plots[Body().PlotIndex()].Loaded != PlotNet::Loading;
        };
        for (int i = 0; i < 300 && !arrived(); ++i)
            Pass(0.1);
        SetClock(dayTime);
        prepare(Farmer());
        Room.Room().Mirror.All();
    }
    ~Watcher() { Device::SetHeadless(false); }

    // The room
    EggSim& Sim() const { return Room.Sim(); }
    SimPlayer& Farmer() const { return *Room.Sim().Find("Nika"); }
    EggAgent& Body() const { return *EggAgent::Local(); }
    EggLocalControls& Hands() const { return *EggLocalControls::Active(); }
    const EggRunner& Seen() const { return *EggRunner::Instance(); }
    App& TheApp() const { return *_app; }
    World& Here() const { return _me->Here; }
    /// The room's day, in seconds since the first morning. From now on nothing comes by itself.
    void SetClock(double elapsed) const
    {
        EggSim& sim = Sim();
        sim.RoomStart = sim.Now - elapsed;
        for (double* next : {&sim.Nesting.NextRareAt, &sim.Bloom.NextAt, &sim.Rift.NextAt, &sim.Raid.NextAt, &sim.Butterflies.NextAt,
                             &sim.Stars.NextAt, &sim.Pumpkins.NextAt})
            *next = sim.Now + 1e5;
        // Nor does anything go on that came while the player did
        sim.Rift.Reset();
        sim.Raid.Reset();
    }

    /// On both sides, as fast as packets travel. Nothing is drawn.
    void Pass(double seconds)
    {
        for (int i = static_cast<int>(seconds * 30 + 0.5); i > 0; --i)
        {
            Clock::Skip(1.0 / 30 - 0.002);
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            Device::SetHeadless(true);
            Room.Here.Frame(1.0 / 30);
            Frame(false);
        }
    }
    bool Until(const std::function<bool()>& done, double seconds)
    {
        for (double left = seconds; left > 0.0 && !done(); left -= 0.1)
            Pass(0.1);
        return done();
    }
    void GoTo(const Vec3& place, float heading = 0.0f)
    {
        Room.Room().AgentOf("Nika")->Motor()->ServerTeleport(place + Up * 0.05f, heading);
        Pass(0.7);
        if (_app->CurrentCamera())
            _app->CurrentCamera()->TurnTo(heading);
        Pass(0.3);
    }
    /// Something that the room tells this player.
    void Happen(const EggEvent& event) const { EggRunner::Instance()->ClientEvent.Raise(event); }

    // What the HUD says
    std::string Lines() const { return TextOf(UiRoot::Instance()->Column().InfoArea); }
    std::string Pins() const { return TextOf(UiRoot::Instance()->Column().PinsArea); }
    std::string News() const { return TextOf(UiRoot::Instance()->Column().BannerArea) + TextOf(UiRoot::Instance()->Column().MessagesArea); }
    std::string Prompt() const
    {
        const Element* box = UiRoot::Instance()->Hud().Find("prompt");
        return box && box->IsShown() ? TextOf(*box) : "";
    }

    /// A picture of it, when somebody wants one.
    void Draw(const std::string& name)
    {
        if (!_folder)
            return;
        for (int i = 0; i < 3; ++i)
            Frame(true);
        WriteFile(std::filesystem::path(_folder) / fmt::format("hud-{}-{}.png", name, _handset.Name()),
                  EncodePng(GraphicsDevice::ReadScreen()));
        Frame(false);
    }

private:
    void Frame(bool draws)
    {
        Device::SetHeadless(!_folder);
        if (Camera* eye = _app->CurrentCamera() ? _app->CurrentCamera()->Owner().Get<Camera>() : nullptr)
            eye->SetEnabled(draws);
        DeviceEvents::Advance();
        _me->Here.Frame(1.0 / 30);
    }

    static std::string TextOf(const Element& area)
    {
        std::vector<Label*> labels;
        area.FindAll(labels);
        std::string text;
        for (const Label* label : labels)
            if (label->IsShown())
                text += label->Text() + "\n";
        for (size_t at; (at = text.find("\u00a0")) != std::string::npos;)    // keeps units at their numbers
            text.replace(at, 2, " ");
        return text;
    }

    const Handset _handset;
    const char* const _folder = std::getenv("ZUVO_PICTURES");
    std::unique_ptr<App> _app;    // ends after the worlds

public:
    Valley Room;

private:
    Thief* _me = nullptr;
    std::optional<GraphicsDevice> _drawing;
};

}
