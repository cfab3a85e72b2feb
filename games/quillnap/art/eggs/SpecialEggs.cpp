/*
 * Builds special egg meshes and two coverings, the spots and the cage, that come without a shell
 * of their own. Most parts are thin boxes placed through OnShell, which asks EggSurface for a
 * point and a normal and turns the box to lie flat there. Within a function the shell and its
 * parts must share one scale, or the parts would sink in or float. Overlapping parts get different
 * lifts so that the later one shows on top.
 */
#include "games/quillnap/art/ArtHash.h"
#include "games/quillnap/art/EggArtKit.h"

// Eggs that no species lays. Each is an egg of one colour with small things stuck on; what has a face looks along +z.
namespace Zuvo::Games::Quillnap::EggModels
{

namespace
{

constexpr int Glow = PaletteMesh::Glow, Lit = PaletteMesh::Lit;

void Shell(PaletteMesh& m, float scale, uint32_t colour)
{
    // The rectangle has no size, so every vertex reads the same spot of the swatch and the egg
    // comes out in one flat colour.
    const Vec2 uv = m.Kit().Swatch(colour);
    m.BallSkin(Zero, EggSize * scale, {uv.x, uv.y, 0, 0}, Lit, EggShape);
}

/// A place on an egg: parts lie flat on the shell, `lift` above it, z pointing outward.
struct OnShell
{
    // Held by reference, so the mesh must outlive this object.
    PaletteMesh& Mesh;
    Vec3 Position, Normal;
    Quat Turn;

    OnShell(PaletteMesh& mesh, const Vec3& direction, float scale, float roll = 0.0f) : Mesh(mesh)
    {
        const SurfacePoint point = EggSurface(direction, scale);
        Position = point.Position;
        Normal = point.Normal;
        // The roll turns around the outward axis, so the part stays flat on the shell whatever the
        // angle.
        Turn = LookRotation(Normal) * Euler(0, 0, roll);
    }
    void Box(float lift, const Vec3& size, uint32_t colour, int slot = Lit, const Vec2& shift = Vec2(0.0f), float roll = 0.0f) const
    {
        // The lift goes to the middle of the box: a box 0.008 thick with lift 0.004 just rests on
        // the surface. The shift moves along the already rolled axes, while the extra roll turns
        // only the box itself.
        Mesh.Box(Position + Normal * lift + Turn * Vec3(shift, 0), size, Turn * Euler(0, 0, roll), colour, slot);
    }
};

}

PaletteMesh BuildInfestSpots(EggArtKit& kit)
{
    PaletteMesh m(kit);
    for (int i = 0; i < 11; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 3, 211);
        const float size = ArtHash::Unit(hash) * 0.035f + 0.05f;
        const OnShell spot(m, Spiral(i, 11, 0.7f), 1, ArtHash::Unit(hash >> 8) * 90);
        spot.Box(0.004f, {1.25f * size, 1.05f * size, 0.008f}, 0x3F7A24);
        // Smaller than the dark box and 0.004 higher, so the dark one remains visible as a rim
        // around it.
        spot.Box(0.008f, {size, 0.8f * size, 0.008f}, 0x8BD13B);
    }
    return m;
}

PaletteMesh BuildMonsterEgg(EggArtKit& kit)
{
    constexpr float Scale = 1.18f;
    PaletteMesh m(kit);
    Shell(m, Scale, 0x3B2552);
    for (int i = 0; i < 7; ++i)
        OnShell(m, Spiral(i, 7, 2.1f), Scale, 37.0f * i).Box(0.004f, {0.09f, 0.07f, 0.008f}, 0x281838);
    for (int i = 0; i < 10; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 7, 223);
        const float length = ArtHash::Unit(hash >> 8) * 0.05f + 0.06f;
        const OnShell vein(m, Spiral(i, 10, 0.3f), Scale, ArtHash::Signed(hash) * 70);
        vein.Box(0.006f, {0.016f, length, 0.008f}, 0x9BFF5A, Glow);
        // A side branch: it is shifted half the vein's length along the vein, to its end, and
        // turned 40 degrees away from it.
        vein.Box(0.006f, {0.014f, 0.6f * length, 0.008f}, 0x9BFF5A, Glow, {0.012f, length / 2}, 40);
    }
    for (int i = 0; i < 3; ++i)
    {
        const float angle = i * 2 * Pi / 3 + 0.4f;
        const SurfacePoint root = EggSurface({0.45f * std::cos(angle), 0.9f, 0.45f * std::sin(angle)}, Scale);
        // Prism grows along its own up axis, so that is turned onto the normal. The root starts
        // 0.01 inside the shell, which hides the edge of its flat foot on the curved surface.
        m.Prism(root.Position - root.Normal * 0.01f, 0.03f, 0, 0.09f, 5, FromToRotation(Up, root.Normal), 0xEDE3D0);
    }
    for (const float s : {-1.0f, 1.0f})
    {
        // The factor s mirrors position and tilt together, so the two eyes slant towards opposite
        // sides.
        const OnShell eye(m, {0.28f * s, 0.08f, 1}, Scale, -18 * s);
        eye.Box(0.004f, {0.07f, 0.04f, 0.01f}, 0x120A18);
        eye.Box(0.009f, {0.055f, 0.022f, 0.008f}, 0xFFE066, Glow);
    }
    return m;
}

