/*
 * Draws the scenery beside the road in two ways. Part builds small models around the origin, about
 * one metre out and one high, in the look that LookOf picks from a landform's kind and band;
 * HillTwin names the dark counterpart of the hill's light ones. GateLine, EdgeCliff and
 * MouthBuilding instead add full-size pieces at world coordinates. EdgeCliff and MouthBuilding
 * pick their variants from a hash of the place, so the same place gives the same piece again, and
 * no state is kept between calls.
 */
#include "games/quillnap/valley/SidesModels.h"

#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/valley/ValleyCanvas.h"
#include "games/quillnap/valley/ValleyProps.h"

namespace Zuvo::Games::Quillnap::SidesModels
{

namespace
{

using ArtHash::Signed;
using ArtHash::Unit;
using EggModels::Around;
constexpr int Lit = PaletteMesh::Lit, Glow = PaletteMesh::Glow;

/// Faces outward at a point around the middle.
Quat Outward(float radians) { return Euler(0, 90 - radians * RadToDeg, 0); }

enum class RockTrim : uint8_t { None, Flowers, Vein, GlowingVeins };
struct RockColours
{
    uint32_t Body, Dark, Cap, Accent = 0;
    RockTrim Trim = RockTrim::None;
};

void Rock(const ModelFrame& m, const RockColours& c)
{
    m.Ball({0, 0.4f, 0}, {1.98f, 1.24f, 1.9f}, Euler(0, 15, 0), c.Body);
    m.Box({0.36f, 0.6f, -0.36f}, {0.62f, 0.5f, 0.56f}, Euler(10, 32, -8), c.Dark);
    m.Ball({-0.12f, 0.93f, 0.08f}, {1.15f, 0.2f, 1.05f}, Euler(0, 40, 0), c.Cap);
    // The trim test sits in the loop's condition, so other rocks skip it. The hash takes no place,
    // so the flowers lie alike on each build.
    for (int i = 0; i < 5 && c.Trim == RockTrim::Flowers; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 3, 2621);
        m.Box({Signed(hash) * 0.4f, 1.02f, Signed(hash >> 8) * 0.35f}, {0.09f, 0.012f, 0.06f}, Euler(0, Unit(hash >> 4) * 180, 0), c.Accent);
    }
    if (c.Trim == RockTrim::Vein)
        m.Box({0.05f, 0.5f, 0.93f}, {0.5f, 0.035f, 0.02f}, Euler(0, 0, 14), c.Accent);
    if (c.Trim == RockTrim::GlowingVeins)
    {
        m.Box({0, 0.42f, 0.94f}, {0.6f, 0.035f, 0.02f}, Euler(0, 0, -12), c.Accent, Glow);
        m.Box({-0.92f, 0.5f, 0.1f}, {0.02f, 0.03f, 0.4f}, Euler(0, 0, 8), c.Accent, Glow);
    }
}

void RedRock(const ModelFrame& m)
{
    // Each layer starts 0.01 below the top of the one under it, so no gap shows: the first ends at
    // 0.4 and the second starts at 0.39. The phases turn the octagons against each other.
    constexpr struct
    {
        uint32_t Colour;
        float Bottom, Top, Height;
        Vec3 At;
        float Phase;
    } Layers[] = {{0xA85A3A, 1, 0.95f, 0.4f, {0, 0, 0}, 0.14f},
                  {0xB86A45, 0.88f, 0.83f, 0.33f, {0.03f, 0.39f, -0.03f}, 0.52f},
                  {0xC47A50, 0.68f, 0.62f, 0.27f, {-0.05f, 0.71f, 0.03f}, 0.33f},
                  {0xD9925A, 0.5f, 0.46f, 0.08f, {0.04f, 0.97f, 0.01f}, 0.7f}};
    for (const auto& layer : Layers)
        m.Prism(layer.At, layer.Bottom, layer.Top, layer.Height, 8, layer.Colour, Lit, true, layer.Phase);
    m.Box({0.62f, 0.47f, 0.5f}, {0.26f, 0.14f, 0.22f}, Euler(6, 40, -10), 0x9A4E32);
}

void Mesa(const ModelFrame& m, bool basalt)
{
    const uint32_t base = basalt ? 0x3A3B40 : 0xB8643E, band = basalt ? 0x2E2F34 : 0xD9925A, top = basalt ? 0x55575E : 0xE2B07E;
    // Three bands make one wall: each starts at the height and radius where the last ends, 0.36
    // and 0.955, then 0.62 and 0.92. They share nine sides and the phase 0.35, so that corners
    // line up; the disc closes the top at 1.
    m.Prism(Zero, 1, 0.955f, 0.36f, 9, base, Lit, false, 0.35f);
    m.Prism({0, 0.36f, 0}, 0.955f, 0.92f, 0.26f, 9, band, Lit, false, 0.35f);
    m.Prism({0, 0.62f, 0}, 0.92f, 0.86f, 0.38f, 9, Palette::Shade(base, 1.08f), Lit, false, 0.35f);
    m.Disc({0, 1, 0}, 0.86f, 0.86f, 9, top, Lit, 0.35f);
    for (const int i : {0, 3, 6})
    {
        // 0.6981 is a ninth of a turn, so adding 0.5 puts the stones at the middle of a side;
        // sides 0, 3 and 6 lie 120 degrees apart.
        const float angle = (i + 0.5f) * 0.6981f + 0.35f;
        m.Box(Around(angle, 0.905f, 0.05f), {0.13f, 0.1f, 0.12f}, Euler(8, 50 * angle, -6), band);
    }
    for (int i = 0; i < 4 && basalt; ++i)
    {
        const float angle = i * 1.57f + 0.3f;
        m.Box(Around(angle, 0.955f, 0.42f), {0.025f, 0.55f, 0.03f}, Outward(angle) * Euler(0, 0, 6), 0xFF6A2F, Glow);
    }
}

void Grove(const ModelFrame& m, uint32_t bark, uint32_t leaf, uint32_t leaf2, uint32_t under, bool willow = false)
{
    m.Prism(Zero, 0.07f, 0.05f, 0.62f, 6, bark);
    // 1.2566 is a fifth of a turn. Heights run 0.5, 0.56, 0.62 and start over, all reaching into
    // the canopy ball around 0.7.
    for (int i = 0; i < 5; ++i)
        m.Prism(Around(i * 1.2566f + 0.3f, 0.55f, 0), 0.055f, 0.04f, 0.5f + i % 3 * 0.06f, 6, Euler(0, 0, i % 2 ? -4 : 4), bark);
    m.Ball({0, 0.7f, 0}, {2, 0.5f, 2}, leaf);
    m.Ball({0.38f, 0.84f, 0.22f}, {1.05f, 0.34f, 1}, Euler(0, 30, 0), leaf2);
    m.Ball({-0.42f, 0.8f, -0.25f}, {0.95f, 0.32f, 0.95f}, leaf2);
    m.Ball({0, 0.02f, 0}, {2, 0.26f, 2}, under);
    for (int i = 0; i < 10 && willow; ++i)
    {
        const float angle = i * 0.6283f + 0.2f;
        m.Box(Around(angle, 0.9f, 0.46f), {0.05f, 0.38f, 0.05f}, Outward(angle), i % 2 ? leaf : leaf2);
    }
}

void PineGrove(const ModelFrame& m)
{
    for (int i = 0; i < 7; ++i)
    {
        // The middle tree has full size, the six around it 0.78 to 0.9. All heights grow with
        // size, so the upper cone, from 0.52, always starts inside the lower one, which ends at
        // 0.7.
        const float size = i == 0 ? 1 : 0.78f + i % 3 * 0.06f;
        const Vec3 foot = i == 0 ? Zero : Around(i * 1.0472f + 0.4f, i % 2 ? 0.7f : 0.62f, 0);
        const uint32_t low = i % 2 ? 0x36693A : 0x2F5B32, high = i % 2 ? 0x2F5B32 : 0x36693A;
        m.Prism(foot, 0.045f, 0.035f, 0.3f * size, 6, 0x5A3E28);
        m.Prism(foot + Vec3(0, 0.22f * size, 0), 0.3f, 0, 0.48f * size, 8, low);
        m.Prism(foot + Vec3(0, 0.52f * size, 0), 0.21f, 0, 0.46f * size, 8, high);
    }
    m.Disc({0, 0.006f, 0}, 1, 1, 12, 0x4A3A26);
}

void GlowGrove(const ModelFrame& m)
{
    Grove(m, 0x3A2E24, 0x2F6B55, 0x3F8A6A, 0x2C5A40);
    for (int i = 0; i < 6; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 7, 2633);
        const float angle = i * 1.047f + Unit(hash) * 0.5f;
        m.Box(Around(angle, 0.7f, 0.5f + Unit(hash >> 6) * 0.06f), {0.05f, 0.04f, 0.05f}, Euler(45, 57 * angle, 45), hash & 1 ? 0xFFE38A : 0x9CF0C8,
              Glow);
    }
}

