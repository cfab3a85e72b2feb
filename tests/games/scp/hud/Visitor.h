/*
 * Runs the whole app of one player against a server in the same process and reads the HUD as text.
 * The constructor sets up the screen, the match, the app and the connection, and returns once a
 * prompt is showing. From then on a test changes the server's side or presses elements, lets time
 * go by with Pass or Until, and reads Lines, Prompt and the like. Time is simulated in fixed
 * frames, so nothing moves between those calls. Take checks the layout and can write a picture.
 */
#pragma once

#include <cstdlib>
#include <filesystem>

#include <gtest/gtest.h>

#include "app/HudFaults.h"
#include "engine/device/DeviceEvents.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/world/Files.h"
#include "games/scp/controls/ScpLocalControls.h"
#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/session/Expedition.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/net/player/NetPlayer.h"
#include "platform/ui/Handset.h"

namespace Zuvo::Games::Scp::Testing
{

using namespace Platform;

using Platform::Testing::Desktop, Platform::Testing::Handset, Platform::Testing::Phone;

/// Somebody at a device of their own, in a match that the test directs. Friends are only known to the server. ZUVO_PICTURES names the
/// folder for pictures of what they see.
class Visitor
{
public:
    explicit Visitor(std::string_view game, int stage = 1, const Handset& handset = Phone) : _handset(handset)
    {
        handset.SetScreen();
        Device::SetHeadless(true);
        Match.emplace(game, stage, std::vector<std::string>{"nika"});
        Expedition::Player& player = Match->Players.emplace_back("nika");
        // Otherwise the brain, which plays in every frame of Until, could walk off from where the
        // test puts the player.
        player.Brain.Wants = Explorer::Plan::Stand;
        _here = &player.Here;
        _here->Receiving.Always([] { DeviceEvents::Advance(); });    // in a frame of this world, or the server would press the buttons
        if (_folder)
            _drawing.emplace(*_here);
        Object& root = _here->Create("App");
        _here->Keep(root);
        _app = std::make_unique<Platform::App>(root);
        handset.Show(*_app);
        Match->Connect(player);
        // The order of the conditions counts: the session's state and the prompt are looked at
        // only once the player has an agent. The 60 seconds are simulated, about 1800 frames.
        if (!Until([&] { return player.Brain.Agent() && Match->Session->State->Running() && !Prompt().empty(); }, 60))
            throw std::runtime_error("The player doesn't get in.");
    }
    ~Visitor()
    {
        Device::SetHeadless(true);
        // The players go while the graphics device still exists. Left to the order of the members,
        // the device would go before Match and everything in it.
        Match->Players.clear();
        _drawing.reset();
        Match.reset();
    }

    // The server's side
    SiteMatch& Sim() const { return *Match->Session->Sim(); }
    SitePlayer& Me() { return Match->Of("nika"); }
    void AddFriend(const std::string& name)
    {
        Match->Identities.push_back({.UserId = name, .DisplayName = name, .Connected = true});
        // No entry is added to Match->Players, so a friend has no device or brain, and the front
        // entry is still the visitor.
        Match->Session->ServerPlayerJoined(Match->Identities.back());
    }
    void GoTo(const Vec3& place, float heading) const { Place("nika", place, heading); }
    void Place(std::string_view name, const Vec3& place, float heading = 0) const
    {
        // A name that nobody has moves no one. The height of the place is replaced by the floor's
        // plus 5 cm.
        for (const ScpAgent* agent : Match->Session->Players())
            if (agent->UserId() == name)
                agent->Motor()->ServerTeleport({place.x, Sim().Map.HeightAt(place) + 0.05f, place.z}, heading);
    }
    /// The anomaly stands before the player, who sees it.
    Anomaly& Meet(float away, uint8_t state = 0)
    {
        // Moves the anomaly that the match already has, so there must be one. The direction comes
        // from the camera on the device, so call Look before this. With a view of 90 it stands
        // towards 90 and is turned to 270, facing the player.
        Anomaly& it = *Sim().Anomalies.front();
        it.Position = Me().Position + HeadingVector(View()) * away;
        it.Yaw = View() + 180;
        it.State = state;
        return it;
    }

    /// The player gathers fuses and leaves, by themselves.
    void PlayOn() { Match->Players.front().Brain.Wants = Explorer::Plan::Escape; }

