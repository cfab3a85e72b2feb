/*
 * Paints the faces of built blocks one pixel at a time: a painter takes a Pixel, tests its column
 * and row against shapes in a 16 by 16 grid and returns the colour of the first shape that fits,
 * so the order of the tests decides what lies on top. Row 15 is the upper edge of a side face. The
 * two furnace fronts share InMouth and FurnaceBody, and laid stone goes through Laid, which swaps
 * the cobble for bricks in two realms. The point lists are filled during static initialisation and
 * only read afterwards.
 */
#include "games/gloamforge/blocks/atlas/Painters.h"

namespace Zuvo::Games::Gloamforge::Painters
{

namespace
{

Color BeaconStone(const Pixel& at, int seed)
{
    return at.Vary(0x3A3C48_rgb, 0.08f, 0x30323C_rgb, 0x444654_rgb, seed);
}

}

/// A cut star glows in the frame.
Color BeaconSide(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    const bool upright = (x == 7 || x == 8) && y >= 4 && y <= 11;
    const bool level = x >= 6 && x <= 9 && (y == 7 || y == 8);
    const bool slanted = x >= 5 && x <= 10 && (x == y || x + y == 15);
    if (upright || level || slanted)
        return 0x4FB3C9_rgb;
    return at.OnBorder() ? 0x24252E_rgb : BeaconStone(at, 3 * x + y);
}

Color BeaconTop(const Pixel& at)
{
    return ByLevel(at.ToCenter(), 3.2f, 4.2f, 0x4FB3C9_rgb, 0x24252E_rgb, BeaconStone(at, at.X + 3 * at.Y));
}

namespace
{

const std::vector<Vec2> CobbleCenters = SpreadPoints(71, 10, 4.1f);
const std::vector<Vec2> TuftCenters = SpreadPoints(29, 14, 3.4f);

/// Round stones in dark mortar.
Color Cobble(const Pixel& at, const Growth& stone)
{
    const Palette& land = at.Land;
    if (stone.Gap() < 1.0f)
        return land.StoneDark * 0.6f;
    Color tone = ByLevel(Hash(stone.Index, 5), 0.33f, 0.66f, Lerp(land.Stone, land.StoneDark, 0.5f), land.Stone,
                         Lerp(land.Stone, land.StoneLight, 0.5f));
    const float shade = stone.Shade();
    // Both weights are zero at a shade of 0.62, so the light and dark sides join without a step.
    // Shade 0.82 mixes in 0.4 of the light tone, shade 0.42 only 0.26 of the dark one.
    tone = shade > 0.62f ? Lerp(tone, land.StoneLight * 1.12f, (shade - 0.62f) * 2.0f)
                         : Lerp(tone, land.StoneDark * 0.72f, (0.62f - shade) * 1.3f);
    return at.Grain(tone, land.StoneDark, land.StoneLight, 0.25f);
}

}

Color Laid(const Pixel& at)
{
    if (at.Land.Has(Look::EmberDeep))
        return EmberBrick(at);
    if (at.Land.Has(Look::FarIsles))
        return MoonBrick(at);
    return Cobble(at, Nearest(CobbleCenters, at.X, at.Y));
}

/// Moss grows in the joints first, then on the stones' upper halves.
Color MossyCobble(const Pixel& at)
{
    if (at.Land.Has(Look::EmberDeep))
        return CrackedEmberBrick(at);
    if (at.Land.Has(Look::FarIsles))
        return CrackedMoonBrick(at);
    const Growth stone = Nearest(CobbleCenters, at.X, at.Y);
    const Color bare = Cobble(at, stone) * 0.9f;
    const bool joint = stone.Gap() < 1.0f;
    // The hash goes by stone, so a whole stone is more or less overgrown. With clouds 0.6 and hash
    // 0.6 growth is 0.39 + 0.27 = 0.66, enough for joints (0.42) and upper halves (0.6) but not
    // for the rest (0.78).
    const float growth = Clouds(at.X, at.Y, 4, 83) * 0.65f + Hash(stone.Index, 41) * 0.45f;
    if (growth < (joint ? 0.42f : stone.Offset.y > 0.5f ? 0.6f : 0.78f))
        return bare;
    const Color moss = ByLevel(Hash(5 * at.X + 2, 7 * at.Y + 9), 0.28f, 0.72f, Inks::MossDark, Inks::Moss, Inks::MossLight);
    return joint ? moss * 0.72f : Lerp(bare, moss, 0.8f);
}

/// Nine fields, with a saw's trace in one and a whetstone in another.
Color TableTop(const Pixel& at)
{
    // The names bind by position, so Pixel's fields must stay in the order land, column, row and
    // one more.
    const auto& [land, x, y, _] = at;
    if (at.OnBorder())
        return land.PlanksSeam * 0.8f;
    if (x == 5 || x == 10 || y == 5 || y == 10)
        return land.PlanksSeam;
    if (x <= 4 && y == x + 10)
        return 0x5E4026_rgb;
    if ((x == 12 || x == 13) && (y == 2 || y == 3))
        return x == 12 && y == 3 ? land.StoneLight : land.Stone;
    return at.Vary(land.Planks * 1.04f, 0.07f, land.Planks * 0.92f, land.Planks * 1.08f, 7 * x + y);
}

namespace
{

/// What hangs between the table's legs.
std::optional<Color> Tool(const Palette& land, int x, int y)
{
    const bool sawHandle = (x == 7 || x == 8) && y >= 8 && y <= 10;
    if (sawHandle)
        return x == 8 && y == 9 ? land.PlanksSeam * 0.6f : 0x5E3E22_rgb;
    // The outer ends are left open because TableSide has painted the legs before it asks for a
    // tool, so the blade really begins at x 2 and the hammer's head ends at x 13.
    if (x <= 6 && y >= 6 && y <= 9)
        return x == 2 || y == 9 ? 0x6C7076_rgb : 0xA9ADB3_rgb;
    const bool tooth = y == 5 && x % 2 == 0 && x < 7;
    if (tooth)
        return 0x6C7076_rgb;
    if (x >= 9 && (y == 10 || y == 11))
        return y == 11 ? 0x9A9EA4_rgb : 0x70747A_rgb;
    const bool hammerHandle = x == 11 && y >= 2 && y <= 9;
    return hammerHandle ? std::optional(0x5E3E22_rgb) : std::nullopt;
}

}

Color TableSide(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    switch (y)
    {
    case 15: return Lerp(land.Planks, White, 0.12f);
    case 14: return at.Vary(land.Planks * 0.92f, 0.06f, land.Planks * 0.85f, land.Planks, 3 * x + y);
    case 13: return land.PlanksSeam * 0.75f;
    }
    if (x < 2 || x > 13)
        return at.Vary(Lerp(land.Planks, land.PlanksSeam, 0.55f), 0.05f, land.PlanksSeam, land.Planks * 0.8f, x + 5 * y);
    if (const std::optional<Color> tool = Tool(land, x, y))
        return *tool;
    return y % 4 == 0 ? land.PlanksSeam : at.Vary(land.Planks, 0.08f, 0.9f, 1.1f, x + 7 * y);
}

namespace
{

bool InMouth(int x, int y)
{
    return x >= 5 && x <= 10 && y >= 2 && y <= 6;
}

Color Fire(int x, int y)
{
    if (y == 2)
        return Hash(x, 2) > 0.3f ? 0xFF7A22_rgb : 0x3A1A0E_rgb;
    // The flame's tip lies in row 4, 5 or 6, fixed for each column. With tip 6 the rows from 3 up
    // are pale, yellow, orange and red; with tip 4 row 3 is orange, as that test comes before the
    // pale one.
    const int tip = static_cast<int>(Hash(x, 13) * 2.99f) + 4;
    if (y >= tip)
        return y > tip ? 0x24120C_rgb : 0xD24A1E_rgb;
    return y == tip - 1 ? 0xFF8C2A_rgb : y == 3 ? 0xFFF0B0_rgb : 0xFFC64E_rgb;
}

// Also fills the area of the mouth with the frame's colour, so callers must handle InMouth first.
Color FurnaceBody(const Pixel& at, const Color& vent)
{
    const auto& [land, x, y, _] = at;
    if (x >= 4 && x <= 11 && y >= 2 && y <= 7)
        return land.StoneDark * 0.45f;
    if (x >= 3 && x <= 12 && (y == 8 || y == 9))
        return y == 9 ? land.StoneLight : land.Stone;
    if (x >= 6 && x <= 9 && (y == 11 || y == 12))
        return vent;
    return at.OnBorder() ? land.StoneDark * 0.8f : Laid(at);
}

}

Color Furnace(const Pixel& at)
{
    if (InMouth(at.X, at.Y))
        return at.Y == 2 ? 0x3A3836_rgb : 0x121214_rgb;
    return FurnaceBody(at, 0x1C1C20_rgb);
}

/// The fire darkens the front and warms what is near its mouth.
Color FurnaceLit(const Pixel& at)
{
    if (InMouth(at.X, at.Y))
        return Fire(at.X, at.Y);
    // Distance from the frame round the mouth, columns 4 to 11 and rows 2 to 7, and zero within
    // it. Column 14, row 11 is 3 across and 4 up, hence 5 away, where the glow just ends.
    const Vec2 away(std::max(std::abs(static_cast<float>(at.X) - 7.5f) - 3.5f, 0.0f),
                    std::max(std::abs(static_cast<float>(at.Y) - 4.5f) - 2.5f, 0.0f));
    return Lerp(FurnaceBody(at, 0x3A2216_rgb) * 0.58f, 0xE07A3C_rgb * 0.85f, Clamp01(1.0f - glm::length(away) / 5.0f) * 0.35f);
}

Color FurnaceTop(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    if (at.OnBorder())
        return land.StoneDark * 0.78f;
    if (x == 1 || y == 14)
        return land.StoneLight;
    if (x == 14 || y == 1)
        return land.StoneDark;
    return at.Vary(Lerp(land.Stone, land.StoneLight, 0.3f), 0.05f, land.Stone, land.StoneLight, 3 * x + 5 * y);
}

namespace
{

/// Soft tufts, woven across.
Color Woven(int x, int y, const Color& base, const Color& dark, const Color& light)
{
    const Growth tuft = Nearest(TuftCenters, x, y);
    const float shade = tuft.Shade();
    Color wool = Lerp(base, shade > 0.6f ? light : dark, std::abs(shade - 0.6f) * 0.9f);
    if (tuft.Gap() < 0.8f)
        wool = Lerp(wool, dark, 0.35f);
    // A step of 3 pi / 8 per pixel makes three full waves over 16 pixels, so this term fits when
    // the texture repeats.
    const float ripple = std::sin(static_cast<float>(x + y) * (3.0f * Pi / 8.0f) + 4.0f * Clouds(x, y, 4, 17));
    wool = Lerp(wool, ripple > 0.0f ? light : dark, std::abs(ripple) * 0.3f);
    const bool fibre = Hash(7 * x + 3, 11 * y + 5) < 0.05f;
    return fibre ? Lerp(wool, dark, 0.5f) : wool;
}

}

Color Wool(const Pixel& at)
{
    return Woven(at.X, at.Y, 0xE4E4DE_rgb, 0xC4C4BC_rgb, 0xF6F6F2_rgb);
}

Color BedBlanket(const Pixel& at)
{
    // Seams on columns and rows 7 and 15 leave squares of seven pixels, which carry on across
    // block edges.
    const bool seam = at.X % 8 == 7 || at.Y % 8 == 7;
    return seam ? 0x7E1A1E_rgb : Woven(at.X, at.Y, 0xB0302E_rgb, 0x8C2024_rgb, 0xC84442_rgb);
}

}
