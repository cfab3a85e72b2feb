#pragma once

#include <cstdint>

#include "base/Color.h"
#include "games/scp/site/looks/SiteSurface.h"

/// Every painter answers with the colour of one pixel of a surface's picture, 32 × 32 of them.
namespace Zuvo::Games::Scp::Painters
{

/// 0..1, always the same for the same numbers.
float Noise(int x, int y, int seed);

/// A pixel; x runs from the left, y from the bottom.
struct Dot
{
    int X, Y;
    float N;    ///< Noise of its own, which shades it.

    Color Ink(const Color& color, float grain) const { return color * (1.0f + (N - 0.5f) * grain); }
    Color Ink(uint32_t rgb, float grain = 0.12f) const { return Ink(Color::Hex(rgb), grain); }
    /// Both corners included.
    bool In(int x0, int y0, int x1, int y1) const { return X >= x0 && X <= x1 && Y >= y0 && Y <= y1; }
    /// On that box's outline.
    bool Edge(int x0, int y0, int x1, int y1) const
    {
        return In(x0, y0, x1, y1) && (X == x0 || X == x1 || Y == y0 || Y == y1);
    }
    bool Frame(int inset) const { return X == inset || X == 31 - inset || Y == inset || Y == 31 - inset; }
    /// Within the outermost pixels.
    bool Border(int width) const { return X < width || X > 31 - width || Y < width || Y > 31 - width; }
    bool Round(float x, float y, float radius) const
    {
        const float dx = static_cast<float>(X) - x, dy = static_cast<float>(Y) - y;
        return dx * dx + dy * dy <= radius * radius;
    }
    /// Noise in patches, `w` pixels wide and `h` high.
    float Patch(int w, int h, int seed) const { return Noise(X / w, Y / h, seed); }
};

// Patterns that many surfaces share. `vary` is how much bricks, tiles and planks differ from each other
struct BrickSize
{
    int W = 16, H = 8;
};
Color Bricks(const Dot& at, uint32_t brick, uint32_t mortar, float vary, int seed, BrickSize size = {});
Color Tiled(const Dot& at, uint32_t tile, uint32_t grout, float vary, int seed, int size = 8);
Color Planked(const Dot& at, uint32_t a, uint32_t b, int seed, int width = 8, bool across = true);
Color Blotched(const Dot& at, uint32_t a, uint32_t b, uint32_t c, int seed, int scale = 2);
Color Flecked(const Dot& at, uint32_t base, uint32_t fleck, int seed, float share = 0.25f, float shade = 0.06f);
/// Riveted steel plates that rust.
Color PlateRust(const Dot& at);

// By the groups of `SiteSurface`
Color Basic(SiteSurface surface, const Dot& at);
Color Shell(SiteSurface surface, const Dot& at);
Color Furniture(SiteSurface surface, const Dot& at);
Color Glowing(SiteSurface surface, const Dot& at);
Color Variant(SiteSurface surface, const Dot& at);

}