// A tip of 0 means none, so black can't be asked for as a tip colour. tipGlows also turns on the
// glowing strips up the sides.
void Spire(const ModelFrame& m, uint32_t body, uint32_t dark, uint32_t scree, uint32_t tip = 0, bool tipGlows = false)
{
    m.Prism(Zero, 0.62f, 0.05f, 1, 6, Euler(0, 0, 2), body, Lit, false, 0.3f);
    m.Prism({0.52f, 0, 0.26f}, 0.32f, 0.03f, 0.56f, 5, Euler(-6, 0, -10), dark);
    m.Prism({-0.4f, 0, -0.44f}, 0.28f, 0.02f, 0.46f, 5, Euler(8, 0, 6), dark);
    m.Prism(Zero, 0.95f, 0.66f, 0.06f, 7, Euler(0, 20, 0), scree);
    if (tip)
        m.Prism({0.022f, 0.86f, 0}, 0.11f, 0.02f, 0.13f, 6, Euler(0, 0, 2), tip, tipGlows ? Glow : Lit, true, 0.3f);
    for (int i = 0; i < 3 && tipGlows; ++i)
    {
        const float angle = i * 2.094f + 0.5f;
        // The strips lean in 24 degrees to follow the body's slope. At 0.36 up its radius is 0.62
        // - 0.57 * 0.36 = 0.415 at the corners and about 0.36 at the flat of a side, close to
        // where the strips are centred.
        m.Box(Around(angle, 0.36f, 0.36f), {0.022f, 0.42f, 0.02f}, Outward(angle) * Euler(-24, 0, 0), tip, Glow);
    }
}

