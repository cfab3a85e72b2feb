/*
 * Builds the scenery that gives single places in the valley their look. Landmarks is the way in:
 * it calls one builder after another, and the builders here ask the ValleyCanvas for a ModelFrame
 * at their spot and add boxes, prisms and balls to it in local coordinates. They share nothing but
 * the canvas, so none relies on another having run. Irregular shapes draw their variation from
 * ArtHash, seeded with loop indices and constants.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/valley/ValleyCanvas.h"

// Single things that players find their way by.
namespace Zuvo::Games::Quillnap
{

namespace
{

using ArtHash::Signed;
using ArtHash::Unit;
using EggModels::Gem;
using EggModels::Stick;
constexpr int Glow = PaletteMesh::Glow, Lit = PaletteMesh::Lit;
constexpr float Sides[] = {-1, 1};

/// Red arches over the road through the blossom garden.
void SpiritArches(ValleyCanvas& canvas)
{
    constexpr uint32_t Red = 0xC8323A, Dark = 0x3A1A1E, Gold = 0xE8C547;
    bool lanterns = true;    // on every other one
    for (const float z : ValleyLayout::SpiritArchZ)
    {
        const ModelFrame arch = canvas.Model({0, 0, z});
        for (const float s : Sides)
        {
            const ModelFrame post = canvas.Model({ValleyLayout::SpiritArchHalfSpan * s, 0, z});
            post.Box({0, 0.25f, 0}, {0.8f, 0.5f, 0.8f}, 0x2B2A2E);
            post.Prism({0, 0.5f, 0}, 0.27f, 0.24f, 5.3f, 8, Red);
            post.Box({0, 5.85f, 0}, {0.5f, 0.3f, 0.5f}, Dark);
            // The tip is 2 long and tilted 14 degrees, so its inner end lies 0.97 in and 0.24 down
            // from its centre, at x 8.78 and y 5.95. That is where the dark beam of half length
            // 8.8 ends; change one and the other must follow.
            arch.Box({9.75f * s, 6.19f, 0}, {2, 0.42f, 0.6f}, Euler(0, 0, 14 * s), Dark);
        }
        arch.Box({0, 4.4f, 0}, {18.4f, 0.36f, 0.36f}, Red);
        arch.Box({0, 5.95f, 0}, {17.6f, 0.42f, 0.6f}, Dark);
        arch.Box({0, 5.65f, 0}, {17.2f, 0.22f, 0.5f}, Red);
        arch.Box({0, 5.05f, 0}, {1.4f, 1.05f, 0.14f}, Gold);
        arch.Box({0, 5.05f, 0}, {1.2f, 0.85f, 0.2f}, Dark);
        for (const float s : Sides)
        {
            // The dark plate's face lies at 0.1, so petals 0.02 thick centred at 0.105 stand out
            // by 0.015 on either side of the arch.
            const ModelFrame blossom = arch.Part({0, 5.05f, 0.105f * s});
            for (int i = 0; i < 5; ++i)
                blossom.Part(Zero, Euler(0, 0, 72 * i)).Box({0, 0.15f, 0}, {0.16f, 0.24f, 0.02f}, 0xFF8FC8, Glow);
            blossom.Box(Zero, {0.1f, 0.1f, 0.025f}, Gold, Glow);
        }
        for (const float x : {-4.0f, 4.0f})
        {
            if (!lanterns)
                continue;
            arch.Box({x, 3.97f, 0}, {0.03f, 0.45f, 0.03f}, Dark);
            arch.Box({x, 3.45f, 0}, {0.42f, 0.55f, 0.42f}, 0xFFFFFF, PaletteMesh::Lantern);
            for (const float y : {3.75f, 3.15f})
                arch.Box({x, y, 0}, {0.46f, 0.07f, 0.46f}, Dark);
            canvas.AddLantern(arch.Point(x, 3.45f, 0));
        }
        lanterns = !lanterns;
    }
}

/// Five low steps up, out of the ruins.
void TempleEnd(ValleyCanvas& canvas)
{
    const ModelFrame steps = canvas.Model(ValleyLayout::TempleStairCentre);
    for (int i = 0; i < 5; ++i)
    {
        const float height = 0.05f * (i + 1), z = 2 * i - 4;
        // Centred at half its height, each step rests on the ground. Five blocks 2 deep at z -4 to
        // 4 touch without a gap.
        steps.Box({0, height / 2, z}, {ValleyLayout::TempleStairWidth - 0.8f * i, height, 2}, i % 2 ? 0xA39C88 : 0xB8B09A);
        if (i % 2)
            steps.Box({3.1f * i - 9, height + 0.012f, z}, {1.6f, 0.02f, 1}, 0x6E8A44);
    }
}

/// From the hill into the forest: light in the west, shadow in the east.
void HillVerge(ValleyCanvas& canvas)
{
    constexpr struct
    {
        float Side;
        uint32_t Even, Odd, Stripe;
    } Halves[] = {{-1, 0xE8E2D4, 0xD8D0C0, 0xD9B860}, {1, 0x2A2430, 0x3A3344, 0x8A3A28}};
    const float from = ValleyLayout::Biomes[ValleyLayout::HillBiome].Far + 0.6f, to = ValleyLayout::Biomes[ValleyLayout::ForestBiome].Near - 0.8f;
    const float depth = (to - from) / 4;
    for (int i = 0; i < 4; ++i)
        for (const auto& half : Halves)
        {
            const float height = 0.04f * (i + 1), width = 15 - 0.5f * i;
            // The centre moves with half the width, so both halves keep their inner edge at x = 0
            // while the outer one draws in from 15 to 13.5.
            const ModelFrame step = canvas.Model({half.Side * width / 2, 0, from + depth * (i + 0.5f)});
            step.Box({0, height / 2, 0}, {width, height, depth}, i % 2 ? half.Odd : half.Even);
            if (i == 3)
                step.Box({0, height + 0.006f, 0.1f - depth / 2}, {width, 0.012f, 0.12f}, half.Stripe);
        }
}

// Adds one of the two trees; side is -1 or 1 and mirrors it. The trunk leans away from the road,
// the crown towards it.
void GreatTree(const ModelFrame& tree, int side)
{
    constexpr uint32_t Wood = 0x3E3226;
    PaletteMesh& mesh = tree.Mesh;
    tree.Prism(Zero, 3.4f, 2.4f, 17, 12, Euler(0, 0, -3 * side), Wood, Lit, true, 0.2f);
    for (int i = 0; i < 5; ++i)
    {
        const float angle = 0.4f * Pi * i + (side > 0 ? 2.9f : 0.3f);
        const Vec3 way(std::cos(angle), 0, std::sin(angle));
        Stick(mesh, tree.Point(way * 2.8f + Vec3(0, 1.2f, 0)), tree.Point(way * 6.5f - Vec3(0, 0.2f, 0)), 1, Wood);
    }
    for (int i = 0; i < 4; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, side, 983);
        // 3.0f keeps the division from being cut to whole metres: i = 1 moves the ball 1.67
        // further towards the road, not 1.
        tree.Ball({2 * Signed(hash) - side * (5 * i / 3.0f + 2), 20 + 3 * Unit(hash >> 4), 3 * Signed(hash >> 8)}, {12, 6.5f, 11},
                  Euler(0, 30 * i, 0), Vary(0x2F6B55, hash >> 2));
    }
    // A branch that meets the other tree's over the road
    const Vec3 bend(6 * side, 8.5f, 1708);
    // From here on the points are world coordinates, apart from the branch's start. Both trees end
    // their branch at x = 0, so they meet; moving the trees in ForestEnd won't move this joint or
    // the hanging lights.
    Stick(mesh, tree.Point(-2.2f * side, 2.5f, -0.8f), bend, 1.4f, Wood);
    Stick(mesh, bend, {0, 10.2f, 1707.6f}, 1.15f, Wood);
    for (int i = 0; i < 6; ++i)
    {
        constexpr uint32_t Lights[] = {0xFFE38A, 0x9CF0C8, 0xE6B8FF};
        const uint32_t hash = ArtHash::Of(i, side, 991);
        const float length = 1.6f + 2.2f * Unit(hash);
        const Vec3 top(side * (2.4f * i + 1), 9 + 1.6f * std::sin(0.7f * i) - 0.3f * i, 1707.8f);
        mesh.Box(top - Vec3(0, length / 2, 0), {0.12f, length, 0.12f}, hash & 1 ? 0x5E9A4A : 0x3F7A44);
        Gem(mesh, top - Vec3(0, length + 0.25f, 0), 0.5f, Lights[i % 3], Glow);
    }
}

/// The valley's far end: a shining pool among rune stones, between two great trees.
void ForestEnd(ValleyCanvas& canvas)
{
    const ModelFrame pool = canvas.Model({0, 0, 1707});
    pool.Disc({0, 0.05f, 0}, 6.2f, 4.4f, 24, 0x8FE3FF, Glow);
    // The factor 4.4 / 6.2 gives the ring the same oval as the water, so its inner rim follows the
    // water's edge.
    pool.Mesh.Ring(pool.Point(0, 0.045f, 0), 6.2f, 7.4f, 4.4f / 6.2f, 24, 0x5A6A54);
    for (int i = 0; i < 9; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 3, 977);
        const float angle = 2 * Pi * i / 9 + 0.2f, height = 1.8f + 1.1f * Unit(hash);
        // A turn of 90 minus the angle points the stone's z axis outward, so the face at -z, where
        // the rune goes, looks at the pool. The rune at -0.235 lies 0.01 before that face at
        // -0.225.
        const ModelFrame stone =
            pool.Part({8.6f * std::cos(angle), 0, 6.4f * std::sin(angle)}, Euler(0, 90 - angle * RadToDeg, 4 * Signed(hash >> 5)));
        stone.Box({0, height / 2, 0}, {0.9f, height, 0.45f}, Vary(0x6E7A70, hash));
        EggModels::Text(stone.Mesh, EggModels::Rune, stone.Point(0, 0.62f * height, -0.235f), stone.Turn * Right, Up, 0.09f, 0x9CF0C8, Glow);
    }
    for (const int side : {-1, 1})
        GreatTree(canvas.Model({15 * side, 0, 1711}), side);
}

/// Small, of stone: it has a light half and a dark one, as the hill has.
void Shrine(ValleyCanvas& canvas)
{
    constexpr uint32_t Stone = 0xA89CB8, DarkStone = 0x958AA6;
    const Vec3& spot = ValleyLayout::Current().ShrineSpot;
    // Two frames on one spot: the slab and bowls turn with the shrine, while the plinth and the
    // loose stones keep to the world's axes.
    const ModelFrame shrine = canvas.Model(spot, LookRotation(spot.x < 0 ? -Right : Right)), ground = canvas.Model(spot);
    ground.Prism(Zero, 1.05f, 0.95f, 0.3f, 8, DarkStone, Lit, true, Pi / 8);
    ground.Prism({0, 0.3f, 0}, 0.8f, 0.72f, 0.12f, 8, Stone, Lit, true, Pi / 8);
    shrine.Box({0, 0.95f, -0.25f}, {0.62f, 1.1f, 0.22f}, Stone);
    shrine.Box({0, 1.55f, -0.25f}, {0.7f, 0.12f, 0.28f}, DarkStone);
    for (const float s : Sides)
    {
        shrine.Box({0.09f * s, 1.1f, -0.135f}, {0.18f, 0.36f, 0.02f}, s < 0 ? 0xC9B98A : 0x5A4876);
        const Vec3 bowl(0.45f * s, 0.42f, 0.45f);
        shrine.Prism(bowl, 0.09f, 0.16f, 0.09f, 8, DarkStone, Lit, false);
        shrine.Disc(bowl + Vec3(0, 0.06f, 0), 0.12f, 0.12f, 8, s < 0 ? 0xD9B860 : 0x6A4F8A);
    }
    for (int i = 0; i < 5; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 17, 919);
        const float angle = 1.25f * i + 0.3f * Signed(hash), far = 1.5f + 0.5f * Unit(hash >> 6), size = 0.7f + 0.5f * Unit(hash >> 12);
        ground.Box({far * std::cos(angle), 0.06f, far * std::sin(angle)}, Vec3(0.5f, 0.16f, 0.36f) * size, Euler(0, 57 * angle, 4),
                   Vary(Stone, hash));
    }
}

}

void Landmarks(ValleyCanvas& canvas)
{
    SpiritArches(canvas);
    TempleEnd(canvas);
    HillVerge(canvas);
    ForestEnd(canvas);
    Shrine(canvas);
    // BuildVaultBody takes place and turn itself, so the canvas gives just the mesh for that
    // place, not a ModelFrame.
    const auto [at, rotation] = WhiskModels::VaultFrame(ValleyLayout::Current());
    WhiskModels::BuildVaultBody(canvas.At(at), at, rotation);
}

}
