#pragma once

#include <optional>
#include <variant>

#include <glm/mat3x3.hpp>

#include "base/Math.h"

// The shapes that everything in a world is made of, and how far a moving body is from them. All of it is plain arithmetic in
// a fixed order, so that worker and phone find the same numbers.
namespace Zuvo
{

struct SolidBox
{
    Vec3 Center;
    glm::mat3 Axes;    ///< Its own x, y and z in the world.
    Vec3 Half;
};

/// A ball when both ends are the same.
struct SolidCapsule
{
    Vec3 A, B;
    float Radius;
};

/// Solid from the side its normal points to; from behind it isn't there.
struct SolidTriangle
{
    Vec3 A, B, C;
    Vec3 Normal;
};

using SolidShape = std::variant<SolidBox, SolidCapsule, SolidTriangle>;

/// What moves: an upright line with a thickness. A ball has no length.
struct MovingBody
{
    float Length;
    float Radius;
};

/// Where a body is nearest to a solid.
struct Nearness
{
    float Gap;      ///< Between the surfaces; below 0 they overlap.
    Vec3 Normal;    ///< From the solid to the body.
    Vec3 Point;     ///< On the solid.
    float Level;    ///< How level the solid is there: the upward part of its own normal, of the most level face at an edge.
};

/// A body whose line is inside a solid belongs on top of it, if that is no higher above its feet than this, in metres: just
/// over a block. In taller ones it touches nothing and can walk out: a door that shuts on somebody doesn't throw him.
inline constexpr float HighestLift = 1.05f;

/// `low` is the lower end of the body's line. None when the body can't touch the solid, from behind or from deep inside.
std::optional<Nearness> FindNearness(const MovingBody& body, const Vec3& low, const SolidShape& solid);

/// A body moving in a straight line has met a solid.
struct Impact
{
    float Fraction;    ///< Share of the way at which it has to stop.
    float Contact;     ///< Share of the way at which it was found to touch: up to `Give` deeper.
    Nearness Near;
};

/// How far bodies may sink into solids, in metres, before they count as blocked. It lets them pass the seams between tiles
/// and along walls they touch; much more would show.
inline constexpr float Give = 0.001f;

/// The first impact before `limit`, a fraction of the way. A body that moves away from a solid is never held by it, however
/// deep it is.
std::optional<Impact> FindImpact(const MovingBody& body, const Vec3& low, const Vec3& way, const SolidShape& solid, float limit);

/// The fraction of the way at which a ray enters a solid; none when it starts inside.
std::optional<float> FindRayHit(const Vec3& origin, const Vec3& way, const SolidBox& box);
std::optional<float> FindRayHit(const Vec3& origin, const Vec3& way, const SolidCapsule& capsule);

}