PaletteMesh BuildRiftEgg(EggArtKit& kit)
{
    constexpr float Scale = 1.12f;
    PaletteMesh m(kit);
    Shell(m, Scale, 0x2A1A44);
    for (int strand = 0; strand < 2; ++strand)
        for (int dash = 0; dash < 10; ++dash)
        {
            // The strands start half a turn apart and climb the egg side by side. The half step
            // keeps along between 0.05 and 0.95, so y before normalizing stays within -0.81 and
            // 0.81, clear of the poles.
            const float along = (dash + 0.5f) / 10, angle = strand * Pi + along * 2.4f * Pi;
            OnShell here(m, {std::cos(angle), 1.8f * along - 0.9f, std::sin(angle)}, Scale);
            const Vec3 next = EggSurface({std::cos(angle + 0.3f), 1.8f * (along + 0.05f) - 0.9f, std::sin(angle + 0.3f)}, Scale).Position;
            // Replaces the turn from the constructor so that local y points at a spot slightly
            // further along the strand. The long side of the dash is its y size, so the dashes
            // follow the curve.
            here.Turn = LookRotation(here.Normal, Normalize(next - here.Position));
            const uint32_t colour = (strand + dash) % 2 == 0 ? 0xE07CFF : 0x8FE3FF;
            here.Box(0.006f, {0.018f, 0.08f, 0.008f}, colour, Glow);
            if (dash % 3 == 1)
                here.Box(0.006f, {0.014f, 0.045f, 0.008f}, colour, Glow, {0.018f, 0.012f}, 50);
        }
    for (int i = 0; i < 8; ++i)
        OnShell(m, Spiral(i, 8, 1.3f), Scale, 45).Box(0.005f, {0.016f, 0.016f, 0.008f}, 0xFFF2FF, Glow);
    return m;
}

PaletteMesh BuildLabEgg(EggArtKit& kit)
{
    constexpr float Scale = 1.06f;
    PaletteMesh m(kit);
    Shell(m, Scale, 0xC8D3DC);
    // The three bands join end to end: -0.38 + 0.08 = -0.3, and -0.3 + 0.5 = 0.2. The outer two
    // have the greater lift and so frame the glowing one.
    EggBand(m, Scale, -0.38f, 0.08f, 0.006f, 0x6E7780, Lit, 12);
    EggBand(m, Scale, -0.3f, 0.5f, 0.004f, 0x7CFF8A, Glow, 12);
    EggBand(m, Scale, 0.2f, 0.08f, 0.006f, 0x6E7780, Lit, 12);
    for (int i = 0; i < 6; ++i)
    {
        const float angle = i * Pi / 3 + 0.3f;
        // Odd rivets sit above the bands and even ones below, 60 degrees apart.
        OnShell(m, {std::cos(angle), i % 2 ? 0.62f : -0.62f, std::sin(angle)}, Scale).Box(0.004f, {0.025f, 0.025f, 0.01f}, 0xDCE3EA);
    }
    // Half of the cap's 0.04 height is sunk into the egg, so no gap opens where the top curves
    // away.
    m.Prism(EggSurface(Up, Scale).Position - Vec3(0, 0.02f, 0), 0.045f, 0.03f, 0.04f, 8, 0x6E7780);
    const OnShell mark(m, {0, 0.55f, 1}, Scale);
    mark.Box(0.006f, {0.02f, 0.07f, 0.008f}, 0xFFF27A, Glow, Vec2(0.0f), -25);
    mark.Box(0.006f, {0.018f, 0.05f, 0.008f}, 0xFFF27A, Glow, {0.012f, -0.04f}, 30);
    return m;
}

