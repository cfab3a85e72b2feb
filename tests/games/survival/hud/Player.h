#pragma once

#include <cstdlib>
#include <filesystem>

#include <fmt/format.h>

#include "engine/device/Device.h"
#include "engine/device/DeviceEvents.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/world/Files.h"
#include "engine/world/HeldClock.h"
#include "games/survival/controls/SurvivorLocalControls.h"
#include "games/survival/session/NetForest.h"
#include "platform/core/TapScreen.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/ui/Handset.h"

namespace Zuvo::Games::Survival::Testing
{

using namespace Platform;

using Platform::Testing::Handset, Platform::Testing::Phone;

/// Somebody who plays, on a device of their own, with stick, buttons and taps only. The server is in the same process and has no
/// other player with a client. ZUVO_PICTURES names the folder for pictures of what they see.
class Player
{
public:
    explicit Player(const Handset& handset = Phone, const std::string& mapId = "survival.forest", int friends = 0) : _handset(handset)
    {
        handset.SetScreen();
        Device::SetHeadless(true);
        Server = std::make_unique<FastForest>(mapId, friends);
        Server->Net.ClientConnected.Always([this](uint64_t client)
        {
            Server->Players.push_back({.UserId = "nika", .DisplayName = "Nika", .ClientId = client, .Connected = true});
            Server->Session->ServerPlayerJoined(Server->Players.back());
        });

        _here = std::make_unique<Camper>(Server->Net.Port, std::nullopt);
        // In the frame of this world: whoever presses a button is one of its players.
        _here->World.Receiving.Always([] { DeviceEvents::Advance(); });
        if (_folder)
            _drawing.emplace(_here->World);
        Object& root = _here->World.Create("App");
        _here->World.Keep(root);
        _app = std::make_unique<Platform::App>(root);
        handset.Show(*_app);
        if (!Until([this] { return Hands() && Server->Starts > 0; }, 40))
            throw std::runtime_error("The player doesn't get in.");
    }
    ~Player()
    {
        _clock.reset();    // networks say goodbye in real time
        _here.reset();
        Server.reset();
        Device::SetHeadless(true);
    }

    // The server
    SurvivalMission& Mission() { return Server->Mission(); }
    SurvivorAgent& Served() { return *Server->Session->Agents().back(); }
    Inventory& Bag() { return Served().Survivor().Inventory; }
    void SetClock(int cycle, DayPhase phase, float into = 3)
    {
        Mission().Clock.Elapsed = MissionClock::PhaseStart(Mission().Config, cycle, phase) + into;
    }

    // The player's device
    SurvivorLocalControls* Hands() const { return SurvivorLocalControls::Local(); }
    SurvivorAgent& Me() const { return *SurvivorAgent::Local(); }
    const SurvivalRunner& Seen() const { return *_here->Session(); }
    ZuvoInput& Input() const { return _app->Input; }
    Platform::App& TheApp() const { return *_app; }
    Zuvo::World& Here() const { return _here->World; }

