#include <algorithm>
#include <cmath>

#include "games/scp/site/looks/atlas/Painters.h"

namespace Zuvo::Games::Scp
{

float Painters::Noise(int x, int y, int seed)
{
    uint32_t h = static_cast<uint32_t>(x) * 0x165667B1u + static_cast<uint32_t>(y) * 0x27D4EB2Fu +
                 static_cast<uint32_t>(seed) * 0x85EBCA77u;
    h = (h ^ h >> 13) * 0x4BF19F61u;
    h ^= h >> 16;
    return static_cast<float>(h & 1023) / 1023.0f;
}

Color Painters::Bricks(const Dot& at, uint32_t brick, uint32_t mortar, float vary, int seed, BrickSize size)
{
    const int row = at.Y / size.H, along = at.X + row % 2 * (size.W / 2);
    if (at.Y % size.H == size.H - 1 || along % size.W == 0)
        return at.Ink(mortar, 0.15f);
    return at.Ink(Color::Hex(brick) * (1.0f - vary / 2 + Noise(along / size.W, row, seed) * vary), 0.16f);
}

Color Painters::Tiled(const Dot& at, uint32_t tile, uint32_t grout, float vary, int seed, int size)
{
    if (at.X % size == 0 || at.Y % size == 0)
        return at.Ink(grout, 0.08f);
    return at.Ink(Color::Hex(tile) * (1.0f - vary / 2 + at.Patch(size, size, seed) * vary), 0.07f);
}

Color Painters::Planked(const Dot& at, uint32_t a, uint32_t b, int seed, int width, bool across)
{
    const int p = across ? at.Y : at.X, q = across ? at.X : at.Y, plank = p / width;
    const Color wood = Lerp(Color::Hex(a), Color::Hex(b), Noise(plank, 0, seed));
    if (p % width == 0)
        return at.Ink(wood * 0.55f, 0.1f);
    if (q == static_cast<int>(Noise(plank, 1, seed) * 31.0f))
        return at.Ink(wood * 0.62f, 0.1f);
    const float grain =
        std::sin(2.0f * static_cast<float>(plank) + 0.8f * (3.0f * Noise(plank, p, seed + 1) + static_cast<float>(q)));
    return at.Ink(wood * (1.0f + 0.05f * grain), 0.12f);
}

Color Painters::Blotched(const Dot& at, uint32_t a, uint32_t b, uint32_t c, int seed, int scale)
{
    const float v = 0.6f * at.Patch(scale, scale, seed) + 0.4f * at.Patch(2 * scale, 2 * scale, seed + 1);
    return at.Ink(v < 0.35f ? b : v > 0.68f ? c : a, 0.3f);
}

Color Painters::Flecked(const Dot& at, uint32_t base, uint32_t fleck, int seed, float share, float shade)
{
    return Noise(at.X, at.Y, seed) > 1.0f - share ? at.Ink(fleck, 0.1f) : at.Ink(base, shade);
}

Color Painters::PlateRust(const Dot& at)
{
    if (at.X < 2 || at.Y > 29)
        return at.Ink({0.1584f, 0.1536f, 0.144f}, 0.1f);
    if ((at.Y == 27 && at.X % 5 == 3) || (at.X == 4 && at.Y % 5 == 2))
        return at.Ink({0.52f, 0.48f, 0.43f}, 0.08f);
    float rust = 0.95f * at.Patch(6, 3, 251) - 0.42f;
    if (Noise(at.X / 3, 0, 252) > 0.62f)
        rust += 0.8f * Clamp01(static_cast<float>(at.Y - 12) / 18.0f);
    rust = Clamp01(rust);
    return at.Ink({0.33f + 0.12f * rust, 0.32f - 0.07f * rust, 0.3f - 0.18f * rust}, 0.16f);
}

}
