/*
 * Turns the rules' season objects into fixed-size records and works out, from a record and the
 * server's time, where things are. A pumpkin head goes as a course, made of a start, a goal and
 * one moment, which PositionAt replays. Keeps runs the same replay on the old record to tell
 * whether a walking head is still where clients see it. The other records carry a place, a biome
 * and a flag for taken or caught.
 */
#include "games/quillnap/session/wire/SeasonNet.h"

#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

namespace
{

/// Where a head is on its way, and the moment that clients count from or to.
struct Course
{
    Vec3 From, To;
    double At;
};

Course CourseOf(const PumpkinHead& head, double now)
{
    switch (head.State)
    {
    case HeadState::Amble:
        // A walk counts from the moment of the record, so At differs in each fresh one and Keeps
        // has to allow for that.
        return {head.Position, head.Wander, now};
    case HeadState::Telegraph:
        return {head.Position, head.LungeTo, head.Until};
    case HeadState::Lunge:
        return {head.LungeFrom, head.LungeTo, head.Until};
    case HeadState::Recover:
        return {head.Position, head.Position, head.Until};
    default:
        return {head.Position, head.Position, head.RespawnAt};
    }
}

}

MonsterNet MonsterNet::Of(const PumpkinHead& head, uint64_t target, double now)
{
    const Course course = CourseOf(head, now);
    MonsterNet net;
    net.X = Wire::Dm(course.From.x);
    net.Z = Wire::Dm(course.From.z);
    net.ToX = Wire::Dm(course.To.x);
    net.ToZ = Wire::Dm(course.To.z);
    net.YawDeg = Wire::Heading(head.Yaw);
    net.State = static_cast<uint8_t>(head.State);
    // Rounded up and held at 1 or more, so a living head never shows as dead: 1 of 1000 hit points
    // is 0.255 and is sent as 1.
    net.Hp = head.Alive() ? std::max<uint8_t>(1, Wire::Round<uint8_t>(std::ceil(head.Hp * 255.0 / std::max(1e-9, head.MaxHp)))) : 0;
    net.Biome = Wire::Fit<uint8_t>(head.Biome);
    net.Target = head.Alive() && head.State != HeadState::Recover ? Wire::TargetOf(target) : 0;
    net.At = course.At;
    return net;
}

bool MonsterNet::Keeps(const MonsterNet& old, const MonsterNet& fresh, double now)
{
    if (fresh.StateKind() != HeadState::Amble)
        return old == fresh;
    // X, Z and At move on with a walk, so they are taken from the old record before comparing. The
    // rest must match exactly, goal included, and the old walk replayed to now must end within
    // AmbleSlack of the fresh place.
    MonsterNet moved = fresh;
    moved.X = old.X;
    moved.Z = old.Z;
    moved.At = old.At;
    return moved == old && Platform::Logic::Flat::DistanceXZ(old.PositionAt(now), Wire::FromDm(fresh.X, fresh.Z)) <= AmbleSlack;
}

Vec3 MonsterNet::PositionAt(double serverTime) const
{
    const Vec3 from = Wire::FromDm(X, Z);
    if (Lunging())
    {
        const double left = std::clamp((At - serverTime) / HeadRules::LungeSeconds, 0.0, 1.0);
        return Lerp(from, Landing(), static_cast<float>(1.0 - left));
    }
    if (StateKind() != HeadState::Amble)
        return from;
    // SecondsUntil with its arguments turned round gives the seconds walked since At, and 0 for
    // times before it.
    return MoveTowards(from, Landing(), static_cast<float>(Wire::SecondsUntil(serverTime, At)) * HeadRules::AmbleSpeed);
}

PumpkinNet PumpkinNet::Of(const Pumpkin& pumpkin)
{
    return {Wire::Cm(pumpkin.Position.x), Wire::Cm(pumpkin.Position.z), Wire::Fit<uint8_t>(pumpkin.Biome), pumpkin.Taken};
}

ButterflyNet ButterflyNet::Of(const Butterfly& butterfly)
{
    return {Wire::Cm(butterfly.Spot.x), Wire::Cm(butterfly.Spot.z), butterfly.Phase, static_cast<int8_t>(butterfly.Way < 0 ? -1 : 1),
            Wire::Fit<uint8_t>(butterfly.Biome), butterfly.Caught};
}

Butterfly ButterflyNet::ToLogic(int index) const
{
    return {.Index = index, .Biome = Biome, .Spot = Spot(), .Phase = Phase, .Way = Way < 0 ? -1 : 1, .Caught = Caught != 0};
}

StarNet StarNet::Of(const ShootingStar& star)
{
    return {Wire::Cm(star.Position.x), Wire::Cm(star.Position.z), star.LandsAt, Wire::Fit<uint8_t>(star.Biome), star.Taken};
}

StarState StarNet::StateAt(double serverTime) const
{
    return ShootingStar{.LandsAt = LandsAt, .Taken = Taken != 0}.StateAt(serverTime);
}

}
