/*
 * Builds the two portals of the dimension and, as a mesh of its own, the swirl that belongs
 * inside. MainPortal and HollowPortal set up a frame from a place and a facing, have PortalFrame
 * draw the shared stonework, then add pumpkin heaps and a signpost to the sides. They differ in
 * rune colour, in the size of the heaps and in the salts for the hashes. Light comes from the
 * carved pumpkins on the pillars, through the lantern that is passed down.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"
#include "games/quillnap/logic/map/PortalRules.h"

// The stone frames that players walk through. A view draws the swirl inside.
namespace Zuvo::Games::Quillnap::DimensionModels
{

namespace
{

constexpr float HalfSpan = 1.95f, PillarHeight = 4.2f;
constexpr uint32_t FrameStone = 0x4A4456, FrameTrim = 0x5E5468;

/// Vines climb it, pumpkins hang on them, and a carved one sits on top.
void PortalPillar(const ModelFrame& foot, float side, uint32_t rune, const LanternSpot& lantern)
{
    // The pillar leans outward by 3 degrees, about 0.05 sideways for each unit of height. The
    // runes and vines below repeat that shift by hand, so they must change along with the angle.
    foot.Prism(Zero, 0.42f, 0.32f, PillarHeight, 6, Euler(0, 0, -3 * side), FrameStone, Lit, true, Pi / 6);
    foot.Box({0, 0.2f, 0}, {0.95f, 0.4f, 0.95f}, FrameTrim);
    for (int i = 0; i < 4; ++i)
        foot.Box({0.05f * side * (i + 1), 0.9f + 0.8f * i, 0.37f - 0.018f * i}, {0.12f, 0.4f, 0.05f}, Euler(0, 0, i % 2 ? -20 : 20), rune, Glow);
    for (int i = 0; i < 7; ++i)
    {
        const float angle = (side < 0 ? 0 : 1.6f) + 0.95f * i, up = 0.4f + 0.55f * i;
        const Vec3 lean(0.05f * side * up, 0, 0);
        foot.Box(lean + Around(angle, 0.4f, up), {0.09f, 0.68f, 0.09f}, Euler(0, -angle * RadToDeg, 0) * Euler(48, 0, 0),
                 i % 2 ? 0x4F6A3A : 0x3E5A34);
        // True for i = 2 and 5, so two small pumpkins hang on a pillar.
        if (i % 3 == 2)
            Pumpkin(foot.Mesh, foot.Point(lean + Around(angle, 0.52f, up - 0.12f)), 0.24f, foot.Turn);
    }
    foot.Box({0.12f * side, PillarHeight, 0}, {1.45f, 0.25f, 0.85f}, FrameTrim);
    const Vec3 top = foot.Point(0.45f * side, PillarHeight + 0.12f, 0);
    Pumpkin(foot.Mesh, top, 0.75f, foot.Turn, JackOLantern);
    Shine(lantern, top + Vec3(0, 0.3f, 0), LampKind::Pumpkin);
}

void Arch(const ModelFrame& portal)
{
    constexpr int Stones = 6;
    for (const float s : Sides)
        for (int i = 0; i < Stones; ++i)
        {
            // The half step puts the stones at 7.5, 22.5 and so on up to 82.5 degrees, clear of
            // both ends of the quarter. The keystone in PortalFrame then closes the gap at the
            // top.
            const float angle = (i + 0.5f) * Pi / 2 / Stones;
            const Vec3 outward(s * std::cos(angle), std::sin(angle), 0);
            // The product is taken for each axis, which makes the arch an ellipse 1.55 wide and
            // 1.7 high on either side of its centre. The depths alternate so that the faces of
            // overlapping stones do not coincide.
            portal.Box(Vec3(0, 4.3f, 0) + outward * Vec3(1.55f, 1.7f, 0), {0.52f, 0.42f, i % 2 ? 0.54f : 0.5f},
                       Euler(0, 0, s * (angle * RadToDeg - 90)),
                       i % 2 ? FrameTrim : FrameStone);
        }
}

/// A carved pumpkin and plain ones in a heap.
void PumpkinHeap(const ModelFrame& heap, int count, int salt)
{
    for (int i = 0; i < count; ++i)
    {
        const uint32_t hash = ArtHash::Of(i, salt, 1141);
        // The first pumpkin, the carved one, sits in front; the others are spread around the
        // centre.
        const Vec3 at = i == 0 ? Vec3(0, 0, 0.3f) : Around(2.4f * i + Sway(hash, 0), 0.55f);
        Pumpkin(heap.Mesh, heap.Point(at), 0.45f + 0.3f * Chance(hash, 1), heap.Turn * Euler(0, 40 * Sway(hash, 2), 0), {.Carved = i == 0});
    }
}

void Signpost(const ModelFrame& post, uint32_t glow)
{
    post.Box({0, 1.3f, -0.1f}, {0.14f, 2.6f, 0.14f}, Euler(0, 0, 4), Post);
    post.Box({-0.08f, 2.3f, 0}, {1.2f, 0.8f, 0.08f}, Wood);
    EggModels::Text(post.Mesh, EggModels::Moon, post.Point(-0.08f, 2.3f, 0.05f), post.Turn * -Right, Up, 0.09f, glow, Glow);
}

}

void PortalFrame(const ModelFrame& portal, uint32_t rune, const LanternSpot& lantern)
{
    portal.Box({0, 0.04f, 0}, {4.4f, 0.08f, 1.2f}, FrameStone);
    for (const float s : Sides)
    {
        PortalPillar(portal.Part({HalfSpan * s, 0, 0}), s, rune, lantern);
        // Here s means front and back, while for the pillars and bats it means right and left.
        portal.Box({0, 6.05f, 0.29f * s}, {0.34f, 0.34f, 0.04f}, Euler(0, 0, 45), rune, Glow);
        Bat(portal.Mesh, portal.Point(1.3f * s, 5.75f, 0), portal.Turn, 1);
    }
    Arch(portal);
    portal.Box({0, 6.05f, 0}, {0.6f, 0.8f, 0.56f}, FrameTrim);
}

void MainPortal(PaletteMesh& mesh, const Vec3& at, const LanternSpot& lantern)
{
    const ModelFrame portal{mesh, at, Euler(0, Logic::PortalRules::MainFacing, 0)};
    PortalFrame(portal, Violet, lantern);
    for (const float s : Sides)
        PumpkinHeap(portal.Part({3.1f * s, 0, 0.6f}), 3, s > 0 ? 3 : 5);
    Signpost(portal.Part({3.8f, 0, 1.8f}), Violet);
}

void HollowPortal(PaletteMesh& mesh, const Vec3& at, float facing, const LanternSpot& lantern)
{
    const ModelFrame portal{mesh, at, Euler(0, facing, 0)};
    PortalFrame(portal, FaceGlow, lantern);
    for (const float s : Sides)
        PumpkinHeap(portal.Part({3 * s, 0, 0.5f}), 2, s > 0 ? 7 : 9);
    Signpost(portal.Part({3.6f, 0, 1.6f}), FaceGlow);
}

// Lies in the xy plane around the origin with a radius of 0.5 and can be seen from both sides. The
// layers are kept apart by thickness: the dark disc reaches 0.002 from the middle, the arms lie at
// 0.006 and the white core reaches 0.012.
PaletteMesh BuildSwirl(EggArtKit& kit, uint32_t outer, uint32_t inner)
{
    constexpr int Arms = 5, Steps = 7;
    constexpr float Twist = 2.6f, Lift = 0.006f;
    const Quat facing = Euler(90, 0, 0);
    PaletteMesh m(kit);
    const auto disc = [&](float radius, float half, Paint colour)
    {
        m.Prism({0, 0, -half}, radius, radius, 2 * half, 15, facing, colour, Glow);
    };
    const auto edge = [](float arm, float inward, float width)
    {
        // inward goes from 0 at the rim to 1 at the centre. On the way the arm turns by Twist and
        // narrows, from 0.64 radians to 0.256.
        const float angle = arm + Twist * inward + width * (1 - 0.6f * inward), radius = 0.5f * (1 - inward);
        return Vec3(radius * std::cos(angle), radius * std::sin(angle), 0);
    };
    disc(0.47f, Lift / 3, Palette::Shade(outer, 0.42f));
    for (int arm = 0; arm < Arms; ++arm)
        for (int i = 0; i < Steps; ++i)
        {
            const float from = static_cast<float>(i) / Steps, to = static_cast<float>(i + 1) / Steps, start = 2 * Pi * arm / Arms;
            const Color32 colour = i < 2 ? Palette::Hex(outer) : i < 5 ? Palette::Mix(outer, inner, 0.5f) : Palette::Hex(inner);
            // In the last step to is 1 and the radius 0, so c and d coincide and the second
            // triangle has no area. This is harmless; the arm simply ends in a point.
            const Vec3 a = edge(start, from, 0), b = edge(start, from, 0.64f), c = edge(start, to, 0), d = edge(start, to, 0.64f), lift(0, 0, Lift);
            m.Triangle(a + lift, b + lift, c + lift, colour, Glow);
            m.Triangle(b + lift, d + lift, c + lift, colour, Glow);
            // The same corners in the opposite order, so that these triangles face the other way.
            m.Triangle(a - lift, c - lift, b - lift, colour, Glow);
            m.Triangle(b - lift, c - lift, d - lift, colour, Glow);
        }
    disc(0.09f, 2 * Lift, 0xFFFFFF);
    return m;
}

}
