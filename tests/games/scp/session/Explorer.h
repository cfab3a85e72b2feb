#pragma once

#include "games/scp/logic/site/SitePath.h"
#include "games/scp/session/ScpAgent.h"
#include "games/scp/session/ScpRunner.h"
#include "platform/core/MotorInput.h"
#include "platform/net/player/PredictedMotor.h"

namespace Zuvo::Games::Scp::Testing
{

/// A player who knows no fear: gathers fuses, charges the gate and leaves. It sees what any client sees, and moves by its controls.
class Explorer final
{
public:
    explicit Explorer(World& world) : _world(world) {}

    /// Its own player object; none before it has joined.
    ScpAgent* Agent() const
    {
        const ScpRunner* session = ScpRunner::In(_world);
        const auto isMine = [](const ScpAgent* a) { return a->IsOwner(); };
        if (!session || std::ranges::none_of(session->Players(), isMine))
            return nullptr;
        return *std::ranges::find_if(session->Players(), isMine);
    }
    ScpRunner& Session() const { return *ScpRunner::In(_world); }

    /// Once a frame.
    void Play()
    {
        ScpAgent* const me = Agent();
        if (!me || !Session().Map())
            return;
        if (Wants != Plan::Stand)
            me->Motor()->SetInput(_hands);
        _hands->Goes = Wants != Plan::Stand && Session().State->Running() && WalkTo(me->Owner().Position(), Goal(*me));
        _hands->Sprints = !me->Status->Tired();
    }

    enum class Plan
    {
        Escape,
        MeetIt,    ///< Runs up to the anomaly.
        Stand
    };
    Plan Wants = Plan::Escape;

private:
    struct Hands final : Platform::IMotorInput
    {
        Vec2 Move() override { return {0.0f, Goes ? 1.0f : 0.0f}; }
        bool SprintHeld() override { return Sprints; }
        bool ConsumeJump() override { return false; }
        float CameraYaw() override { return Yaw; }

        bool Goes = false, Sprints = false;
        float Yaw = 0.0f;
    };

    Vec3 Goal(const ScpAgent& me)
    {
        const ScpRunner& session = Session();
        if (me.Status->InPocket())
            return session.Map()->PocketExits[me.Status->PocketExit];
        if (Wants == Plan::MeetIt && session.Anomalies.Count() > 0)
            return session.Anomalies[0].Position();
        if (session.State->GateOpen)
            return session.Map()->EscapeCenter();
        int missing = session.State->Needed - session.State->Delivered;
        for (const ScpAgent* player : session.Players())
            missing -= player->Status->Fuses;
        const ItemNet* fuse = missing > 0 ? NextFuse(me.Owner().Position()) : nullptr;
        return fuse ? fuse->Position() : session.Map()->Panel;
    }

    /// The one it is after, or else the nearest.
    const ItemNet* NextFuse(const Vec3& feet)
    {
        const ItemNet* nearest = nullptr;
        const auto away = [&](const ItemNet& item) { return glm::distance(item.Position(), feet); };
        for (const ItemNet& item : Session().Items)
            if (item.Id == _fuse)
                return &item;
            else if (item.Kind == ItemKind::Fuse && (!nearest || away(item) < away(*nearest)))
                nearest = &item;
        _fuse = nearest ? nearest->Id : 0;
        return nearest;
    }

    bool WalkTo(const Vec3& feet, const Vec3& goal)
    {
        if (goal != _goal || _world.Time() > _thinkAt)
        {
            _goal = goal;
            _thinkAt = _world.Time() + 1.0;
            const auto opens = [this](int door) { return Session().DoorStateOf(door) != DoorState::Locked; };
            Session().Paths()->Find(feet, goal, opens, SitePath::WholeMap, 0.35f, _way);
            _next = 1;
        }
        const auto left = [&] { return Vec3(_way[_next].x - feet.x, 0.0f, _way[_next].z - feet.z); };
        while (_next < _way.size() && glm::length(left()) < 0.25f)
            ++_next;
        if (_next >= _way.size())
            return false;
        _hands->Yaw = HeadingOf(left());
        return true;
    }

    World& _world;
    std::shared_ptr<Hands> _hands = std::make_shared<Hands>();
    Vec3 _goal = Zero;
    double _thinkAt = 0.0;
    int _fuse = 0;
    std::vector<Vec3> _way;
    size_t _next = 0;
};

}
