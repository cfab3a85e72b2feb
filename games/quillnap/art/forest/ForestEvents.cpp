/*
 * Builds the small things that move through the forest: butterflies, notes, wisps and stars, the
 * net, a streak and a hidden egg. Each builder returns a mesh of its own around a local origin and
 * leaves placing and moving it to the caller. Thin shapes are given triangles in both windings, so
 * that they can be seen from either side. The streak differs from the rest, as it uses no kit and
 * carries its own texture coordinates.
 */
#include "games/quillnap/art/forest/ForestParts.h"

// What flies, falls and is caught in the forest.
namespace Zuvo::Games::Quillnap::ForestModels
{

using namespace Platform;

namespace
{

constexpr WingColours Butterflies[] = {{0x6AC8FF, 0xD8F6FF, Glow}, {0xC77DFF, 0xF4E2FF, Glow}, {0xFFC24A, 0xFFF3C4, Glow}};

/// Five points, seen from both sides.
void FlatStar(const ModelFrame& star, float outer, float inner, uint32_t colour)
{
    constexpr int Corners = 10;
    const auto corner = [&](int i)
    {
        // Corner 0 points straight up, even corners are tips and odd ones notches. Corner 10 falls
        // on corner 0 again and closes the star, which needs an even number of corners.
        const float angle = i * 2 * Pi / Corners + Pi / 2, radius = i % 2 ? inner : outer;
        return star.Point(radius * std::cos(angle), radius * std::sin(angle), 0);
    };
    for (int i = 0; i < Corners; ++i)
    {
        star.Mesh.Triangle(star.At, corner(i), corner(i + 1), colour, Glow);
        star.Mesh.Triangle(star.At, corner(i + 1), corner(i), colour, Glow);
    }
}

}

PaletteMesh BuildButterfly(EggArtKit& kit, int kind)
{
    constexpr uint32_t Body = 0x2A2630;
    PaletteMesh m(kit);
    m.Box(Zero, {0.025f, 0.025f, 0.15f}, Body, Glow);
    for (const float s : Sides)
    {
        m.Box({0.018f * s, 0.03f, 0.1f}, {0.006f, 0.006f, 0.07f}, Euler(-35, 18 * s, 0), Body, Glow);
        // The roll changes sign with the side, which raises both wings into a shallow V. An
        // unknown kind gets the nearest of the three colour sets.
        Wing({m, {0.008f * s, 0.004f, 0}, Euler(0, 0, 18 * s)}, s, 0.34f, Butterflies[std::clamp(kind, 0, 2)]);
    }
    return m;
}

PaletteMesh BuildNet(EggArtKit& kit)
{
    constexpr int Links = 12;
    constexpr Vec3 Middle{0, 0, 1.04f};
    PaletteMesh m(kit);
    // The handle ends at 0.82, which is the hoop's centre at 1.04 less its radius of 0.22.
    Stick(m, {0, 0, -0.08f}, {0, 0, 0.82f}, 0.035f, 0x8A6440);
    // The last link asks for hoop(12), which lies on hoop(0) and closes the ring.
    const auto hoop = [=](int i) { return Middle + Around(i * 2 * Pi / Links, 0.22f); };
    const Vec3 tip = Middle - Vec3(0, 0.42f, -0.06f);
    for (int i = 0; i < Links; ++i)
    {
        Stick(m, hoop(i), hoop(i + 1), 0.024f, 0xC8CED6);
        m.Triangle(hoop(i), hoop(i + 1), tip, 0xEAF4FF);
        // The same triangle wound the other way, in darker colours that alternate to show the
        // folds.
        m.Triangle(hoop(i), tip, hoop(i + 1), i % 2 ? 0xC8D8E6 : 0xD8E6F0);    // its inside
    }
    return m;
}

PaletteMesh BuildNote(EggArtKit& kit, int colour)
{
    // Clamped, so a colour out of range takes the first or last note instead of reading past the
    // table.
    const uint32_t own = NoteHex[std::clamp(colour, 0, static_cast<int>(NoteHex.size()) - 1)];
    PaletteMesh m(kit);
    m.Ball({0, 0.05f, 0}, {0.17f, 0.12f, 0.07f}, Euler(0, 0, 20), own, Glow);
    m.Box({0.065f, 0.2f, 0}, {0.03f, 0.32f, 0.04f}, own, Glow);
    m.Box({0.11f, 0.33f, 0}, {0.12f, 0.04f, 0.04f}, Euler(0, 0, -30), own, Glow);
    return m;
}

PaletteMesh BuildWisp(EggArtKit& kit)
{
    PaletteMesh m(kit);
    m.Ball(Zero, Vec3(0.3f), 0xF0FFF8, Glow);
    Gem(m, Zero, 0.52f, Mint, Glow);
    m.Box(Zero, {0.5f, 0.03f, 0.03f}, Euler(0, 45, 0), 0xD8FFF0, Glow);
    m.Box(Zero, {0.03f, 0.5f, 0.03f}, 0xD8FFF0, Glow);
    return m;
}

PaletteMesh BuildStar(EggArtKit& kit)
{
    PaletteMesh m(kit);
    FlatStar({m}, 0.36f, 0.15f, 0xFFE9A0);
    // A second star across the first: when one is seen edge-on from the side, the other shows its
    // face.
    FlatStar({m, Zero, Euler(0, 90, 0)}, 0.36f, 0.15f, 0xFFF6D6);
    Gem(m, Zero, 0.2f, 0xFFFFFF, Glow);
    return m;
}

MeshPtr BuildStreak()
{
    PaletteMesh mesh;
    // One unit wide and high, with its origin in the middle of the lower edge, so stretching it in
    // y leaves that end in place.
    for (const Vec2& corner : {Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)})
        mesh.Vertex({corner.x - 0.5f, corner.y, 0}, -Forward, corner);
    // The numbers name the four corners just added, so the mesh must be empty before them. The
    // first two triangles make one face, the last two the other.
    for (const Int3& corners : {Int3(0, 2, 1), Int3(0, 3, 2), Int3(0, 1, 2), Int3(0, 2, 3)})
        mesh.Tri(Lit, corners.x, corners.y, corners.z);
    return mesh.ToMesh("StarStreak");
}

