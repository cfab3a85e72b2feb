/*
 * Builds a biome's gate: two pillars at x −20 and 20, a beam, a board with a label readable from
 * both sides, and a row of posts across the valley. GateArch picks the colours first, then draws
 * each part from them. The hill's gate alone has different colours in west and east, with
 * HillCrown on its pillars; the forest's gets ForestVine and hanging tendrils. Everything stands
 * at the biome's Near.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/valley/ValleyCanvas.h"

// One across the road where each biome begins, with what it asks of a player.
namespace Zuvo::Games::Quillnap
{

namespace
{

constexpr int Glow = PaletteMesh::Glow;

struct ArchColours
{
    Paint Stone, Dark, Shine;
};

/// Light in the west, shadow in the east.
void HillCrown(const ModelFrame& pillar, bool east)
{
    if (!east)
    {
        // A halo over the pillar's ball: ten bars 36° apart, each turned along the circle.
        // Neighbours are 0.37 apart and a bar is 0.38 long, so the ring closes.
        for (int i = 0; i < 10; ++i)
            pillar.Box({0.6f * std::cos(i * Pi / 5), 12.05f, 0.6f * std::sin(i * Pi / 5)}, {0.38f, 0.08f, 0.12f}, Euler(0, -(36.0f * i + 90), 0),
                       0xFFE08A, Glow);
        return;
    }
    for (const float s : {-1.0f, 1.0f})
    {
        // Both pieces of a horn share this point, so they meet. Stick takes points in the mesh's
        // space, hence the conversion.
        const Vec3 bend = pillar.Point(0.85f * s, 11.9f, 0);
        EggModels::Stick(pillar.Mesh, pillar.Point(0.4f * s, 11.3f, 0), bend, 0.22f, 0x16121C);
        EggModels::Stick(pillar.Mesh, bend, pillar.Point(0.9f * s, 12.45f, -0.2f), 0.15f, 0x16121C);
    }
}

void ForestVine(const ModelFrame& pillar, bool east)
{
    for (int i = 0; i < 9; ++i)
    {
        // The vine winds a little more than once round the pillar, 0.9 radians a step, while it
        // climbs from 0.6 to 9. The shift in the east keeps the two pillars from looking alike.
        const float angle = 0.9f * i + (east ? 1.4f : 0);
        const Vec3 at(0.68f * std::cos(angle), 0.6f + 1.05f * i, 0.68f * std::sin(angle));
        pillar.Box(at, {0.12f, 0.95f, 0.12f}, Euler(0, -angle * RadToDeg, 35), i % 2 ? 0x5E9A4A : 0x3F7A44);
        if (i % 3 == 1)
            EggModels::Gem(pillar.Mesh, pillar.Point(at * Vec3(1.1f, 1, 1.1f)), 0.24f, i % 2 ? 0x9CF0C8 : 0xE6B8FF, Glow);
    }
}

}

void GateArch(ValleyCanvas& canvas, int biome)
{
    const BiomeSpec& spec = ValleyLayout::Biomes[biome];
    const bool hill = biome == ValleyLayout::HillBiome, forest = biome == ValleyLayout::ForestBiome;
    // The biome indexes three tables without a check, so it must be valid for each of them.
    const ArchColours own{RockHex[biome], Palette::Shade(RockHex[biome], 0.7f), GateGlow[biome]};
    const ArchColours west = hill ? ArchColours{0xE8E2D4, 0xD9B860, 0xFFE08A} : own, east = hill ? ArchColours{0x2A2430, 0x4A3A56, 0xFF6A2E} : own;

    for (const float side : {-1.0f, 1.0f})
    {
        const ArchColours& colours = side < 0 ? west : east;
        const ModelFrame pillar = canvas.Model({20 * side, 0, spec.Near});
        pillar.Box({0, 5, 0}, {1.25f, 10, 1.25f}, colours.Stone);
        pillar.Box({0, 0.3f, 0}, {1.4f, 0.6f, 1.4f}, colours.Dark);
        pillar.Box({0, 10.3f, 0}, {2.1f, 0.6f, 2.1f}, colours.Dark);
        pillar.Ball({0, 11.1f, 0}, Vec3(0.9f), colours.Shine, Glow);
        if (hill)
            HillCrown(pillar, side > 0);
        if (forest)
            ForestVine(pillar, side > 0);
    }

    const ModelFrame arch = canvas.Model({0, 0, spec.Near});
    arch.Box({-10.3f, 9.5f, 0}, {20.6f, 1.2f, 1.3f}, west.Stone);
    arch.Box({10.3f, 9.5f, 0}, {20.6f, 1.2f, 1.3f}, east.Stone);
    arch.Box({0, 6.9f, 0}, {16.6f, 4, 0.42f}, own.Dark);
    // The inner board is smaller but thicker than its frame, 0.5 against 0.42, and so stands out
    // on both faces; the text at 0.27 clears its 0.25.
    arch.Box({0, 6.9f, 0}, {16, 3.5f, 0.5f}, Palette::Shade(own.Stone, 0.45f));
    for (const float x : {-5.0f, 5.0f})
        arch.Box({x, 8.95f, 0}, {0.18f, 0.9f, 0.18f}, own.Dark);
    const std::string label = EggModels::GateLabel(spec.Gate, canvas.Persian);
    // Long labels shrink to fit 15.4 of the board's 16; short ones stop at the cap. A width of 40
    // gives 0.385 in the forest and 0.24 elsewhere. An empty label counts as 1 wide, against
    // division by zero.
    const float pixel = std::min(15.4f / std::max(EggModels::TextWidth(label), 1), forest ? 0.42f : 0.24f);
    for (const float side : {-1.0f, 1.0f})    // read from both ways
        EggModels::Text(arch.Mesh, label, arch.Point(0, 6.9f, 0.27f * side), {-side, 0, 0}, Up, pixel, own.Shine, Glow);

    // The first biome gets no line. Posts at −12, 0 and 12 are left out, where the arch stands.
    for (int x = -156; x <= 156 && biome > 0; x += 12)    // the line across the valley
    {
        if (std::abs(x) < 24)
            continue;
        const ModelFrame post = canvas.Model({x, 0, spec.Near});
        post.Box({0, 0.35f, 0}, {0.5f, 0.7f, 0.5f}, own.Dark);
        EggModels::Gem(post.Mesh, post.Point(0, 0.86f, 0), 0.32f, own.Shine, Glow);
    }
    if (!forest)
        return;
    arch.Box({0, 10.18f, 0}, {41, 0.22f, 1.12f}, 0x4F8A4A);
    for (int i = 0; i < 9; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 9, 471);
        const float length = 1 + 1.2f * ArtHash::Unit(hash);
        // The centre at 9 − length / 2 holds each tendril's top at 9, just inside the beam,
        // whatever its length.
        arch.Box({4.6f * i - 18.4f, 9 - length / 2, i % 2 ? 0.62f : -0.62f}, {0.1f, length, 0.1f}, hash & 1 ? 0x5E9A4A : 0x3F7A44);
    }
}

}
