/*
 * Builds the cliffs along both long sides and both ends of the dimension, a tower behind the north
 * end and the mouth of the tunnel. Ridge drives it: side pieces at fixed steps first, then the end
 * walls, the tower and the tunnel. Positions are world coordinates, and the MeshAt callback picks
 * the mesh that a piece near that point goes into. Sizes, turns and shades come from hashes of a
 * piece's place, so no piece depends on the one before it and a rebuild gives the same cliffs.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"
#include "games/quillnap/logic/map/DimensionLayout.h"

// The rock that closes the dimension in, with a tunnel for the train.
namespace Zuvo::Games::Quillnap::DimensionModels
{

namespace
{

// The values index Rock and Top, so this order, the colours there and the order of
// DimensionLayout::Biomes have to agree.
enum Band : uint8_t { Graveyard, Swamp, Manor };
constexpr std::array<uint32_t, 3> Rock{0x5A5566, 0x4C5C50, 0x5A4C60}, Top{0x626848, 0x5E8046, 0x4E3E58};
constexpr float TunnelZ = 45;

// Takes the first biome whose far edge plus Slack isn't passed yet, so Biomes must be sorted by
// Far. A rock centred 3 units past a border still gets the nearer biome's colours, one 6 units
// past it gets the next. Rocks beyond the last border count as Manor.
int BandOf(float z)
{
    constexpr float Slack = 5;
    for (int i = 0; i < DimensionLayout::BiomeCount; ++i)
        if (z <= DimensionLayout::Biomes[i].Far + Slack)
            return i;
    return Manor;
}

/// What grows on a rock: on top of it, or down the face that looks to the road.
void Dress(const ModelFrame& rock, const Vec3& size, float inward, int band, uint32_t hash)
{
    // The frame's origin is the rock's middle. The cap is 1 thick around size.y / 2 + 0.4, so its
    // surface is at + 0.9. The face gets 0.03 extra to keep thin strips from vanishing in the
    // rock.
    const Vec3 top(0, size.y / 2 + 0.9f, 0), face(inward * (size.x / 2 + 0.03f), 0, 0);
    if (band == Graveyard && hash % 2 == 0)
        RidgeTree(rock.Mesh, rock.Point(top), hash);
    if (band == Swamp)
        for (int i = -1; i <= 1; ++i)
        {
            // Strips of differing length hang from one height: with size.y 20 and length 6 the
            // middle is at 7, so the strip runs from 4 up to 10, the rock's upper edge.
            const float length = size.y * (0.2f + 0.25f * Chance(hash, 10 + i));
            rock.Box(face + Vec3(0, (size.y - length) / 2, 2.6f * i), {0.1f, length, 0.6f}, i == 0 ? 0x6A7A5A : 0x5A6A4A);
        }
    if (band == Manor && hash % 2 == 0)
        for (const float s : Sides)
            rock.Prism(top + Vec3(1.5f * s, -0.5f, 2 * Sway(hash, 12 + static_cast<int>(s))), 1, 0, 4 + 3 * Chance(hash, 15 + static_cast<int>(s)), 5,
                       Vary(Rock[band], hash >> 3));
    // Looks at bits 1 and 2, so one hash in four passes, whatever bit 0 decided for the trees and
    // spires above.
    if ((hash & 6) == 0)    // something shines in a crack
        rock.Box(face + Vec3(0, -0.18f * size.y, 0), {0.2f, 0.1f, 0.9f}, GhostGreen, Glow);
}

/// Boulders at a wall's foot, so that it doesn't cut the ground in a line.
void Scree(const MeshAt& into, const Vec3& at, int band, uint32_t hash)
{
    // Becomes the frame's scale, so the prism below is measured in fractions of it and sinks
    // deeper the bigger the boulder is.
    const float size = 2 + 2.2f * Chance(hash, 30);
    const ModelFrame boulder{into(at), at, Euler(14 * Sway(hash, 31), 360 * Chance(hash, 32), 14 * Sway(hash, 33)), size};
    boulder.Prism({0, -0.2f, 0}, 0.75f, 0.45f, 0.75f + 0.5f * Chance(hash, 34), 6, Vary(Rock[band], hash >> 5), Lit, true, Chance(hash, 35));
}

// One slot of a side wall: a front rock with its dressing and boulders, and a taller rock behind
// it. `side` points away from the road, so -side is the face that players see. Rocks are 10 or
// more long on a step of 8, so neighbours overlap unless their shifts in z pull them apart.
void RidgePiece(const MeshAt& into, float side, int slot)
{
    const uint32_t hash = ArtHash::Of(static_cast<int>(side) + 50, slot, 1113);
    const float base = side < 0 ? 1997.5f : 2302.5f, z = slot + 2.5f * Sway(hash, 0);
    const int band = BandOf(z);
    const Vec3 size(9 + 4 * Chance(hash, 1), 14 + 18 * Chance(hash, 2), 10 + 3 * Chance(hash, 3));
    // Half the height minus 1 puts the rock's foot one unit below the ground.
    const Vec3 middle(base + side * (3.6f + 1.5f * Chance(hash, 4)), size.y / 2 - 1, z);
    PaletteMesh& mesh = into(middle);
    if (side > 0)
    {
        // The void lies behind it.
        mesh.Box({2309.5f, -61, z}, {size.x + 6, 120, size.z + 1}, Euler(0, 8 * Sway(hash, 5), 0), Vary(Rock[band], hash >> 1));
        // Leaves room for TunnelMouth, whose outer blocks reach 11.5 + 3.5 = 15 to either side of
        // TunnelZ. Change the two together.
        if (std::abs(z - TunnelZ) < 15)
            return;
    }
    const ModelFrame rock{mesh, middle, Euler(0, 12 * Sway(hash, 6), 3 * side * Sway(hash, 7))};
    rock.Box(Zero, size, Vary(Rock[band], hash));
    rock.Box({0, size.y / 2 + 0.4f, 0}, {size.x + 0.6f, 1, size.z + 0.6f}, Top[band]);
    Dress(rock, size, -side, band, hash);
    Scree(into, {base - side * (1.5f + 2 * Chance(hash, 9)), 0, z + 4 * Sway(hash, 5)}, band, hash);

    // A size.y of 20 gives 33, so the back rock ends at 32 and the front one at 19. The shift of 4
    // in z is half a slot and puts it behind the seam between two front rocks.
    const float tall = 1.35f * size.y + 6;
    const ModelFrame back{mesh, {base + side * (12 + 3 * Chance(hash, 8)), tall / 2 - 1, z + 4}, rock.Turn};
    back.Box(Zero, {size.x + 2, tall, size.z + 2}, Vary(Rock[band], hash >> 2));
    back.Box({0, tall / 2 + 0.4f, 0}, {size.x + 2.6f, 1.2f, size.z + 2.6f}, Top[band]);
}

void EndWall(const MeshAt& into, bool north)
{
    const int band = north ? Manor : Graveyard;
    // Makes 39 pieces, 10 wide on a step of 8, so that they overlap.
    for (int x = 1994; x <= 2298; x += 8)
    {
        const uint32_t hash = ArtHash::Of(x - 1400, north ? 8 : 7, 1117);
        const float height = (north ? 22 : 12) + 16 * Chance(hash, 0), back = 5 + 3 * Chance(hash, 1);
        const Vec3 middle(x + 2 * Sway(hash, 2), height / 2 - 1, north ? 702.5f + back : 7.5f - back);
        const ModelFrame rock{into(middle), middle, Euler(0, 10 * Sway(hash, 3), 0)};
        rock.Box(Zero, {10, height, 12}, Vary(Rock[band], hash));
        rock.Box({0, height / 2 + 0.4f, 0}, {10.6f, 1, 12.6f}, Top[band]);
        Scree(into, {middle.x + 4, 0, north ? 699 : 13}, band, hash);
        if (north && hash % 2)    // somebody lives in the cliff
        {
            // The rock is 12 deep, so -6 is the face towards the road. With a height of 30 and a
            // Chance of 0.5 the window is 3 below the rock's middle, 11 above the ground.
            const ModelFrame window = rock.Part({3 * Sway(hash, 6), (0.5f * Chance(hash, 7) - 0.35f) * height, -6});
            window.Box(Zero, {1.5f, 2.3f, 0.3f}, 0x2E2834);
            // The three boxes share a middle and get 0.06 deeper one by one, so the pane and the
            // bar stand out 0.03 from what is behind them.
            window.Box(Zero, {1, 1.8f, 0.36f}, hash & 4 ? WarmPane : Violet, Glow);
            window.Box(Zero, {0.1f, 1.8f, 0.42f}, 0x2E2834);
        }
        if (north && hash % 3 == 0)
            rock.Prism({2 * Sway(hash, 4), height / 2 + 0.4f, 0}, 1.4f, 0, 5 + 4 * Chance(hash, 5), 5, Vary(Rock[band], hash >> 3));
        if (!north && hash % 2 == 0)
            RidgeTree(rock.Mesh, rock.Point(0, height / 2 + 0.9f, 0), hash);
    }
}

/// Crooked, behind the north wall: what players see at the end of the road.
void FarTower(const MeshAt& into)
{
    constexpr uint32_t Colour = 0x3A3440;
    // The top of a north piece is at its height minus 1, so at 21 or more. A foot at 18 stays
    // hidden behind the wall.
    const Vec3 foot(2178, 18, 716);
    const ModelFrame tower{into(foot), foot};
    tower.Prism(Zero, 4.2f, 3.6f, 22, 8, Colour, Lit, true, Pi / 8);
    tower.Prism({0, 22, 0}, 4.4f, 4.2f, 1.2f, 8, 0x2A2632, Lit, true, Pi / 8);
    tower.Prism({0, 22.8f, 0}, 3.9f, 0, 9, 8, Euler(0, 0, 6), 0x2A2232, Lit, true, Pi / 8);
    // The tower narrows from 4.2 to 3.6 on its way up, hence the smaller offset for the higher
    // window.
    tower.Box({0, 14, -3.5f}, {1.2f, 2.2f, 0.3f}, Violet, Glow);
    tower.Box({0, 6, -3.7f}, {0.9f, 1.6f, 0.3f}, WarmPane, Glow);
}

void TunnelMouth(const MeshAt& into, const LanternSpot& lantern)
{
    constexpr uint32_t Light = 0x4A4652, Dark = 0x3E3A48;
    const Vec3 at(2303, 0, TunnelZ);
    const ModelFrame tunnel{into(at), at};
    for (const float s : Sides)
    {
        tunnel.Box({0, 7, 6.5f * s}, {6, 16, 3.2f}, Light);
        tunnel.Box({4, 11, 11.5f * s}, {10, 24, 7}, Vary(Light, s > 0 ? 3 : 5));
        const Vec3 pumpkin(-3.9f, 0, 4.9f * s);
        Pumpkin(tunnel.Mesh, tunnel.Point(pumpkin), 0.8f, Euler(0, -90, 0), JackOLantern);
        Shine(lantern, tunnel.Point(pumpkin + Vec3(0, 0.4f, 0)), LampKind::Pumpkin);
    }
    for (int i = 0; i < 9; ++i)
    {
        // Stones at 10, 30 and so on up to 170 degrees form the arch. The fifth, at 90, sits on
        // top at y 13.6 and isn't turned; the others tilt by their distance from it.
        const float angle = (i + 0.5f) * 20;
        tunnel.Box({0, 9 + 4.6f * std::sin(angle * DegToRad), -5.2f * std::cos(angle * DegToRad)}, {6.2f, 1.6f, 2}, Euler(angle - 90, 0, 0),
                   i % 2 ? Dark : Light);
    }
    tunnel.Box({0, 15.9f, 0}, {5.9f, 6, 16}, Light);
    // The floor of the tunnel and the drop below it. Its top is at -60.05 + 60 = -0.05, just under
    // ground level.
    tunnel.Box({5, -60.05f, 0}, {14, 120, 36}, Dark);
}

}

// Takes a mesh and a point instead of a frame, so the tree keeps its size and its own lean on a
// scaled or tilted rock. The trunk starts 0.3 deep and is 3.9 long; branches start 3.3 along the
// lean, a bit below its end, so they come out of wood and not out of the air.
void RidgeTree(PaletteMesh& mesh, const Vec3& at, uint32_t hash)
{
    const Quat lean = Euler(12 * Sway(hash, 20), 0, 12 * Sway(hash, 21));
    mesh.Prism(at - Vec3(0, 0.3f, 0), 0.5f, 0.3f, 3.9f, 6, lean, BarkDark);
    const Vec3 crown = at + lean * Vec3(0, 3.3f, 0);
    for (int i = 0; i < 4; ++i)
    {
        const float heading = 90 * i + 40 * Chance(hash, 22 + i);
        const Vec3 end = crown + Euler(-30, heading, 0) * Forward * 2.2f;
        Stick(mesh, crown, end, 0.18f, BarkDark);
        Stick(mesh, end, end + Euler(-70, heading + 50, 0) * Forward * 0.9f, 0.1f, BarkDark);
    }
}

void Ridge(const MeshAt& into, const LanternSpot& lantern)
{
    // Slots 0 to 704 make 89 pieces a side.
    constexpr int Every = 8, Last = 704;
    for (const float side : Sides)
        for (int slot = 0; slot <= Last; slot += Every)
            RidgePiece(into, side, slot);
    for (const bool north : {false, true})
        EndWall(into, north);
    FarTower(into);
    TunnelMouth(into, lantern);
}

}
