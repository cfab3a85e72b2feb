/*
 * Draws the valley's props into a PaletteMesh, each from a handful of prisms, boxes, balls and
 * discs. PropInto is the way in: it wraps the prop in a PropSketch and picks the drawing by kind,
 * either one from here or one declared elsewhere, such as in ForestModels. Chance comes from the
 * prop's hash, read at different shifts for different traits, and HashOf gives single parts a hash
 * of their own. The drawings keep nothing between calls, and props that shine report the spot
 * through the LanternSpot callback.
 */
#include "games/quillnap/valley/ValleyProps.h"

#include "games/quillnap/art/ForestModels.h"
#include "games/quillnap/valley/PropSketch.h"

// From the meadow to the temple. The hill's kinds are in HillProps.cpp, the farms' in FarmProps.cpp.
namespace Zuvo::Games::Quillnap::ValleyProps
{

namespace
{

using ArtHash::Signed;
using ArtHash::Unit;
constexpr int Lit = PaletteMesh::Lit, Glow = PaletteMesh::Glow;

// Meadow and woods

void Oak(const PropSketch& p)
{
    p.Own.Prism(Zero, 0.34f, 0.24f, 2.8f, 6, 0x6B4A31);
    p.Own.Box({0.5f, 2.3f, 0}, {1.2f, 0.18f, 0.18f}, Euler(0, 0, 35), 0x6B4A31);
    p.Own.Ball({0, 3.7f, 0}, {3.6f, 2.9f, 3.6f}, Vary(0x4F8F3A, p.Hash));
    // Another shift of the hash, so that the two crowns can differ in shade.
    p.Own.Ball({1, 3.1f, 0.4f}, {2.3f, 2, 2.3f}, Vary(0x63A845, p.Hash >> 2));
}

void Bush(const PropSketch& p)
{
    p.Own.Ball({0, 0.45f, 0}, {1.4f, 1, 1.3f}, Vary(0x5E9E3E, p.Hash));
    p.Own.Ball({0.5f, 0.35f, 0.2f}, {0.9f, 0.75f, 0.9f}, Vary(0x6FB04A, p.Hash >> 3));
    // The tested bit is the same on every pass, so a bush has all four red dots or none. They
    // stand in a row at x = -0.45, -0.15, 0.15 and 0.45 before scaling, and their own size doesn't
    // grow with the bush.
    for (int i = 0; i < 4 && p.Hash & 4; ++i)
        p.Mesh().Box(p.Own.Point((i - 1.5f) * 0.3f, 0.85f, 0.45f), Vec3(0.09f), 0xC9302C);
}

void Flower(const PropSketch& p)
{
    // Three to five flowers, as the remainder adds 0, 1 or 2.
    for (int i = 0; i < 3 + static_cast<int>(p.Hash % 3); ++i)
    {
        const uint32_t own = p.HashOf(i, 9);
        const Vec3 foot(0.7f * Signed(own), 0, 0.7f * Signed(own >> 8));
        const float height = 0.25f + 0.2f * Unit(own >> 4);
        p.Plain.Box(foot + Vec3(0, height / 2, 0), {0.03f, height, 0.03f}, 0x4C8A3A);
        p.Plain.Box(foot + Vec3(0, height, 0), {0.16f, 0.06f, 0.16f}, Euler(0, 90 * Unit(own >> 12), 0), FlowerHex[own % FlowerHex.size()]);
    }
}

void Rock(const PropSketch& p)
{
    p.Own.Ball({0, 0.35f, 0}, {1.7f, 1, 1.4f}, Vary(0x8A8F94, p.Hash));
    p.Own.Box({0.7f, 0.15f, 0.3f}, {0.6f, 0.4f, 0.5f}, Euler(8, 20, 6), Vary(0x7D8288, p.Hash >> 2));
}

void Stump(const PropSketch& p)
{
    p.Own.Prism(Zero, 0.48f, 0.42f, 0.6f, 7, 0x6B4A31);
    // The cut face lies 5 mm above the trunk's own top, since two faces in one plane would
    // flicker. The lift is added after Point, so it doesn't shrink with a small stump.
    p.Mesh().Disc(p.Own.Point(0, 0.6f, 0) + Vec3(0, 0.005f, 0), 0.4f * p.Scale, 0.4f * p.Scale, 7, 0xC9A77C);
    p.Mesh().Box(p.Own.Point(0.45f, 0, 0) + Vec3(0, 0.08f, 0), Vec3(0.5f, 0.14f, 0.16f) * p.Scale, p.Own.Turn, 0x5A3E28);
}

/// Three tiers of a fir, whose lowest always begins 2 m up.
struct Tier
{
    float Foot, Radius, Height;
};
// The tiers overlap: the first ends at 2.7, while the second goes from 1.4 to 3.7 and the third
// from 2.7 to the tip at 4.7. All this is measured from the crown's foot, before scaling.
constexpr Tier Tiers[] = {{0, 1.9f, 2.7f}, {1.4f, 1.45f, 2.3f}, {2.7f, 1, 2}};

void Pine(const PropSketch& p)
{
    p.Own.Prism(Zero, 0.24f, 0.18f, 2.4f, 6, 0x5A3E28);
    ModelFrame crown = p.Own;
    // Added straight to the position, so the 2 m stay 2 m at any scale, while the tiers above them
    // grow with the tree.
    crown.At.y += 2;
    for (int i = 0; i < 3; ++i)
        crown.Prism({0, Tiers[i].Foot, 0}, Tiers[i].Radius, 0, Tiers[i].Height, 8, i == 1 ? Vary(0x36693A, p.Hash >> 2) : Vary(0x2F5B32, p.Hash));
}

void SnowPine(const PropSketch& p)
{
    p.Own.Prism(Zero, 0.24f, 0.18f, 2.4f, 6, 0x4A3A2E);
    ModelFrame crown = p.Own;
    crown.At.y += 2;
    for (const Tier& tier : Tiers)
    {
        crown.Prism({0, tier.Foot, 0}, tier.Radius, 0, tier.Height, 8, Vary(0x2E4F44, p.Hash));
        // The snow ends in the tier's own tip, since 0.55 and 0.45 make up the whole height. Where
        // it begins, the green cone has narrowed to 0.45 of its radius, so half the radius lies
        // just outside: 0.95 over 0.855 on the lowest tier.
        crown.Prism({0, tier.Foot + 0.55f * tier.Height, 0}, 0.5f * tier.Radius, 0, 0.45f * tier.Height, 8, 0xF4F8FA);
    }
}

void Fern(const PropSketch& p)
{
    // Five steps of 72 degrees close the circle.
    for (int i = 0; i < 5; ++i)
        p.Out(72.0f * i, 0.32f, 0.18f).Box(Zero, {0.14f, 0.03f, 0.7f}, Euler(-25, 0, 0), Vary(0x4C8A3A, p.Hash >> i));
}

void Boulder(const PropSketch& p)
{
    p.Own.Ball({0, 0.8f, 0}, {3.2f, 2.2f, 2.8f}, Vary(0x7D8288, p.Hash));
    p.Own.Ball({0, 1.75f, 0}, {2.3f, 0.6f, 2}, 0x5E8F45);
}

void Mushroom(const PropSketch& p)
{
    for (int i = 0; i < 1 + static_cast<int>(p.Hash % 3); ++i)
    {
        const uint32_t own = p.HashOf(i, 21);
        // Each mushroom has a frame of its own, so that stem, cap and dot share one size and stay
        // together when the numbers change.
        const ModelFrame stem{p.Mesh(), p.Plain.Point(0.4f * Signed(own), 0, 0.4f * Signed(own >> 8)), NoRotation,
                              p.Scale * (0.7f + 0.5f * Unit(own >> 4))};
        const bool brown = own & 1;
        stem.Prism(Zero, 0.07f, 0.06f, 0.32f, 6, 0xF2EDE4);
        // The cap begins at 0.3, a little below the stem's end at 0.32, so that no gap shows
        // between them.
        stem.Prism({0, 0.3f, 0}, 0.3f, 0.06f, 0.18f, 8, brown ? 0x8A5A36 : 0xC9302C);
        if (!brown)
            stem.Box({0, 0.43f, 0}, {0.07f, 0.03f, 0.07f}, 0xFFFFFF);
    }
}

// Lake

void Willow(const PropSketch& p)
{
    p.Own.Prism(Zero, 0.38f, 0.28f, 2.6f, 6, 0x5A4A36);
    p.Own.Ball({0, 3.7f, 0}, {3.8f, 2.2f, 3.8f}, Vary(0x8DBF5A, p.Hash));
    for (int i = 0; i < 8; ++i)
        p.Out(45.0f * i, 1.5f, 2.3f).Box(Zero, {0.28f, 2, 0.28f}, Vary(0x7FAF4F, p.Hash >> i));
}

void Reed(const PropSketch& p)
{
    for (int i = 0; i < 6; ++i)
    {
        const uint32_t own = p.HashOf(i, 31);
        const Vec3 foot(0.35f * Signed(own), 0, 0.35f * Signed(own >> 8));
        const float height = p.Scale * (1.1f + 0.7f * Unit(own >> 4));
        p.Plain.Box(foot + Vec3(0, height / 2, 0), {0.05f, height, 0.05f}, Euler(6 * Signed(own >> 12), 0, 6 * Signed(own >> 16)), 0x8C9A4A);
        // Even hashes get a brown head. It is 0.26 long and centred 0.12 below the tip, so it
        // covers the stalk's end by 0.01.
        if (own % 2 == 0)
            p.Plain.Box(foot + Vec3(0, height - 0.12f, 0), {0.1f, 0.26f, 0.1f}, 0x6B4A2F);
    }
}

// Desert

void Cactus(const PropSketch& p)
{
    const Paint green = Vary(0x4F8F4A, p.Hash);
    p.Own.Prism(Zero, 0.34f, 0.3f, 3, 8, green);
    p.Own.Ball({0, 3, 0}, {0.6f, 0.4f, 0.6f}, green);
    for (const float side : {-1.0f, 1.0f})
    {
        // The two arms leave the trunk at different heights. Each upright part is 1 long and
        // centred 0.5 above its arm, so it starts at the arm's middle and closes the corner.
        const float arm = side < 0 ? 1.3f : 1.8f;
        p.Own.Box({0.55f * side, arm, 0}, {0.7f, 0.36f, 0.36f}, green);
        p.Own.Box({0.82f * side, arm + 0.5f, 0}, {0.36f, 1, 0.36f}, green);
    }
    if (p.Hash & 8)
        p.Mesh().Box(p.Own.Point(0, 3.22f, 0), {0.18f, 0.12f, 0.18f}, 0xF2A7C9);
}

void DesertRock(const PropSketch& p)
{
    // Every slab starts a little inside the one below, the second at 0.95 under a top of 1, the
    // third at 1.725 under 1.75. Keep that overlap when changing a height, or a gap opens.
    p.Own.Box({0, 0.5f, 0}, {1.9f, 1, 1.6f}, Vary(0xA85A3A, p.Hash));
    p.Own.Box({0, 1.35f, 0}, {1.55f, 0.8f, 1.35f}, Euler(0, 18, 0), Vary(0xB86A45, p.Hash >> 2));
    p.Own.Box({0, 2, 0}, {1.1f, 0.55f, 1}, Euler(0, -12, 0), Vary(0xC47A50, p.Hash >> 4));
}

void DeadBush(const PropSketch& p)
{
    for (int i = 0; i < 6; ++i)
        p.Out(60.0f * i, 0.2f, 0.3f).Box(Zero, {0.04f, 0.65f, 0.04f}, Euler(30, 0, 0), 0x8A7A66);
}

/// Dunes, drifts and ash lie half in the ground.
void Mound(const PropSketch& p, float sunk, const Vec3& size, uint32_t colour)
{
    // The depth is in metres and isn't scaled, while the size is: at scale 2 a dune measures 13 by
    // 2 by 8.4, with its middle still 0.2 below the ground.
    p.Mesh().Ball(p.Own.At - Vec3(0, sunk, 0), size * p.Scale, p.Own.Turn, Vary(colour, p.Hash));
}

// Snow and crater

void IceRock(const PropSketch& p)
{
    p.Own.Box({0, 0.85f, 0}, {0.7f, 1.9f, 0.7f}, Euler(8, 0, 10), 0xBFE6F5);
    p.Own.Box({0.6f, 0.6f, 0.2f}, {0.55f, 1.3f, 0.55f}, Euler(-6, 30, -18), 0x9ED2EA);
    p.Own.Box({-0.5f, 0.45f, -0.3f}, {0.5f, 1, 0.5f}, Euler(12, -20, 14), 0xDDF4FC);
}

void LavaRock(const PropSketch& p)
{
    p.Own.Ball({0, 0.45f, 0}, {1.9f, 1.25f, 1.7f}, Vary(0x2A2422, p.Hash));
    for (int i = -1; i <= 1; ++i)
        p.Own.Box({0.42f * i, 0.98f, 0.05f}, {0.06f, 0.04f, 0.9f}, Euler(0, 25 * i, 0), 0xFF7A2F, Glow);
}

void Basalt(const PropSketch& p)
{
    for (int i = 0; i < 4; ++i)
    {
        // The lowest bit picks the side and i / 2, in whole numbers, the row, so the four stand
        // two by two: i = 3 gives x = 0.31 and z = 0.28.
        const Vec3 foot(0.62f * (i & 1) - 0.31f, 0, 0.55f * (i / 2) - 0.27f);
        const float height = 1.2f + 1.6f * Unit(p.HashOf(i, 41));
        p.Own.Prism(foot, 0.34f, 0.34f, height, 6, Vary(0x3A3B40, p.Hash));
        // A radius of 0.3 on a column of 0.34 leaves a dark rim round the paler lid.
        p.Mesh().Disc(p.Own.Point(foot + Vec3(0, height, 0)) + Vec3(0, 0.005f, 0), 0.3f * p.Scale, 0.3f * p.Scale, 6, 0x55575E);
    }
}

void EmberVent(const PropSketch& p)
{
    p.Own.Prism(Zero, 0.55f, 0.18f, 0.45f, 7, 0x2A2220);
    // Just above the cone's top at 0.45 and inside its radius of 0.18, so that a dark edge stays
    // round the glow.
    p.Own.Disc({0, 0.455f, 0}, 0.16f, 0.16f, 7, 0xFFB347, Glow);
    p.Mesh().Box(p.Own.Point(0.35f, 0, 0.2f) + Vec3(0, 0.04f, 0), Vec3(0.5f, 0.02f, 0.06f) * p.Scale, p.Own.Turn, 0xFF6A2F, Glow);
}

// Blossom garden

void CherryTree(const PropSketch& p)
{
    const Quat lean = Euler(0, 0, 5 + 7 * Unit(p.Hash >> 5));
    p.Own.Prism(Zero, 0.32f, 0.22f, 2.4f, 6, lean, 0x5A3A34);
    // The crown hangs near the end of the leaning trunk, at 2.3 of its 2.4, but takes only the
    // prop's turn and not the lean, so it stays level.
    const ModelFrame crown{p.Mesh(), p.Own.Point(lean * Vec3(0, 2.3f, 0)), p.Own.Turn, p.Scale};
    crown.Box({0.6f, 0.5f, 0}, {1.4f, 0.2f, 0.2f}, Euler(0, 0, 38), 0x5A3A34);
    crown.Box({-0.5f, 0.55f, 0.2f}, {1.2f, 0.18f, 0.18f}, Euler(0, 25, -42), 0x5A3A34);
    crown.Ball({0.9f, 1.25f, 0.1f}, {3.4f, 2.3f, 3.2f}, Vary(0xF4B6CC, p.Hash));
    crown.Ball({-0.8f, 1.35f, 0.3f}, {2.8f, 2, 2.7f}, Vary(0xF7C9D8, p.Hash >> 2));
    if (p.Hash % 2 == 0)
        crown.Ball({0.1f, 2.05f, -0.4f}, {2, 1.5f, 2}, Vary(0xEFA3BF, p.Hash >> 4));
    p.Mesh().Disc(p.Own.At + Vec3(0, 0.02f, 0), 2.6f * p.Scale, 2.3f * p.Scale, 10, 0xF2C4D6, Lit, 3 * Unit(p.Hash >> 7));
}

void StoneLantern(const PropSketch& p, const LanternSpot& lantern)
{
    constexpr uint32_t Dark = 0x6E6C66;
    const Paint stone = Vary(0x9A9890, p.Hash);
    p.Own.Box({0, 0.12f, 0}, {0.95f, 0.24f, 0.95f}, Dark);
    p.Own.Prism({0, 0.24f, 0}, 0.22f, 0.18f, 0.75f, 6, stone);
    p.Own.Box({0, 1.04f, 0}, {0.72f, 0.12f, 0.72f}, stone);
    p.Own.Box({0, 1.33f, 0}, {0.42f, 0.44f, 0.42f}, 0xFFFFFF, PaletteMesh::Lantern);
    // The bright box ends at 0.21 and the posts reach from 0.19 to 0.27, so they cover its upright
    // edges.
    for (const float x : {-0.23f, 0.23f})
        for (const float z : {-0.23f, 0.23f})
            p.Own.Box({x, 1.33f, z}, {0.08f, 0.5f, 0.08f}, stone);
    p.Own.Prism({0, 1.56f, 0}, 0.62f, 0.12f, 0.32f, 6, Dark);
    p.Own.Box({0, 1.95f, 0}, {0.14f, 0.16f, 0.14f}, stone);
    if (p.Hash % 4 == 0)
        p.Own.Box({0.24f, 0.25f, 0.24f}, {0.42f, 0.05f, 0.42f}, 0x6E9444);
    // Without a callback the model is still drawn whole. The spot reported is the middle of the
    // bright box.
    if (lantern)
        lantern(p.Own.Point(0, 1.33f, 0), LampKind::Warm);
}

void PetalBush(const PropSketch& p)
{
    p.Own.Ball({0, 0.42f, 0}, {1.4f, 0.9f, 1.3f}, Vary(0xE86A9A, p.Hash));
    p.Own.Ball({0.45f, 0.32f, 0.25f}, {0.9f, 0.7f, 0.9f}, Vary(0xF08AB4, p.Hash >> 3));
    for (int i = 0; i < 5; ++i)
    {
        const uint32_t own = p.HashOf(i, 13);
        const float angle = 2 * Pi * Unit(own);
        // Sine and cosine with different factors put the petals on an oval, as the bush is wider
        // than it is deep.
        p.Own.Box({0.45f * std::cos(angle), 0.78f + 0.08f * Signed(own >> 8), 0.4f * std::sin(angle)}, Vec3(0.1f), Euler(0, 60 * angle, 0), 0xFBE6F0);
    }
}

void PetalPatch(const PropSketch& p)
{
    // The two discs lie 0.015 and 0.02 above the ground, each in a plane of its own, so that
    // neither flickers against the ground or the other. These lifts aren't scaled.
    p.Mesh().Disc(p.Own.At + Vec3(0, 0.015f, 0), 1.5f * p.Scale, 1.1f * p.Scale, 9, Vary(0xF2C4D6, p.Hash), Lit, p.Yaw * DegToRad);
    p.Mesh().Disc(p.Own.Point(0.9f, 0, 0.5f) + Vec3(0, 0.02f, 0), 0.8f * p.Scale, 0.6f * p.Scale, 7, Vary(0xF7D2E0, p.Hash >> 3));
    for (int i = 0; i < 6; ++i)
    {
        const uint32_t own = p.HashOf(i, 17);
        p.Mesh().Box(p.Own.Point(2.2f * Signed(own), 0.025f, 1.8f * Signed(own >> 8)), {0.12f, 0.012f, 0.08f}, Euler(0, 180 * Unit(own >> 4), 0),
                     own & 1 ? 0xFBD6E3 : 0xF7B2CB);
    }
}

// Temple

void Column(const PropSketch& p)
{
    constexpr uint32_t Base = 0x8C8574;
    const Paint stone = Vary(0xB4AC94, p.Hash);
    const bool broken = p.Hash % 4 == 0;
    // One column in four is broken and shorter. The shaft stands on a base 0.44 high, so a whole
    // one with Unit at 0.5 is 6.25 tall and has its top at 6.69, from where the capital or the
    // broken end is placed.
    const float height = broken ? 2.2f + 1.6f * Unit(p.Hash >> 4) : 5 + 2.5f * Unit(p.Hash >> 4), top = 0.44f + height;
    p.Own.Box({0, 0.22f, 0}, {1.5f, 0.44f, 1.5f}, Base);
    p.Own.Prism({0, 0.44f, 0}, 0.48f, 0.42f, height, 8, stone);
    if (broken)
    {
        p.Own.Box({0, top, 0}, {0.7f, 0.25f, 0.6f}, Euler(12, 0, -10), stone);
        // The fallen piece lies on its side, and its middle line is 0.3 up because that is its
        // radius.
        p.Own.Prism({2.7f, 0.3f, 0.5f}, 0.3f, 0.3f, 1.1f, 8, Euler(0, 0, 90), stone);
    }
    else
    {
        p.Own.Box({0, top + 0.18f, 0}, {1.3f, 0.36f, 1.3f}, Base);
        p.Own.Box({0, top + 0.45f, 0}, {1.05f, 0.2f, 1.05f}, stone);
    }
    for (int i = 0; i < 4 && p.Hash & 4; ++i)    // ivy
    {
        const float angle = 1.7f * i;
        // The angle is in radians, but Euler takes degrees. Turning by 90 minus the angle points
        // the leaf's thin side outward, so that it lies flat against the shaft as the ivy winds
        // up.
        p.Own.Box({0.45f * std::cos(angle), 0.9f + 0.7f * i, 0.45f * std::sin(angle)}, {0.2f, 0.6f, 0.05f}, Euler(0, 90 - angle * RadToDeg, 12),
                  Vary(0x5E8A3A, p.Hash >> i));
    }
}

void Rubble(const PropSketch& p)
{
    const Quat upper = Euler(8, 20, -14);
    p.Own.Box({0, 0.45f, 0}, {1.6f, 0.9f, 1.2f}, Euler(0, 0, 6), Vary(0xA9A28C, p.Hash));
    p.Own.Box({0.55f, 1.1f, 0.1f}, {1.1f, 0.6f, 0.9f}, upper, Vary(0x9A9480, p.Hash >> 2));
    // Moss takes the same tilt as the stone under it, whose upper face is 0.3 above its middle at
    // 1.1. Change one and the other has to follow.
    p.Own.Box({0.55f, 1.41f, 0.1f}, {0.8f, 0.06f, 0.6f}, upper, 0x6E8A44);
    p.Own.Box({-0.8f, 0.3f, 0.55f}, {0.9f, 0.6f, 0.8f}, Euler(-10, -25, 18), Vary(0xB4AC94, p.Hash >> 4));
    p.Own.Box({0, 0.45f, -0.61f}, {0.9f, 0.55f, 0.04f}, Euler(0, 0, 6), 0x7E7868);
    // The plate sits on the stone's face at -0.6 and shares its tilt of 6 degrees. The small
    // square is turned by 45 more, which makes 51, and stands out a little further so that it
    // isn't hidden in the plate.
    p.Own.Box({0, 0.45f, -0.635f}, {0.3f, 0.3f, 0.03f}, Euler(0, 0, 51), 0xC8BFA4);
}

void Terrace(const PropSketch& p)
{
    // Its stones grow with it, but never higher.
    const auto slab = [&](float x, float y, float z, const Vec3& size, const Quat& tilt, Paint colour)
    {
        // The height is added after Point and so keeps its metres at any scale, while the place on
        // the ground and the size of the slab are scaled.
        p.Mesh().Box(p.Own.Point(x, 0, z) + Vec3(0, y, 0), size * p.Scale, p.Own.Turn * tilt, colour);
    };
    slab(0, 0.06f, 0, {5.2f, 0.12f, 3.8f}, NoRotation, 0x8C8574);
    // Two rows of three: i = 4 gives x = 0 and z = 0.9. Where the hash divides by 8 the tile is
    // left out, and the darker slab below shows through.
    for (int i = 0; i < 6; ++i)
        if (const uint32_t own = p.HashOf(i, 61); own % 8 != 0)
            slab(1.7f * (i % 3 - 1), 0.15f, 1.8f * (i / 3 - 0.5f), {1.6f, 0.06f, 1.7f},
                 Euler(2 * Signed(own), 6 * Signed(own >> 4), 2 * Signed(own >> 8)), Vary(0xB8B09A, own));
    // The platform ends at z = 1.9, just where this lower step begins.
    slab(0, 0.04f, 2.2f, {4.6f, 0.08f, 0.6f}, NoRotation, Vary(0xA39C88, p.Hash));
    for (int i = 0; i < 3; ++i)
    {
        // A second number other than the tiles' 61, so that the moss gets hashes of its own.
        const uint32_t own = p.HashOf(i, 63);
        slab(2.2f * Signed(own), 0.19f, 1.5f * Signed(own >> 8), {0.5f, 0.05f, 0.35f}, Euler(0, 90 * Unit(own >> 4), 0), 0x6E8A44);
    }
}

void Vines(const PropSketch& p)
{
    const Paint leaf = Vary(0x5E8A3A, p.Hash);
    for (int i = 0; i < 7; ++i)
    {
        const uint32_t own = p.HashOf(i, 71);
        const float bearing = 360 * Unit(own);
        // Scattered by bearing and distance, from 0.3 outward, so that the leaves don't pile up
        // right in the middle.
        p.Mesh().Box(p.Own.At + HeadingVector(bearing) * p.Scale * (0.3f + 1.2f * Unit(own >> 8)) + Vec3(0, 0.04f, 0),
                     Vec3(0.5f, 0.05f, 0.3f) * p.Scale, Euler(0, bearing + 30, 0), own & 1 ? Paint(Vary(0x4C7A30, own)) : leaf);
    }
    if (p.Hash % 2 == 0)    // over a stone
    {
        p.Own.Box({0, 0.3f, 0}, {1.8f, 0.6f, 0.5f}, Vary(0xA9A28C, p.Hash >> 3));
        p.Own.Box({0.2f, 0.62f, 0}, {1.2f, 0.08f, 0.56f}, leaf);
        // The stone's face is at 0.25, so leaves at 0.27 hang just in front of it.
        for (int i = -1; i <= 1; ++i)
            p.Own.Box({0.5f * i, 0.35f, 0.27f}, {0.18f, 0.55f, 0.04f}, leaf);
    }
    for (int i = 0; i < 3; ++i)
    {
        const uint32_t own = p.HashOf(i, 73);
        p.Mesh().Box(p.Level.Point(1.1f * Signed(own), 0.09f, 1.1f * Signed(own >> 8)), Vec3(0.1f), Euler(0, 90 * Unit(own >> 4), 0), 0x9B6BE8);
    }
}

void Brazier(const PropSketch& p, const LanternSpot& lantern)
{
    p.Own.Box({0, 0.1f, 0}, {1, 0.2f, 1}, 0x7E7868);
    p.Own.Prism({0, 0.2f, 0}, 0.3f, 0.24f, 0.75f, 6, Vary(0x9A9480, p.Hash));
    p.Own.Prism({0, 0.95f, 0}, 0.26f, 0.62f, 0.32f, 8, 0x7A5A3A, Lit, false);
    // The bowl widens from 0.26 to 0.62 over a height of 0.32. At 1.22, which is 0.27 up, its
    // radius is about 0.564, so this disc just meets the wall, 0.05 below the rim. A new bowl
    // shape needs a new radius here.
    p.Own.Disc({0, 1.22f, 0}, 0.565f, 0.565f, 8, 0xFF7A2F, Glow);
    for (int i = 0; i < 3; ++i)
    {
        // Steps of 2.1 radians are about 120 degrees, which spreads the three flames evenly. The
        // hash turns them all together.
        const float angle = 2.1f * i + 2 * Unit(p.Hash);
        p.Level.Box({0.2f * std::cos(angle), 1.42f, 0.2f * std::sin(angle)}, {0.16f, 0.4f, 0.16f}, Euler(0, angle * RadToDeg, 8),
                    i == 1 ? 0xFFD36B : 0xFFA347, Glow);
    }
    if (lantern)
        lantern(p.Own.Point(0, 1.6f, 0), LampKind::Warm);
}

}

// Adds one prop at the given place to whatever the mesh already holds. A new kind needs a case
// here, and one that shines has to be handed the callback too, as the stone lantern and the
// brazier are.
void PropInto(PaletteMesh& mesh, const Prop& prop, int index, const Vec3& at, const LanternSpot& lantern)
{
    const PropSketch p(mesh, prop, index, at);
    const Quat& turn = p.Own.Turn;
    // Runs for every prop, before its shape is drawn. The ForestModels calls below don't get the
    // callback, so lights for them can only be reported here.
    ForestModels::ForestLights(prop, at, lantern);
    switch (prop.Kind)
    {
    case PropKind::Oak: return Oak(p);
    case PropKind::Bush: return Bush(p);
    case PropKind::Flower: return Flower(p);
    case PropKind::Rock: return Rock(p);
    case PropKind::Stump: return Stump(p);
    case PropKind::Pine: return Pine(p);
    case PropKind::Fern: return Fern(p);
    case PropKind::Boulder: return Boulder(p);
    case PropKind::Mushroom: return Mushroom(p);
    case PropKind::Willow: return Willow(p);
    case PropKind::Reed: return Reed(p);
    case PropKind::Cactus: return Cactus(p);
    case PropKind::DesertRock: return DesertRock(p);
    case PropKind::Dune: return Mound(p, 0.2f, {6.5f, 1, 4.2f}, 0xD98A55);
    case PropKind::DeadBush: return DeadBush(p);
    case PropKind::SnowPine: return SnowPine(p);
    case PropKind::Drift: return Mound(p, 0.15f, {4.2f, 0.8f, 3}, 0xF4F8FA);
    case PropKind::IceRock: return IceRock(p);
    case PropKind::LavaRock: return LavaRock(p);
    case PropKind::Basalt: return Basalt(p);
    case PropKind::AshMound: return Mound(p, 0.15f, {3.4f, 0.75f, 2.7f}, 0x5E5754);
    case PropKind::EmberVent: return EmberVent(p);
    case PropKind::CherryTree: return CherryTree(p);
    case PropKind::StoneLantern: return StoneLantern(p, lantern);
    case PropKind::PetalBush: return PetalBush(p);
    case PropKind::PetalPatch: return PetalPatch(p);
    case PropKind::Column: return Column(p);
    case PropKind::Rubble: return Rubble(p);
    case PropKind::Terrace: return Terrace(p);
    case PropKind::Vines: return Vines(p);
    case PropKind::Brazier: return Brazier(p, lantern);
    case PropKind::GiantStatue: return GiantStatue(mesh, at, turn);
    case PropKind::GlowTree: return ForestModels::GlowTree(mesh, at, p.Scale, turn, p.Hash);
    case PropKind::CrystalTree: return ForestModels::CrystalTree(mesh, at, p.Scale, turn, p.Hash);
    case PropKind::GlowFern: return ForestModels::GlowFern(mesh, at, p.Scale, p.Yaw, p.Hash);
    case PropKind::Toadstool: return ForestModels::Toadstool(mesh, at, p.Scale, index, p.Hash);
    case PropKind::MossBoulder: return ForestModels::MossBoulder(mesh, at, p.Scale, turn, p.Hash);
    case PropKind::EnchantedTree: return ForestModels::EnchantedTreeBase(mesh, at);
    case PropKind::EnchantShrine: return ForestModels::EnchantShrineBase(mesh, at, turn);
    // The yaw of this kind carries the mushroom's index, so it can't be changed freely as a mere
    // turn.
    case PropKind::RingMushroom: return ForestModels::RingMushroom(mesh, at, ForestModels::MushroomIndexOf(p.Yaw));
    case PropKind::LuteRoot: return ForestModels::LuteRoot(mesh, at, turn, p.Hash);
    case PropKind::Barn: return Barn(mesh, at, p.Scale, turn, p.Hash);
    case PropKind::Haystack: return Haystack(mesh, at, p.Scale, turn, p.Hash);
    case PropKind::FruitTree: return FruitTree(mesh, at, p.Scale, turn, p.Hash);
    case PropKind::CropField: return CropField(mesh, at, p.Scale, turn, p.Hash);
    // Kinds without a case show as a grey ball instead of vanishing.
    default: mesh.Ball(at + Vec3(0, 0.3f, 0), Vec3(0.6f * p.Scale), 0x888888);
    }
}

// The same trunk and large crown as Oak, without the bough and the second crown. It needs no Prop,
// only a place, a scale and a hash for the shade, and it is never turned. The numbers are written
// out in both, so a change to Oak doesn't reach this one.
void TreeOn(PaletteMesh& mesh, const Vec3& at, float scale, uint32_t hash)
{
    const ModelFrame tree{mesh, at, NoRotation, scale};
    tree.Prism(Zero, 0.34f, 0.24f, 2.8f, 6, 0x6B4A31);
    tree.Ball({0, 3.7f, 0}, {3.6f, 2.9f, 3.6f}, Vary(0x4F8F3A, hash));
}

}
