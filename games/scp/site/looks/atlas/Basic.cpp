/*
 * Works out the colour of single dots of the basic surfaces. `Painters::Basic` is asked for one
 * surface and one dot, and either mixes the colour itself or hands over to a helper above it.
 * Nothing is kept between dots, so a pattern comes only from the dot's place and from noise with
 * fixed numbers. The tests run from the top layer down, and the first that fits returns: lines,
 * handles and stains have to stand before the ground they lie on.
 */
#include <cmath>

#include "games/scp/site/looks/atlas/Painters.h"

// What every site needs, then the store, the forest, the cabinet maze, the village, frost and mirrors.
namespace Zuvo::Games::Scp
{

namespace
{

using Painters::Dot;
using Painters::Noise;

/// Panels over a dark foot, parted by a yellow line.
Color SiteWall(const Dot& at, const Color& foot, const Color& base)
{
    // Y counts upwards from the floor. The foot and the yellow line return first, so the upright
    // seam at X = 0 starts only above them.
    if (at.Y < 8)
        return at.Ink(foot, 0.25f);
    if (at.Y == 8)
        return at.Ink({0.75f, 0.62f, 0.2f}, 0.2f);
    return at.X == 0 || at.Y == 20 ? at.Ink(base * 0.82f, 0.15f) : at.Ink(base, 0.18f);
}

/// Squares of half a metre.
Color Grid(const Dot& at, const Color& line, const Color& square, float grain)
{
    return at.X % 16 == 0 || at.Y % 16 == 0 ? at.Ink(line, 0.1f) : at.Ink(square, grain);
}

Color SafetyFloorAt(const Dot& at)
{
    // Squares of 8 by 8 dots take turns in the direction of their raised lines. Dot (3, 5) lies in
    // an even square, its sum is 8, and it is on a line; dot (10, 2) lies in an odd one, and its
    // difference of 8 puts it on a line too.
    const int diagonal = (at.X / 8 + at.Y / 8) % 2 == 1 ? at.X - at.Y : at.X + at.Y;
    if ((diagonal & 7) == 0)
        return at.Ink({0.42f, 0.4f, 0.37f}, 0.12f);
    return at.Patch(3, 3, 261) > 0.78f ? at.Ink({0.37f, 0.21f, 0.11f}, 0.3f) : at.Ink({0.26f, 0.25f, 0.24f}, 0.25f);
}

Color WoodDoorAt(const Dot& at)
{
    if (at.X < 2 || at.X > 29 || at.Y > 29)
        return at.Ink({0.165f, 0.12f, 0.08f}, 0.1f);
    if (at.In(22, 14, 23, 16))
        return at.Ink({0.12f, 0.12f, 0.13f}, 0.1f);
    // Two crossbars and a brace three dots thick, tested before the boards so that they lie across
    // the gaps between them.
    if (at.Y == 6 || at.Y == 25 || std::abs(at.X - at.Y) <= 1)
        return at.Ink({0.2475f, 0.18f, 0.12f}, 0.12f);
    return at.X % 8 == 0 ? at.Ink({0.198f, 0.144f, 0.096f}, 0.1f) : at.Ink({0.33f, 0.24f, 0.16f}, 0.18f);
}

Color WindowAt(const Dot& at)
{
    const bool frame = at.Border(3) || at.X == 15 || at.X == 16 || at.Y == 15 || at.Y == 16;
    return frame ? at.Ink({0.55f, 0.52f, 0.46f}, 0.12f) : at.Ink({0.05f, 0.06f, 0.08f}, 0.25f);
}

Color WaterAt(const Dot& at)
{
    // The inner sine bends upright bands that repeat about every 16 dots. Only crests above 0.93
    // count, which leaves lines about two dots wide, and the patch test breaks those into pieces.
    const float ripple = std::sin(0.4f * static_cast<float>(at.X) + 2.0f * std::sin(0.3f * static_cast<float>(at.Y)));
    if (ripple > 0.93f && at.Patch(6, 2, 351) > 0.4f)
        return at.Ink({0.16f, 0.2f, 0.25f}, 0.15f);
    return at.Ink({0.04f, 0.07f, 0.1f}, 0.2f);
}

/// Goods on boards, four rows to a metre and a bit.
Color ShelfAt(const Dot& at)
{
    const int row = at.Y / 8, high = at.Y % 8;
    if (high < 1 || at.X == 0)
        return at.Ink(0x7E8288, 0.1f);
    constexpr uint32_t Goods[] = {0xC9A45C, 0xB8584A, 0x5C8AA8, 0x8FA86A, 0xD8D2C4, 0x6E5A8A};
    const int box = at.X / 5;
    // Each box is filled up to a height of its own: a noise of 0.5 gives 3 + 2, so dots 1 to 5 of
    // the row are goods and the two above are dark. Row and box are the noise's input, so the
    // whole box agrees.
    if (at.X % 5 == 0 || high > 3 + static_cast<int>(Noise(box, row, 161) * 4.0f))
        return at.Ink(0x2A2C30, 0.2f);
    // 5.99 instead of 6 keeps the index at 5 or below even if the noise reaches 1; there are six
    // colours.
    return at.Ink(Goods[static_cast<int>(Noise(box, row, 162) * 5.99f)], 0.16f);
}

Color RoofTilesAt(const Dot& at)
{
    // Every other row is moved by 4 dots, half a tile, so that the joints don't line up.
    const int row = at.Y / 6, along = at.X + row % 2 * 4;
    if (at.Y % 6 == 0)
        return at.Ink(0x2E1A16, 0.15f);
    // Brightness goes from 0.86 at a tile's edge to 1.06 at its middle, where `along % 8` is 4,
    // which makes the tile look round.
    const float bulge = 0.86f + 0.2f * std::sin(static_cast<float>(along % 8) / 8.0f * Pi);
    return at.Ink(Color::Hex(Noise(along / 8, row, 361) > 0.75f ? 0x6E3A2C : 0x5E3026) * bulge, 0.16f);
}

/// Sky in a pane: bright streaks from one corner to the other.
Color Glass(const Dot& at, uint32_t base, uint32_t streak)
{
    // The remainder repeats every 32 dots, so a streak runs on into the next tile. Adding 64
    // changes nothing but keeps the sum positive. Dot (5, 8) gives 13 and is in the bright streak;
    // 18 and 19 make the thinner, duller one.
    const int d = (at.X + at.Y + 64) % 32;
    return d > 11 && d < 16 ? at.Ink(streak, 0.05f) : d == 18 || d == 19 ? at.Ink(streak, 0.05f) * 0.85f : at.Ink(base, 0.06f);
}

/// Lines that run out from where the blow fell.
bool OnCrack(const Dot& at)
{
    const float x = static_cast<float>(at.X) - 13.0f, y = static_cast<float>(at.Y) - 17.0f, away = std::sqrt(x * x + y * y);
    // Turns the angle into a number from 0 to 9, so whole numbers are nine rays, and 0 and 9 meet
    // in the same one. The sine makes them waver with distance.
    const float turn = (std::atan2(y, x) / Pi + 1.0f) * 4.5f + 0.22f * std::sin(away * 0.7f);
    // Multiplying by the distance keeps a ray about equally thick all the way out; the bare angle
    // would make it a widening wedge.
    const float ray = std::abs(turn - std::round(turn)) * away;
    return ray < 0.55f || (away > 6.0f && away < 7.0f) || away < 1.6f;
}

}

Color Painters::Basic(SiteSurface surface, const Dot& at)
{
    switch (surface)
    {
        using enum SiteSurface;
    case Wall: return SiteWall(at, {0.27f, 0.31f, 0.33f}, {0.64f, 0.65f, 0.63f});
    case DarkWall: return SiteWall(at, {0.17f, 0.19f, 0.2f}, {0.36f, 0.37f, 0.38f});
    case Floor: return Grid(at, {0.198f, 0.204f, 0.21f}, {0.33f, 0.34f, 0.35f}, 0.22f);
    case Ceiling: return Grid(at, {0.121f, 0.1265f, 0.132f}, {0.22f, 0.23f, 0.24f}, 0.12f);
    case SpawnFloor: return Grid(at, {0.33f, 0.192f, 0.096f}, {0.55f, 0.32f, 0.16f}, 0.2f);
    case Stripe: return (at.X + at.Y) / 6 % 2 == 1 ? at.Ink({0.08f, 0.08f, 0.08f}, 0.2f) : at.Ink({0.85f, 0.68f, 0.12f}, 0.2f);
    case Door:
        // The yellow band is tested before the seam between the door's halves and so runs across
        // it.
        if (at.Y >= 12 && at.Y <= 14)
            return at.Ink({0.8f, 0.64f, 0.12f}, 0.15f);
        return at.X == 15 || at.X == 16 ? at.Ink({0.235f, 0.25f, 0.26f}, 0.1f) : at.Ink({0.47f, 0.5f, 0.52f}, 0.16f);
    case ChamberFloor:
        // The striped edge is what this square leaves over, three dots on each side.
        if (at.In(3, 3, 28, 28))
            return at.Ink({0.3f, 0.3f, 0.31f}, 0.25f);
        return (at.X + at.Y) / 4 % 2 == 1 ? at.Ink({0.9f, 0.88f, 0.84f}, 0.1f) : at.Ink({0.75f, 0.15f, 0.12f}, 0.2f);
    case LiftFloor: return at.Y % 4 > 1 ? at.Ink({0.3f, 0.32f, 0.33f}, 0.12f) : at.Ink({0.42f, 0.45f, 0.46f}, 0.12f);
    case Gate:
        // Slanted stripes at the foot and the top only. Dots there that miss a yellow stripe fall
        // through to the ordinary plates.
        if ((at.Y < 6 || at.Y >= 26) && (at.X + 2 * at.Y) / 8 % 2 == 0)
            return at.Ink({0.85f, 0.68f, 0.12f}, 0.15f);
        return at.Y % 8 != 0 ? at.Ink({0.33f, 0.35f, 0.37f}, 0.15f) : at.Ink({0.198f, 0.21f, 0.222f}, 0.1f);

    case Desk: return at.Y % 6 == 0 ? at.Ink({0.315f, 0.225f, 0.15f}, 0.1f) : at.Ink({0.42f, 0.3f, 0.2f}, 0.25f);
    case Cabinet:
        // Lines at 0, 10, 20 and 30 part three drawers, and the handles at 5, 15 and 25 sit in the
        // middle of each.
        if (at.Y % 10 == 0 || at.X == 0 || at.X == 31)
            return at.Ink({0.216f, 0.252f, 0.228f}, 0.1f);
        if (at.Y % 10 == 5 && at.X >= 13 && at.X <= 18)
            return at.Ink({0.75f, 0.75f, 0.72f}, 0.1f);
        return at.Ink({0.36f, 0.42f, 0.38f}, 0.15f);
    case Bunk: return at.Y > 24 ? at.Ink({0.85f, 0.84f, 0.8f}, 0.12f) : at.Ink({0.62f, 0.38f, 0.18f}, 0.2f);
    case Panel: return at.Border(2) ? at.Ink({0.8f, 0.64f, 0.12f}, 0.1f) : at.Ink({0.2f, 0.22f, 0.24f}, 0.15f);
    case Ooze: return at.Patch(3, 3, 77) > 0.8f ? at.Ink({0.12f, 0.1f, 0.08f}, 0.2f) : at.Ink({0.05f, 0.045f, 0.04f}, 0.4f);
    case Rot:
    {
        const float r = at.Patch(4, 4, 91);
        return r > 0.7f    ? at.Ink({0.08f, 0.07f, 0.06f}, 0.3f)
               : r < 0.15f ? at.Ink({0.23f, 0.26f, 0.16f}, 0.25f)
                           : at.Ink({0.2f, 0.16f, 0.12f}, 0.35f);
    }
    case Shelf: return ShelfAt(at);
    case StoreFloor:
        // Lines on two sides are enough, since the next tile brings the line for the other two.
        if (at.X == 0 || at.Y == 0)
            return at.Ink({0.4368f, 0.4368f, 0.4212f}, 0.08f);
        return at.Ink({0.56f, 0.56f, 0.54f}, 0.1f);
    case StoreWall: return at.Y < 3 ? at.Ink({0.3f, 0.3f, 0.32f}, 0.15f) : at.Ink({0.78f, 0.77f, 0.74f}, 0.08f);
    case Wardrobe:
        if (at.X == 15 || at.X == 16)
            return at.Ink({0.451f, 0.396f, 0.308f}, 0.1f);
        if ((at.X == 12 || at.X == 19) && at.Y >= 13 && at.Y <= 17)
            return at.Ink({0.18f, 0.18f, 0.2f}, 0.1f);
        return at.Y % 11 == 0 ? at.Ink({0.738f, 0.648f, 0.504f}, 0.1f) : at.Ink({0.82f, 0.72f, 0.56f}, 0.12f);
    case Sofa: return at.Y == 16 || at.X % 16 == 0 ? at.Ink({0.252f, 0.294f, 0.35f}, 0.1f) : at.Ink({0.36f, 0.42f, 0.5f}, 0.2f);

    case ForestFloor:
    {
        if (Noise(at.X, at.Y, 212) > 0.93f)
            return at.Ink({0.36f, 0.27f, 0.17f}, 0.2f);
        const float r = at.Patch(4, 4, 211);
        return at.Ink(r > 0.6f    ? Color(0.16f, 0.22f, 0.14f)
                      : r < 0.25f ? Color(0.2f, 0.18f, 0.13f)
                                  : Color(0.17f, 0.2f, 0.15f),
                      0.35f);
    }
    case Trail:
        if (Noise(at.X, at.Y, 221) > 0.9f)
            return at.Ink({0.55f, 0.53f, 0.5f}, 0.15f);
        return at.X >= 3 && at.X <= 28 ? at.Ink({0.43f, 0.38f, 0.3f}, 0.25f) : at.Ink({0.3225f, 0.285f, 0.225f}, 0.25f);
    case Bark:
        // Grooves five dots apart, moved sideways anew every five rows. The noise is asked with 0
        // instead of X so that a whole row moves together; otherwise the grooves would fall apart
        // into specks.
        return (at.X + static_cast<int>(3.0f * Noise(0, at.Y / 5, 231))) % 5 == 0 ? at.Ink({0.132f, 0.102f, 0.078f}, 0.15f)
                                                                                  : at.Ink({0.22f, 0.17f, 0.13f}, 0.3f);
    case Leaves:
    {
        const float r = at.Patch(2, 2, 241);
        return at.Ink(r > 0.7f   ? Color(0.18f, 0.28f, 0.2f)
                      : r < 0.2f ? Color(0.06f, 0.1f, 0.08f)
                                 : Color(0.11f, 0.18f, 0.13f),
                      0.3f);
    }

    case RustWall: return PlateRust(at);
    case SafetyFloor: return SafetyFloorAt(at);
    case RustCeiling:
        if (at.X % 16 == 0)
            return at.Ink({0.085f, 0.08f, 0.075f}, 0.1f);
        return at.Patch(4, 2, 271) > 0.74f ? at.Ink({0.29f, 0.16f, 0.09f}, 0.25f) : at.Ink({0.17f, 0.16f, 0.15f}, 0.2f);
    case CabinetGreen:
        if (at.Border(2))
            return at.Ink({0.1674f, 0.2356f, 0.1612f}, 0.1f);
        return at.Patch(2, 2, 281) > 0.9f ? at.Ink({0.33f, 0.31f, 0.29f}, 0.2f) : at.Ink({0.27f, 0.38f, 0.26f}, 0.12f);
    case Pipe:
        if (at.X % 16 == 0)
            return at.Ink({0.24f, 0.252f, 0.258f}, 0.1f);
        return Noise(at.X, at.Y, 291) > 0.9f ? at.Ink({0.62f, 0.66f, 0.68f}, 0.1f) : at.Ink({0.4f, 0.42f, 0.43f}, 0.18f);

    case Grass:
        // Halving Y gives two dots above each other the same noise, so the light specks become
        // short blades.
        if (Noise(at.X, at.Y / 2, 301) > 0.86f)
            return at.Ink(0x52703A, 0.25f);
        return Blotched(at, 0x33502A, 0x2A4424, 0x3E5C30, 302, 3);
    case Asphalt: return Flecked(at, 0x34363A, 0x4A4C50, 311, 0.1f, 0.2f);
    case RoadLineX:
        // Worn spots in the line fall through to the asphalt. That call has the same numbers as
        // `Asphalt` and `RoadLineZ`, and they have to be changed together or the tiles no longer
        // match.
        if (at.Y >= 14 && at.Y <= 17 && at.Patch(3, 3, 313) > 0.12f)
            return at.Ink(0xC8C0A0, 0.2f);
        return Flecked(at, 0x34363A, 0x4A4C50, 311, 0.1f, 0.2f);
    case RoadLineZ:
        if (at.X >= 14 && at.X <= 17 && at.Patch(3, 3, 313) > 0.12f)
            return at.Ink(0xC8C0A0, 0.2f);
        return Flecked(at, 0x34363A, 0x4A4C50, 311, 0.1f, 0.2f);
    case Planks: return Planked(at, 0x7A6248, 0x64503A, 321);
    case Plaster:
        if (at.Y < 2)
            return at.Ink(0x6E685C, 0.2f);
        return at.Patch(5, 4, 331) > 0.86f ? at.Ink(0xA89C86, 0.12f) : at.Ink(0xBDB29C, 0.1f);
    case RoofTiles: return RoofTilesAt(at);
    case Water: return WaterAt(at);
    case Fence:
        // The rails come before the gaps and so run unbroken across them. Above row 29 the pales
        // lose their last two columns, which narrows their tops.
        if ((at.Y >= 8 && at.Y <= 10) || (at.Y >= 22 && at.Y <= 24))
            return at.Ink({0.336f, 0.304f, 0.256f}, 0.15f);
        if (at.X % 8 < 2 || (at.Y > 29 && at.X % 8 > 5))
            return at.Ink({0.12f, 0.12f, 0.11f}, 0.1f);
        return at.Ink({0.42f, 0.38f, 0.32f}, 0.2f);
    case Hay:
        if (at.Y % 16 == 7)
            return at.Ink(0x6E4A2A, 0.15f);
        if (at.Patch(1, 3, 343) > 0.72f)
            return at.Ink(0xC8A452, 0.2f);
        if (at.Patch(2, 2, 344) < 0.2f)
            return at.Ink(0x7E6430, 0.2f);
        return at.Ink(0xA6863E, 0.25f);
    case WoodDoor: return WoodDoorAt(at);
    case Olive:
        if (at.X == 0 || at.Y == 0 || at.Y == 16)
            return at.Ink({0.162f, 0.18f, 0.114f}, 0.1f);
        return at.Patch(2, 2, 371) > 0.93f ? at.Ink({0.4f, 0.4f, 0.37f}, 0.15f) : at.Ink({0.27f, 0.3f, 0.19f}, 0.14f);
    case Window: return WindowAt(at);
    case Furrows:
        if (at.Y % 8 < 3)
            return at.Ink({0.1365f, 0.1105f, 0.078f}, 0.2f);
        return Noise(at.X, at.Y, 381) > 0.9f ? at.Ink({0.42f, 0.38f, 0.22f}, 0.2f) : at.Ink({0.21f, 0.17f, 0.12f}, 0.28f);

    case Frost:
    {
        const float r = at.Patch(3, 3, 391);
        if (Noise(at.X, at.Y, 392) > 0.93f)
            return at.Ink(0xFFFFFF, 0.04f);
        return at.Ink(r > 0.6f ? 0xC6DCE8u : r < 0.25f ? 0x94B2C4u : 0xB0CAD8u, 0.12f);
    }
    case Mist: return at.Ink(at.Patch(4, 3, 393) > 0.5f ? 0xF2F6FA : 0xDCE6EE, 0.05f);
    case Mirror: return Glass(at, 0x7E929E, 0xC4D4DC);
    case MirrorCracked: return OnCrack(at) ? at.Ink(0x1A2026, 0.2f) : Glass(at, 0x5A6A74, 0x8A9AA4);
    // Every third row is a brushed line, laid over the same streaks that the mirrors have.
    case Steel: return at.Y % 3 == 0 ? at.Ink(0x98A2AA, 0.06f) : Glass(at, 0x86909A, 0xB4BEC6);
    case SteelScratched:
        // Two sets of scratches at right angles to each other: one falls a dot for every three
        // across, the other climbs three for every one.
        if ((at.X + 3 * at.Y) % 17 == 0 || (3 * at.X - at.Y + 96) % 23 == 0)
            return at.Ink(0x3A4046, 0.2f);
        return at.Ink(at.Patch(4, 4, 395) > 0.6f ? 0x5E666Eu : 0x6E767Eu, 0.2f);
    case MirrorFrame: return at.Ink({0.16f, 0.13f, 0.12f}, 0.18f);
    // A surface without a case here comes out as plain light grey, not as an error.
    default: return at.Ink({0.62f, 0.62f, 0.6f}, 0.2f);
    }
}

}