void TarnIce(const ModelFrame& m)
{
    m.Prism(Zero, 1, 0.975f, 1, 16, 0xBFE2F2, Lit, false);
    m.Disc({0, 1, 0}, 0.86f, 0.86f, 16, 0xCFEFFF);
    // Begins at the disc's radius 0.86 and ends at the prism's upper radius 0.975, so the two
    // cover the top without overlapping.
    m.Ring({0, 1, 0}, 0.86f, 0.975f, 16, 0xF4F8FA);
    for (int i = 0; i < 3; ++i)
        m.Box({0.1f * i - 0.1f, 1.1f, 0.15f * i - 0.2f}, {1.1f - 0.25f * i, 0.3f, 0.018f}, Euler(0, 30 + 55 * i, 0), 0x8FB8CC);
}

void Ruin(const ModelFrame& m)
{
    const Quat upper = Euler(8, 32, -10);
    m.Box({0, 0.28f, 0}, {1.32f, 0.56f, 1.02f}, Euler(0, 12, 4), 0xA9A28C);
    m.Box({0.3f, 0.72f, 0.08f}, {0.82f, 0.46f, 0.7f}, upper, 0x9A9480);
    m.Box({0.3f, 0.96f, 0.08f}, {0.6f, 0.04f, 0.5f}, upper, 0x6E8A44);
    m.Box({-0.4f, 0.22f, 0.34f}, {0.62f, 0.42f, 0.52f}, Euler(-6, -20, 12), 0xB4AC94);
    m.Box({0.02f, 0.3f, -0.52f}, {0.7f, 0.42f, 0.04f}, Euler(0, 12, 4), 0x7E7868);
    m.Prism({-0.5f, 0, -0.42f}, 0.2f, 0.18f, 1, 8, 0xB4AC94);
    m.Prism({0.64f, 0.12f, -0.46f}, 0.12f, 0.12f, 0.42f, 8, Euler(0, 30, 90), 0xA9A28C);
}

int Rounded(float v) { return RoundToInt(v); }

// Gives the band for a depth in the valley. Biomes must run from near to far, since the first
// whose Far plus 5 reaches z wins: 4 metres past its end a cliff still has the old look, at 6 the
// next one's. Beyond the last biome the last one stays.
int BandFor(float z)
{
    constexpr float Overlap = 5;
    if (z < ValleyLayout::Biomes[0].Near - Overlap)
        return ValleySides::FarmsteadBand;
    for (const BiomeSpec& biome : ValleyLayout::Biomes)
        if (biome.Far + Overlap >= z)
            return biome.Index;
    return ValleyLayout::BiomeCount - 1;
}

