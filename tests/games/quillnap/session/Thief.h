#pragma once

#include <deque>
#include <optional>
#include <string>

#include "engine/net/NetManager.h"
#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"
#include "platform/core/MotorInput.h"

namespace Zuvo::Games::Quillnap::Testing
{

/// Runs from place to place.
class Legs final : public Platform::IMotorInput
{
public:
    Ref<Object> Body;
    std::deque<Vec3> Way;

    Vec2 Move() override
    {
        while (!Way.empty() && Body)
        {
            const Vec2 left(Way.front().x - Body->Position().x, Way.front().z - Body->Position().z);
            if (const float metres = glm::length(left); metres > 0.4f)
                return left / std::max(metres, 1.0f);    // slower on the last metre
            Way.pop_front();
        }
        return Vec2(0.0f);
    }
    bool SprintHeld() override { return true; }
    bool ConsumeJump() override { return false; }
    float CameraYaw() override { return 0.0f; }
};

/// A client that plays what a test has written down for it: `Play` gets it as a task, which runs in the client's own frames.
class Thief
{
public:
    Thief(std::string userId, uint16_t port, std::optional<NetConditions> network) : UserId(std::move(userId))
    {
        Net.Port = port;
        Net.Conditions = network;
        Net.ConnectionData = UserId;
        Net.StartClient();
    }

    const std::string UserId;
    World Here;
    NetManager& Net = Here.Create("Network").Add<NetManager>();
    const std::shared_ptr<Legs> Feet = std::make_shared<Legs>();
    int Asked = 0, Answered = 0;

    EggRunner& Room() const { return *EggRunner::Instance(); }
    EggAgent& Me() const { return *EggAgent::Local(); }
    const PlotSpec& Plot() const { return ValleyLayout::Plot(Me().PlotIndex()); }

    void Play(Task<> script)
    {
        Here.Frame(0.0);
        _script = SharedTask<>(std::move(script));
    }
    bool IsThrough() const { return _script.IsDone(); }
    bool HasFailed() const { return _script.HasFailed(); }

    /// Until this client has a body in a room that stands.
    Task<> Arrive()
    {
        const std::function<bool()> here = [this]
        {
            const EggRunner* room = EggRunner::Instance();
            return room && room->ClientWorldReady() && EggAgent::Local() && Me().PlotIndex() >= 0 && !room->Plots[Me().PlotIndex()].Free() &&
                   room->Plots[Me().PlotIndex()].Loaded != PlotNet::Loading;
        };
        co_await WaitUntil(here, std::chrono::seconds(20));
        Feet->Body = Me().Owner();
        Me().Motor()->SetInput(Feet);
    }

    Task<> Walk(std::deque<Vec3> way)
    {
        Feet->Way = std::move(way);
        const std::function<bool()> there = [this] { return Feet->Way.empty(); };
        if (!co_await WaitUntil(there, std::chrono::seconds(60)))
            throw std::runtime_error(UserId + " is stuck");
    }
    /// From one's own farm to the road, at that z.
    std::deque<Vec3> WayOut(float z) const { return {Plot().Local(-3, 0), Vec3(0, 0, Plot().MiddleZ), Vec3(0, 0, z)}; }
    std::deque<Vec3> WayHome() const { return {Vec3(0, 0, Plot().MiddleZ), Plot().Local(-3, 0), Plot().Spawn}; }

    /// Asks with the call, and waits for the answer.
    template <typename Call>
    Task<ActionResult> Ask(Call call)
    {
        const int before = Me().ResultCount;
        ++Asked;
        call(Me());
        const std::function<bool()> answered = [this, before] { return Me().ResultCount > before; };
        if (!co_await WaitUntil(answered, std::chrono::seconds(6)))
            throw std::runtime_error(UserId + " got no answer");
        ++Answered;
        co_return Me().LastResult;
    }
    Task<ActionResult> Interact(EggInteract kind, int arg = 0)
    {
        const auto call = [=](EggAgent& me) { me.Interact(kind, arg); };
        return Ask(call);
    }

private:
    SharedTask<> _script;
};

}
