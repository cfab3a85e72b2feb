#include "games/parkour/controls/SafeLanding.h"

#include "engine/physics/Physics.h"
#include "games/parkour/logic/course/RunnerMoves.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Parkour
{

using namespace Platform;

namespace
{

constexpr float LookAhead = 1.0f, Piece = 0.05f;    // seconds of the flight
constexpr float DeckBelow = 3.0f;                   // metres: a jump's height and a step down
constexpr float TopGap = 0.1f;                      // metres below a deck's top that are still its top, not its side

/// From above: whoever meets the side of a deck slides off.
bool MeetsTop(World& world, const Vec3& from, const Vec3& way)
{
    const auto hit = Physics::In(world).Ray(from, way, glm::length(way), Layers::Only(ZuvoLayers::World()));
    return hit && hit->Point.y > hit->Target->WorldBounds().Max.y - TopGap;
}

bool Lands(World& world, Vec3 at, Vec3 velocity)
{
    for (float t = 0.0f; t < LookAhead; t += Piece)
    {
        const Vec3 way = velocity * Piece;
        if (MeetsTop(world, at, way))
            return true;
        at += way;
        velocity.y -= Logic::RunnerMoves::Gravity * Piece;
    }
    return false;
}

}

bool SafeLanding::Holds(const PredictedMotor& motor, const Vec3& wanted)
{
    const Vec3 at = motor.Owner().Position();
    if (const uint32_t steps = motor.NextInputSeq() - std::exchange(_seq, motor.NextInputSeq()); steps > 0)
        _rise = (at.y - std::exchange(_at, at).y) / (static_cast<float>(steps) * PredictedMotor::Step);
    if (motor.IsGrounded() || _rise >= 0.0f || wanted == Zero)
        return false;
    World& world = motor.InWorld();
    return MeetsTop(world, at, Up * -DeckBelow) && !Lands(world, at, wanted + Up * _rise);
}

}
