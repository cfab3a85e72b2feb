/*
 * Builds the valley's liquids and what lies in and around them. Each liquid surface is a mesh of
 * its own, pushed onto the canvas's Surfaces with a name and the kit's water or lava material,
 * while pads, stones and rims go through the canvas's models. Scatter comes from hashes of fixed
 * numbers instead of a running random source, so the layout does not depend on the order in which
 * things are built.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/valley/ValleyCanvas.h"

// Ponds, the forest's brook, and the crater's lava.
namespace Zuvo::Games::Quillnap
{

namespace
{

using ArtHash::Signed;
using ArtHash::Unit;
constexpr int Glow = PaletteMesh::Glow;

// `share` is a part of both radii, so 0 is the centre, 1 the edge of the ellipse, and above 1 lies
// on the shore. `y` counts from the pool's centre.
Vec3 OnPool(const Pool& pool, float share, float angle, float y)
{
    return pool.Centre + Vec3(share * pool.RadiusX * std::cos(angle), y, share * pool.RadiusZ * std::sin(angle));
}

void Water(ValleyCanvas& canvas, const char* name, const Pool& pool)
{
    PaletteMesh surface(canvas.Kit);
    surface.Disc(pool.Centre + Vec3(0, 0.09f, 0), pool.RadiusX, pool.RadiusZ, 40, 0xFFFFFF);
    canvas.Surfaces.push_back({name, std::move(surface), canvas.Kit.Water});
}

void Pond(ValleyCanvas& canvas)
{
    const Pool& pond = ValleyLayout::Pond;
    Water(canvas, "Pond", pond);
    for (int i = 0; i < 16; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 5, 81);
        // Distance and angle read different bits of one hash, so they don't go hand in hand. A
        // Unit of 0.5 puts the pad at 0.625 of the radii.
        const ModelFrame pad = canvas.Model(OnPool(pond, 0.35f + 0.55f * Unit(hash >> 8), 2 * Pi * Unit(hash), 0.1f));
        pad.Disc(Zero, 0.9f, 0.9f, 8, 0x4F8F3A);
        if (hash % 4 == 0)
            pad.Box({0, 0.08f, 0}, {0.25f, 0.16f, 0.25f}, Euler(0, 45, 0), 0xF2A7C9);
    }
}

void KoiPond(ValleyCanvas& canvas)
{
    const Pool& pond = ValleyLayout::KoiPond;
    Water(canvas, "KoiPond", pond);
    for (int i = 0; i < 34; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 11, 131);
        // Stones start about 10.6 degrees apart. The shift of 0.05 radians, under 3 degrees,
        // breaks the regularity without letting neighbours change places.
        const float angle = 2 * Pi * i / 34 + 0.05f * Signed(hash), size = 0.8f + 0.5f * Unit(hash >> 9);
        // A share from 1.03 sets the stones just outside the water's edge. Yaw turns x toward
        // negative z, so the angle is negated to point the long side outward.
        canvas.Model(OnPool(pond, 1.03f + 0.04f * Unit(hash >> 6), angle, 0.1f))
            .Ball(Zero, Vec3(1.4f, 0.5f, 1.1f) * size, Euler(0, -angle * RadToDeg, 0), Vary(0x8A8F94, hash));
    }
    for (int i = 0; i < 14; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 13, 137);
        const float angle = 2 * Pi * Unit(hash);
        const ModelFrame pad = canvas.Model(OnPool(pond, 0.3f + 0.6f * Unit(hash >> 8), angle, 0.1f));
        pad.Disc(Zero, 0.85f, 0.85f, 8, 0x4F8F3A, PaletteMesh::Lit, angle);
        // Odd hashes leave the pad bare. The lowest bit is spent here, so the petals' colour takes
        // the next one.
        if (hash % 2)
            continue;
        for (int petal = 0; petal < 6; ++petal)    // a lotus
        {
            // Six steps of 60 degrees close the flower. Each petal is moved out along the same yaw
            // that it is turned by.
            const float yaw = angle * RadToDeg + 60 * petal;
            pad.Box(HeadingVector(yaw) * 0.12f + Vec3(0, 0.07f, 0), {0.1f, 0.04f, 0.2f}, Euler(-35, yaw, 0), hash & 2 ? 0xFBE6F0 : 0xF7A8C8);
        }
        pad.Box({0, 0.09f, 0}, {0.08f, 0.05f, 0.08f}, 0xF7D547);
    }
}

void Brook(ValleyCanvas& canvas)
{
    constexpr float BankEvery = 2.5f;
    const auto& points = ValleyLayout::Brook;
    PaletteMesh surface(canvas.Kit);
    ForestModels::BrookStrip(surface, points, ValleyLayout::BrookHalfWidth, 0.06f);
    canvas.Surfaces.push_back({"Brook", std::move(surface), canvas.Kit.Water});
    int bank = 0;
    // With fewer than two points there is no leg, and so no bank.
    for (size_t i = 1; i < points.size(); ++i)
    {
        const float length = glm::distance(points[i - 1], points[i]);
        const Vec3 way = Normalize(points[i] - points[i - 1]);
        // Stops short of the leg's end, where the next leg starts with its own piece. A leg of 6
        // gets pieces at 0, 2.5 and 5.
        for (float along = 0; along < length; along += BankEvery)
        {
            const Vec3 at = points[i - 1] + way * along;
            // The number runs on over all legs, so no two pieces share one.
            ForestModels::BrookBank(canvas.At(at), at, way, ValleyLayout::BrookHalfWidth, bank++);
        }
    }
}

void Lava(ValleyCanvas& canvas)
{
    PaletteMesh surface(canvas.Kit);
    for (const Pool& pool : ValleyLayout::Current().LavaPools)
    {
        // Rings take one radius and a squash for z: radii of 4 and 3 give 0.75. The floor keeps a
        // radius of zero from dividing.
        const float radius = pool.RadiusX, squash = pool.RadiusZ / std::max(radius, 0.01f);
        surface.Disc(pool.Centre + Vec3(0, 0.07f, 0), radius, pool.RadiusZ, 24, 0xFFFFFF);
        const ModelFrame rim = canvas.Model(pool.Centre);
        // The heights keep the layers apart: dark rim at 0.06, lava at 0.07, glowing edge at
        // 0.075, so the edge shows on top of the lava.
        rim.Mesh.Ring(rim.Point(0, 0.075f, 0), radius - 0.35f, radius, squash, 24, 0xFFB347, Glow);
        rim.Mesh.Ring(rim.Point(0, 0.06f, 0), radius, radius + 0.8f, squash, 24, 0x1E1614);
        for (int i = 0; i < 5; ++i)
        {
            // Hashed by the pool's place and not its number in the list, so reordering the pools
            // leaves the rocks as they are.
            const uint32_t hash = ArtHash::Of(RoundToInt(pool.Centre.x), i, 91);
            const float angle = 2 * Pi * Unit(hash), far = radius + 0.9f + Unit(hash >> 6);
            rim.Box({far * std::cos(angle), 0.2f, far * std::sin(angle)}, {0.9f, 0.5f, 0.8f},
                    Euler(12 * Signed(hash >> 9), angle * RadToDeg, 12 * Signed(hash >> 13)), 0x2A2422);
        }
    }
    // All pools share this one surface.
    canvas.Surfaces.push_back({"Lava", std::move(surface), canvas.Kit.Lava});
}

}

void Waters(ValleyCanvas& canvas)
{
    Pond(canvas);
    KoiPond(canvas);
    Brook(canvas);
    Lava(canvas);
}

}
