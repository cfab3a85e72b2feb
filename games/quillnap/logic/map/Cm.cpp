/*
 * Integer geometry for placing things on a map, plus one float distance in metres. Squares and
 * products are taken in 64 bits and distances are compared squared, so the integer tests need
 * neither a root nor a division.
 */
#include "games/quillnap/logic/map/Cm.h"

#include <algorithm>
#include <cmath>

namespace Zuvo::Games::Quillnap::Logic
{

int IntSqrt(int64_t n)
{
    if (n < 1)
        return 0;
    // The double is only a first guess: above 2^53 it cannot hold every integer, so the two loops
    // step the root down or up until it is exact.
    auto root = static_cast<int64_t>(std::sqrt(static_cast<double>(n)));
    while (root * root > n)
        --root;
    while ((root + 1) * (root + 1) <= n)
        ++root;
    return static_cast<int>(root);
}

bool SegmentWithin(const Cm& a, const Cm& b, const Cm& p, int r)
{
    // Far points first: their products would not fit 64 bits.
    if (p.X < std::min(a.X, b.X) - r || p.X > std::max(a.X, b.X) + r || p.Z < std::min(a.Z, b.Z) - r ||
        p.Z > std::max(a.Z, b.Z) + r)
        return false;
    // `along` is the dot product of ab and ap. Between 0 and `length` the foot of the
    // perpendicular lies inside the segment, and both sides are multiplied by `length` to avoid
    // dividing. With a (0,0), b (10,0), p (5,3) and r 4: 100 * 34 - 50 * 50 = 900, below 16 * 100,
    // so p is within.
    const int64_t length = DistSq(a, b);
    const int64_t along = int64_t(b.X - a.X) * (p.X - a.X) + int64_t(b.Z - a.Z) * (p.Z - a.Z);
    if (length > 0 && along > 0 && along < length)
        return length * DistSq(a, p) - along * along < Sq(r) * length;
    // Beyond an end the nearer end decides; a segment of no length counts as the point a.
    return DistSq(length > 0 && along >= length ? b : a, p) < Sq(r);
}

bool ClearOf(std::span<const Cm> circles, int x, int z, int gap)
{
    return std::all_of(circles.begin(), circles.end(), [&](const Cm& c) { return DistSq(x, z, c.X, c.Z) >= Sq(c.R + gap); });
}

Cm Centroid(std::span<const Cm> points)
{
    if (points.empty())
        return {};
    int64_t x = 0, z = 0;
    for (const Cm& p : points)
    {
        x += p.X;
        z += p.Z;
    }
    const auto count = static_cast<int64_t>(points.size());
    return {static_cast<int>(x / count), static_cast<int>(z / count)};
}

float SegmentDistance(const Vec3& a, const Vec3& b, const Vec3& point)
{
    const float dx = b.x - a.x, dz = b.z - a.z, length = dx * dx + dz * dz;
    const float s = length < 1e-8f ? 0.0f : Clamp01(((point.x - a.x) * dx + (point.z - a.z) * dz) / length);
    const float x = a.x + s * dx - point.x, z = a.z + s * dz - point.z;
    return std::sqrt(x * x + z * z);
}

}
