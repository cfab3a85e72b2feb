/*
 * Picks the colour of one pixel at a time for cages, chests, pumpkins and TNT. Shared helpers
 * decide the shapes, such as bars, corners, face holes and stick ends, and the painters add the
 * state: lit or unlit, open or closed, burning or not. Tests run from the topmost detail down to
 * the bare material and return at the first match, so their order is what lets one part cover
 * another. Nothing is stored between calls.
 */
#include <array>
#include <string_view>

#include "games/gloamforge/blocks/atlas/Painters.h"

namespace Zuvo::Games::Gloamforge::Painters
{

using namespace Inks;

namespace
{

bool OnBar(int v)
{
    // Four bars leave three openings of four pixels each: 1 to 4, 6 to 9 and 11 to 14.
    return v == 0 || v == 5 || v == 10 || v == 15;
}

/// An iron frame around a grid of 3 × 3.
Color CageBar(int x, int y)
{
    // Expects a pixel on a bar. The outer frame is settled first, so the bright crossings below
    // are just the four inner ones.
    if (x == 0 || y == 15)
        return 0x6A707A_rgb;
    if (x == 15 || y == 0)
        return 0x2E3238_rgb;
    if (OnBar(x) && OnBar(y))
        return 0x8C939E_rgb;
    return Hash(3 * x + 1, 5 * y + 2) > 0.8f ? 0x5A606A_rgb : 0x464A52_rgb;
}

/// Below a bar, or right of one.
bool InBarShadow(int x, int y)
{
    return y == 4 || y == 9 || y == 14 || x == 1 || x == 6 || x == 11;
}

}

Color Cage(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    if (OnBar(x) || OnBar(y))
        return CageBar(x, y) * 0.55f;
    // Warmth falls from the centre to nothing at 8.6 pixels, then is varied by clouds and cut by
    // the bars' shadow. At a distance of 4.3 with clouds of 0.5 it is 0.5 * 0.97 = 0.485, a bright
    // pixel; in shadow it drops to 0.388, a dark red one.
    const float heat = Clamp01(1.0f - at.ToCenter() / 8.6f) * (0.72f + 0.5f * Clouds(x, y, 4, 97)) * (InBarShadow(x, y) ? 0.8f : 1.0f);
    // The limit lies a little below that of the bright core, so sparks also stray into the red
    // around it.
    if (heat > 0.4f && Hash(13 * x + 3, 7 * y + 1) > 0.93f)
        return 0xFF9A7A_rgb;
    if (heat > 0.47f)
        return ByLevel(heat, 0.64f, 0.82f, 0xD42A4C_rgb, 0xFF5A74_rgb, 0xFFD4DA_rgb);
    return heat > 0.31f ? 0x8C1636_rgb : heat > 0.16f ? 0x4C0C22_rgb : 0x1E0610_rgb;
}

Color CageAsleep(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    if (OnBar(x) || OnBar(y))
        return CageBar(x, y);
    Color inside = Lerp(0x121016_rgb, 0x2E2832_rgb, Clamp01(1.0f - at.ToCenter() * 0.125f) * 0.6f);
    if (Hash(11 * x + 4, 13 * y + 7) > 0.9f)
        inside = inside * 1.35f;
    return InBarShadow(x, y) ? inside * 0.75f : inside;
}

namespace
{

constexpr Color Gap = 0x080504_rgb, GapEdge = 0x2A180C_rgb;

std::optional<Color> ChestCorner(int x, int y)
{
    // Plates of 2 × 2 just inside the border. No value means that the caller goes on to paint what
    // lies there.
    const auto isCorner = [](int v) { return v == 1 || v == 2 || v == 13 || v == 14; };
    if (!isCorner(x) || !isCorner(y))
        return std::nullopt;
    // The upper left pixel of each plate catches the light.
    return (x == 1 || x == 13) && (y == 2 || y == 14) ? IronLight : Iron;
}

Color ChestLock(int x, int y)
{
    // Works only within x 6 to 9 and y 6 to 11, which the caller checks; the rim takes the
    // outermost pixels and leaves a 2 × 4 plate for slot and glint.
    if (x == 6 || x == 9 || y == 6 || y == 11)
        return IronDark;
    return y == 8 ? 0x141518_rgb : x == 7 && y == 10 ? IronLight : Iron;
}

}

Color ChestSide(const Pixel& at, bool open)
{
    const int x = at.X, y = at.Y;
    const float light = open ? 0.7f : 1.0f;
    if (at.OnBorder())
        return ChestEdge * light;
    if (const std::optional<Color> corner = ChestCorner(x, y))
        return *corner * light;
    // The hanging latch shares row 10 with the gap, so it must come first to hang in front of it.
    const bool latch = open && (x == 7 || x == 8) && y >= 10 && y <= 12;
    if (latch)
        return (y == 12 ? IronLight : Iron) * 0.75f;
    if (open && y >= 8 && y <= 10)
        return y == 8 ? GapEdge : Gap;
    // Tested before the bands and the seam at y = 9, which would otherwise run across the lock.
    if (!open && x >= 6 && x <= 9 && y >= 6 && y <= 11)
        return ChestLock(x, y);
    if (y == 4 || y == 12)
        return ChestWoodDark * (0.9f * light);
    if (!open && y == 9)
        return 0x22140A_rgb;
    return at.Vary(ChestWood, 0.08f, ChestWoodDark, ChestWoodLight, 3 * x + 5 * y) * light;
}

Color ChestLid(const Pixel& at, bool open)
{
    const int x = at.X, y = at.Y;
    const float light = open ? 0.66f : 1.0f;
    if (at.OnBorder())
        return ChestEdge * light;
    // Comes before the corners because both claim rows 1 and 2: an open lid loses its lower two
    // plates to the gap. Row 0 is already taken by the border.
    if (open && y <= 2)
        return y == 2 ? GapEdge : Gap;
    if (const std::optional<Color> corner = ChestCorner(x, y))
        return *corner * light;
    if (y == 5 || y == 10)
        return ChestWoodDark * (0.85f * light);
    return at.Vary(ChestWood, 0.08f, ChestWoodDark, ChestWoodLight, 5 * x + 3 * y) * light;
}

Color PumpkinRind(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    // The groove wins over the random dark spots, so the ribs stay unbroken from top to bottom.
    Color rind = x % 4 == 0 ? RindGroove : Hash(7 * x + 5, 3 * y + 1) > 0.9f ? RindDark : x % 4 == 2 ? RindLight : Rind;
    rind = at.Grain(rind, RindDark, RindLight, 0.25f);
    const int toEdge = std::min(y, 15 - y);
    return rind * (toEdge == 0 ? 0.8f : toEdge == 1 ? 0.9f : 1.0f);
}

Color PumpkinCap(const Pixel& at, bool top)
{
    const Vec2 way = at.FromCenter();
    const float r = at.ToCenter(), aside = std::max(std::abs(way.x), std::abs(way.y));
    const bool stalk = top && aside < 1.6f;
    // Offsets from the centre are halves, so the stalk is 4 × 4 pixels: a 2 × 2 middle and a rim
    // that is light only at the upper left.
    if (stalk)
        return aside <= 1.0f ? 0x5E7A2E_rgb : way.x < 0.0f && way.y > 0.0f ? 0x86A046_rgb : 0x3E5222_rgb;
    const bool scar = !top && r < 1.2f;
    if (scar)
        return 0x6E4A1C_rgb;
    if (r < 3.0f)
        return RindGroove * 0.92f;
    // Scales the angle so that each rib is one unit long, eight around. The groove straddles the
    // whole numbers, hence both ends are tested: 45° gives 1, which wraps to 0 and is groove,
    // while 22.5° gives 0.5 and is rind.
    const float rib = Wrap(std::atan2(way.y, way.x) / (2.0f * Pi) * 8.0f, 1.0f);
    if (rib < 0.14f || rib > 0.86f)
        return RindGroove;
    return at.Grain(ByLevel(r, 4.5f, 6.8f, RindLight, Rind, RindDark), RindDark, RindLight, 0.25f);
}

namespace
{

/// The left half of a carved face, from row 12 down to 3.
constexpr std::string_view FaceRows[] = {
    "..##....",
    "..####..",
    "...####.",
    "....###.",
    ".......#",
    ".......#",
    "..#.....",
    "..###.##",
    "...####.",
    ".....##.",
};

bool FaceHole(int x, int y)
{
    // The range checks must stay in front of the lookup, because PumpkinFace asks about neighbours
    // at -1 and 16. Columns past the middle are mirrored: (12, 12) reads row 0, column 3, a hole.
    // Adding rows means changing 3 and 12 too.
    return x >= 0 && x <= 15 && y >= 3 && y <= 12 && FaceRows[12 - y][std::min(x, 15 - x)] == '#';
}

}

Color PumpkinFace(const Pixel& at, bool lit)
{
    const int x = at.X, y = at.Y;
    const bool above = FaceHole(x, y + 1), below = FaceHole(x, y - 1), left = FaceHole(x - 1, y), right = FaceHole(x + 1, y);
    if (FaceHole(x, y))
    {
        // Unlit, the topmost pixel of a hole shows the cut flesh and those under it are dark.
        if (!lit)
            return above ? 0x26120A_rgb : 0xB06A26_rgb;
        // Lit, the glow is hottest where all four neighbours are holes and orange along the upper
        // edge.
        return !above ? 0xFF9A2C_rgb : below && left && right ? 0xFFF0B0_rgb : 0xFFC64A_rgb;
    }
    const Color rind = PumpkinRind(at);
    if (!lit)
        return rind;
    return above || below || left || right ? Lerp(rind * 0.58f, 0xE8742A_rgb, 0.4f) : rind * 0.58f;
}

namespace
{

/// A paper band with a blast printed on it.
Color TntBand(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    const Vec2 way = glm::abs(at.FromCenter());
    const float aside = std::max(way.x, way.y);
    // Rays run along both axes and both diagonals, where one of the three values is near 0. They
    // reach 2.5 pixels from the centre, rows 5 to 10, which is the band's full height, so they are
    // tested before its edge rows.
    const bool ray = aside < 2.6f && std::min({way.x, way.y, std::abs(way.x - way.y)}) < 0.6f;
    if (aside < 1.1f || ray)
        return 0x1A1A1E_rgb;
    if (y == 5 || y == 10)
        return 0xC8C2B4_rgb;
    const bool dash = (y == 7 || y == 8) && ((x >= 1 && x <= 3) || (x >= 12 && x <= 14));
    return dash ? 0x2E2E32_rgb : at.Vary(TntPaper, 0.05f, 0xD8D2C4_rgb, 0xF6F2EA_rgb, 3 * x + y);
}

}

Color TntSide(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    if (y == 0 || y == 15)
        return TntRedDark;
    if (y >= 5 && y <= 10)
        return TntBand(at);
    // Sticks are four pixels wide, as in TntEnd, so the sides match the ends.
    return x % 4 == 3 ? TntRedDark : at.Vary(x % 4 == 0 ? TntRedLight : TntRed, 0.06f, 0.88f, 1.1f, 7 * x + y);
}

/// Sixteen sticks, seen from their ends.
Color TntEnd(const Pixel& at)
{
    const int a = at.X % 4, b = at.Y % 4;
    const bool besideX = a == 0 || a == 3, besideY = b == 0 || b == 3;
    // The corners of four neighbouring sticks meet here and form a dark 2 × 2 gap.
    if (besideX && besideY)
        return 0x4E100C_rgb;
    return besideX || besideY ? TntRedDark : a == 1 && b == 2 ? TntRedLight : TntRed;
}

Color TntFuse(const Pixel& at)
{
    // Covers only the four middle pixels, which TntEnd would paint as the gap between the central
    // sticks.
    if (at.ToCenter() >= 1.2f)
        return TntEnd(at);
    return at.X < 8 && at.Y > 7 ? 0x6A645C_rgb : 0x3A3632_rgb;
}

Color TntBurning(const Pixel& at)
{
    const float d = at.ToCenter();
    if (d < 2.0f)
        return d < 1.2f ? 0xFFF8D0_rgb : 0xFFC040_rgb;
    // Sparks are tested before the glow, so they also show inside it. Beyond them the sticks are
    // dimmed to let the fire stand out.
    if (d < 4.5f && Hash(7 * at.X + 1, 3 * at.Y + 5) > 0.82f)
        return 0xFF9A30_rgb;
    const Color end = TntEnd(at) * 0.55f;
    return d < 3.0f ? Lerp(end, 0xFF6A20_rgb, 0.55f) : end;
}

}
