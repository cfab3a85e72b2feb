#include "games/scp/site/looks/atlas/Painters.h"

// What takes the place of forest, village, maze and store surfaces in the zones that go by other weather, age or goods.
namespace Zuvo::Games::Scp
{

namespace
{

using Painters::Dot;
using Painters::Noise;

Color Foliage(const Dot& at, uint32_t leaf, uint32_t light, uint32_t shade)
{
    const float r = at.Patch(2, 2, 241);
    return at.Ink(r > 0.7f ? light : r < 0.2f ? shade : leaf, 0.3f);
}

Color Birch(const Dot& at)
{
    return at.Patch(5, 2, 600) > 0.8f ? at.Ink(0x2A2826, 0.2f) : at.Ink(0xC8C4B8, 0.1f);
}

/// A white cover that leaves a little of what it lies on.
Color Snowed(const Dot& at, float cover, const Color& below)
{
    return at.Patch(3, 2, 603) < cover ? at.Ink(at.Patch(5, 5, 604) > 0.5f ? 0xC4D0E0 : 0xD4DEEA, 0.05f) : below;
}

/// Boards with goods: five colours that belong together.
Color Goods(const Dot& at, uint32_t board, const uint32_t (&goods)[5], int rowHeight, int width, int seed)
{
    const int row = at.Y / rowHeight, high = at.Y % rowHeight, thing = at.X / width;
    if (high == 0 || at.X == 0)
        return at.Ink(board, 0.1f);
    const int tall = rowHeight - 1 - static_cast<int>(Noise(thing, row, seed) * static_cast<float>(rowHeight) * 0.5f);
    if (at.X % width == 0 || high > tall)
        return at.Ink(0x26282C, 0.2f);
    return at.Ink(goods[static_cast<int>(Noise(thing, row, seed + 1) * 4.99f)], 0.14f);
}

/// Shades in many sizes, some of them lit.
Color Lamps(const Dot& at)
{
    const int x = at.X % 8, y = at.Y % 16;
    if (y == 0)
        return at.Ink(0x7E8288, 0.1f);
    const bool lit = Noise(at.X / 8, at.Y / 16, 615) > 0.45f;
    if (y > 7 && y < 13 && x >= 1 + (y - 8) / 3 && x <= 6 - (y - 8) / 3)
        return at.Ink(lit ? 0xFFE0A0 : 0x9A8A70, 0.06f);
    return (x == 3 || x == 4) && y < 8 ? at.Ink(0x8A6A3A, 0.1f) : at.Ink(0x2C2A2A, 0.2f);
}

}

Color Painters::Variant(SiteSurface surface, const Dot& at)
{
    switch (surface)
    {
        using enum SiteSurface;
    case BirchBark: return Birch(at);
    case BirchLeaves: return Foliage(at, 0x5E7A34, 0x8AA04A, 0x3A4E22);
    case AutumnLeaves: return Foliage(at, 0xA85A24, 0xD08A34, 0x6A321A);
    case AutumnFloor:
        if (Noise(at.X, at.Y, 601) > 0.8f)
            return at.Ink(0xB86A2A, 0.2f);
        return Blotched(at, 0x5E4428, 0x4A3622, 0x7A4E26, 602, 3);
    case DeadBark:
        if ((at.X + static_cast<int>(3.0f * Noise(0, at.Y / 6, 605))) % 6 == 0)
            return at.Ink(0x2A2826, 0.15f);
        return at.Ink(0x57534C, 0.25f);
    case DeadFloor:
        if (Noise(at.X, at.Y, 608) > 0.94f)
            return at.Ink(0x6E685C, 0.15f);
        return Blotched(at, 0x3A3630, 0x2E2A26, 0x46423A, 609, 4);
    case MossBark: return at.Patch(2, 4, 610) > 0.5f ? at.Ink(0x3E5A2E, 0.25f) : at.Ink(0x33291F, 0.25f);
    case SwampFloor:
        if (at.Patch(5, 4, 611) > 0.74f)
            return at.Ink(0x1E2E2A, 0.1f);
        return Blotched(at, 0x34402A, 0x28321F, 0x465234, 612, 3);
    case SwampLeaves: return Foliage(at, 0x3A4E2C, 0x56683A, 0x22301C);
    case Snow: return Snowed(at, 1.1f, {});
    case SnowRoof: return Snowed(at, 0.9f, at.Ink(0x5E3026, 0.15f));
    case SnowLeaves: return Snowed(at, 0.6f, Foliage(at, 0x24382E, 0x34503E, 0x16241E));
    case AutumnGrass:
        if (Noise(at.X, at.Y, 613) > 0.88f)
            return at.Ink(0xA8662A, 0.2f);
        return Blotched(at, 0x5E5A2C, 0x4E4A26, 0x6E6632, 614, 3);
    case WetGrass:
        if (Noise(at.X, at.Y, 616) > 0.94f)
            return at.Ink(0x7E948E, 0.1f);
        return Blotched(at, 0x263E26, 0x1E3222, 0x30482C, 617, 3);
    case WetAsphalt:
        if (at.Patch(7, 4, 618) > 0.72f)
            return at.Ink(0x4E5A68, 0.06f);
        return Flecked(at, 0x22262C, 0x343A42, 619, 0.1f, 0.15f);
    case SnowFurrows: return at.Y % 8 < 3 ? at.Ink(0x8A93A0, 0.1f) : Snowed(at, 0.85f, at.Ink(0x4A3E2E, 0.2f));
    case MossRust:
    {
        const float moss = (at.Y >= 23 ? 0.85f : 0.5f) * at.Patch(3, 3, 621);
        return Lerp(PlateRust(at), at.Ink({0.18f, 0.29f, 0.15f}, 0.25f), moss);
    }
    case SootWall:
        return PlateRust(at) * (0.34f + 0.3f * Clamp01(1.0f - static_cast<float>(at.Y) / 30.0f) + 0.1f * at.Patch(4, 4, 622));
    case PeelPaint:
    {
        const float peel = 0.7f * at.Patch(5, 4, 623) + 0.3f * at.Patch(2, 2, 624);
        if (peel > 0.78f)
            return PlateRust(at);
        if (peel > 0.73f)
            return at.Ink(0xA4AE9A, 0.1f);
        return at.Ink(at.Y < 10 ? 0x4E7A6A : 0x7E9A88, 0.12f);
    }
    case ShelfKitchen: return Goods(at, 0xA8A49A, {0xD8D8D4, 0x8A9096, 0xC86A3A, 0xE8D8B0, 0x4A7A8A}, 8, 6, 624);
    case ShelfBath: return Goods(at, 0xC8D4D8, {0xF0F0F0, 0x8AC0D0, 0xE8B8C0, 0xB8D8C0, 0x5A8AA0}, 6, 8, 626);
    case ShelfKids: return Goods(at, 0xE8B030, {0xE04A3A, 0x3A8AD8, 0x4AB060, 0xF0C8D8, 0x8A5AC0}, 8, 5, 628);
    case ShelfLamps: return Lamps(at);
    case ShelfDepot: return Goods(at, 0xE07A22, {0xA8845A, 0x9A7648, 0xB8946A, 0x8A6A40, 0xC8A878}, 16, 10, 630);
    case Bathtub: return at.Y == 9 || at.Y == 0 ? at.Ink(0xC8D0D4, 0.04f) : at.Ink(0xECF0F2, 0.04f);
    case Sink: return at.Y > 10 ? at.Ink(0xF0F4F4, 0.04f) : at.X % 16 == 0 ? at.Ink(0x6E5A44, 0.1f) : at.Ink(0x9A8268, 0.1f);
    case KidsFloor: return Tiled(at, (at.X / 16 + at.Y / 16) % 2 == 0 ? 0x3A8AC8 : 0xE8B030, 0x2A2E36, 0.1f, 627, 16);
    default: return Tiled(at, 0xA8C8D4, 0x7A9AA6, 0.06f, 628);
    }
}

}