/// What grows on a cliff of the forest. `wall` lies on its front block, at the middle of the face toward the valley.
void ForestCliff(PaletteMesh& mesh, const ModelFrame& block, float height, float inner, int side, uint32_t hash)
{
    if (hash % 2 == 0)
    {
        // The cap that EdgeCliff lays is 1 thick and centred 0.4 above the block, so its top and
        // the tree's foot are both at height / 2 + 0.9.
        const ModelFrame tree{mesh, block.At + Vec3(0, height / 2 + 0.9f, 0)};
        tree.Prism(Zero, 0.5f, 0.35f, 3.2f, 6, 0x3A2E24);
        tree.Ball({0, 4.2f, 0}, {5.5f, 3.8f, 5.2f}, Vary(0x2F6B55, hash >> 4));
        EggModels::Gem(mesh, tree.Point(-side * 1.6f, 2.6f, 0.4f), 0.4f, hash & 4 ? 0xFFE38A : 0x9CF0C8, Glow);
    }
    for (int i = 0; i < 2; ++i)
    {
        const float length = height * (0.2f + 0.25f * Unit(hash >> (8 + 3 * i)));
        block.Box({inner, height / 2 - length / 2, 3.4f * (i - 0.5f)}, {0.06f, length, 0.6f}, Vary(0x3F7A44, hash >> i));
    }
    for (int i = 0; i < 3 && (hash & 6) == 0; ++i)
        block.Box({inner - side * 0.25f, 0.9f * i - 0.2f * height, 0.8f * (i - 1)}, {0.5f, 0.1f, 0.9f}, i == 1 ? 0x8FE3FF : 0x9CF0C8, Glow);
}

}

PartLook LookOf(LandformKind kind, int band)
{
    using enum PartLook;
    // From the meadow on; the farms look like it
    constexpr PartLook Rocks[] = {RockGrey, RockMossy, RockBlue, RockRed, RockSnow, MesaBasalt, RockPale, RockTan, RockHillLight, RockForest};
    constexpr PartLook Groves[] = {GroveOak, GrovePine, GroveWillow, GroveOak, GrovePine, GroveOak, GroveCherry, GroveOak, GroveOak, GroveGlow};
    // A band outside the tables falls back to entry 0. Both tables need an entry for each biome,
    // as nothing below checks the index again.
    const int biome = band >= 0 && band < ValleyLayout::BiomeCount ? band : 0;
    const bool crater = biome == ValleyLayout::LavaBiome;
    // Mesas, spurs and spires turn dark on the lava band; tarns and ruins look the same on all.
    // Kinds without a case of their own take the band's rock.
    switch (kind)
    {
    case LandformKind::Mesa: return crater ? MesaBasalt : MesaRed;
    case LandformKind::Spur: return crater ? MesaBasalt : RockRed;
    case LandformKind::Grove: return Groves[biome];
    case LandformKind::Spires: return crater ? SpireEmber : biome == ValleyLayout::HillBiome ? SpireHillLight : SpireIce;
    case LandformKind::Tarn: return RockSnow;
    case LandformKind::Ruin: return Ruin;
    default: return Rocks[biome];
    }
}

std::optional<PartLook> HillTwin(PartLook look)
{
    return look == PartLook::RockHillLight    ? std::optional(PartLook::RockHillShadow)
           : look == PartLook::SpireHillLight ? std::optional(PartLook::SpireHillShadow)
                                              : std::nullopt;
}