    // The player's device
    Platform::App& TheApp() const { return *_app; }
    World& Here() const { return *_here; }
    const ScpRunner& Seen() const { return *ScpRunner::In(*_here); }
    ScpAgent& Agent() const { return *NetPlayer::Local()->Owner().Get<ScpAgent>(); }
    ScpLocalControls& Hands() const { return *Agent().Owner().Get<ScpLocalControls>(); }
    float View() const { return _app->CurrentCamera()->Yaw(); }
    void Look(float heading) const { _app->CurrentCamera()->TurnTo(heading); }
    void Press(const Element& element)
    {
        // From panel units to those of the screen. Worked out once before the press, so the
        // element isn't needed any more if the press makes it go away.
        const Vec2 finger = element.WorldBound().Center() * UiRoot::Instance()->Document().Panel.Scale();
        for (const auto phase : {PointerEvent::Phase::Down, PointerEvent::Phase::Up})
        {
            DeviceEvents::Push(PointerEvent{phase, 1, finger});
            // Time passes after each phase, so the device handles the finger going down before it
            // comes up.
            Pass(0.1);
        }
    }
    /// On both sides, as fast as packets travel. Nothing is drawn.
    void Pass(double seconds)
    {
        Until([] { return false; }, seconds);
    }
    bool Until(const std::function<bool()>& done, double seconds)
    {
        // Asks before each frame and once more after the last, so something that already holds
        // takes no time, and something that comes true in the last frame still counts.
        for (double left = seconds; left > 0 && !done(); left -= FrameSeconds)
        {
            Clock::Skip(FrameSeconds);
            // Frame may have switched this off for pictures, and the server's frame has to run
            // without a screen.
            Device::SetHeadless(true);
            Match->Server.Frame(FrameSeconds);
            Match->Players.front().Brain.Play();
            Frame(false);
        }
        return done();
    }

    // What the HUD says
    std::string Lines() const { return TextOf(UiRoot::Instance()->Column().InfoArea); }
    std::string Banner() const { return TextOf(UiRoot::Instance()->Column().BannerArea); }
    std::string News() const { return TextOf(UiRoot::Instance()->Column().MessagesArea); }
    std::string Results() const
    {
        const Element* panel = UiRoot::Instance()->Hud().Find("modal");
        return panel ? TextOf(*panel) : "";
    }
    std::string Prompt() const
    {
        // A hidden box and a missing one both give an empty text, which is what the constructor
        // waits to see change.
        const Element* box = UiRoot::Instance()->Hud().Find("prompt");
        return box && box->IsShown() ? TextOf(*box) : "";
    }

    /// Looks whether everything can be read, and keeps a picture when somebody wants one.
    void Take(const std::string& name)
    {
        Pass(0.5);
        // Each fault is reported without ending the test, so all of them show up and the picture
        // is still taken. This check runs without a folder too.
        for (const std::string& fault : Zuvo::Shell::HudFaults(*UiRoot::Instance()))
            ADD_FAILURE() << name << " " << _handset.Name() << ": " << fault;
        if (!_folder)
            return;
        for (int i = 0; i < 3; ++i)
            Frame(true);
        // The handset is part of the name, so the same moment on two devices gives two files.
        const std::string file = name + "-" + _handset.Name() + ".png";
        WriteFile(std::filesystem::path(_folder) / file, EncodePng(GraphicsDevice::ReadScreen()));
        Frame(false);
    }

    // Optional, so that it can be built after the screen is set and taken down at a chosen point
    // in the destructor.
    std::optional<Expedition> Match;

private:
    static constexpr double FrameSeconds = 1.0 / 30;

    void Frame(bool draws) const
    {
        Device::SetHeadless(!_folder);
        // There may be no camera yet while the player is still getting in. With the camera
        // disabled the world's frame still runs, so the HUD keeps up.
        if (ThirdPersonCamera* camera = _app->CurrentCamera())
            camera->Owner().Get<Camera>()->SetEnabled(draws);
        _here->Frame(FrameSeconds);
    }
    static std::string TextOf(const Element& area)
    {
        std::vector<TextElement*> texts;
        area.FindAll(texts);
        std::string all;
        // Every text ends with a line break, even the last: a lone "Open" comes out as "Open\n".
        for (const TextElement* text : texts)
            if (text->IsShown() && !text->Text().empty())
                all += text->Text() + "\n";
        return all;
    }

    const Handset _handset;
    const char* const _folder = std::getenv("ZUVO_PICTURES");
    // Belongs to the player's entry in Match->Players and is gone once that is cleared.
    World* _here = nullptr;
    std::optional<GraphicsDevice> _drawing;
    std::unique_ptr<Platform::App> _app;
};

}
