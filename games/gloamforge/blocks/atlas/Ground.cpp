/*
 * Holds two ways of roughening a colour, Vary and Grain, and paints ground, rock, trees, planks
 * and ores. The ground and tree painters first ask the palette for its looks and hand the pixel to
 * a special painter where one applies; the first look that fits wins, so the order of the tests
 * matters. What remains is painted from the palette's own colours. GrassSide falls back on Dirt
 * and the ores on Stone, so they take on the ground of their realm.
 */
#include "games/gloamforge/blocks/atlas/Painters.h"

namespace Zuvo::Games::Gloamforge::Painters
{

Color Pixel::Vary(const Color& base, float share, const Color& dark, const Color& light, int seed) const
{
    // The odd pixels depend on the seed alone, so pixels with equal seeds turn odd together;
    // callers mix x and y into it for that reason. A share of 0.1 makes about a tenth dark and a
    // tenth light, and the rest goes to Grain.
    const float odd = Hash(seed, 99);
    return odd < share ? dark : odd > 1.0f - share ? light : Grain(base, dark, light, 0.4f);
}

Color Pixel::Grain(const Color& base, const Color& dark, const Color& light, float strength) const
{
    // Noise 0.5 leaves the base as it is. Noise 0.9 with a strength of 0.4 mixes in 0.16 of the
    // light colour.
    return Lerp(base, Noise > 0.5f ? light : dark, std::abs(Noise - 0.5f) * strength);
}

Color GrassTop(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    if (land.Has(Look::Nylium))
        return NyliumTop(at);
    if (land.Has(Look::FarIsles))
        return CrustTop(at);
    if (land.Has(Look::Embers) && Hash(7 * x + 1, 5 * y + 3) > 0.96f)
        return 0xC84A1E_rgb;
    if (land.Has(Look::Specks) && Hash(3 * x + 5, 11 * y) > 0.9f)
        return land.SpeckColor;
    return at.Vary(land.Grass, 0.16f, land.GrassDark, land.GrassLight, 3 * x + y);
}

namespace
{

/// Grass hangs over the edge, two or three pixels deep; pale moss hangs lower.
int GrassEdge(const Pixel& at)
{
    // The result is the lowest row of grass, 11 to 13, and everything from there to row 15 is
    // covered. Pale moss takes off another 2 to 4 and ends in rows 7 to 11.
    const int edge = 13 - static_cast<int>(Hash(at.X, 7) * 2.99f);
    return at.Land.Has(Look::PaleMoss) ? edge - 2 - static_cast<int>(Hash(at.X, 19) * 2.99f) : edge;
}

/// The isles' crust is thin, with a shadow below.
Color CrustSide(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    const int edge = 14 - static_cast<int>(Hash(x, 23) * 1.99f);
    if (y < edge || (y == edge && Hash(3 * x + 1, 29) <= 0.4f))
        return Dirt(at);
    return y == edge ? land.GrassDark * 0.92f : at.Vary(land.Grass, 0.1f, land.GrassDark, land.GrassLight, x + y);
}

}

Color GrassSide(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    if (land.Has(Look::AllSand))
        return at.Vary(land.Grass, 0.14f, land.GrassDark, land.GrassLight, x + y);
    if (land.Has(Look::FarIsles))
        return CrustSide(at);
    if (y < GrassEdge(at))
        return Dirt(at);
    if (land.Has(Look::PaleMoss) && Hash(5 * x + 1, 3 * y + 2) > 0.9f)
        return land.SpeckColor;
    return at.Vary(land.Grass, 0.15f, land.GrassDark, land.GrassLight, x + y);
}

Color Dirt(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    if (land.Has(Look::FarIsles))
    {
        const float odd = Hash(11 * x + 3, 5 * y + 9), clouds = Clouds(x, y, 8, 421);
        const Color soil = Lerp(land.Dirt, clouds > 0.5f ? land.DirtLight : land.DirtDark, std::abs(clouds - 0.5f) * 0.8f);
        return ByLevel(odd, 0.08f, 0.92f, land.DirtDark, soil, land.DirtLight * 1.04f);
    }
    if (land.Has(Look::Bands))
    {
        const Color bands[] = {land.Dirt, land.DirtDark, land.DirtLight, 0xA04030_rgb};
        // Bands are three rows high: rows 0 to 2 use the first colour, 9 to 11 the red one, and 12
        // to 14 the first again.
        return at.Vary(bands[y / 3 % 4], 0.06f, 0.92f, 1.06f, x + 5 * y);
    }
    const Color soil = at.Vary(land.Dirt, 0.12f, land.DirtDark, land.DirtLight, x + 5 * y);
    return ByLevel(Hash(13 * x + 5, 7 * y + 2), 0.1f, 0.9f, land.DirtDark * 0.85f, soil, land.DirtLight * 1.12f);
}

Color Stone(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    switch (land.Rock)
    {
    case StoneLook::Netherrack: return Netherrack(at);
    case StoneLook::SoulSoil: return SoulSoil(at);
    case StoneLook::Blackstone: return Blackstone(at);
    case StoneLook::Moonstone: return Moonstone(at);
    // Plain rock leaves the switch and is painted below. As there is no default, a look without a
    // case would end up there too.
    case StoneLook::Rock: break;
    }
    const bool crack = (x + 2 * y) % 11 == 0 && Hash(x, y) > 0.5f;
    if (crack)
        return land.StoneDark * 0.82f;
    const Color rock = at.Vary(land.Stone, 0.1f, land.StoneDark, land.StoneLight, 7 * x + y);
    return ByLevel(Hash(3 * x + 11, 9 * y + 4), 0.07f, 0.92f, land.StoneLight * 1.08f, rock, land.StoneDark * 0.86f);
}

Color LogSide(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    const int seed = 5 * x + y;
    if (land.Has(Look::Fungus))
        return FungusStem(at);
    if (land.Has(Look::FarIsles))
        return EchoStalk(at);
    if (land.Has(Look::Cactus))
    {
        if (x % 4 == 0)
            return land.LogGroove;
        const bool spine = x % 4 == 2 && y % 5 == 2;
        return spine ? 0xE8E0B0_rgb : at.Vary(land.Log, 0.08f, land.LogGroove, land.LogRing, seed);
    }
    if (land.Has(Look::BirchMarks))
    {
        // Groups of four columns share a shift, and the marks within them lie six rows apart. The
        // hash by x / 2 then drops some of them in pieces two pixels wide.
        const int shift = static_cast<int>(Hash(x / 4, 3) * 6.0f);
        const bool mark = (y + shift) % 6 == 0 && Hash(x / 2, y / 6) > 0.4f;
        return mark ? land.LogGroove : at.Vary(land.Log, 0.06f, land.LogRing, land.LogCore, seed);
    }
    if (land.Has(Look::Stem))
        return at.Vary(land.Log, 0.08f, land.LogGroove, land.LogCore, seed);
    const bool groove = x % 4 == 1 || (x % 4 == 3 && Hash(y / 3, x) > 0.6f);
    return at.Vary(groove ? land.LogGroove : land.Log, 0.1f, land.LogGroove * 0.9f, land.Log * 1.15f, seed);
}

Color LogTop(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    if (land.Has(Look::Fungus))
        return FungusEnd(at);
    if (land.Has(Look::FarIsles))
        return EchoEnd(at);
    const float r = at.ToCenter();
    if (r > 6.6f)
        return land.Log;
    if (land.Has(Look::Stem))
    {
        const Vec2 way = at.FromCenter();
        // The angle times 4 goes through about 25 whole steps round the circle, which gives about
        // as many rays. fmod keeps the sign of the angle, hence the abs.
        return std::abs(std::fmod(std::atan2(way.y, way.x) * 4.0f, 1.0f)) < 0.25f ? land.LogGroove : land.LogRing;
    }
    // Rings lie at r 0.65 to 1.55, 2.85 to 3.75 and 5.05 to 5.95.
    const bool ring = std::abs(std::fmod(r, 2.2f) - 1.1f) < 0.45f;
    return at.Vary(ring ? land.LogRing : land.LogCore, 0.06f, land.LogRing * 0.9f, land.LogCore * 1.1f, x + 3 * y);
}

Color Leaves(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    const int seed = 11 * x + y;
    if (land.Has(Look::Fungus))
        return Wart(at);
    if (land.Has(Look::FarIsles))
        return EchoBloom(at);
    if (land.Has(Look::Caps))
    {
        // The face falls into four quarters of eight by eight pixels; the hash goes by quarter, so
        // each has a whole spot or none.
        const Vec2 way(static_cast<float>(x % 8) - 3.5f, static_cast<float>(y % 8) - 3.5f);
        const bool spot = glm::dot(way, way) < 3.0f && Hash(x / 8, y / 8) > 0.35f;
        return spot ? land.LeavesLight : at.Vary(land.Leaves, 0.12f, land.LeavesDark, land.Leaves * 1.1f, seed);
    }
    const bool snow = land.Has(Look::Snow);
    const float odd = Hash(7 * x + 3, 5 * y + 1);
    if (odd < 0.18f)
        return land.LeavesHole;
    if (odd > 0.82f && snow)
        return land.LeavesLight;
    return at.Vary(land.Leaves, 0.2f, land.LeavesDark, snow ? land.Leaves * 1.2f : land.LeavesLight, seed);
}

Color Planks(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    const int board = y / 4, line = y % 4;
    if (line == 0)
        return land.PlanksSeam;
    // The ends of the boards are staggered: x 0, 11, 6 and 1 from the lowest board up.
    if ((x + 5 * board) % 16 == 0)
        return Lerp(land.PlanksSeam, land.Planks, 0.4f);
    if (line == 2 && (x == 2 || x == 13) && board % 2 == 0)
        return 0x3A3A40_rgb;
    return at.Vary(land.Planks, 0.08f, 0.9f, 1.1f, x + 7 * y);
}

Color CoalOre(const Pixel& at)
{
    const float lump = Blob(at.X, at.Y, 21);
    // A paler rim sets the dark coal off against blackstone. It has to come before ByLevel, which
    // gives this range the coal's own colour.
    if (at.Land.Rock == StoneLook::Blackstone && lump > 0.62f && lump <= 0.68f)
        return 0x5A5A62_rgb;
    return ByLevel(lump, 0.62f, 0.8f, Stone(at), 0x24242A_rgb, 0x121216_rgb);
}

Color IronOre(const Pixel& at)
{
    const Spot fleck = Flecks(at.X, at.Y, 63, 6, 1.1f, 1.9f);
    if (fleck.Strength > 0.62f)
        return fleck.Offset.x - fleck.Offset.y < -0.6f ? 0xEED4BC_rgb : 0xD2A688_rgb;
    return fleck.Strength > 0.45f ? 0x86563A_rgb : Stone(at);
}

Color DiamondOre(const Pixel& at)
{
    struct Gem
    {
        Vec2 Center;
        float Radius;
    };
    constexpr Gem Gems[] = {{{4.0f, 11.0f}, 2.0f}, {{11.0f, 12.0f}, 1.6f}, {{9.0f, 6.0f}, 2.2f}, {{3.0f, 3.0f}, 1.5f}, {{13.0f, 2.5f}, 1.4f}};
    for (const Gem& gem : Gems)
    {
        const Vec2 way = Vec2(at.X, at.Y) - gem.Center, radii = way / gem.Radius;
        // Adding the two distances gives a square standing on its corner. For the first gem in row
        // 11, x 3 gives -1 and is inside, x 2 gives 0 and is rim, x 1 gives 1 and is left out.
        const float beyond = std::abs(way.x) + std::abs(way.y) - gem.Radius;
        if (beyond > 0.75f)
            continue;
        if (beyond > -0.25f)
            return 0x2A5E62_rgb;
        if (radii.x < -0.2f && radii.y > 0.2f && Hash(3 * at.X + 1, at.Y) > 0.35f)
            return White;
        return radii.x < radii.y ? 0xCFF8F2_rgb : 0x84D8D2_rgb;
    }
    return Stone(at);
}

namespace
{

Color Crystal(const Pixel& at, const Color& edge, const Color& body, const Color& core, float stoneLight)
{
    // CrystalOre and CrystalDormant share this blob and its seed, so they differ in colour but not
    // in outline.
    const float lump = Blob(at.X, at.Y, 37);
    return lump > 0.62f ? ByLevel(lump, 0.72f, 0.83f, edge, body, core) : Stone(at) * stoneLight;
}

}

Color CrystalOre(const Pixel& at)
{
    return Crystal(at, 0x3FB8E0_rgb, 0x7FF0FF_rgb, 0xDFFBFF_rgb, 0.32f);
}

Color CrystalDormant(const Pixel& at)
{
    return Crystal(at, 0x3A4656_rgb, 0x4E5D70_rgb, 0x6E7E92_rgb, 0.8f);
}

Color Bedrock(const Pixel& at)
{
    if (at.Land.Has(Look::FarIsles))
        return GateStone(at);
    if (Blob(at.X, at.Y, 51) > 0.55f)
        return 0x16161A_rgb;
    // With x + y as the seed, whole diagonals turn dark or light together.
    return at.Vary(0x3A3A42_rgb, 0.15f, 0x2A2A30_rgb, 0x4A4A52_rgb, at.X + at.Y);
}

}
