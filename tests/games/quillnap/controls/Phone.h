#pragma once

#include "engine/device/DeviceEvents.h"
#include "engine/device/Screen.h"
#include "games/quillnap/controls/EggLocalControls.h"
#include "games/quillnap/session/Valley.h"
#include "platform/core/App.h"
#include "platform/core/TapScreen.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/core/ZuvoInput.h"

namespace Zuvo::Games::Quillnap::Testing
{

using namespace Platform;

/// A room with one player in it, who has a phone: stick, buttons and taps are all that a test may use. `Play` gets its script,
/// which runs in the phone's own frames.
class Phone
{
public:
    explicit Phone(std::function<void(SimPlayer&)> prepare) : _prepare(std::move(prepare))
    {
        Screen::SetSize(1600, 900);
        Me = &Room.Enter("ada");
        Object& root = Me->Here.Create("App");
        Me->Here.Keep(root);
        _app = std::make_unique<App>(root);
        static constexpr std::string_view Actions[] = {"Move", "Look", "Jump", "Sprint", "Interact", "UseItem", "Inventory", "Ping"};
        _app->Input.EnableOnly(Actions);
        _app->Input.SetActive(ActiveInput::Touch);
    }

    /// False when it took too long, or gave up.
    bool Play(Task<> script, double seconds = 60.0)
    {
        Me->Play(std::move(script));
        const auto through = [this]
        {
            DeviceEvents::Advance();
            return Me->IsThrough();
        };
        return Room.Until(through, seconds) && !Me->HasFailed();
    }

    ZuvoInput& Input() const { return _app->Input; }
    EggLocalControls& Hands() const { return *EggLocalControls::Active(); }
    EggAgent& Body() const { return *Hands().Agent(); }
    const EggRunner& Seen() const { return *EggRunner::Instance(); }
    /// The same player on the server.
    EggAgent& Served() const { return *Room.Room().AgentOf("ada"); }
    SimPlayer& Farmer() const { return *Room.Sim().Find("ada"); }

    Task<> Wait(std::function<bool()> condition, const char* what, int seconds = 10) const
    {
        const std::function<bool()> met = std::move(condition);
        if (co_await WaitUntil(met, std::chrono::seconds(seconds)))
            co_return;
        const Vec3 here = Body().Owner().Position();
        ADD_FAILURE() << "The player never " << what << ", at " << here.x << " " << here.z;
        throw std::runtime_error(what);
    }
    Task<> Arrive() const
    {
        const std::function<bool()> here = [this]
        {
            const EggRunner* room = EggRunner::Instance();
            return EggLocalControls::Active() && room && room->ClientWorldReady() && Body().PlotIndex() >= 0 &&
                   room->Plots[Body().PlotIndex()].Loaded != PlotNet::Loading;
        };
        co_await Wait(here, "arrived", 20);
        _prepare(Farmer());
        Room.Room().Mirror.All();
        const std::function<bool()> known = [this] { return Body().SpeedStat == Farmer().Farm.Speed; };
        co_await Wait(known, "heard of the farm");
    }
    /// Pushes the stick that way.
    Task<> Walk(std::deque<Vec3> way) const
    {
        const auto left = std::make_shared<std::deque<Vec3>>(std::move(way));
        const std::function<bool()> there = [this, left]
        {
            while (!left->empty() && Flat::DistanceXZ(Body().Owner().Position(), left->front()) < 0.5f)
                left->pop_front();
            const Vec3 to = left->empty() ? Zero : left->front() - Body().Owner().Position();
            const Vec3 push = Quat(Euler(0, -_app->CurrentCamera()->Yaw(), 0)) * Vec3(to.x, 0, to.z);
            Input().TouchMove = Vec2(push.x, push.z) / std::max(1.0f, glm::length(push));
            return left->empty();
        };
        return Wait(there, "walked there", 40);
    }
    /// The server puts the player there.
    Task<> Appear(Vec3 place) const
    {
        Served().Motor()->ServerTeleport(place + Up * 0.05f, 0.0f);
        const std::function<bool()> there = [this, place] { return Flat::DistanceXZ(Body().Owner().Position(), place) < 0.5f; };
        return Wait(there, "appeared");
    }
    /// Looks there, and puts a finger on it.
    Task<> Tap(Vec3 point) const
    {
        const Vec3 way = point - Body().Owner().Position();
        _app->CurrentCamera()->TurnTo(HeadingOf(way));
        for (int i = 0; i < 3; ++i)
            co_await NextFrame();
        const Vec3 at = TapScreen::CameraOf(_app->CurrentCamera())->WorldToScreen(point);
        Input().TouchTap({at.x, at.y});
        co_await NextFrame();
    }
    /// The button for what is in focus.
    Task<> Press() const
    {
        Input().TouchInteract(true);
        Input().TouchInteract(false);
        co_await NextFrame();
    }
    static Task<> Key(Zuvo::Key key)
    {
        DeviceEvents::Push(KeyEvent{key, true});
        co_await NextFrame();
        co_await NextFrame();
        DeviceEvents::Push(KeyEvent{key, false});
        co_await NextFrame();
    }

private:
    const std::function<void(SimPlayer&)> _prepare;
    std::unique_ptr<App> _app;    // ends after the worlds

public:
    Valley Room;
    Thief* Me = nullptr;
};

}
