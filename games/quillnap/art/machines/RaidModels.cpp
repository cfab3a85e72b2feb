/*
 * Builds the drone with its parts and wreck, the rocket, and the shapes used for beams, smoke,
 * flames, bars and marks. The first three functions make bare meshes with texture coordinates and
 * need no kit. The others return palette meshes coloured through the kit. Many shapes are one unit
 * long or start at the origin, so that they can be stretched and placed by a transform. Body,
 * rotor and eye of the drone are separate meshes that fit together around the same centre.
 */
#include "games/quillnap/art/EggArtKit.h"

// Drones, the mech's weapons and the effects that go with them.
namespace Zuvo::Games::Quillnap::WhiskModels
{

namespace
{
constexpr int Glow = PaletteMesh::Glow, Lit = PaletteMesh::Lit;
constexpr uint32_t Steel = 0x3A3F46, Brass = 0xD9A441, Teal = 0x3FD9A0;
}

// An open cone with radius 1 at the foot and height 1. The sides must be more than zero, as they
// are divided by, and at least three to enclose a space.
MeshPtr BuildCone(int sides)
{
    PaletteMesh m;
    // Goes one column past the sides. The last lies on the first but has u = 1, so the texture
    // runs round once without a jump at the seam.
    for (int i = 0; i <= sides; ++i)
    {
        const float angle = 2 * Pi * i / sides, u = static_cast<float>(i) / sides;
        // With radius and height both 1 the wall slopes at 45 degrees, so the normal is outward
        // and up in equal parts.
        const Vec3 way(std::cos(angle), 0, std::sin(angle)), normal = (way + Up) / std::sqrt(2.0f);
        const int low = m.Vertex(way, normal, {u, 0});
        m.Vertex(way * 0.02f + Up, normal, {u, 1});
        // The last column has no neighbour to join.
        if (i == sides)
            break;
        // Uses the two corners of the next column before they exist, which works because the next
        // pass adds them. With 8 sides the last strip has low = 14 and reaches corner 17, the last
        // of 18.
        m.Tri(Lit, low + 1, low + 3, low + 2);
        m.Tri(Lit, low + 1, low + 2, low);
    }
    return m.ToMesh("ZapCone");
}

MeshPtr BuildStrip()
{
    PaletteMesh m;
    // One unit wide and centred in x, running from 0 to 1 in z, so a longer strip still starts at
    // its origin.
    m.QuadCorners({0, 0, 0.5f}, {0.5f, 0, 0}, {0, 0, 0.5f}, {0, 1}, {1, 1}, {1, 0}, {0, 0});
    return m.ToMesh("Strip");
}

// Opens from heading 0 to the given angle, not to both sides of it. Steps must be at least 1,
// since the angle is divided by them.
MeshPtr BuildFan(float degrees, int steps)
{
    PaletteMesh m;
    m.Vertex(Zero, Up, {0.5f, 0});
    for (int i = 0; i <= steps; ++i)
    {
        const int rim = m.Vertex(HeadingVector(degrees * i / steps), Up, {static_cast<float>(i) / steps, 1});
        // Corner 0 is the centre, so the rim counts from 1. The first pass only adds a corner, as
        // a triangle needs two on the rim.
        if (i > 0)
            m.Tri(Lit, 0, rim - 1, rim);
    }
    return m.ToMesh("Fan");
}

PaletteMesh BuildDroneBody(EggArtKit& kit)
{
    PaletteMesh m(kit);
    m.Ball(Zero, {0.62f, 0.3f, 0.62f}, 0xD8DEE6);
    // The radius of 0.318 is slightly more than the 0.31 of the body, so the band shows all round.
    m.Prism({0, -0.03f, 0}, 0.318f, 0.318f, 0.05f, 12, NoRotation, Teal, Lit, false);
    m.Prism({0, -0.15f, 0}, 0.22f, 0.27f, 0.06f, 10, Steel);
    m.Prism({0, 0.11f, 0}, 0.16f, 0.05f, 0.1f, 8, 0xBFC8D2);
    m.Box({0.05f, 0.27f, -0.02f}, {0.015f, 0.12f, 0.015f}, Steel);
    EggModels::Gem(m, {0.05f, 0.345f, -0.02f}, 0.05f, 0xFF5A4F, Glow);
    m.Box({0, 0.13f, -0.17f}, {0.025f, 0.012f, 0.12f}, Euler(-30, 0, 0), Brass);
    m.Box({0, 0.15f, -0.24f}, {0.05f, 0.012f, 0.05f}, Euler(-30, 45, 0), Teal);
    // Arms begin at 0.45 of the way to the hub, within the body, and end at the ring around the
    // rotor.
    for (const Vec3& hub : RotorHubs)
    {
        EggModels::Stick(m, {0.45f * hub.x, 0.02f, 0.45f * hub.z}, {hub.x, 0.04f, hub.z}, 0.06f, Steel);
        m.Prism({hub.x, 0.02f, hub.z}, 0.24f, 0.24f, 0.05f, 10, NoRotation, 0xD8DEE6, Lit, false);
        m.Prism({hub.x, 0.01f, hub.z}, 0.05f, 0.05f, 0.09f, 6, Steel);
    }
    m.Box({0, 0, 0.27f}, {0.2f, 0.14f, 0.08f}, Steel);
    m.Prism({0, -0.18f, 0}, 0.03f, 0.012f, 0.12f, 6, Euler(180, 0, 0), 0xC87533);
    return m;
}

PaletteMesh BuildDroneRotor(EggArtKit& kit)
{
    PaletteMesh m(kit);
    // The two blades are pitched about different axes, 6 degrees each, and cross at the origin,
    // about which the rotor can spin.
    m.Box(Zero, {0.42f, 0.012f, 0.05f}, Euler(0, 0, 6), 0x4A5058);
    m.Box(Zero, {0.05f, 0.012f, 0.42f}, Euler(-6, 0, 0), 0x4A5058);
    m.Box({0, 0.01f, 0}, {0.06f, 0.03f, 0.06f}, Brass);
    return m;
}

PaletteMesh BuildDroneEye(EggArtKit& kit, bool hot)
{
    const float size = hot ? 1.25f : 1;
    PaletteMesh m(kit);
    // The dark socket of the body ends at 0.31, so the eye stands just out of it. A hot eye grows
    // about its own centre and stays in place.
    m.Box({0, 0, 0.312f}, Vec3(0.13f, 0.09f, 0.02f) * size, hot ? 0xCFF6FF : 0x4FA3FF, Glow);
    m.Box({0.025f, 0.018f, 0.322f}, Vec3(0.03f, 0.025f, 0.01f) * size, 0xFFFFFF, Glow);
    return m;
}

PaletteMesh BuildDroneWreck(EggArtKit& kit)
{
    constexpr uint32_t Burnt = 0x2B2F34, Dented = 0x8C939C;
    // Shared by the hull, the band and the socket, so that the crushed body leans as one. The arms
    // are set by their end points instead.
    const Quat tilt = Euler(0, 20, 28);
    PaletteMesh m(kit);
    m.Ball({0, 0.2f, 0}, {0.6f, 0.28f, 0.58f}, tilt, Dented);
    m.Box({0.12f, 0.33f, 0.05f}, {0.2f, 0.04f, 0.18f}, tilt * Euler(0, 30, 10), 0x6E747C);
    m.Prism({0, 0.18f, 0}, 0.318f, 0.318f, 0.05f, 10, tilt, 0x2E8F70, Lit, false);
    EggModels::Stick(m, {0.18f, 0.12f, 0.18f}, {0.5f, 0.03f, 0.36f}, 0.06f, Burnt);
    EggModels::Stick(m, {-0.18f, 0.24f, 0.16f}, {-0.42f, 0.4f, 0.4f}, 0.06f, Burnt);
    m.Prism({0.52f, 0.02f, 0.38f}, 0.22f, 0.22f, 0.04f, 8, Euler(0, 0, 12), Dented, Lit, false);
    EggModels::Stick(m, {-0.6f, 0.03f, -0.3f}, {-0.85f, 0.03f, -0.42f}, 0.06f, Burnt);
    m.Box({0.05f, 0.2f, 0.3f}, {0.16f, 0.1f, 0.06f}, tilt, Burnt);
    return m;
}

PaletteMesh BuildRocket(EggArtKit& kit)
{
    // Prisms stand upright by themselves. One turn lays them along +z for hull and nose, the other
    // along -z for the exhaust.
    const Quat ahead = Euler(90, 0, 0), back = Euler(-90, 0, 0);
    PaletteMesh m(kit);
    m.Prism({0, 0, -0.35f}, 0.08f, 0.08f, 0.5f, 8, ahead, 0xE8EEF0);
    m.Prism({0, 0, -0.05f}, 0.085f, 0.085f, 0.1f, 8, ahead, 0xE8584A);
    m.Prism({0, 0, 0.15f}, 0.08f, 0, 0.22f, 8, ahead, 0xE8584A);
    for (int i = 0; i < 4; ++i)
    {
        // The same turn moves the fin around the hull and rolls it, so each of the four points
        // outwards.
        const Quat turn = Euler(0, 0, 90.0f * i);
        m.Box(turn * Vec3(0.11f, 0, 0) + Vec3(0, 0, -0.3f), {0.1f, 0.012f, 0.14f}, turn, Steel);
    }
    m.Prism({0, 0, -0.36f}, 0.07f, 0, 0.3f, 8, back, 0xFFB347, Glow);
    // Thinner but longer than the orange flame. From about 0.22 behind its foot it is the wider of
    // the two, so the bright core pierces the tip.
    m.Prism({0, 0, -0.36f}, 0.04f, 0, 0.42f, 6, back, 0xFFF3C4, Glow);
    return m;
}

PaletteMesh BuildLandingPad(EggArtKit& kit)
{
    PaletteMesh m(kit);
    for (int i = 0; i < 16; ++i)    // hazard stripes
    {
        // Sixteen steps of Pi / 8 make one full circle, so the count of the loop and this angle
        // belong together.
        const auto at = [](int k, float radius, float y) { return Vec3(radius * std::cos(k * Pi / 8), y, radius * std::sin(k * Pi / 8)); };
        const Vec3 inner = at(i, 0.82f, 0.01204f), far = at(i + 1, 0.82f, 0.01204f);
        const uint32_t colour = i % 2 ? 0x1E1A18 : 0xFFD24D;
        m.Triangle(at(i, 1, 0.012f), inner, far, colour);
        m.Triangle(at(i, 1, 0.012f), far, at(i + 1, 1, 0.012f), colour);
    }
    m.Ring({0, 0.016f, 0}, 0.6f, 0.66f, 1, 24, 0x6FE3FF, Glow);
    // Bars at -0.18, -0.06, 0.06 and 0.18 lean in turn to either side and form a zigzag. They lie
    // above the stripes to stay visible.
    for (int i = 0; i < 4; ++i)
        m.Box({0.12f * i - 0.18f, 0.018f, 0}, {0.05f, 0.004f, 0.34f}, Euler(0, i % 2 ? -18 : 18, 0), 0x6FE3FF, Glow);
    return m;
}

PaletteMesh BuildSmoke(EggArtKit& kit)
{
    PaletteMesh m(kit);
    m.Ball(Zero, Vec3(0.5f), 0x55585E);
    m.Ball({0.2f, 0.1f, 0.06f}, Vec3(0.32f), 0x6A6D73);
    return m;
}

PaletteMesh BuildGearBit(EggArtKit& kit)
{
    PaletteMesh m(kit);
    m.Prism({0, -0.02f, 0}, 0.11f, 0.11f, 0.04f, 8, Brass);
    // The teeth are as thick as the disc and centred on the same height, so both faces are level.
    for (int i = 0; i < 6; ++i)
        m.Box(HeadingVector(60.0f * i) * 0.13f, {0.05f, 0.04f, 0.05f}, Euler(0, 60.0f * i, 0), Brass);
    return m;
}

PaletteMesh BuildFlame(EggArtKit& kit)
{
    const Quat down = Euler(180, 0, 0);
    PaletteMesh m(kit);
    // Points down from the origin and is one unit long, so scaling in y changes its reach and
    // leaves the nozzle end in place.
    m.Prism(Zero, 0.32f, 0, 1, 8, down, 0xFF8A3D, Glow, false);
    m.Prism(Zero, 0.18f, 0, 0.6f, 6, down, 0xFFF3C4, Glow, false);
    return m;
}

PaletteMesh BuildBeamFire(EggArtKit& kit)
{
    PaletteMesh m(kit);
    // Covers 0 to 1 in z, so a stretch in that direction keeps the start of the beam. The pale
    // strip begins inside it and rises 0.03 above.
    m.Box({0, 0.03f, 0.5f}, {1, 0.06f, 1}, 0xFF3A2E, Glow);
    m.Box({0, 0.07f, 0.5f}, {0.36f, 0.04f, 1}, 0xFFE6D8, Glow);
    return m;
}

PaletteMesh BuildBeamCore(EggArtKit& kit)
{
    PaletteMesh m(kit);
    // A cube around the origin, so unlike the fire above it grows to both ends when stretched.
    m.Box(Zero, One, 0xFFB8B0, Glow);
    return m;
}

PaletteMesh BuildBar(EggArtKit& kit, bool fill)
{
    PaletteMesh m(kit);
    // The fill is deeper than its dark back, 0.03 against 0.02, and so shows in front of it. It is
    // centred, so shortening it in x alone draws in both ends.
    if (fill)
        m.Box(Zero, {1, 0.1f, 0.03f}, 0x7CFF8A, Glow);
    else
        m.Box(Zero, {1.08f, 0.16f, 0.02f}, 0x1E1A18);
    return m;
}

PaletteMesh BuildSoldOut(EggArtKit& kit)
{
    PaletteMesh m(kit);
    for (const float roll : {30.0f, -30.0f})
        m.Box(Zero, {0.5f, 0.1f, 0.03f}, Euler(0, 0, roll), 0xE8303A, Glow);
    return m;
}

PaletteMesh BuildBolt(EggArtKit& kit)
{
    // Sideways swings that nearly cancel out. Four pieces of 0.26 end almost straight above the
    // start, at a height of about 1.
    constexpr Vec3 Ways[] = {{0.18f, 1, 0}, {-0.32f, 1, 0.1f}, {0.3f, 1, -0.12f}, {-0.15f, 1, 0.05f}};
    PaletteMesh m(kit);
    Vec3 from = Zero;
    for (int i = 0; i < 4; ++i)
    {
        const Vec3 to = from + Normalize(Ways[i]) * 0.26f;
        EggModels::Stick(m, from, to, i % 2 ? 0.035f : 0.045f, i % 2 ? 0x6FE3FF : 0xCFF6FF, Glow);
        // The next piece starts where this one ended, which keeps the bolt in one line.
        from = to;
    }
    return m;
}

}
