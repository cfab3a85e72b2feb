/*
 * Builds the hill's props, each in a light and a dark look. HillPropInto wraps the prop in a
 * PropSketch and picks a function by kind; each adds its solids to the caller's mesh. Parts drawn
 * through p.Own use the prop's own units, while those drawn through p.Mesh() are in the mesh's
 * space and multiply by p.Scale themselves. Chance comes from bits of the prop's hash, so a prop
 * looks the same at each build.
 */
#include "games/quillnap/valley/PropSketch.h"

// The hill of light and shadow: each piece in pale stone and gold, and in dark stone and embers.
namespace Zuvo::Games::Quillnap::ValleyProps
{

namespace
{

using ArtHash::Signed;
using ArtHash::Unit;
using EggModels::Stick;
constexpr int Lit = PaletteMesh::Lit, Glow = PaletteMesh::Glow;

// Two trunks lean away from each other by 10 to 16°. The dark look ends them in bare branches with
// embers, the light one in golden crowns.
void TwinTree(const PropSketch& p, bool dark)
{
    for (int i = 0; i < 2; ++i)
    {
        const float side = i == 0 ? -1 : 1, height = i == 0 ? 3 : 3.4f;
        const Quat lean = Euler(0, 0, -side * (10 + 6 * Unit(p.Hash >> (i + 3))));
        // The top is found by turning the height with the lean, so that crown or branches sit on
        // the tilted trunk's end.
        const Vec3 foot(0.18f * side, 0, 0), top = foot + lean * Vec3(0, height, 0);
        const Paint bark = Vary(dark ? 0x2A222E : 0xE8DCC4, p.Hash);
        p.Own.Prism(foot, 0.3f, 0.18f, height, 6, lean, bark);
        if (dark)
        {
            for (int branch = 0; branch < 3; ++branch)
            {
                // Three branches 120° apart; the second trunk's are turned by 60° to point between
                // those of the first. They rise more steeply one by one, at 40, 50 and 60°.
                const float yaw = p.Yaw + 60 * i + 120 * branch;
                const Vec3 from = p.Own.Point(top), to = from + Euler(-40 - 10 * branch, yaw, 0) * Forward * 1.2f * p.Scale;
                Stick(p.Mesh(), from, to, 0.12f * p.Scale, bark);
                p.Mesh().Box(to, Vec3(0.14f * p.Scale), Euler(45, yaw, 45), branch == 1 ? 0xFFA347 : 0xFF6A2E, Glow);
            }
            continue;
        }
        p.Mesh().Ball(p.Own.Point(top) + Vec3(0, 0.7f * p.Scale, 0), Vec3(2.6f, 2.1f, 2.5f) * p.Scale, p.Own.Turn,
                      i == 0 ? Vary(0xF2C14E, p.Hash >> 5) : Vary(0xF7D66B, p.Hash >> 6));
        // Bit 9 decides for the first trunk and bit 10 for the second, so a tree has none, one or
        // two of these lights.
        if (!(p.Hash >> (9 + i) & 1))
            p.Own.Box(top + Vec3(0.6f * side, 0.2f, 0.9f), Vec3(0.16f), 0xFFF3C4, Glow);
    }
    // Lifted by 0.02 so that it doesn't share a plane with the ground and flicker.
    if (!dark)
        p.Mesh().Disc(p.Own.At + Vec3(0, 0.02f, 0), 2.2f * p.Scale, 2 * p.Scale, 9, 0xE8C547, Lit, 3 * Unit(p.Hash >> 7));
}

void HillStone(const PropSketch& p, bool dark)
{
    // The ball reaches 0.15 below the ground, so no gap shows under its curve.
    p.Own.Ball({0, 0.5f, 0}, {2, 1.3f, 1.7f}, Vary(dark ? 0x2C2634 : 0xF2EEE6, p.Hash));
    p.Own.Box({0.75f, 0.2f, 0.25f}, {0.7f, 0.45f, 0.6f}, Euler(8, 25, 6), dark ? 0x3A3344 : 0xE3DCCD);
    p.Own.Box({0, 0.62f, 0.84f}, {1.1f, 0.06f, 0.03f}, Euler(0, 0, 12), dark ? 0xFF5A1F : 0xD9B860, dark ? Glow : Lit);
}

void GlowTuft(const PropSketch& p, bool dark)
{
    for (int i = 0; i < 6; ++i)
    {
        const uint32_t own = p.HashOf(i, 41);
        // The length already holds the scale, as the blade's frame is given none; width and
        // distance from the middle stay the same at any scale.
        const float yaw = p.Yaw + 60 * i, length = p.Scale * (0.5f + 0.35f * Unit(own));
        const ModelFrame blade{p.Mesh(), p.Own.At + 0.12f * HeadingVector(yaw), Euler(18, yaw, 0)};
        blade.Box({0, length / 2, 0}, {0.05f, length, 0.03f}, dark ? 0x6A4F8A : 0xF2E3A0);
        // Blades 0, 2 and 4 carry a glowing tip. In the dark look the blade's own hash picks
        // between two colours.
        if (i % 2 == 0)
            blade.Box({0, length, 0}, Vec3(0.09f), Euler(45, 0, 45), !dark ? 0xFFE08A : own & 1 ? 0xFF7A3D : 0xC77DFF, Glow);
    }
}

void Obelisk(const PropSketch& p, bool dark, const LanternSpot& lantern)
{
    p.Own.Box({0, 0.25f, 0}, {1.5f, 0.5f, 1.5f}, dark ? 0x1C1822 : 0xCFC6B4);
    // Four sides started at Pi / 4 turn flat faces to the front. The shaft tapers from 0.62 to
    // 0.38, so halfway up, at y 2.3, its face is 0.354 from the middle; the marks below at z 0.365
    // are set for that and must follow any change of the radii.
    p.Own.Prism({0, 0.5f, 0}, 0.62f, 0.38f, 3.6f, 4, dark ? 0x2A2430 : 0xE8E2D4, Lit, true, Pi / 4);
    if (dark)
    {
        for (const float side : {-1.0f, 1.0f})
        {
            const ModelFrame horn = p.Own.Part({0.22f * side, 4.1f, 0});
            const Vec3 bend(0.4f * side, 0.55f, -0.1f), tip(0.45f * side, 1.1f, -0.45f);
            Stick(horn, Zero, bend, 0.2f, 0x16121C);
            Stick(horn, bend, tip, 0.14f, 0x16121C);
            p.Mesh().Box(horn.Point(tip), Vec3(0.13f * p.Scale), Euler(45, 0, 45), 0xFF6A2E, Glow);
        }
        p.Own.Box({0, 2.3f, 0.365f}, {0.1f, 0.7f, 0.03f}, Euler(0, 0, 15), 0xFF5A1F, Glow);
        p.Own.Box({0.06f, 2.1f, 0.375f}, {0.08f, 0.4f, 0.03f}, Euler(0, 0, -40), 0xFFA347, Glow);
        // The dark obelisk ends here and so reports no lantern.
        return;
    }
    p.Own.Prism({0, 4.1f, 0}, 0.4f, 0, 0.6f, 4, 0xE8C547, Lit, false, Pi / 4);
    for (int i = 0; i < 10; ++i)
        p.Level.Box({0.55f * std::cos(i * Pi / 5), 5.15f, 0.55f * std::sin(i * Pi / 5)}, {0.36f, 0.07f, 0.1f}, Euler(0, -(36.0f * i + 90), 0),
                    0xFFE08A, Glow);
    p.Own.Box({0, 2.3f, 0.365f}, {0.34f, 0.34f, 0.03f}, Euler(0, 0, 45), 0xD9B860);
    // The callback may be empty and is tested first. The side of x 0 on which the obelisk stands
    // picks the lamp's kind; 0 itself counts as east.
    if (lantern)
        lantern(p.Own.Point(0, 4.7f, 0), p.Own.At.x < 0 ? LampKind::HillWest : LampKind::HillEast);
}

void ShrineRock(const PropSketch& p, bool dark)
{
    // Sunk 0.3 into the ground, like the hill stone's ball.
    p.Own.Ball({0, 0.95f, 0}, {2.6f, 2.5f, 2.4f}, Vary(dark ? 0x332C3A : 0xD8D0C4, p.Hash));
    p.Own.Ball({0.35f, 2.05f, -0.1f}, {1.6f, 1.2f, 1.5f}, dark ? 0x2A2430 : 0xCFC6B4);
    p.Own.Ball({0, 2.45f, 0}, {1.3f, 0.35f, 1.2f}, dark ? 0x6A4F8A : 0xD9C46A);
}

}

// The lantern callback reaches the obelisk alone. A kind without a case here still gets a small
// ball, so it shows up in the valley.
void HillPropInto(PaletteMesh& mesh, const Prop& prop, int index, HillLook look, const Vec3& at, const LanternSpot& lantern)
{
    const PropSketch p(mesh, prop, index, at);
    const bool dark = look == HillLook::Shadow;
    switch (prop.Kind)
    {
    case PropKind::TwinTree: return TwinTree(p, dark);
    case PropKind::HillStone: return HillStone(p, dark);
    case PropKind::GlowTuft: return GlowTuft(p, dark);
    case PropKind::Obelisk: return Obelisk(p, dark, lantern);
    case PropKind::ShrineRock: return ShrineRock(p, dark);
    default: mesh.Ball(at + Vec3(0, 0.3f, 0), Vec3(0.6f * p.Scale), dark ? 0x2A2430 : 0xE8E2D4);
    }
}

}
