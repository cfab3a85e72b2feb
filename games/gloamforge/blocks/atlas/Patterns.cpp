/*
 * Computes the numbers behind 16-pixel block pictures: cloud noise, shaded bumps, round spots and
 * scattered points. The randomness comes from Hash, so equal arguments give equal pictures.
 * Nearest measures a pixel against points such as those of SpreadPoints, and both go round the
 * tile's edge through WrapTile. Flecks and Blob share one search for the strongest spot.
 */
#include "games/gloamforge/blocks/atlas/Patterns.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

/// The short way, across the tile's edge.
float WrapTile(float d)
{
    return d > 8.0f ? d - 16.0f : d < -8.0f ? d + 16.0f : d;
}
Vec2 WrapTile(const Vec2& d)
{
    return {WrapTile(d.x), WrapTile(d.y)};
}

/// So that spots have no smooth rim.
float Rough(float strength, int x, int y, int seed)
{
    // Adds at most 0.06 either way, so a pixel outside all spots can still come out a little above
    // 0.
    return Clamp01(strength + (Hash(seed + 5 * x, 3 * y) - 0.5f) * 0.12f);
}

/// Spots of 1.4 radii, their middles within a square that leaves this much margin.
Spot Strongest(int x, int y, int seed, int count, float margin, float smallest, float largest)
{
    Spot best;
    for (int i = 0; i < count; ++i)
    {
        const Vec2 center = Vec2(margin) + (16.0f - 2.0f * margin) * Vec2(Hash(i, seed), Hash(seed, i));
        const float radius = smallest + (largest - smallest) * Hash(i + 7, seed + 3);
        const Vec2 offset = Vec2(x, y) - center;
        if (const float strength = 1.0f - glm::length(offset) / (1.4f * radius); strength > best.Strength)
            best = {strength, offset / radius};
    }
    best.Strength = Rough(best.Strength, x, y, seed);
    return best;
}

}

float Hash(int x, int y)
{
    uint32_t a = static_cast<uint32_t>(x) * 374761393u + static_cast<uint32_t>(y) * 668265263u;
    a = (a ^ a >> 13) * 1274126177u;
    // 24 bits fit a float exactly, which keeps the result below 1.
    return static_cast<float>((a ^ a >> 16) & 0xFFFFFF) / 16777216.0f;
}

float Dome(const Vec2& offset, float radius)
{
    // Offsets beyond the rim are pulled back onto it, or the root below would be taken of a
    // negative number.
    constexpr float Rim = 0.92f;
    Vec2 at = offset / radius;
    float square = glm::dot(at, at);
    if (square > Rim)
    {
        at *= std::sqrt(Rim / square);
        square = Rim;
    }
    return std::sqrt(1.0f - square) * 0.7f + at.y * 0.55f - at.x * 0.45f;
}

float Clouds(int x, int y, int cell, int seed, int span)
{
    // `span` must be at least `cell`, and a multiple of it to join without a seam. With 4 and 16,
    // x = 13 lies between lattice columns 3 and 0.
    const int around = span / cell;
    const int x0 = x / cell % around, x1 = (x / cell + 1) % around;
    const int y0 = y / cell % around, y1 = (y / cell + 1) % around;
    const auto smooth = [cell](int at) { return SmoothStep(0.0f, 1.0f, (static_cast<float>(at % cell) + 0.5f) / static_cast<float>(cell)); };
    const auto row = [&](int line) { return Lerp(Hash(x0 + seed, line), Hash(x1 + seed, line), smooth(x)); };
    return Lerp(row(y0), row(y1), smooth(y));
}

std::vector<Vec2> SpreadPoints(int seed, int count, float apart)
{
    constexpr int Tries = 400;
    std::vector<Vec2> points;
    for (int i = 0; i < Tries && static_cast<int>(points.size()) < count; ++i)
    {
        const Vec2 point = 16.0f * Vec2(Hash(i, seed), Hash(seed, 3 * i + 1));
        const auto isNear = [&](const Vec2& other)
        {
            const Vec2 way = WrapTile(point - other);
            return glm::dot(way, way) < apart * apart;
        };
        if (std::none_of(points.begin(), points.end(), isNear))
            points.push_back(point);
    }
    return points;
}

Growth Nearest(std::span<const Vec2> points, int x, int y)
{
    // Farther than wrapped distances within a tile, which stay under 12. Without points it is
    // returned as it is, and its index then names nothing.
    Growth found{99.0f, 99.0f, 0, Vec2(0.0f)};
    for (size_t i = 0; i < points.size(); ++i)
    {
        const Vec2 offset = WrapTile(Vec2(x, y) + 0.5f - points[i]);
        const float distance = glm::length(offset);
        // The former nearest becomes the second: distances of 5, 3 and 4 end as 3 and 4.
        if (distance < found.First)
            found = {distance, found.First, static_cast<int>(i), offset};
        else
            found.Second = std::min(found.Second, distance);
    }
    return found;
}

Spot Flecks(int x, int y, int seed, int count, float smallest, float largest)
{
    return Strongest(x, y, seed, count, 1.5f, smallest, largest);
}

float Blob(int x, int y, int seed)
{
    return Strongest(x, y, seed, 4, 2.0f, 1.6f, 3.2f).Strength;
}

}