// Draws in local units around the origin, leaving place and size to the caller. The switch has no
// default, so a PartLook without a case draws nothing.
void Part(PaletteMesh& mesh, PartLook look)
{
    const ModelFrame m{mesh};
    switch (look)
    {
    case PartLook::RockGrey: return Rock(m, {0x8A8F94, 0x7D8288, 0x6FA34A});
    case PartLook::RockMossy: return Rock(m, {0x6E7670, 0x5A625C, 0x3F6B35});
    case PartLook::RockBlue: return Rock(m, {0x7A8C90, 0x66787C, 0x6FA88A});
    case PartLook::RockPale: return Rock(m, {0xA8A49C, 0x948F86, 0x9FCB80, 0xF2C4D6, RockTrim::Flowers});
    case PartLook::RockTan: return Rock(m, {0xA89C80, 0x8C8574, 0x6E8A4A});
    case PartLook::RockHillLight: return Rock(m, {0xF2EEE6, 0xE3DCCD, 0xD9C46A, 0xD9B860, RockTrim::Vein});
    case PartLook::RockHillShadow: return Rock(m, {0x2C2634, 0x3A3344, 0x6A4F8A, 0xFF5A1F, RockTrim::GlowingVeins});
    case PartLook::RockForest: return Rock(m, {0x4A5248, 0x3E463C, 0x4F8A4A, 0x9CF0C8, RockTrim::GlowingVeins});
    case PartLook::RockSnow: return Rock(m, {0xA9B4BE, 0x95A0AA, 0xF4F8FA});
    case PartLook::RockRed: return RedRock(m);
    case PartLook::MesaRed: return Mesa(m, false);
    case PartLook::MesaBasalt: return Mesa(m, true);
    case PartLook::GroveOak: return Grove(m, 0x6B4A31, 0x4F8F3A, 0x63A845, 0x3E7A30);
    case PartLook::GrovePine: return PineGrove(m);
    case PartLook::GroveWillow: return Grove(m, 0x5A4A36, 0x8DBF5A, 0x7FAF4F, 0x5E8A3E, true);
    case PartLook::GroveCherry: return Grove(m, 0x5A3A34, 0xF4B6CC, 0xF7C9D8, 0x7FA84A);
    case PartLook::GroveGlow: return GlowGrove(m);
    case PartLook::SpireIce: return Spire(m, 0xBFE6F5, 0x9ED2EA, 0xDDF4FC);
    case PartLook::SpireEmber: return Spire(m, 0x2A2422, 0x3A3230, 0x1E1A18, 0xFF7A2F, true);
    case PartLook::SpireHillLight: return Spire(m, 0xF2EEE6, 0xE3DCCD, 0xD8D0C4, 0xE8C547);
    case PartLook::SpireHillShadow: return Spire(m, 0x2C2634, 0x3A3344, 0x221C2A, 0xFF5A1F, true);
    case PartLook::TarnIce: return TarnIce(m);
    case PartLook::Ruin: return Ruin(m);
    }
}

void GateLine(PaletteMesh& mesh, float x0, float x1, float z, Paint line, Paint trim, Paint glow, float step)
{
    constexpr float FirstPost = 180, LastPost = 1641, PostEvery = 24;
    // Rounds up so that no strip is longer than step: 820 metres at a step of 100 give 9 strips of
    // 91.1. The minimum of 1 keeps the next line from dividing by zero when x0 equals x1.
    const int strips = std::max(1, static_cast<int>(std::ceil((x1 - x0) / step)));
    const float width = (x1 - x0) / strips;
    for (int i = 0; i < strips; ++i)
        mesh.Quad({x0 + width * (i + 0.5f), 0.045f, z}, {width / 2, 0, 0}, {0, 0, 1.1f}, line);
    // Works by distance from the road's middle, so x0 and x1 must lie on the same side of it.
    const float near = std::min(std::abs(x0), std::abs(x1)), far = std::max(std::abs(x0), std::abs(x1));
    // Posts keep to a fixed grid of 180 + 24n, wherever the line starts: near = 200 gives ceil(20
    // / 24) = 1 and a first post at 204. near counts and far doesn't, so two lines that meet at
    // 300 put one post there, not two. The last fits at 1620.
    for (float off = FirstPost + PostEvery * std::max(0.0f, std::ceil((near - FirstPost) / PostEvery)); off < far && off <= LastPost;
         off += PostEvery)
    {
        const float x = x0 + x1 < 0 ? -off : off;
        mesh.Box({x, 0.35f, z}, {0.5f, 0.7f, 0.5f}, trim);
        EggModels::Gem(mesh, {x, 0.86f, z}, 0.32f, glow, Glow);
    }
}

