/*
 * Picks the colour of one pixel at a time for moonstone, its bricks, crust, stalks, blooms, gate
 * stone, purple brick, rods, bars and a starry void. Apart from EchoBloom, the painters are chains
 * of early returns: the first match wins, so joints, frames and rare flecks are tested before the
 * base tone, and moving a test changes the picture. Scattered details come from hashing the
 * position with fixed numbers instead of drawing random ones. The only data the painters share are
 * two constant lists of points.
 */
#include "games/gloamforge/blocks/atlas/Painters.h"

namespace Zuvo::Games::Gloamforge::Painters
{

using namespace Inks;

namespace
{

// Nearest reports which of these points a pixel belongs to, and the painters hash that index for a
// plate's tone or a blossom's turn. New arguments therefore move the shapes and also deal the
// tones out anew.
const std::vector<Vec2> CrustPlates = SpreadPoints(419, 9, 4.6f);
const std::vector<Vec2> BloomClusters = SpreadPoints(437, 7, 5.4f);

}

Color Moonstone(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    const float rough = 0.6f * Clouds(x, y, 8, 401) + 0.4f * Clouds(x, y, 4, 403), odd = Hash(7 * x + 11, 13 * y + 5);
    const Color stone = ByLevel(rough, 0.36f, 0.62f, land.StoneDark, land.Stone, land.StoneLight);
    // One hash serves both ends: the top of its range gives flecks, strong above 0.962 and faint
    // below, the bottom gives dark pits. A pixel can't be both.
    if (odd > 0.935f)
        return Lerp(stone, land.Fleck, odd > 0.962f ? 0.75f : 0.4f);
    if (odd < 0.06f)
        return land.StoneDark * 0.88f;
    const int bend = static_cast<int>(6.0f * Clouds(x, y, 4, 407));
    // Without the bend, a crack moves three pixels sideways for each row: x + 3y = 17 holds at
    // (14, 1), (11, 2) and (8, 3). The second hash is shared by 4 × 4 cells and breaks the lines
    // into pieces. A period of 9 instead of 17 sets them closer in cracked lands.
    const bool crack = (x + 3 * y + bend) % (land.Has(Look::Cracked) ? 9 : 17) == 0 && Hash(x / 4 + 409, y / 4) > 0.5f;
    return crack ? land.StoneDark * 0.84f : at.Vary(stone, 0.06f, 0.94f, 1.04f, 3 * x + 7 * y);
}

namespace
{

/// Large bricks, one to a course of 8 pixels, the joint first.
struct MoonBrickPlace
{
    int Row, Line, Along;

