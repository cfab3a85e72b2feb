/*
 * Works out whether an eye thrown from a player's eye comes to rest on top of a given cell.
 * ThrowCheck leads: it asks for a standable top within reach, has EyeArc compute the throw, then
 * demands a clear view, a falling end and a simulated flight that hits the right face. The flight
 * is simulated since the computed arc knows nothing of blocks in its way.
 */
#include "games/gloamforge/logic/stage/shared/EyeThrow.h"

#include "games/gloamforge/logic/stage/Projectile.h"
#include "games/gloamforge/logic/stage/shared/Bodies.h"

namespace Zuvo::Games::Gloamforge::Logic::EyeThrow
{

namespace
{

/// Whether the first solid block on the way to the point is this one.
bool MeetsFirst(const VoxelGrid& world, const Vec3& eye, const Vec3& point, const Cell& c)
{
    const Vec3 way = point - eye;
    const float distance = glm::length(way);
    // Without a distance there is no direction to cast a ray in.
    if (distance <= 0.0001f)
        return true;
    // The point lies on the block's surface, so the ray runs 0.05 farther to be sure to enter it.
    const std::optional<VoxelHit> hit = world.Raycast(eye, way, distance + 0.05f, true);
    return hit && hit->Cell == c;
}

/// Its middle, or the points near the edges that face the eye.
bool SeesTop(const VoxelGrid& world, const Vec3& eye, const Cell& c)
{
    constexpr float EyeEdgeIn = 0.3f;
    const Vec3 middle = EyeLandingPoint(c);
    // Takes the edge nearer the eye: for cell 4, an eye at x 2 gives 4.3 and one at 9 gives 4.7.
    const float x = static_cast<float>(c.X) + (eye.x < middle.x ? EyeEdgeIn : 1.0f - EyeEdgeIn);
    const float z = static_cast<float>(c.Z) + (eye.z < middle.z ? EyeEdgeIn : 1.0f - EyeEdgeIn);
    for (const Vec3& point : {middle, Vec3(x, middle.y, middle.z), Vec3(middle.x, middle.y, z), Vec3(x, middle.y, z)})
        if (MeetsFirst(world, eye, point, c))
            return true;
    return false;
}

/// Flies as the stage will.
bool EyeLands(const VoxelGrid& world, Vec3 at, Vec3 velocity, const Cell& c)
{
    constexpr float Tick = 0.1f;
    for (float age = 0.0f; age < EyeLife && at.y > VoidDepth; age += Tick)
    {
        // Keeps a step to about half a metre, so the flight is checked finely: at speed 16 a tick
        // covers 1.6 and is cut into 4 steps.
        const int steps = std::max(1, static_cast<int>(std::ceil(glm::length(velocity) * Tick * 2.0f)));
        for (int i = 0; i < steps; ++i)
        {
            const Vec3 from = at;
            Flight::Fly(at, velocity, Tick / static_cast<float>(steps));
            const std::optional<VoxelHit> hit = world.Raycast(from, at - from, glm::distance(from, at), true);
            // The first block hit inside the grid settles it. It must be this cell, entered from
            // the one above; a hit on its side fails. Hits outside the grid are passed over.
            if (hit && world.In(hit->Cell))
                return hit->Cell == c && hit->Before == c.Offset(0, 1, 0);
        }
    }
    return false;
}

}

Vec3 EyeLandingPoint(const Cell& c)
{
    return c.Offset(0, 1, 0).Feet();
}

bool TopStandable(const VoxelGrid& world, const Cell& c)
{
    if (!world.CanStand(c.Offset(0, 1, 0), 2))
        return false;
    // Also refuses a top with a gateway beside it, in the four direct neighbours, at either of the
    // two heights a body takes up.
    constexpr Int2 Columns[]{{0, 0}, {1, 0}, {-1, 0}, {0, 1}, {0, -1}};
    return std::none_of(std::begin(Columns), std::end(Columns),
                        [&](const Int2& off) { return Bodies::GateIn(world, c.Offset(off.x, 1, off.y), 2); });
}

Arc EyeArc(const Vec3& from, const Vec3& to)
{
    constexpr float EyeThrowSpeed = 16.0f, EyeFlightMin = 0.35f, EyeFlightMax = 1.5f;
    const Vec3 way = to - from;
    // A way of 12 takes 0.75 s. At 4 the 0.25 s become 0.35, and at 32 the 2 s become 1.5, so far
    // throws fly faster. The lower limit also rules out dividing by zero.
    const float seconds = std::clamp(glm::length(way) / EyeThrowSpeed, EyeFlightMin, EyeFlightMax);
    // Gravity pulls the eye down by half of itself times seconds squared, so this much extra rise
    // brings it to the target on time.
    return {way / seconds + Up * (Flight::Gravity / 2.0f * seconds), seconds};
}

ActionResult ThrowCheck(const VoxelGrid& world, const Vec3& eye, const Cell& c)
{
    constexpr float EyeComesDown = 0.5f;
    if (!world.In(c) || !world.IsSolid(c) || !TopStandable(world, c))
        return ActionResult::NoSupport;
    const Vec3 landing = EyeLandingPoint(c);
    if (glm::distance(eye, landing) > ThrowReach)
        return ActionResult::TooFar;
    const Arc arc = EyeArc(eye, landing);
    // The upward speed left on arrival must be -0.5 or less, or the eye would come in too flat or
    // still rising.
    const bool falls = arc.Velocity.y - Flight::Gravity * arc.Seconds <= -EyeComesDown;
    // The simulated flight stands last, so it runs only when the two cheaper tests have passed.
    return SeesTop(world, eye, c) && falls && EyeLands(world, eye, arc.Velocity, c) ? ActionResult::Ok : ActionResult::Hidden;
}

}