void EdgeCliff(PaletteMesh& mesh, int side, float atZ, HillLook look)
{
    const uint32_t hash = ArtHash::Of(side, Rounded(atZ), 11);
    const float z = atZ + 2.5f * Signed(hash);
    const int band = BandFor(z);
    if (band == ValleySides::FarmsteadBand)    // a green mound
    {
        const float x = side * (1655 + 4 * Unit(hash >> 3));
        mesh.Ball({x, -1, z}, {18, 11 + 6 * Unit(hash >> 5), 14}, Vary(0x6FA34A, hash));
        if (hash % 4 == 0)
            ValleyProps::TreeOn(mesh, {x - 3 * side, 2.5f, z}, 1.1f, hash);
        // The colour lookups below are indexed by biome, so the farmstead band has to leave here.
        return;
    }
    const bool hill = band == ValleyLayout::HillBiome, dark = hill && look == HillLook::Shadow;
    const uint32_t rock = dark ? 0x2C2634 : hill ? 0xD8D0C4 : RockHex[band];
    const uint32_t cap = dark ? HillGrassHex(look) : hill ? 0xD9C46A : CapHex[band];
    const float height = 14 + 20 * Unit(hash >> 6), width = 9 + 4 * Unit(hash >> 9), depth = 10 + 3 * Unit(hash >> 12);
    const Quat turn = Euler(0, 12 * Signed(hash >> 15), 3 * side * Signed(hash >> 18));
    const ModelFrame front{mesh, {side * (1653.5f + 1.5f * Unit(hash >> 4)), height / 2 - 1, z}, turn};
    // The back block is higher whatever the front's height: 14 gives 24.9 and 20 gives 33, so it
    // shows above.
    const float backHeight = 1.35f * height + 6;
    const ModelFrame back{mesh, {side * (1662 + 3 * Unit(hash >> 21)), backHeight / 2 - 1, z + 4}, turn};
    front.Box(Zero, {width, height, depth}, Vary(rock, hash));
    mesh.Box(front.At + Vec3(0, height / 2 + 0.4f, 0), {width + 0.6f, 1, depth + 0.6f}, turn, cap);
    back.Box(Zero, {width + 2, backHeight, depth + 2}, Vary(rock, hash >> 2));
    mesh.Box(back.At + Vec3(0, backHeight / 2 + 0.4f, 0), {width + 2.6f, 1.2f, depth + 2.6f}, turn, cap);

    const float inner = -side * (width / 2 + 0.03f);
    const bool even = hash % 2 == 0;
    const auto vein = [&](float down, float thick, uint32_t colour, int slot)
    {
        mesh.Box(front.At + Vec3(-side * (width / 2 + 0.02f), -down * height, 0), {0.05f, 0.6f * height, thick}, turn, colour, slot);
    };
    if (hill && even)
        vein(0.12f, 0.35f, dark ? 0xFF5A1F : 0xE8C547, dark ? Glow : Lit);
    if (band == ValleyLayout::LavaBiome && even)
        vein(0.15f, 0.4f, 0xFF6A2F, Glow);
    if (band == 4)    // snow lies on a ledge
        mesh.Box(front.At + Vec3(-side * (width / 2 - 1), 0.15f * height, 0), {1.5f, 0.6f, 0.9f * depth}, turn, 0xF4F8FA);
    if (band == ValleyLayout::BlossomBiome && even)
    {
        // The block's top is at height - 1 and the cap adds 0.9, which makes height - 0.1 the
        // ground for the tree.
        const ModelFrame tree{mesh, {front.At.x, height - 0.1f, z}};
        tree.Prism(Zero, 0.3f, 0.2f, 1.6f, 6, 0x5A3A34);
        tree.Ball({0, 2.4f, 0}, {3.4f, 2.4f, 3.2f}, Vary(0xF4B6CC, hash >> 4));
    }
    for (int i = 0; i < 3 && band == ValleyLayout::TempleBiome && even; ++i)
    {
        const float length = height * (0.25f + 0.2f * Unit(hash >> (8 + 3 * i)));
        front.Box({inner, height / 2 - length / 2, 2.6f * (i - 1)}, {0.06f, length, 0.7f}, Vary(0x5E8A3A, hash >> i));
    }
    if (band == ValleyLayout::ForestBiome)
        ForestCliff(mesh, front, height, inner, side, hash);
}

// Works out what stands at x without drawing it, and gives the same answer each time for the same
// x. The kind comes from hash % 4, so MouthKind needs the values 0 to 3. The hash goes along for
// the barn's turn and the sails.
MouthPlace MouthAt(float x)
{
    const uint32_t hash = ArtHash::Of(Rounded(x), 5, 2641);
    return {static_cast<MouthKind>(hash % 4), {x, 0, -107 + 1.5f * Signed(hash >> 4)}, hash};
}

void MouthBuilding(PaletteMesh& mesh, float x)
{
    const MouthPlace place = MouthAt(x);
    const ModelFrame model{mesh, place.At};
    switch (place.Kind)
    {
    case MouthKind::Barn: return ValleyProps::BarnInto(mesh, place.At, 14 * Signed(place.Hash >> 8));
    case MouthKind::Silos:
        for (const float side : {-3.2f, 3.2f})
            Silo(model.Part({side, 0, -2}));
        return;
    // Four sails look the same after each 90 degrees, so a quarter turn covers all positions.
    case MouthKind::Windmill: return Windmill(model.Part({0, 0, -4}), 90 * Unit(place.Hash >> 12));
    case MouthKind::Farmhouse: return Farmhouse(model);
    }
}

}
