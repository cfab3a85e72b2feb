#pragma once

#include <span>
#include <vector>

#include "base/Color.h"

/// What block pictures are painted with. Everything random-looking follows from the pixel's place, so all devices paint the
/// same, and repeats after 16 pixels, so blocks join without a seam.
namespace Zuvo::Games::Gloamforge
{

inline constexpr int TilePixels = 16;

/// 0..1, the same on every machine.
float Hash(int x, int y);

/// Light from the upper left on a bump: about 0.7 in its middle.
float Dome(const Vec2& offset, float radius);

/// Soft clouds, 0..1, from a lattice of `cell` pixels.
float Clouds(int x, int y, int cell, int seed, int span = TilePixels);

/// At most `count` points, no two closer than `apart`; fewer when they don't fit.
std::vector<Vec2> SpreadPoints(int seed, int count, float apart);

/// A pixel among points that stones, grains or lumps have grown around.
struct Growth
{
    float First, Second;    ///< Pixels to the nearest point and to the next.
    int Index;              ///< of the nearest
    Vec2 Offset;            ///< from it

    /// Small on the border between two.
    float Gap() const { return Second - First; }
    float Shade(float least = 1.6f) const { return Dome(Offset, std::max((First + Second) / 2.0f, least)); }
};
Growth Nearest(std::span<const Vec2> points, int x, int y);

/// Soft round spots: how deep a pixel lies in one, and where, in radii.
struct Spot
{
    float Strength = 0.0f;
    Vec2 Offset{0.0f};
};
Spot Flecks(int x, int y, int seed, int count, float smallest, float largest);
/// Lumps of ore.
float Blob(int x, int y, int seed);

/// One of three colours, by a level.
constexpr const Color& ByLevel(float level, float low, float high, const Color& dark, const Color& middle, const Color& light)
{
    return level > high ? light : level < low ? dark : middle;
}

}
