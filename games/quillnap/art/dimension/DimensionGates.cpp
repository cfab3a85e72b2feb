/*
 * Assembles the gates and nests of the dimension from boxes, discs and small shared parts.
 * GateArch asks `into` for the mesh at the place of each piece, so one gate can be spread over
 * several pieces of landscape, and it hands pillars, sign and bats to the helpers. Nest lays twigs
 * in a circle and leaves the extras to Keepsake. Both index tables by the biome's distance from
 * FirstBiome.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"
#include "games/quillnap/logic/map/DimensionLayout.h"

// The arch where each biome begins, its bats, and the biomes' nests.
namespace Zuvo::Games::Quillnap::DimensionModels
{

namespace
{

constexpr float HalfWidth = DimensionLayout::GateArchWidth / 2;

struct NestLook
{
    uint32_t EvenTwigs, OddTwigs, Bed;
};
constexpr std::array<NestLook, 3> Nests{{{0x4E4852, 0x38343E, 0x6A6A62}, {0x5A6A3A, 0x4A3424, 0x4F6A3A}, {0x5A3E30, 0x3A2A24, 0x7A2A3A}}};

/// What only the nests of one biome have, besides the eggs.
void Keepsake(const ModelFrame& nest, int biome, int seed)
{
    // The seed alone picks the spot on the rim; the extras below are set 2 or 3 radians further
    // on, clear of it.
    const float angle = 2 * Pi * ArtHash::Unit(ArtHash::Of(seed, 7, 909));
    const ModelFrame rim = nest.Part(Around(angle, 0.5f, 0.12f));
    if (biome == 11)
    {
        nest.Disc(Around(angle + 2, 0.78f, 0.03f), 0.26f, 0.24f, 7, 0x3E6A34);
        return Gem(rim, {0, 0.08f, 0}, 0.1f, 0xB8FF9A, Glow);
    }
    const float candle = biome == 12 ? 0.13f : 0.1f;
    rim.Prism(Zero, 0.035f, 0.03f, candle, 6, CandleWax);
    // The flame is placed from the candle's height, so it stays 0.05 above the wax for both
    // lengths.
    Gem(rim, {0, candle + 0.05f, 0}, 0.08f, Flame, Glow);
    if (biome == 12)
        nest.Box({0, 0.135f, 0}, {0.5f, 0.03f, 0.5f}, Euler(0, 45, 0), 0x8A3A4A);    // a lace cloth
    else
        nest.Box(Around(angle + 3, 0.72f, 0.05f), {0.24f, 0.04f, 0.04f}, Euler(0, angle * RadToDeg, 0), Bone);
}

// `t` runs from 0 to 1 across the gate: 9.6 high at both ends, 11.8 in the middle.
float ArchHeight(float t) { return 9.6f + 2.2f * std::sin(Pi * t); }

void GatePillar(const ModelFrame& pillar, uint32_t glow, const LanternSpot& lantern)
{
    constexpr uint32_t Shaft = 0x4A4652, Trim = 0x2E2A36;
    pillar.Box({0, 4.5f, 0}, {1.25f, 9, 1.25f}, Shaft);
    pillar.Box({0, 0.3f, 0}, {1.45f, 0.6f, 1.45f}, Trim);
    pillar.Box({0, 9.25f, 0}, {1.9f, 0.5f, 1.9f}, Trim);
    // The glowing bands stand out 0.035 from the shaft's face at z = -0.625. The pumpkin on top is
    // turned to that same side.
    for (int i = 0; i < 4; ++i)
        pillar.Box({0, 1.6f + 1.9f * i, -0.64f}, {0.5f, 0.06f, 0.04f}, Euler(0, 0, i % 2 ? -12 : 12), glow, Glow);
    Pumpkin(pillar.Mesh, pillar.Point(0, 9.5f, 0), 1.3f, Euler(0, 180, 0), JackOLantern);
    Shine(lantern, pillar.Point(0, 10.1f, 0), LampKind::Pumpkin);
}

void GateSign(const ModelFrame& sign, const std::string& label, uint32_t glow)
{
    constexpr float Board = 15.4f;
    sign.Box(Zero, {16.6f, 4, 0.42f}, 0x2E2A36);
    sign.Box(Zero, {16, 3.5f, 0.5f}, 0x1E1A24);
    // Text takes 0.24 per pixel until the board is full: a width of 80 shrinks it to 0.1925. The
    // lower bound of 2 keeps an empty label from dividing by zero.
    const float pixel = std::min(0.24f, Board / std::max(2, EggModels::TextWidth(label)));
    // Reversing the text's right for each side lets it read properly from both. These are the
    // world's axes, so the sign's frame must not be turned.
    for (const float side : Sides)
        EggModels::Text(sign.Mesh, label, sign.Point(0, 0, 0.27f * side), Right * -side, Up, pixel, glow, Glow);
}

}

void Nest(PaletteMesh& mesh, const Vec3& at, int biome, int seed)
{
    // Clamping gives a biome outside the table the nearest look.
    const NestLook& look = Nests[std::clamp(biome - DimensionLayout::FirstBiome, 0, 2)];
    const ModelFrame nest{mesh, at};
    nest.Disc({0, 0.12f, 0}, 0.42f, 0.42f, 10, look.Bed);
    for (int i = 0; i < 11; ++i)
    {
        const uint32_t hash = ArtHash::Of(seed, i, 5);
        // An eleventh of a turn for each twig, plus a little disorder from its own hash.
        const float angle = 2 * Pi * i / 11 + 0.15f * Sway(hash, 0);
        const Vec3 middle = Around(angle, 0.45f, 0.1f + 0.05f * (i % 2));
        // In this biome twigs 0, 3, 6 and 9 stand upright; the rest lie flat.
        if (biome == 11 && i % 3 == 0)
            nest.Box(middle + Vec3(0, 0.15f, 0), {0.04f, 0.5f, 0.04f}, Euler(14 * Sway(hash, 1), 0, 14 * Sway(hash, 2)), look.EvenTwigs);
        else
            nest.Box(middle, {0.07f, 0.07f, 0.42f}, Euler(18 * Sway(hash, 1), 20 * Sway(hash, 2) - angle * RadToDeg, 12 * Sway(hash, 3)),
                     i % 2 ? look.OddTwigs : look.EvenTwigs);
    }
    Keepsake(nest, biome, seed);
}

void Bat(PaletteMesh& mesh, const Vec3& at, const Quat& turn, float size, uint32_t colour)
{
    const ModelFrame bat{mesh, at, turn, size};
    bat.Box(Zero, {0.14f, 0.22f, 0.08f}, colour);
    bat.Box({0, 0.14f, 0}, {0.12f, 0.1f, 0.08f}, colour);
    for (const float s : Sides)
    {
        bat.Box({0.04f * s, 0.21f, 0}, {0.03f, 0.07f, 0.06f}, colour);
        // Both triangles of a wing share the edge from `root` to `low`. The points go through the
        // frame here because Tri2 draws straight into the mesh.
        const Vec3 root = bat.Point(0.05f * s, 0.06f, 0), tip = bat.Point(0.5f * s, 0.12f, 0), low = bat.Point(0.275f * s, -0.08f, 0);
        Tri2(mesh, root, tip, low, colour);
        Tri2(mesh, root, low, bat.Point(0.12f * s, -0.1f, 0), colour);
    }
}

void GateArch(const MeshAt& into, int biome, const std::string& label, const LanternSpot& lantern)
{
    const BiomeSpec& spec = DimensionLayout::Spec(biome);
    // There is no clamp here, unlike in Nest, so the biome must have an entry in the table.
    const uint32_t glow = GateGlow[biome - DimensionLayout::FirstBiome];
    const Vec3 gate = spec.GateCentre();
    for (const float s : Sides)
    {
        const Vec3 foot = gate + Vec3(HalfWidth * s, 0, 0);
        GatePillar({into(foot), foot}, glow, lantern);
    }

    constexpr int Segments = 14;
    const auto onArch = [&](float t) { return gate + Vec3(HalfWidth * (2 * t - 1), ArchHeight(t), 0); };
    for (int i = 0; i < Segments; ++i)
    {
        const Vec3 from = onArch(static_cast<float>(i) / Segments), to = onArch(static_cast<float>(i + 1) / Segments);
        // The middle of a segment decides which mesh receives it, together with the spike at its
        // start.
        PaletteMesh& mesh = into((from + to) * 0.5f);
        Stick(mesh, from, to, 0.16f, Iron);
        // Skipping the first segment leaves the arch's ends, above the pillars, without spikes: 13
        // in all.
        if (i > 0)
            mesh.Prism(from, 0.08f, 0, 0.5f, 4, Iron);
    }
    for (const float t : {0.32f, 0.7f})
        Bat(into(onArch(t)), onArch(t) + Vec3(0, 0.45f, 0), NoRotation, 1.2f, Iron);

    const ModelFrame middle{into(gate), gate};
    middle.Box({0, 9.1f, 0}, {2 * HalfWidth + 0.6f, 0.5f, 0.5f}, Iron);
    // The hangers span 8.62 to 9.12 and so reach into both the beam, from 8.85, and the sign, up
    // to 8.9.
    for (const float s : Sides)
        middle.Box({5 * s, 8.87f, 0}, {0.12f, 0.5f, 0.12f}, Iron);
    GateSign(middle.Part({0, 6.9f, 0}), label, glow);

    if (biome == DimensionLayout::FirstBiome)
        return;
    for (int i = 0; i < 24; ++i)    // a row of lights marks the line
    {
        // The row runs from x = 2009 to 2285 whatever the gate's own x; only z follows the gate.
        const Vec3 at(2009 + 12 * i, 0, gate.z);
        // Leaves the passage and 4 units beyond each pillar's centre free of lights.
        if (std::abs(at.x - gate.x) < HalfWidth + 4)
            continue;
        PaletteMesh& mesh = into(at);
        Pumpkin(mesh, at, 0.55f, Euler(0, 180, 0), JackOLantern);
        Gem(mesh, at + Vec3(0, 0.85f, 0), 0.22f, glow, Glow);
    }
}

}