    /// On both sides, as fast as packets travel. Nothing is drawn.
    void Pass(double seconds)
    {
        for (int i = static_cast<int>(seconds * 30 + 0.5); i > 0; --i)
        {
            Clock::Skip(1.0 / 30);
            Device::SetHeadless(true);
            Server->World.Frame(1.0 / 30);
            Frame(false);
        }
    }
    bool Until(const std::function<bool()>& done, double seconds)
    {
        for (double left = seconds; left > 0 && !done(); left -= 1.0 / 30)
            Pass(1.0 / 30);
        return done();
    }
    /// The server puts them there, and they look that way.
    void GoTo(const Vec3& place, float heading = 0)
    {
        Served().Motor()->ServerTeleport(place + Up * 0.05f, heading);
        Pass(0.6);
        _app->CurrentCamera()->TurnTo(heading);
        Pass(0.4);
    }
    /// `distance` metres from something, with the fire behind, looking at it.
    void StandBefore(const Vec3& thing, float distance = 1.6f)
    {
        const Vec3 out = glm::length(thing) < 0.1f ? Vec3(0, 0, -1) : glm::normalize(Vec3(-thing.x, 0, -thing.z));
        GoTo(thing + out * distance, HeadingOf(-out));
    }
    /// With the stick, along the ways that there are. False when they don't get there.
    bool Walk(const Vec3& place, float near = 1.5f, double seconds = 60)
    {
        NavigationMesh& ground = Server->Session->WalkableGround();
        const auto from = ground.FindNearest(Served().Position(), 3), to = ground.FindNearest(place, 3);
        std::vector<Vec3> corners = from && to ? ground.FindPath(*from, *to).Corners : std::vector<Vec3>();
        const bool arrived = Until([&]
        {
            while (!corners.empty() && DistanceXZ(Me().Position(), corners.front()) < 0.5f)
                corners.erase(corners.begin());
            const Vec3 way = (corners.empty() ? place : corners.front()) - Me().Position();
            const Vec3 push = Quat(Euler(0, -_app->CurrentCamera()->Yaw(), 0)) * Vec3(way.x, 0, way.z);
            Input().TouchMove = Vec2(push.x, push.z) / std::max(0.1f, glm::length(push));
            return DistanceXZ(Me().Position(), place) < near;
        }, seconds);
        Input().TouchMove = Vec2(0);
        Pass(0.2);
        return arrived;
    }
    /// The round button, or E.
    void Hold(bool held) const { Input().TouchInteract(held); }
    /// Puts a finger on a place in the world.
    void Tap(const Vec3& point)
    {
        _app->CurrentCamera()->TurnTo(HeadingOf(point - Me().Position()));
        Pass(0.1);
        const Vec3 at = TapScreen::CameraOf(_app->CurrentCamera())->WorldToScreen(point);
        Input().TouchTap({at.x, at.y});
        Pass(0.1);
    }

    // What the HUD says
    std::string Lines() const { return TextOf(UiRoot::Instance()->Column().InfoArea); }
    std::string Pins() const { return TextOf(UiRoot::Instance()->Column().PinsArea); }
    std::string Banner() const { return TextOf(UiRoot::Instance()->Column().BannerArea); }
    std::string News() const { return TextOf(UiRoot::Instance()->Column().MessagesArea); }
    std::string Prompt() const
    {
        const Element* box = UiRoot::Instance()->Hud().Find("prompt");
        return box && box->IsShown() ? TextOf(*box) : "";
    }
    /// The button that shows this text.
    Button* Find(std::string_view text) const
    {
        std::vector<Button*> buttons;
        UiRoot::Instance()->Hud().FindAll(buttons);
        const auto found = std::ranges::find_if(buttons, [&](const Button* b) { return b->IsShown() && b->Text().find(text) != std::string::npos; });
        return found == buttons.end() ? nullptr : *found;
    }
    void Press(const Element& element, double seconds = 0.1)
    {
        const Vec2 at = element.WorldBound().Center() * UiRoot::Instance()->Document().Panel.Scale();
        DeviceEvents::Push(PointerEvent{PointerEvent::Phase::Down, 1, at});
        Pass(seconds);
        DeviceEvents::Push(PointerEvent{PointerEvent::Phase::Up, 1, at});
        Pass(0.1);
    }

    /// Keeps a picture when somebody wants one.
    void Draw(const std::string& name)
    {
        if (!_folder)
            return;
        for (int i = 0; i < 3; ++i)
            Frame(true);
        const std::string file = fmt::format("hud-{}-{}.png", name, _handset.Name());
        WriteFile(std::filesystem::path(_folder) / file, EncodePng(GraphicsDevice::ReadScreen()));
        Frame(false);
    }

private:
    void Frame(bool draws)
    {
        Device::SetHeadless(!_folder);
        if (Camera* eye = _app && _app->CurrentCamera() ? _app->CurrentCamera()->Owner().Get<Camera>() : nullptr)
            eye->SetEnabled(draws);
        _here->World.Frame(1.0 / 30);
    }

    static std::string TextOf(const Element& area)
    {
        std::vector<Label*> labels;
        area.FindAll(labels);
        std::string text;
        for (const Label* label : labels)
            if (label->IsShown())
                text += label->Text() + "\n";
        return text;
    }

    std::optional<HeldClock> _clock{std::in_place};    ///< Taps and packets don't age while the machine is busy with others.
    const Handset _handset;
    const char* const _folder = std::getenv("ZUVO_PICTURES");
    std::unique_ptr<Platform::App> _app;    // ends after the worlds

public:
    std::unique_ptr<FastForest> Server;

private:
    std::unique_ptr<Camper> _here;
    std::optional<GraphicsDevice> _drawing;
};

}