PaletteMesh BuildSecretEgg(EggArtKit& kit)
{
    constexpr float Scale = 1.1f;
    constexpr int VineLeaves = 20, Studs = 9;
    PaletteMesh m(kit);
    const Vec2 shell = kit.Swatch(0x2E5A3A);
    m.BallSkin(Zero, EggModels::EggSize * Scale, {shell.x, shell.y, 0, 0}, Lit, EggModels::EggShape);
    const auto onVine = [&](float step)
    {
        // Twenty steps of 0.15 * Pi make the turns, while the height of the direction climbs from
        // -0.7 to 0.7.
        const EggModels::SurfacePoint point = EggModels::EggSurface(Around(0.15f * Pi * step, 1, 0.07f * step - 0.7f), Scale);
        // Lifts the vine a little along the normal, so it does not sink into the shell.
        return point.Position + point.Normal * 0.004f;
    };
    for (int i = 0; i < VineLeaves; ++i)    // winds around it one and a half times
        Stick(m, onVine(i), onVine(i + 1), 0.03f, i / 2 % 2 ? 0x6FA84A : Moss);
    for (int i = 0; i < Studs; ++i)
    {
        const EggModels::SurfacePoint stud = EggModels::EggSurface(EggModels::Spiral(i, Studs, 0), Scale);
        Gem(m, stud.Position + stud.Normal * 0.01f, 0.04f + 0.02f * Chance(ArtHash::Of(i, 11, 457), 0), i % 3 == 0 ? 0xFFF6D6 : Gold, Glow);
    }
    const EggModels::SurfacePoint top = EggModels::EggSurface({0.25f, 1, 0.2f}, Scale);
    // Turns the sprout upright on the slanting shell. Its stem begins 0.01 below the surface,
    // which hides the joint.
    const ModelFrame sprout{m, top.Position, FromToRotation(Up, top.Normal)};
    sprout.Prism({0, -0.01f, 0}, 0.014f, 0.012f, 0.07f, 6, StemPale);
    sprout.Prism({0, 0.055f, 0}, 0.045f, 0.01f, 0.035f, 6, Sky, Glow);
    return m;
}

}