    explicit MoonBrickPlace(const Pixel& at) : Row(at.Y / 8), Line(at.Y % 8), Along((at.X + 8 * Row) % 16) {}
    bool IsJoint() const { return Line == 0 || Along == 0; }
};

}

Color MoonBrick(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    const MoonBrickPlace brick(at);
    if (brick.IsJoint())
        return land.StoneDark * 0.7f;
    // A brick is as long as the face is wide, so the row alone identifies it, and both halves of
    // the wrapped brick get the same tone.
    Color tone = ByLevel(Hash(brick.Row, 451), 0.33f, 0.66f, Lerp(land.Stone, land.StoneDark, 0.5f), land.Stone, land.StoneLight);
    if (brick.Line == 7 || brick.Along == 1)
        tone = tone * 1.07f;
    else if (brick.Line == 1 || brick.Along == 15)
        tone = tone * 0.86f;
    if (Hash(5 * x + 453, 7 * y + 455) > 0.965f)
        return Lerp(tone, land.Fleck, 0.5f);
    return at.Vary(tone, 0.05f, 0.95f, 1.03f, 3 * x + 5 * y);
}

Color CrackedMoonBrick(const Pixel& at)
{
    const Palette& land = at.Land;
    const MoonBrickPlace brick(at);
    const Color whole = MoonBrick(at);
    if (brick.IsJoint())
        return whole;
    const float wear = Hash(brick.Row, 461);
    const int jog = brick.Line < 3 || brick.Line > 5 ? 0 : wear > 0.5f ? 1 : -1;
    // For a hash within 0..1 the crack starts at 4 to 11, and 7.99 keeps even a hash of 1 from
    // reaching 12. With the jog it spans 3 to 12, clear of the upright joint. A hash of 0.5 gives
    // 3 + 4 = 7, or 8 where the jog is 1.
    if (brick.Along == static_cast<int>(Hash(brick.Row, 463) * 7.99f) + 4 + jog)
        return land.StoneDark * 0.64f;
    const bool chipped = brick.Line == 7 && brick.Along <= 2 && wear < 0.4f;
    if (chipped)
        return land.StoneDark * 0.7f;
    return (Clouds(at.X, at.Y, 4, 467) > 0.72f ? Lerp(whole, land.Fleck, 0.25f) : whole) * 0.9f;
}

/// Plates with cracks between them.
Color CrustTop(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    const Growth plate = Nearest(CrustPlates, x, y);
    // Cracked lands use the higher limit, so their cracks cover the same pixels as elsewhere and
    // some more.
    if (plate.Gap() < (land.Has(Look::Cracked) ? 0.95f : 0.7f))
        return land.GrassDark * 0.88f;
    const Color tone = ByLevel(Hash(plate.Index, 413), 0.3f, 0.66f, Lerp(land.Grass, land.GrassDark, 0.5f), land.Grass, land.GrassLight);
    const float odd = Hash(5 * x + 3, 11 * y + 7);
    if (odd > 0.955f)
        return Lerp(tone, land.Fleck, 0.5f);
    if (odd < 0.07f && land.Has(Look::Specks))
        return land.SpeckColor;
    return at.Vary(tone, 0.05f, 0.95f, 1.03f, x + 5 * y);
}

/// Joints every eight pixels, with a lit lip above each.
Color EchoStalk(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    const int line = y % 8;
    if (line >= 2 && line <= 6 && Hash(7 * x + 431, 3 * y + 433) > 0.975f)
        return land.LogCore;
    Color stalk = x % 4 == 0 ? land.LogGroove : x % 4 == 2 ? land.LogRing : land.Log;
    switch (line)
    {
    case 0: stalk = land.LogGroove * 0.9f; break;
    case 1: stalk = Lerp(stalk, land.LogRing, 0.45f); break;
    case 7: stalk = stalk * 0.86f; break;
    }
    return at.Vary(stalk, 0.05f, 0.92f, 1.06f, 5 * x + y);
}

/// A star of five points inside the stalk.
Color EchoEnd(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    const Vec2 way = at.FromCenter();
    const float r = at.ToCenter();
    if (r > 6.6f)
        return at.Vary(land.Log, 0.1f, land.LogGroove, land.LogRing, x + 3 * y);
    if (r > 5.6f)
        return land.LogGroove;
    // The star's edge swings between 1.1 and 3.3 pixels from the centre, five times around. The
    // four middle pixels lie at about 0.71, so they are inside it at every angle and take the dark
    // heart below.
    if (r >= 2.2f + 1.1f * std::cos(5.0f * std::atan2(way.y, way.x)))
        return at.Vary(land.LogCore, 0.06f, 0.92f, 1.04f, 3 * x + y);
    return r < 1.2f ? land.LogCore * 0.78f : Lerp(land.LogCore, land.LogRing, 0.35f);
}

namespace
{

/// A blossom of five petals, each turned its own way.
Color Petals(const Palette& land, const Growth& blossom, float radius)
{
    const float out = blossom.First / radius;
    // The hash turns the whole blossom by up to a full circle, so neighbours don't point the same
    // way.
    const float turn = Hash(blossom.Index, 449) * 6.283f + std::atan2(blossom.Offset.y, blossom.Offset.x);
    const float petal = 0.5f + 0.5f * std::cos(5.0f * turn);
    // Heart first, then the dark notches between petals, then the petals, which fade outward: at
    // out = 0.4 and petal = 0.5 the blend is 0.75 * 0.5 = 0.375 toward the light tone.
    Color tone = out < 0.22f                    ? Lerp(land.LeavesLight, White, 0.25f)
                 : out > 0.35f && petal < 0.3f ? Lerp(land.Leaves, land.LeavesDark, 0.75f)
                                                : Lerp(land.Leaves, land.LeavesLight, (1.15f - out) * petal);
    return Lerp(tone, land.LeavesDark, (0.45f - Dome(blossom.Offset, radius)) * 0.6f);
}

}

Color EchoBloom(const Pixel& at)
{
    const Palette& land = at.Land;
    const Growth blossom = Nearest(BloomClusters, at.X, at.Y);
    // The radius reaches halfway between the nearest and second nearest distances, so crowded
    // blossoms shrink: 3 and 4 give 3.5. The floor of 2 also keeps Petals from dividing by zero.
    const Color tone = blossom.Gap() < 0.6f ? Lerp(land.LeavesHole, land.LeavesDark, 0.4f)
                                            : Petals(land, blossom, std::max((blossom.First + blossom.Second) / 2.0f, 2.0f));
    return at.Grain(tone, land.LeavesDark, land.LeavesLight, 0.1f) * 0.74f;
}

/// A rune in a cut frame, lit from the upper left.
Color GateStone(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    if (at.OnBorder())
        return x == 0 || y == 15 ? GateStoneLight : GateStoneDeep;
    const bool inFrame = x >= 2 && x <= 13 && y >= 2 && y <= 13;
    // Dark at the left and top, light at the right and bottom: the reverse of the border, which
    // makes the inner frame look sunken under the same light.
    if (inFrame && (x == 2 || y == 13))
        return GateStoneDeep;
    if (inFrame && (x == 13 || y == 2))
        return GateStoneLight * 0.92f;
    const Vec2 way = glm::abs(at.FromCenter());
    const float diamond = way.x + 1.7f * way.y;
    // Taking absolute values mirrors one quadrant into four. Pixel (5, 7) is 2.5 and 0.5 off
    // centre, so 2.5 + 0.85 = 3.35 puts it on the ring; the second test adds the dot of four
    // pixels in the middle.
    if ((diamond > 3.3f && diamond < 4.3f) || (way.x < 0.6f && way.y < 0.6f))
        return GateRune;
    const Color stone = ByLevel(Clouds(x, y, 4, 471), 0.34f, 0.62f, GateStoneDeep * 1.15f, GateStoneMid, GateStoneLight * 0.9f);
    return at.Vary(stone, 0.06f, 0.9f, 1.08f, 5 * x + 3 * y);
}

Color PurpleBrick(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    const BrickPlace brick(at);
    if (brick.IsJoint())
        return PurpleMortar;
    Color tone = ByLevel(Hash(brick.Index, 481), 0.3f, 0.7f, PurpleDark, PurpleMid, PurpleLight);
    if (brick.Line == 3 || brick.Along == 1)
        tone = tone * 1.1f;
    else if (brick.Line == 1 || brick.Along == 7)
        tone = tone * 0.86f;
    // The stripe pattern offers one pixel in seven along a row, and the hash drops some of those,
    // so the pits don't line up visibly.
    const bool pit = (x + 5 * y) % 7 == 0 && Hash(x, y + 483) > 0.6f;
    return at.Vary(pit ? tone * 0.94f : tone, 0.05f, 0.94f, 1.04f, 3 * x + 7 * y);
}

Color LightRod(const Pixel& at)
{
    if (at.Y >= 4)
        return at.X == 0 || at.X == 15 ? RodEdge : RodWhite;
    if (at.Y == 3)
        return RodFootLight;
    return Hash(5 * at.X + 491, at.Y) > 0.8f ? RodFootDark : RodFoot;
}

Color IronBars(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    if (Hash(5 * x + 493, 3 * y + 495) > 0.95f)
        return BarsGlint;
    const Color iron = y >= 13 ? BarsLight : y <= 2 ? BarsDark : BarsIron;
    // Columns of four, lit at 1 and shaded at 3, read as upright rods.
    return at.Vary(iron * (x % 4 == 3 ? 0.8f : x % 4 == 1 ? 1.15f : 1.0f), 0.06f, 0.9f, 1.06f, x + 5 * y);
}

Color Gate(int x, int y, int span)
{
    const float star = Hash(13 * x + 505, 7 * y + 507);
    // One hash ranks the stars: above 0.993 bright, above 0.978 plain, above 0.955 dim. The dim
    // ones are blended into the swirl, so they wait until it is known.
    if (star > 0.978f)
        return star > 0.993f ? GateStarBright : GateStar;
    const float clouds = 0.6f * Clouds(x, y, 8, 501, span) + 0.4f * Clouds(x, y, 4, 503, span);
    const Color swirl = Lerp(GateDeep, GateSwirl, (clouds - 0.38f) * 1.7f);
    return star > 0.955f ? Lerp(swirl, GateStarDim, 0.8f) : swirl;
}

}
