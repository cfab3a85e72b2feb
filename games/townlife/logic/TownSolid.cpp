/*
 * Measures on the ground how far a point or a straight way stays from a solid, treating posts as
 * circles and boxes as rectangles.
 */
#include "games/townlife/logic/TownSolid.h"

#include "platform/logic/Flat.h"

namespace Zuvo::Games::TownLife::Logic
{

using Platform::Logic::Flat::DistanceXZ;

namespace
{

constexpr float Nothing = 1e-9f;

}

float SegmentDistance(const Vec3& a, const Vec3& b, const Vec3& p)
{
    const Vec2 way(b.x - a.x, b.z - a.z);
    const float length2 = glm::dot(way, way);
    // Clamping keeps the nearest point between a and b; when both coincide, t = 0 avoids dividing
    // by zero.
    const float t = length2 < Nothing ? 0.0f : Clamp01(glm::dot(Vec2(p.x - a.x, p.z - a.z), way) / length2);
    return DistanceXZ(p, a + (b - a) * t);
}

float TownSolid::DistanceTo(const Vec3& p) const
{
    if (IsPost())
        return std::max(0.0f, DistanceXZ(p, Center) - Radius);
    return Footprint().DistanceTo(p);
}

float TownSolid::DistanceTo(const Vec3& a, const Vec3& b) const
{
    if (IsPost())
        return std::max(0.0f, SegmentDistance(a, b, Center) - Radius);
    if (Footprint().Crosses(a, b))
        return 0.0f;
    // When the way misses the box, the shortest gap touches an end of the way or a corner of the
    // box.
    float least = std::min(DistanceTo(a), DistanceTo(b));
    for (const float x : {-0.5f, 0.5f})
        for (const float z : {-0.5f, 0.5f})
            least = std::min(least, SegmentDistance(a, b, Center + Vec3(x * SizeX, 0.0f, z * SizeZ)));
    return least;
}

}
