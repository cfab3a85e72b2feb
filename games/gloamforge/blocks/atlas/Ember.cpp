/*
 * Colours ground, bricks, fungus, lava and glassy stones, giving one colour for one pixel. Cloud
 * noise picks broad tones, hashes scatter single pixels, and lumps, lava and crystals take their
 * shape from the nearest of a list of points filled during static initialisation.
 * CrackedEmberBrick builds on EmberBrick and CryingObsidian on Obsidian, so the worn and the
 * weeping kinds keep the pattern of the plain ones. Some painters draw on the realm's palette,
 * others on fixed inks.
 */
#include <string_view>

#include "games/gloamforge/blocks/atlas/Painters.h"

namespace Zuvo::Games::Gloamforge::Painters
{

using namespace Inks;

namespace
{

const std::vector<Vec2> WartLumps = SpreadPoints(307, 12, 3.8f);
const std::vector<Vec2> LavaCells = SpreadPoints(149, 7, 5.2f);
const std::vector<Vec2> GlowCells = SpreadPoints(371, 9, 4.2f);

}

Color Netherrack(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    // The weights 0.7 and 0.3 add up to one, so rough keeps the range of its two parts and can be
    // held against fixed limits.
    const float odd = Hash(11 * x + 3, 7 * y + 5), rough = 0.7f * Clouds(x, y, 4, 241) + 0.3f * Hash(5 * x + 2, 3 * y + 7);
    const Color rock = at.Vary(ByLevel(rough, 0.36f, 0.6f, land.StoneDark, land.Stone, land.StoneLight), 0.08f, 0.9f, 1.08f, 3 * x + 7 * y);
    return ByLevel(odd, 0.05f, 0.94f, land.StoneLight * 1.12f, rock, land.StoneDark * 0.7f);
}

Color SoulSoil(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    const float odd = Hash(7 * x + 1, 13 * y + 3), rough = 0.6f * Clouds(x, y, 8, 251) + 0.4f * Clouds(x, y, 4, 257);
    const Color soil = at.Vary(ByLevel(rough, 0.38f, 0.6f, land.StoneDark, land.Stone, land.StoneLight), 0.1f, 0.88f, 1.08f, 5 * x + y);
    return ByLevel(odd, 0.08f, 0.965f, land.StoneDark * 0.8f, soil, SoulGlint);
}

Color Blackstone(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    const int bend = static_cast<int>(6.0f * Clouds(x, y, 4, 263));
    // One column to the right the vein lies two rows lower, apart from the bend. The hash goes by
    // patches of four by four pixels and leaves gaps in it.
    const bool vein = (y + 2 * x + bend) % 16 == 0 && Hash(x / 4, y / 4 + 267) > 0.45f;
    if (vein)
        return land.StoneLight * 1.3f;
    const Color rock = ByLevel(Clouds(x, y, 8, 261), 0.3f, 0.64f, land.StoneDark, land.Stone, land.StoneLight);
    return at.Vary(rock, 0.06f, 0.88f, 1.1f, 7 * x + 3 * y);
}

/// Embers glow in some of the joints.
Color EmberBrick(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    const BrickPlace brick(at);
    if (brick.IsJoint())
        return Hash(7 * x + 5, 3 * y + 1) > 0.93f ? MortarEmber : Mortar;
    const Color tone = ByLevel(Hash(brick.Index, 271), 0.3f, 0.7f, BrickDark, Brick, BrickLight);
    return at.Vary(tone * (brick.Line == 1 ? 0.84f : brick.Line == 3 ? 1.14f : 1.0f), 0.06f, 0.9f, 1.06f, 5 * x + 3 * y);
}

Color CrackedEmberBrick(const Pixel& at)
{
    const BrickPlace brick(at);
    if (brick.IsJoint())
        return EmberBrick(at);
    const float wear = Hash(brick.Index, 281);
    const int jog = brick.Line != 2 ? 0 : wear > 0.72f ? 1 : -1;
    const int crack = static_cast<int>(Hash(brick.Index, 283) * 4.99f) + 2 + jog;
    if (wear > 0.45f && brick.Along == crack)
        return Mortar * 1.4f;
    // Wear under 0.22 chips a brick and over 0.45 cracks it; between the two it is only darkened.
    const bool chipped = wear < 0.22f && brick.Line == 3 && (brick.Along == 1 || brick.Along == 7);
    return chipped ? Mortar : EmberBrick(at) * 0.88f;
}

/// Whole rows lean to one side or the other.
Color FungusStem(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    if (land.Has(Look::Living) && Hash(7 * x + 3, 11 * y + 1) > 0.965f)
        return land.LeavesLight;
    // Clouds gets 0 for x, so a whole row has one lean, from -1 to 1. The 16 added below keeps the
    // column from going negative at x 0.
    const int lean = static_cast<int>(Clouds(0, y, 4, 291) * 2.99f) - 1;
    const int column = (x + lean + 16) % 16, pair = column / 2;
    const bool groove = column % 4 == 3 && Hash(pair, y / 4 + 297) > 0.5f;
    const Color tone = ByLevel(Hash(pair, 293), 0.3f, 0.66f, Lerp(land.Log, land.LogGroove, 0.5f), land.Log, land.LogRing);
    return at.Vary(groove ? land.LogGroove : tone, 0.06f, 0.9f, 1.08f, 5 * x + y);
}

Color FungusEnd(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    const float r = at.ToCenter();
    if (r > 6.6f)
        return at.Vary(land.Log, 0.1f, land.LogGroove, land.LogRing, x + 3 * y);
    if (r > 5.7f)
        return land.LogGroove * 0.9f;
    // Rings show where r is 0.95 to 1.65 and 3.55 to 4.25.
    const bool ring = std::abs(std::fmod(r, 2.6f) - 1.3f) < 0.35f;
    return at.Vary(ring ? Lerp(land.LogCore, land.LogRing, 0.55f) : land.LogCore, 0.06f, 0.92f, 1.06f, 3 * x + y);
}

Color Wart(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    const Growth lump = Nearest(WartLumps, x, y);
    if (lump.Gap() < 0.9f)
        return land.LeavesHole;
    const float shade = lump.Shade();
    Color tone = Hash(lump.Index, 301) > 0.5f ? land.Leaves : Lerp(land.Leaves, land.LeavesDark, 0.4f);
    // Neither mix has any weight at a shade of 0.6, so the lit and the shaded side of a lump meet
    // without a step.
    tone = shade > 0.6f ? Lerp(tone, land.LeavesLight, (shade - 0.6f) * 1.6f) : Lerp(tone, land.LeavesDark, (0.6f - shade) * 1.2f);
    if (Hash(5 * x + 7, 9 * y + 3) > 0.95f)
        tone = tone * 1.15f;
    return at.Grain(tone, land.LeavesDark, land.LeavesLight, 0.15f);
}

Color NyliumTop(const Pixel& at)
{
    const auto& [land, x, y, _] = at;
    const float odd = Hash(3 * x + 13, 7 * y + 11);
    if (odd > 0.84f)
        return odd > 0.95f ? land.GrassLight * 1.18f : land.GrassLight;
    if (odd < 0.14f)
        return land.GrassDark;
    const Color moss = ByLevel(Clouds(x, y, 4, 311), 0.35f, 0.6f, Lerp(land.Grass, land.GrassDark, 0.5f), land.Grass,
                               Lerp(land.Grass, land.GrassLight, 0.35f));
    return at.Vary(moss, 0.1f, land.GrassDark, land.GrassLight, 5 * x + 3 * y);
}

/// A crust in pieces, glowing the more the farther from their edges.
Color Lava(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    const Growth piece = Nearest(LavaCells, x, y);
    if (piece.Gap() < 0.9f)
        return Hash(3 * x + 7, 5 * y + 1) > 0.7f ? Crust : CrustDark;
    if (piece.Gap() < 1.7f)
        return Hash(5 * x + 3, 7 * y + 2) > 0.5f ? LavaDeep : Crust;
    // Heat rises as First shrinks, and the clouds make it uneven. First 1.1 gives 0.75 and clouds
    // of 0.7 add 0.07, so at 0.82 the pixel is LavaHot.
    const float heat = Clamp01(1.0f - piece.First / 4.4f) + (Clouds(x, y, 4, 151) - 0.5f) * 0.35f;
    return heat > 0.8f ? LavaHot : ByLevel(heat, 0.26f, 0.52f, LavaDeep, LavaMid, LavaBright);
}

namespace
{

/// A face pressed into sand, from above its brow to its chin: hollows, and the shade over them.
constexpr std::string_view SoulFace[] = {
    "+.+",
    "#.#",
    "+++",
    "###",
    ".#.",
};

char SoulFaceAt(int dx, int dy)
{
    // The strings run from the top down while dy counts upwards, hence 2 - dy: dy 2 reads the
    // first string. The range test must come first, since it also guards the index.
    return dx >= -1 && dx <= 1 && dy >= -2 && dy <= 2 ? SoulFace[2 - dy][dx + 1] : '.';
}

/// The lip below a face's mouth.
bool OnSoulLip(int dx, int dy)
{
    return (dx == 0 && dy == -3) || (std::abs(dx) == 1 && dy == -2);
}

}

Color SoulSand(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    const char first = SoulFaceAt(x - 4, y - 10), second = SoulFaceAt(x - 11, y - 4);
    if (first == '#' || second == '#')
        return SoulHollow;
    if (first == '+' || second == '+')
        return SoulShade;
    // Lip pixels read as '.' in the pattern, so they get past the two tests above.
    if (OnSoulLip(x - 4, y - 10) || OnSoulLip(x - 11, y - 4))
        return SoulLip;
    const Color tone = ByLevel(Clouds(x, y, 4, 351), 0.36f, 0.62f, SoulSandDark, SoulSandMid, SoulSandLight);
    const Color sand = at.Vary(tone, 0.1f, SoulSandDark, SoulSandLight, 3 * x + 5 * y);
    return ByLevel(Hash(13 * x + 5, 3 * y + 7), 0.07f, 0.93f, SoulSandDark * 0.82f, sand, SoulSandLight * 1.12f);
}

Color SoulFlame(const Pixel& at)
{
    const float odd = Hash(5 * at.X + 361, 7 * at.Y + 363);
    if (at.Y <= 2)
        return odd > 0.6f ? SoulBed : SoulBedDark;
    if (at.Y <= 7)
        return odd > 0.82f ? SoulBodyBright : SoulBody;
    if (at.Y <= 11)
        return odd > 0.78f ? SoulPale : SoulHeart;
    return odd > 0.45f ? SoulWhite : SoulPale;
}

Color GlowCluster(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    const Growth crystal = Nearest(GlowCells, x, y);
    if (crystal.Gap() < 0.9f)
        return Hash(3 * x + 1, 5 * y + 2) > 0.6f ? GlowGap : GlowGapDark;
    // The hash goes by crystal and shifts its light by up to 0.15 either way, so some crystals are
    // brighter as a whole.
    const float light = Clamp01(1.0f - crystal.First / 3.6f) + (Hash(crystal.Index, 373) - 0.5f) * 0.3f;
    return light > 0.78f ? GlowWhite : ByLevel(light, 0.25f, 0.5f, GlowDeep, GlowAmber, GlowGold);
}

Color Obsidian(const Pixel& at)
{
    const int x = at.X, y = at.Y;
    // Along a streak x + y grows by 2 per pixel, so the hash keeps or drops it in pieces of two
    // pixels. A negative x - y works as well, because only a remainder of 0 counts.
    const bool streak = (x - y) % 8 == 0 && Hash((x + y) / 4, 383) > 0.5f;
    if (streak)
        return ObsidianGlint;
    if (Hash(11 * x + 7, 3 * y + 9) > 0.96f)
        return ObsidianLight * 1.2f;
    return ByLevel(Clouds(x, y, 4, 381), 0.3f, 0.66f, ObsidianDark, ObsidianMid, ObsidianLight);
}

/// Tears run down in a purple shine.
Color CryingObsidian(const Pixel& at)
{
    struct Tear
    {
        int X, Top, Length;
    };
    constexpr Tear Tears[] = {{3, 13, 5}, {9, 10, 6}, {13, 14, 4}, {6, 5, 4}};

    Color stone = Obsidian(at) * 0.7f;
    bool shines = false;
    for (const Tear& tear : Tears)
    {
        const int aside = std::abs(at.X - tear.X), down = tear.Top - at.Y;
        if (aside == 0 && down >= 0 && down < tear.Length)
        {
            // The first tear starts in row 13 and is 5 long: along is 0, 0.2, 0.4, 0.6 and 0.8,
            // which gives bright, twice hot, mid and deep.
            const float along = static_cast<float>(down) / static_cast<float>(tear.Length);
            return along < 0.15f ? TearBright : ByLevel(along, 0.45f, 0.74f, TearHot, TearMid, TearDeep);
        }
        if (aside == 1 && down == 0)
            return TearMid;
        // The halo reaches one pixel past the tear on all sides. It only sets a flag, so a tear
        // later in the list can still claim the pixel.
        shines |= aside <= 1 && down >= -1 && down <= tear.Length;
    }
    return shines ? Lerp(stone, TearHalo, 0.6f) : stone;
}

}
