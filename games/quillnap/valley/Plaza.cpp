/*
 * Places ready models at fixed spots and fills the space between with rows of repeated pieces.
 * Plaza, Mouth and NorthCliffs walk over coordinates and hand each spot's mesh or frame to a
 * builder of a single piece, such as Bench, Silo or NorthCliff. Some of those builders serve
 * MouthBuilding in SidesModels.cpp too. Planters, hills and cliffs take their variation from a
 * hash of their x, so each keeps its shape or colour when the row's range changes.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/valley/ValleyCanvas.h"
#include "games/quillnap/valley/ValleyProps.h"
#include "platform/logic/Flat.h"

// The market square, and the two ends of the valley: hills and farm buildings in the south, cliffs in the north.
namespace Zuvo::Games::Quillnap
{

namespace
{

using ArtHash::Signed;
using ArtHash::Unit;

/// Flags on a line that hangs through.
void Bunting(ValleyCanvas& canvas, const Vec3& a, const Vec3& b)
{
    constexpr int Flags = 13;
    PaletteMesh& mesh = canvas.At((a + b) * 0.5f);
    // The sine is 0 at both ends and 1 in the middle, so a line between two points at 4.5 hangs
    // down to 3.8.
    const auto at = [&](float t) { return a + (b - a) * t - Vec3(0, 0.7f * std::sin(Pi * t), 0); };
    // a and b must differ, for a line of no length has no direction to normalize.
    const Vec3 half = Normalize(b - a) * 0.3f;
    for (int i = 0; i < Flags; ++i)
    {
        const Vec3 top = at((i + 0.5f) / Flags), tip = top - Vec3(0, 0.5f, 0);
        const uint32_t colour = FlowerHex[i % FlowerHex.size()];
        mesh.Triangle(top - half, top + half, tip, colour);
        // The same triangle wound the other way, so the flag shows from both sides of the line.
        mesh.Triangle(top + half, top - half, tip, colour);
        const Vec3 from = at(static_cast<float>(i) / Flags), to = at((i + 1.0f) / Flags);
        mesh.Box((from + to) * 0.5f, {0.03f, 0.03f, glm::distance(from, to)}, LookRotation(to - from), 0xEDE6DA);
    }
}

void LampPost(ValleyCanvas& canvas, const Vec3& at)
{
    const ModelFrame post = canvas.Model(at);
    post.Prism(Zero, 0.12f, 0.09f, 3.6f, 6, 0x1F1C24);
    post.Box({0, 3.62f, 0}, {0.12f, 0.08f, 0.9f}, 0x1F1C24);
    canvas.Lantern(post.Mesh, post.Point(0, 3.3f, 0.4f), 0.5f);
}

void Bench(const ModelFrame& bench)
{
    bench.Box({0, 0.45f, 0}, {2, 0.1f, 0.55f}, 0x8A5A36);
    bench.Box({0, 0.8f, -0.25f}, {2, 0.5f, 0.08f}, 0x8A5A36);
    for (const float x : {-0.85f, 0.85f})
        bench.Box({x, 0.22f, 0}, {0.1f, 0.44f, 0.5f}, 0x2B2F38);
}

/// Nothing stands in the way of those who walk into the portal.
bool ByPortal(const Vec3& at) { return Platform::Logic::Flat::DistanceXZ(at, PortalRules::MainPortal()) < 4.5f; }

}

void Plaza(ValleyCanvas& canvas)
{
    Stalls(canvas);
    for (const Vec3& at : {Vec3(-9.5f, 0, 23), Vec3(9.5f, 0, 23), Vec3(-9.5f, 0, 47), Vec3(9.5f, 0, 47), Vec3(-9.5f, 0, 68), Vec3(9.5f, 0, 68),
                           Vec3(-56, 0, 24), Vec3(56, 0, 24), Vec3(-56, 0, 66), Vec3(56, 0, 66)})
        if (!ByPortal(at))
            LampPost(canvas, at);
    for (const float z : {23.0f, 47.0f, 68.0f})
        Bunting(canvas, {-9.5f, 4.5f, z}, {9.5f, 4.5f, z});
    // A bench's back is at -z, so it looks along +z. A turn of 90 degrees points that at +x, and
    // both rows face the middle.
    for (const float x : {-16.0f, 16.0f})
        for (const float z : {38.0f, 55.0f})
            Bench(canvas.Model({x, 0, z}, Euler(0, x < 0 ? 90 : -90, 0)));
    for (int i = 0; i <= 72; ++i)
    {
        const Vec3 at(-58 + 1.6f * i, 0, 21);
        if (std::abs(at.x) < 12 || ByPortal(at))
            continue;
        const ModelFrame planter = canvas.Model(at);
        planter.Box({0, 0.15f, 0}, {1.3f, 0.3f, 0.7f}, 0x4C8A3A);
        // The colour goes by place, not by i; rounding x to tenths absorbs float error, so -56.4
        // gives -564.
        planter.Box({0, 0.34f, 0}, {0.3f, 0.1f, 0.3f}, FlowerHex[ArtHash::Of(RoundToInt(at.x * 10), 2, 61) % FlowerHex.size()]);
    }
}

void MouthHill(PaletteMesh& mesh, int atX)
{
    const uint32_t hash = ArtHash::Of(atX, 3, 71);
    const Vec3 at(atX + 3 * Signed(hash), -2, -118 + 2 * Signed(hash >> 4));
    mesh.Ball(at, {22, 12 + 8 * Unit(hash >> 8), 16}, Vary(0x6FA34A, hash));
    if (hash % 2 == 0)
        ValleyProps::TreeOn(mesh, at + Vec3(2, 4, 3), 1.2f, hash);
}

void Silo(const ModelFrame& silo)
{
    silo.Prism(Zero, 2.4f, 2.4f, 12, 10, 0xB7BCC2);
    silo.Prism({0, 12, 0}, 2.5f, 0.3f, 2.2f, 10, 0x8A9098);
    for (const float y : {3.0f, 6.0f, 9.0f})
        silo.Prism({0, y, 0}, 2.45f, 2.45f, 0.15f, 10, 0x8A9098);
}

void Farmhouse(const ModelFrame& house)
{
    house.Box({0, 3, 0}, {12, 6, 8}, 0xE8D9B8);
    // Each slab is 5 deep and tilted 30 degrees. For s = 1 the upper end lies at z 1.9 - 2.17 =
    // -0.27, so the two slabs cross at the ridge, and the lower end at 4.07, just past the wall at
    // 4.
    for (const float s : {-1.0f, 1.0f})
        house.Box({0, 6.9f, 1.9f * s}, {12.8f, 0.4f, 5}, Euler(30 * s, 0, 0), 0x6B3A2A);
    house.Box({3.5f, 8, 0}, {1, 2.4f, 1}, 0x8A5A44);
    house.Box({0, 1.2f, 4.02f}, {1.6f, 2.4f, 0.06f}, 0x6B4A31);
    for (const float x : {-3.6f, 3.6f})
    {
        house.Box({x, 3.2f, 4.02f}, {1.6f, 1.3f, 0.06f}, 0xFFFFFF, PaletteMesh::Lantern);
        house.Box({x, 3.2f, 4.06f}, {0.08f, 1.3f, 0.04f}, 0x6B4A31);
    }
}

void Windmill(const ModelFrame& mill, float sailTurn)
{
    mill.Prism(Zero, 2.4f, 1.3f, 11, 8, 0xE8D9B8);
    mill.Prism({0, 11, 0}, 1.5f, 0.2f, 2, 8, 0x6B3A2A);
    mill.Box({0, 10, 1.6f}, Vec3(0.6f), 0x5C3D26);
    for (int i = 0; i < 4; ++i)
    {
        const Quat turn = Euler(0, 0, 90.0f * i + sailTurn);
        // Sails are 6.2 long with centres 3.4 out, so they reach from 0.3, the edge of the hub, to
        // 6.5 and clear the ground by 3.5.
        mill.Box(Vec3(0, 10, 1.8f) + turn * Vec3(0, 3.4f, 0), {1.1f, 6.2f, 0.1f}, turn, 0xF4F1EA);
    }
}

void Mouth(ValleyCanvas& canvas)
{
    for (int x = -176; x <= 174; x += 14)
        MouthHill(canvas.At({x, 0, -118}), x);
    for (const float x : {-132.0f, -72.0f, 72.0f, 132.0f})
        ValleyProps::BarnInto(canvas.At({x, 0, -106}), {x, 0, -106}, x < 0 ? 12 : -12);
    for (const float x : {-112.0f, 112.0f})
        Silo(canvas.Model({x, 0, -108}));
    Farmhouse(canvas.Model({0, 0, -108}));
    canvas.AddLantern({0, 3, -103});
    Windmill(canvas.Model({-36, 0, -114}), 20);
}

void NorthCliff(PaletteMesh& mesh, int atX, float z)
{
    const uint32_t hash = ArtHash::Of(atX, 7, 13);
    const float height = 24 + 22 * Unit(hash);
    // The frame sits in the block's middle, so height / 2 is the top for all that follows. Taking
    // 1 off sinks the foot below the ground.
    const ModelFrame block{mesh, {atX + 2 * Signed(hash >> 3), height / 2 - 1, z + 3 * Unit(hash >> 6)}, Euler(0, 10 * Signed(hash >> 9), 0)};
    block.Box(Zero, {10, height, 12}, Vary(0x3E4A40, hash));
    block.Box({0, height / 2 + 0.4f, 0}, {10.6f, 1, 12.6f}, 0x4F8A4A);
    for (int i = 0; i < 3; ++i)    // moss
    {
        const float length = height * (0.2f + 0.3f * Unit(hash >> (12 + 4 * i)));
        block.Box({(i - 1) * 3.2f, height / 2 - length / 2, -6.04f}, {0.3f, length, 0.06f}, Euler(0, 0, (i - 1) * 6), i == 1 ? 0x3F7A44 : 0x5E9A4A);
    }
    for (int i = 0; i < 2 && hash % 2 == 0; ++i)    // shelf fungi
        block.Box({(i - 0.5f) * 5, 3 * i - 0.18f * height, -6.15f}, {1.1f, 0.12f, 0.5f}, i == 0 ? 0x8FE3FF : 0x9CF0C8, PaletteMesh::Glow);
}

void NorthCliffs(ValleyCanvas& canvas)
{
    for (int x = -176; x <= 176; x += 8)
    {
        // The five blocks from x -16 to 16 stand 13 further back, which makes room for the pool at
        // 1707 and the great trees at 1711.
        const float z = std::abs(x) < 22 ? 1719 : 1706;
        NorthCliff(canvas.At({x, 0, z}), x, z);
    }
}

}
