/*
 * Moves one guardian through four states: it patrols a circle around its home, stands alarmed for
 * a moment, chases, and walks back. `Wake` starts an alarm from outside, and `Step` does the rest,
 * one state a call. All walking goes through `MoveToward`, which steers around blockers, pushes
 * the body out of them and keeps it within its bounds. The blockers gathered there are shared by
 * the helpers, so these give right answers only after that gathering.
 */
#include "games/quillnap/logic/room/GuardianBrain.h"

#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/room/EggSim.h"
#include "games/quillnap/logic/map/ValleyLayout.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic
{

namespace Flat = Platform::Logic::Flat;

namespace
{

constexpr float PatrolFactor = 0.4f;    // of its speed
constexpr float ReturnFactor = 0.6f;
constexpr float BackWithin = 23.0f;
constexpr float BoundMargin = 12.0f;    // it may leave its biome's band by this much
constexpr float BorderKeep = 1.0f;      // and keeps this far from the ends of the ground
// Measured between the edges of body and blocker, not between their centres.
constexpr float AvoidRange = 2.5f;
constexpr float BlockedShare = 0.3f;    // of the way it could have made
constexpr double ProgressWindow = 0.8;
constexpr double DetourSeconds = 0.7;
constexpr int SidesPushPasses = 3;
constexpr float TwoPi = 2.0f * Pi;

float MinZOf(const BiomeSpec& spec) { return std::max(spec.Near - BoundMargin, BiomeRoad::GuardianMinZ); }

}

// The valley goes in twice, as the map and as the valley itself. The dimension passes null for the
// second, and then chases head straight for the player.
GuardianBrain::GuardianBrain(const ValleyLayout& valley, int biome, SimRandom& random)
    : GuardianBrain(valley, &valley, valley.GuardianHomes[biome], biome, random)
{
}

GuardianBrain::GuardianBrain(const DimensionLayout& dimension, int biome, SimRandom& random)
    : GuardianBrain(dimension, nullptr, dimension.HomeOf(biome), biome, random)
{
}

// Members are set in the order of their declaration, so Spec and Space must be declared before the
// bounds worked out from them.
GuardianBrain::GuardianBrain(const BiomeRoad& map, const ValleyLayout* valley, const Vec3& home, int biome, SimRandom& random)
    : Biome(biome),
      Spec(*Spaces::Spec(biome)),
      Space(Spaces::SpaceOf(biome)),
      Home(home),
      MinZ(MinZOf(Spec)),
      MaxZ(valley ? Spec.Far + BoundMargin : std::min(Spec.Far + BoundMargin, DimensionLayout::BoundMaxZ - BorderKeep)),
      _map(map),
      _valley(valley),
      _minX(Spaces::Bounds(Space).MinX + BorderKeep),
      _maxX(Spaces::Bounds(Space).MaxX - BorderKeep)
{
    if (valley)
    {
        _sides.From = valley->SideBlockersFrom;
        _sides.PartFrom = _sides.From + valley->Sides.BlockingCount;
    }
    _angle = random.NextFloat() * TwoPi;
    _direction = random.NextFloat() < 0.5f ? 1.0f : -1.0f;
    Position = Bound(BiomeRoad::PatrolPoint(Home, _angle));
}

// A guardian on its way home can be woken again, one that is alarmed or chasing cannot. ChaseSince
// starts here, so the alarm uses up part of the chase time: with 1 second of alarm and 10 of
// chase, 9 are left to run.
bool GuardianBrain::Wake(const std::string& userId, double now)
{
    if (Asleep(now) || State == GuardianState::Alert || State == GuardianState::Chase)
        return false;
    TargetUserId = userId;
    State = GuardianState::Alert;
    StateSince = ChaseSince = now;
    ++Chases;
    return true;
}

void GuardianBrain::GoHome(double now)
{
    TargetUserId.clear();
    State = GuardianState::Return;
    StateSince = now;
}

void GuardianBrain::Step(EggSim& room, double now, float dt)
{
    if (dt <= 0.0f || IsStuck(now) || Asleep(now))
        return;
    // Read anew in each step, before any state moves by it.
    _keepOut = room.Rift.KeepOut(Biome);
    if (SpringsTrap(room, Position))
        return;
    switch (State)
    {
    case GuardianState::Patrol: return Patrol(now, dt);
    case GuardianState::Alert: return BeAlarmed(room, now);
    case GuardianState::Chase: return Pursue(room, now, dt);
    case GuardianState::Return: return Return(now, dt);
    }
}

// Tests the whole way from the given point to the present one, so a long step cannot jump over a
// trap.
bool GuardianBrain::SpringsTrap(EggSim& room, const Vec3& from)
{
    const int trap = room.Guards.TrapBetween(from, Position);
    if (trap >= 0)
        room.Guards.SpringTrap(*this, trap);
    return trap >= 0;
}

void GuardianBrain::Patrol(double now, float dt)
{
    // Speed over radius gives the turn: at speed 5, factor 0.4 and radius 10 it is 0.2 radians a
    // second.
    _angle += Speed() * _direction * PatrolFactor / BiomeRoad::PatrolRadius * dt;
    if (_angle > TwoPi)
        _angle -= TwoPi;
    else if (_angle < 0.0f)
        _angle += TwoPi;
    MoveToward(BiomeRoad::PatrolPoint(Home, _angle), Speed() * PatrolFactor, now, dt, {.KeepOut = true});
}

void GuardianBrain::BeAlarmed(const EggSim& room, double now)
{
    if (const SimPlayer* target = room.Find(TargetUserId))
        Face(target->Position);
    if (now - StateSince < AlertSeconds)
        return;
    State = GuardianState::Chase;
    StateSince = now;
    // The watch on progress starts afresh, or the time spent standing alarmed would count as being
    // blocked.
    _progress.From = Position;
    _progress.At = now;
    _sides.WatchOf.clear();
    _sides.Move = SidesMove::None;
}

void GuardianBrain::Pursue(EggSim& room, double now, float dt)
{
    SimPlayer* quarry = now - ChaseSince <= ChaseSeconds ? room.Guards.QuarryOf(*this) : nullptr;
    if (!quarry)
    {
        room.Guards.ChaseOver(*this);
        return GoHome(now);
    }
    // The quarry may be another player than the one who woke it.
    TargetUserId = quarry->UserId;
    const Goal goal = _valley ? SidesGoal(TargetUserId, quarry->Position, now, dt) : Goal{quarry->Position};
    const Vec3 from = Position;
    MoveToward(goal.Point, Speed(), now, dt, {.WatchProgress = true, .Avoid = goal.Avoid});
    // The trap is tested first, so a guardian that runs into one catches nobody in that step.
    if (!SpringsTrap(room, from) && SegmentDistance(from, Position, quarry->Position) <= CatchRadius)
        room.Guards.Catch(*this, *quarry);
}

void GuardianBrain::Return(double now, float dt)
{
    MoveToward(Home, Speed() * ReturnFactor, now, dt, {.WatchProgress = true, .KeepOut = true});
    if (Flat::DistanceXZ(Position, Home) > BackWithin)
        return;
    State = GuardianState::Patrol;
    StateSince = now;
    // Patrol resumes at the angle where it now stands. atan2 can give a negative angle, so -1.57
    // becomes 4.71.
    _angle = std::atan2(Position.z - Home.z, Position.x - Home.x);
    if (_angle < 0.0f)
        _angle += TwoPi;
}

Vec3 GuardianBrain::Bound(const Vec3& p) const
{
    return {std::clamp(p.x, _minX, _maxX), 0.0f, std::clamp(p.z, MinZ, MaxZ)};
}

bool GuardianBrain::InKeepOut(const Vec3& p) const
{
    return _keepOut && Flat::DistanceXZ(p, _keepOut->Centre) < _keepOut->Radius;
}

void GuardianBrain::Face(const Vec3& p)
{
    const float x = p.x - Position.x, z = p.z - Position.z;
    if (x * x + z * z > 0.000001f)
        Yaw = HeadingOf({x, 0.0f, z});
}

void GuardianBrain::MoveToward(Vec3 goal, float speed, double now, float dt, const Gait& gait)
{
    // One that is already inside walks out to a goal just past the edge. It is exempt from the
    // clamp below, which would otherwise throw it to the edge at once.
    const bool leaving = gait.KeepOut && InKeepOut(Position);
    if (leaving)
    {
        const Vec3 out = Flat::DirectionXZ(_keepOut->Centre, Position);
        goal = _keepOut->Centre + (out == Zero ? -Forward : out) * (_keepOut->Radius + 0.5f);
    }
    const float distance = Flat::DistanceXZ(Position, goal);
    if (distance < 0.0001f)
        return;

    Vec3 want = Flat::DirectionXZ(Position, goal);
    // Mostly sideways: 0.94 across to 0.342 ahead is a turn of about 70 degrees.
    if (gait.Avoid && now < _progress.DetourUntil)
        want = Normalize(0.342f * want + 0.94f * _progress.DetourSide * Vec3(-want.z, 0.0f, want.x));

    _map.BlockersNear(Position, BodyRadius + AvoidRange, _near);
    _sides.Beside = std::any_of(_near.begin(), _near.end(), [&](const Blocker& b) { return b.Index >= _sides.From; });

    const Vec3 steer = gait.Avoid ? Steer(want) : want;
    Vec3 next = Position + steer * std::min(speed * dt, distance);
    PushOut(next, steer);
    if (_sides.Beside)
    {
        // Pushing out of one blocker can push into the next, so this repeats a few times. If it
        // still ends inside, a body that stood free stays where it was.
        for (int pass = 0; pass < SidesPushPasses && InsideAny(next); ++pass)
            PushOut(next, steer);
        if (InsideAny(next) && !InsideAny(Position))
            next = Position;
    }
    if (gait.KeepOut && !leaving && InKeepOut(next))
    {
        const Vec3 out = Flat::DirectionXZ(_keepOut->Centre, next);
        next = _keepOut->Centre + (out == Zero ? Flat::DirectionXZ(_keepOut->Centre, Position) : out) * _keepOut->Radius;
    }

    // Bounds come last, so that no push can carry it out of its band.
    Position = Bound(next);
    if (steer.x * steer.x + steer.z * steer.z > 0.000001f)
        Yaw = HeadingOf(steer);
    if (gait.WatchProgress)
        WatchProgress(distance, speed, now);
}

/// The wanted direction, bent away from what stands ahead and along its edge.
Vec3 GuardianBrain::Steer(const Vec3& want) const
{
    Vec3 steer = want;
    for (const Blocker& blocker : _near)
    {
        const Vec3 away{Position.x - blocker.X, 0.0f, Position.z - blocker.Z};
        const float distance = glm::length(away);
        const float gap = distance - blocker.Radius - BodyRadius;
        if (distance < 0.0001f || gap >= AvoidRange)
            continue;
        const Vec3 outward = away / distance;
        if (glm::dot(outward, want) > 0.3f)
            continue;    // walking away from it
        Vec3 along{-outward.z, 0.0f, outward.x};
        if (glm::dot(along, want) < 0.0f)
            along = -along;
        // Grows from 0 at the edge of the range to 1 at contact; a gap of 1.25 gives 0.5.
        const float weight = 1.0f - std::max(0.0f, gap) / AvoidRange;
        steer += 1.2f * weight * outward + weight * along;
    }
    const float length = glm::length(steer);
    return length < 0.0001f ? want : steer / length;
}

bool GuardianBrain::InsideAny(const Vec3& p) const
{
    return std::any_of(_near.begin(), _near.end(), [&](const Blocker& b) {
        // The small allowance keeps a body that PushOut set exactly on the edge from counting as
        // inside through rounding.
        return Flat::DistanceXZ(p, {b.X, 0.0f, b.Z}) < b.Radius + BodyRadius - 0.001f;
    });
}

void GuardianBrain::PushOut(Vec3& next, const Vec3& steer) const
{
    for (const Blocker& blocker : _near)
    {
        const Vec3 centre{blocker.X, 0.0f, blocker.Z};
        const Vec3 out{next.x - blocker.X, 0.0f, next.z - blocker.Z};
        const float distance = glm::length(out);
        const float clear = blocker.Radius + BodyRadius;
        // At the very centre there is no outward direction, so it goes back against its steering.
        if (distance < clear)
            next = centre + (distance < 0.0001f ? -steer : out / distance) * clear;
    }
    next.y = 0.0f;
}

/// A guardian that makes too little way walks around the obstacle for a moment, on the other side each time.
void GuardianBrain::WatchProgress(float distance, float speed, double now)
{
    const double since = now - _progress.At;
    if (since < ProgressWindow)
        return;
    // At speed 5 over 0.8 seconds it could make 4, so less than 1.2 counts as blocked.
    const bool blocked = Flat::DistanceXZ(_progress.From, Position) < static_cast<float>(since) * speed * BlockedShare;
    if (blocked && distance > 3.0f && now >= _progress.DetourUntil)
    {
        _progress.DetourSide = -_progress.DetourSide;
        _progress.DetourUntil = now + DetourSeconds;
    }
    _progress.At = now;
    _progress.From = Position;
}

}
