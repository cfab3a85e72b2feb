/*
 * Builds the small meshes for items and effects: jam and traps, crystals, a chest with its lid, a
 * koi, and single pieces such as puffs, petals and shards. Each builder starts a new PaletteMesh
 * on the kit, adds shapes in local coordinates and returns it; they share colours and helpers but
 * no state. The origin is what a caller has to know: some models stand on y 0, others are centred
 * on it, and the lid has its back edge there. The same arguments give the same mesh.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/EggArtKit.h"

// What players carry, lay and collect, and the pieces that effects are made of.
namespace Zuvo::Games::Quillnap::EggModels
{

namespace
{
constexpr int Glow = PaletteMesh::Glow;
constexpr uint32_t JamDark = 0xA8243F, JamLight = 0xE0506E, Jam = 0xC23455;

/// Points evenly around a circle on the ground.
Vec3 Around(float radians, float x, float y, float z) { return {x * std::cos(radians), y, z * std::sin(radians)}; }
}

PaletteMesh BuildTrap(EggArtKit& kit)
{
    PaletteMesh m(kit);
    // The puddle lies 0.02 above the ground and the lighter patch 0.005 above that, so neither
    // flickers.
    m.Disc({0, 0.02f, 0}, 0.62f, 0.5f, 12, JamDark);
    m.Disc({0.12f, 0.025f, -0.08f}, 0.25f, 0.18f, 8, JamLight);
    m.Ball({-0.32f, 0.05f, 0.18f}, {0.16f, 0.08f, 0.14f}, JamDark);
    m.Ball({0.36f, 0.04f, 0.22f}, {0.12f, 0.07f, 0.12f}, JamDark);
    // 78 degrees is nearly flat: the far end, 0.26 along the jar, comes out 0.25 towards -x and
    // just 0.05 higher than the foot.
    const ModelFrame jar{m, {0.18f, 0.13f, 0.02f}, Euler(0, 0, 78)};    // tipped over
    jar.Prism(Zero, 0.13f, 0.13f, 0.26f, 8, 0xDCEBF2);
    jar.Prism({0, 0.04f, 0}, 0.12f, 0.12f, 0.14f, 8, JamDark);
    jar.Prism({0, 0.26f, 0}, 0.135f, 0.135f, 0.05f, 8, 0xE8C547);
    return m;
}

PaletteMesh BuildJam(EggArtKit& kit)
{
    PaletteMesh m(kit);
    m.Disc({0, 0.03f, 0}, 1.4f, 1.2f, 14, JamDark);
    // Six lumps, 60 degrees apart on an oval of 0.9 by 0.8, stay inside the puddle's 1.4 by 1.2.
    // They are 0.2 high around y 0.08, so they dip 0.02 into the ground and show no gap.
    for (int i = 0; i < 6; ++i)
        m.Ball(Around(i * Pi / 3 + 0.3f, 0.9f, 0.08f, 0.8f), {0.4f, 0.2f, 0.35f}, Jam);
    return m;
}

// A single block centred on the origin; colour and slot are passed to the mesh as the caller gives
// them.
PaletteMesh BuildRingStep(EggArtKit& kit, Paint colour, int slot)
{
    PaletteMesh m(kit);
    m.Box(Zero, {0.36f, 0.08f, 0.1f}, colour, slot);
    return m;
}

PaletteMesh BuildHourglass(EggArtKit& kit)
{
    PaletteMesh m(kit);
    for (const float y : {0.38f, -0.38f})
        m.Box({0, y, 0}, {0.5f, 0.06f, 0.5f}, 0x7A5636);
    // Both bulbs start at the origin with a radius of 0.04 and widen to 0.2, the second one upside
    // down. The waist is therefore the point that the model turns around.
    m.Prism(Zero, 0.04f, 0.2f, 0.34f, 8, 0xCFE9F5, Glow);
    m.Prism(Zero, 0.04f, 0.2f, 0.34f, 8, Euler(180, 0, 0), 0xFFD36B, Glow);
    return m;
}

PaletteMesh BuildPuff(EggArtKit& kit)
{
    PaletteMesh m(kit);
    m.Ball(Zero, Vec3(0.5f), 0xEDE6DA);
    m.Ball({0.22f, 0.08f, 0.05f}, Vec3(0.32f), 0xEDE6DA);
    m.Ball({-0.2f, 0.1f, -0.06f}, Vec3(0.3f), 0xEDE6DA);
    return m;
}

PaletteMesh BuildCrystal(EggArtKit& kit)
{
    PaletteMesh m(kit);
    // The shards start 0.02 below the ground, so the tilted ones don't lift off it, and the disc
    // covers their feet.
    Shard(m, {0, -0.02f, 0}, 0.15f, 0.66f, NoRotation, 0xFF8FC8, Glow);
    Shard(m, {0.13f, -0.02f, 0.04f}, 0.1f, 0.42f, Euler(0, 30, -24), 0xFFC6E2, Glow);
    Shard(m, {-0.11f, -0.02f, -0.06f}, 0.11f, 0.46f, Euler(16, 10, 22), 0xE85AA8, Glow);
    m.Disc({0, 0.015f, 0}, 0.26f, 0.22f, 8, 0xF2B8D0);
    return m;
}

PaletteMesh BuildGlint(EggArtKit& kit)
{
    PaletteMesh m(kit);
    // A wide and a tall sliver cross into a star with four points, and the small square on edge
    // fills its middle.
    Diamond(m, Zero, 0.5f, 0.07f, NoRotation, 0xFFFFFF, 0xFFFFFF, Glow, false);
    Diamond(m, Zero, 0.07f, 0.5f, NoRotation, 0xFFFFFF, 0xFFFFFF, Glow, false);
    Diamond(m, Zero, 0.16f, 0.16f, Euler(0, 0, 45), 0xFFE3F1, 0xFFE3F1, Glow, false);
    return m;
}

PaletteMesh BuildPetal(EggArtKit& kit)
{
    PaletteMesh m(kit);
    Diamond(m, Zero, 0.32f, 0.5f, NoRotation, 0xF7B2CB, 0xFBD6E3, Glow, true);
    return m;
}

PaletteMesh BuildQuad(EggArtKit& kit)
{
    PaletteMesh m(kit);
    // The last argument spans 0, 0 to 1, 1, so the quad shows the whole texture once.
    m.QuadUv(Zero, {0.5f, 0, 0}, {0, 0.5f, 0}, {0, 0, 1, 1});
    return m;
}

PaletteMesh BuildChest(EggArtKit& kit)
{
    constexpr uint32_t Gold = 0xB8A040;
    PaletteMesh m(kit);
    m.Box({0, 0.27f, 0}, {0.9f, 0.46f, 0.6f}, 0x4A2E5A);
    // The front is at z 0.3 and its details are stacked outwards: grooves to 0.306, lock to 0.32,
    // eye to 0.327, pupil to 0.332. Pushed back by a little, a part would vanish in the one behind
    // it.
    for (const float y : {0.16f, 0.34f})
        m.Box({0, y, 0.301f}, {0.86f, 0.02f, 0.01f}, 0x3A2248);
    // The bands are 0.01 higher and 0.02 deeper than the body, which makes them stand out from it.
    for (const float x : {-1.0f, 1.0f})
        m.Box({0.28f * x, 0.27f, 0}, {0.08f, 0.47f, 0.62f}, Gold);
    for (const float x : {-1.0f, 1.0f})
        for (const float z : {-1.0f, 1.0f})
            m.Box({0.4f * x, 0.03f, 0.24f * z}, {0.12f, 0.06f, 0.12f}, Gold);
    m.Box({0, 0.38f, 0.305f}, {0.18f, 0.17f, 0.03f}, Gold);
    m.Box({0, 0.385f, 0.322f}, {0.09f, 0.055f, 0.01f}, 0x9BFF5A, Glow);    // it looks at whoever opens it
    m.Box({0, 0.385f, 0.329f}, {0.028f, 0.05f, 0.006f}, 0x16141A);
    m.Quad({0, 0.495f, 0}, {0.4f, 0, 0}, {0, 0, 0.26f}, 0xB57CFF, Glow);
    return m;
}

PaletteMesh BuildChestLid(EggArtKit& kit)
{
    PaletteMesh m(kit);
    // Reaches from z 0 to 0.62, so the origin is on the back edge and a turn around x opens the
    // lid as on a hinge. Parts added here must keep to that, or they swing around the wrong line.
    m.Box({0, 0.08f, 0.31f}, {0.92f, 0.16f, 0.62f}, 0x553468);
    m.Box({0, 0.19f, 0.31f}, {0.84f, 0.08f, 0.5f}, 0x553468);
    for (const float x : {-1.0f, 1.0f})
        m.Box({0.28f * x, 0.12f, 0.31f}, {0.08f, 0.25f, 0.64f}, 0xB8A040);
    // Teeth from x -0.3 to 0.3 along the front edge. They hang down to -0.06, below the lid's rim
    // at y 0.
    for (int i = 0; i < 6; ++i)
        m.Box({-0.3f + 0.12f * i, -0.025f, 0.615f}, {0.06f, 0.07f, 0.03f}, 0xF4F1EA);
    return m;
}

PaletteMesh BuildKoi(EggArtKit& kit)
{
    constexpr uint32_t Red = 0xE8503A, Cream = 0xF5F0E8;
    PaletteMesh m(kit);
    // The fish looks along +z: its eyes are at 0.2 and its tail at -0.31. The belly is at 0.065 -
    // 0.055 = 0.01, just above y 0.
    m.Ball({0, 0.065f, 0}, {0.17f, 0.11f, 0.48f}, Cream);
    m.Box({0.02f, 0.114f, 0.1f}, {0.1f, 0.02f, 0.14f}, Euler(0, 12, 0), Red);
    m.Box({-0.02f, 0.11f, -0.08f}, {0.09f, 0.02f, 0.12f}, Euler(0, -20, 0), Red);
    m.Box({0, 0.126f, 0}, {0.014f, 0.035f, 0.14f}, Red);
    // The turns change sign together with x; otherwise both fins of a pair would point the same
    // way.
    for (const float s : {-1.0f, 1.0f})
    {
        m.Box({0.055f * s, 0.09f, -0.31f}, {0.02f, 0.06f, 0.16f}, Euler(0, 24 * s, 0), Red);
        m.Box({0.1f * s, 0.075f, 0.08f}, {0.08f, 0.012f, 0.06f}, Euler(0, 30 * s, -12 * s), Cream);
        m.Box({0.045f * s, 0.1f, 0.2f}, Vec3(0.02f), 0x16141A);
    }
    return m;
}

PaletteMesh BuildBubble(EggArtKit& kit)
{
    PaletteMesh m(kit);
    m.Ball(Zero, One, 0xCFF7C4);
    m.Box({-0.2f, 0.22f, -0.3f}, {0.18f, 0.18f, 0.06f}, 0xFFFFFF, Glow);
    return m;
}

PaletteMesh BuildHalo(EggArtKit& kit)
{
    PaletteMesh m(kit);
    // On a radius of 0.5, blocks 30 degrees apart have their middles 0.26 from each other, so a
    // length of 0.29 closes the ring. The yaw is negative because Around goes from x towards z and
    // a yaw goes the other way; the 90 lays a block along the circle.
    for (int i = 0; i < 12; ++i)
        m.Box(Around(i * Pi / 6, 0.5f, 0, 0.5f), {0.29f, 0.07f, 0.09f}, Euler(0, -(30.0f * i + 90), 0), 0xFFE08A, Glow);
    return m;
}

PaletteMesh BuildJamBlob(EggArtKit& kit)
{
    PaletteMesh m(kit);
    m.Ball(Zero, {0.26f, 0.23f, 0.27f}, 0xB8284F);
    m.Ball({0.02f, -0.11f, -0.04f}, {0.1f, 0.12f, 0.1f}, 0xB8284F);
    m.Box({-0.055f, 0.07f, -0.1f}, {0.07f, 0.045f, 0.02f}, Euler(0, 0, 20), 0xFFB3C6, Glow);
    return m;
}

PaletteMesh BuildSplat(EggArtKit& kit)
{
    PaletteMesh m(kit);
    m.Disc({0, 0.02f, 0}, 0.5f, 0.42f, 10, JamDark);
    m.Disc({-0.08f, 0.025f, 0.06f}, 0.18f, 0.13f, 7, JamLight);
    for (int i = 0; i < 7; ++i)
    {
        // The seeds are fixed, so the drops look uneven but come out the same in each call.
        // Distance and width use shifted hashes, so they don't simply follow the angle.
        const uint32_t hash = ArtHash::Of(i, 9, 511);
        const float angle = i * 2 * Pi / 7 + ArtHash::Signed(hash) * 0.3f;
        // Drops start at 0.52 from the middle, just outside the puddle's radius of 0.5.
        const float far = ArtHash::Unit(hash >> 6) * 0.22f + 0.52f, width = ArtHash::Unit(hash >> 12) * 0.05f + 0.06f;
        m.Box(Around(angle, far, 0.02f, far), {width, 0.03f, 1.3f * width}, Euler(0, -angle * RadToDeg, 0), Jam);
    }
    return m;
}

PaletteMesh BuildShard(EggArtKit& kit)
{
    PaletteMesh m(kit);
    // Half of the length is below the origin, so the shard is centred on it.
    Shard(m, {0, -0.25f, 0}, 0.09f, 0.5f, NoRotation, 0xC77DFF, Glow);
    return m;
}

PaletteMesh BuildAbyssCrystal(EggArtKit& kit)
{
    PaletteMesh m(kit);
    // Two cones with the same radius and six sides meet at y -0.15: one rises 1.35 to 1.2, the
    // other drops 0.95 to -1.1.
    m.Prism({0, -0.15f, 0}, 0.46f, 0, 1.35f, 6, NoRotation, 0xB57CFF, Glow, false);
    m.Prism({0, -0.15f, 0}, 0.46f, 0, 0.95f, 6, Euler(180, 0, 0), 0x8F5CFF, Glow, false);
    Shard(m, {0.34f, -0.2f, 0.1f}, 0.2f, 0.9f, Euler(0, 20, -24), 0xE07CFF, Glow);
    Shard(m, {-0.3f, -0.1f, -0.12f}, 0.17f, 0.75f, Euler(12, 0, 28), 0x9FD8FF, Glow);
    // The collar runs from -0.32 to -0.02 and is wider than both cones, so it hides the seam
    // between them.
    m.Prism({0, -0.32f, 0}, 0.54f, 0.5f, 0.3f, 6, Euler(0, 30, 0), 0x2A1A44);
    for (int i = 0; i < 3; ++i)
        m.Box(Around(i * 2 * Pi / 3, 0.55f, -0.17f, 0.55f), Vec3(0.12f), Euler(45, 120.0f * i, 45), 0xFFD6FF, Glow);
    return m;
}

}
