/*
 * Colours the deep stones, crystals, dripping rock and a split log pixel by pixel. Layers, columns
 * and veins come from integer arithmetic on column and row, while hashes and clouds choose tones
 * and break the lines up. DeepslateSide, DeepslateTop and Calcite look at the realm first and hand
 * over to basalt or bone where it is EmberDeep. HeartBark and HeartAsleep both take their opening
 * from SeamWidth and their bark from LogSide, so the two states match in outline.
 */
#include "games/gloamforge/blocks/atlas/Painters.h"

namespace Zuvo::Games::Gloamforge::Painters
{

using namespace Inks;

namespace
{

const std::vector<Vec2> GrainCells = SpreadPoints(131, 18, 3.1f);
const std::vector<Vec2> BasaltCells = SpreadPoints(331, 7, 4.8f);

/// Columns side by side, shifted every four rows.
Color BasaltSide(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    const int shift = static_cast<int>(Hash(y / 4, 325) * 2.99f);
    // Adding 15 moves the pattern by one pixel and keeps the sum positive, so % 16 wraps it round
    // the block. Without a shift the grooves lie at x 1, 5, 9 and 13.
    const int place = (x + shift + 15) % 16, column = place / 4;
    if (place % 4 == 0)
        return BasaltDark * 0.78f;
    Color tone = ByLevel(Hash(column, 321), 0.33f, 0.66f, BasaltDark, Basalt, BasaltLight);
    if (place % 4 == 1)
        tone = tone * 1.1f;
    // The factor 5 staggers the cracks: column 0 may crack in rows 0 and 8, column 1 in rows 3 and
    // 11.
    const bool crack = (y + 5 * column) % 8 == 0 && Hash(column, y + 323) > 0.4f;
    return at.Vary(crack ? BasaltDark * 0.85f : tone, 0.06f, 0.9f, 1.06f, x + 7 * y);
}

Color BasaltTop(const Pixel& at)
{
    const Growth column = Nearest(BasaltCells, at.X, at.Y);
    if (column.Gap() < 0.9f)
        return BasaltDark * 0.7f;
    const Color tone = ByLevel(Hash(column.Index, 333), 0.3f, 0.62f, BasaltDark, Basalt, BasaltLight);
    return at.Vary(column.Gap() < 1.9f ? tone * 0.88f : tone, 0.06f, 0.9f, 1.06f, 3 * at.X + 5 * at.Y);
}

}

/// Layers four pixels high that wobble from column to column, each with a broken dark line below.
Color DeepslateSide(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    if (land.Has(Look::EmberDeep))
        return BasaltSide(at);
    constexpr float Layers[] = {1.12f, 0.84f, 1.0f, 0.9f};
    const int wobble = static_cast<int>(Clouds(x, 0, 4, 113) * 2.99f) - 1;
    // The 16 is needed for y 0 with wobble -1: the row becomes 15, the top line of layer 3, where
    // a plain -1 would stay negative and fit no line.
    const int row = (y + wobble + 16) % 16, layer = row / 4, line = row % 4;
    Color stone = DeepStone * Layers[layer];
    if (line == 3)
        stone = stone * 1.08f;
    else if (line == 0 && Hash(5 * layer + x / 2, 119) > 0.35f)
        stone = DeepStoneDark * 0.8f;
    return Lerp(at.Vary(stone, 0.06f, 0.9f, 1.08f, 7 * x + y), land.Stone, 0.12f);
}

Color DeepslateTop(const Pixel& at)
{
    if (at.Land.Has(Look::EmberDeep))
        return BasaltTop(at);
    const Growth grain = Nearest(GrainCells, at.X, at.Y);
    const Color stone = grain.Gap() < 0.8f ? DeepStoneDark * 0.8f
                                           : ByLevel(Hash(grain.Index, 137), 0.33f, 0.66f, DeepStoneDark, DeepStone, DeepStoneLight);
    // The same share of the realm's stone as on the sides, so top and side keep one tint.
    return Lerp(at.Vary(stone, 0.06f, 0.9f, 1.08f, 3 * at.X + 5 * at.Y), at.Land.Stone, 0.12f);
}

/// Chalk with thin grey veins; the ember realm has old bones there.
Color Calcite(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    if (at.Land.Has(Look::EmberDeep))
        return BoneBlock(at);
    const int bend = static_cast<int>(Clouds(x, y, 8, 167) * 5.0f);
    if ((x + 2 * y + bend) % 13 == 0 && Hash(x / 4, y / 4 + 31) > 0.45f)
        return ChalkVein;
    if (Hash(7 * x + 3, 13 * y + 5) > 0.94f)
        return ChalkDark * 0.95f;
    const Color chalk = ByLevel(Clouds(x, y, 4, 163), 0.36f, 0.62f, ChalkDark, Chalk, ChalkLight);
    return at.Vary(chalk, 0.05f, chalk * 0.96f, ChalkLight, 5 * x + 3 * y);
}

/// Fibres with growth rings and stains.
Color BoneBlock(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    if (Hash(7 * x + 1, 5 * y + 3) > 0.98f)
        return BoneDark;
    Color bone = x % 4 == 2 ? BoneLight : x % 4 == 0 ? Lerp(Bone, BoneDark, 0.55f) : Bone;
    const int bend = static_cast<int>(Clouds(x, 0, 4, 343) * 2.99f);
    if ((y + bend) % 8 == 0)
        bone = Lerp(bone, BoneDark, 0.35f);
    if (Clouds(x, y, 8, 341) < 0.32f)
        bone = Lerp(bone, BoneYellow, 0.35f);
    return at.Vary(bone, 0.05f, 0.96f, 1.03f, 3 * x + y);
}

/// Facets between bright and dark slanted edges.
Color Amethyst(const Pixel& at)
{
    const int x = at.X, y = at.Y, rising = (x + y) % 8, falling = (x - y + 16) % 8;
    if (rising == 0)
        return VioletLight * 0.86f;
    if (falling == 0)
        return VioletDark;
    if (Hash(11 * x + 5, 7 * y + 3) > 0.965f)
        return VioletGlint;
    // Dividing by 8 and taking the parity gives four kinds of facet that repeat after 16 pixels,
    // so they carry on across block edges. Adding 16 keeps x - y from going negative.
    const float facet = Hash((x + y) / 8 % 2 + 171, (x - y + 16) / 8 % 2 + 173);
    Color tone = ByLevel(facet, 0.33f, 0.66f, Lerp(Violet, VioletDark, 0.45f), Violet, Lerp(Violet, VioletLight, 0.35f));
    if (rising <= 2)
        tone = Lerp(tone, VioletLight, 0.3f);
    else if (falling <= 2)
        tone = Lerp(tone, VioletDark, 0.3f);
    return tone * 0.9f;
}

Color IcicleStone(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    if (land.Has(Look::Snow) && Hash(3 * x + 5, 7 * y + 1) > 0.9f)
        return White;
    const bool light = x % 3 == 1 && Hash(x, y / 3 + 211) > 0.5f;
    return at.Vary(x % 3 == 0 ? land.DripDark : light ? land.DripLight : land.Drip, 0.08f, 0.9f, 1.08f, 7 * x + y);
}

namespace
{

/// Bark that has split open: half the width of the seam in this row.
float SeamWidth(int y)
{
    // Widest near the middle, at about 2.4. Rows 2 and 13 come to 0.30 and 0.597, just under the
    // 0.6 that both heart painters ask for, so the seam shows in rows 3 to 12.
    return y >= 2 && y <= 13 ? 2.4f * std::sin((static_cast<float>(y) - 1.5f) * Pi / 12.5f) : 0.0f;
}

}

/// Light breaks out of the seam and falls on the bark beside it.
Color HeartBark(const Pixel& at)
{
    const bool red = at.Land.Has(Look::FarIsles);
    const float width = SeamWidth(at.Y), aside = std::abs(at.FromCenter().x);
    const bool open = width > 0.6f;
    if (open && aside < width)
        return ByLevel(aside / width, 0.3f, 0.62f, red ? RedSeamHot : SeamHot, red ? RedSeamBright : SeamBright,
                       red ? RedSeamEdge : SeamEdge);
    // The light is 0.45 at the seam's edge and gone three pixels away. A row where the seam is
    // shut gets none, however near the middle.
    const float glow = open ? Clamp01(1.0f - (aside - width) / 3.0f) * 0.45f : 0.0f;
    return Lerp(LogSide(at) * 0.4f, red ? 0xA8202E_rgb : 0xC0602A_rgb, glow);
}

Color HeartAsleep(const Pixel& at)
{
    const float width = SeamWidth(at.Y), aside = std::abs(at.FromCenter().x);
    if (width <= 0.6f || aside >= width)
        return LogSide(at);
    return aside < width - 0.9f ? SeamShut : SeamShutEdge;
}

}