PaletteMesh BuildExperimentCage(EggArtKit& kit)
{
    constexpr float Scale = 1.04f;
    PaletteMesh m(kit);
    for (int bar = 0; bar < 3; ++bar)
    {
        const float angle = bar * 2 * Pi / 3 + Pi / 2;
        const auto joint = [&](int i)
        {
            // The factor i runs from 0 to 4, giving y from -1.36 to 1.36 before normalizing,
            // evenly about the middle. Five joints make four straight sticks that follow the
            // curve; the first bar, at Pi / 2, runs down the +z side.
            const SurfacePoint point = EggSurface({std::cos(angle), 1.6f * (0.425f * i - 0.85f), std::sin(angle)}, Scale);
            return point.Position + point.Normal * 0.008f;
        };
        for (int i = 0; i < 4; ++i)
            Stick(m, joint(i), joint(i + 1), 0.022f, 0x7A8591);
    }
    EggBand(m, Scale, -0.03f, 0.06f, 0.01f, 0x5C6672, Lit, 12);
    for (int i = 0; i < 4; ++i)
        OnShell(m, {std::cos(i * Pi / 2), 0, std::sin(i * Pi / 2)}, Scale).Box(0.014f, {0.022f, 0.022f, 0.012f}, 0xDCE3EA);
    m.Prism(EggSurface(Up, Scale).Position - Vec3(0, 0.025f, 0), 0.05f, 0.035f, 0.05f, 8, 0x7A8591);
    const OnShell plate(m, {0, -0.25f, 1}, Scale);
    // The lift of 0.02 brings the plate in front of the bar behind it, and the stripes at 0.025
    // stand out from the plate in turn.
    plate.Box(0.02f, {0.09f, 0.06f, 0.008f}, 0xFFD24D);
    for (const float x : {-0.02f, 0.02f})
        plate.Box(0.025f, {0.014f, 0.062f, 0.006f}, 0x1E1A18, Lit, {x, 0}, 30);
    return m;
}

PaletteMesh BuildExtinctEgg(EggArtKit& kit)
{
    constexpr float Scale = 1.08f;
    PaletteMesh m(kit);
    Shell(m, Scale, 0xB8A585);
    for (int i = 0; i < 6; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, 5, 853);
        const float length = ArtHash::Unit(hash >> 8) * 0.05f + 0.05f;
        const OnShell crack(m, Spiral(i, 6, 0.9f), Scale, ArtHash::Signed(hash) * 80);
        crack.Box(0.004f, {0.012f, length, 0.008f}, 0x5E4E3A);
        crack.Box(0.004f, {0.01f, 0.55f * length, 0.008f}, 0x5E4E3A, Lit, {0.01f, length / 2}, 35);
    }
    const OnShell fossil(m, {0.9f, 0.1f, 0.5f}, Scale);
    // A prism's axis is its local y, so the quarter turn around x makes it point out of the shell.
    // The disc starts 0.004 inside and ends 0.008 outside.
    m.Prism(fossil.Position - fossil.Normal * 0.004f, 0.05f, 0.05f, 0.012f, 8, fossil.Turn * Euler(90, 0, 0), 0xD9C39A);
    for (int i = 0; i < 4; ++i)
    {
        // Radius and angle grow together, which makes a spiral from 0.012 to 0.039, still within
        // the disc's 0.05. The extra 90 degrees lay each dash across the radius, along the curve.
        const float radius = 0.012f + 0.009f * i, angle = 1.4f * i;
        fossil.Box(0.01f, {0.022f, 0.008f, 0.006f}, 0x8A7356, Lit, {radius * std::cos(angle), radius * std::sin(angle)}, angle * RadToDeg + 90);
    }
    const SurfacePoint amber = EggSurface({-0.5f, -0.3f, 0.8f}, Scale);
    // The centre is only 0.01 outside the shell while the gem reaches 0.015 sideways and 0.025 up
    // and down, so it looks partly embedded.
    Gem(m, amber.Position + amber.Normal * 0.01f, 0.05f, 0xFFA347, Glow);
    return m;
}

}
