/*
 * Draws a two-storey house from boxes, prisms and triangles in a frame whose origin is the middle
 * of the ground floor. ManorHouse stacks the walls, then adds the roof, tower, porch, windows and
 * a lamp. The parts share no state but the mesh; they fit together only through matching numbers,
 * so moving a wall means moving the windows, gables and porch as well. The window looks come from
 * fixed seeds and not from the site's hash, which keeps the house alike wherever it stands.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"

// The one house of the dimension. Its front faces +z; it is the same in every room.
namespace Zuvo::Games::Quillnap::DimensionModels
{

namespace
{

constexpr uint32_t LowWall = 0x5A4E5E, HighWall = 0x4E4454, Trim = 0x2E2834, RoofFront = 0x2A2232, RoofBack = 0x352C3E, Dark = 0x14101A;
// A slope falls 3.6 over a depth of 5.4, and atan(3.6 / 5.4) is this angle. Its length is
// sqrt(3.6² + 5.4²) = 6.49, which Roof uses together with the midpoint (9.45, 2.7). Change one of
// these and the slopes no longer meet at the ridge, at height 11.25.
constexpr float Pitch = 33.690067f;    // from the ridge exactly to the eaves

enum class Pane { VioletLit, WarmLit, Broken, Shattered, Boarded };

/// Its frame's origin lies on the wall, and +z looks out.
void Window(const ModelFrame& window, int seed)
{
    const uint32_t hash = ArtHash::Of(seed, 3, 917);
    // The cast relies on Pane having exactly five values; a new look needs a new modulus as well
    // as a case.
    const auto look = static_cast<Pane>(hash % 5);
    const ModelFrame pane = window.Part({0, 0, 0.055f});
    const auto glass = [&](const Vec2& a, const Vec2& b, const Vec2& c)
    {
        pane.Mesh.Triangle(pane.Point(a.x, a.y, 0.016f), pane.Point(b.x, b.y, 0.016f), pane.Point(c.x, c.y, 0.016f), 0x8A90A8);
    };
    window.Box(Zero, {1.1f, 1.55f, 0.1f}, Trim);
    switch (look)
    {
    case Pane::VioletLit:
    case Pane::WarmLit:
        pane.Box(Zero, {0.9f, 1.32f, 0.02f}, look == Pane::WarmLit ? WarmPane : Violet, Glow);
        pane.Box({0, 0, 0.012f}, {0.05f, 1.32f, 0.02f}, Trim);
        pane.Box({0, 0.1f, 0.012f}, {0.9f, 0.05f, 0.02f}, Trim);
        break;
    case Pane::Broken:
    case Pane::Shattered:
        pane.Box(Zero, {0.9f, 1.32f, 0.02f}, Dark);
        glass({0.05f, 0.66f}, {-0.45f, 0.66f}, {-0.45f, 0.1f});
        glass({0.45f, -0.1f}, {0.45f, -0.66f}, {0.1f, -0.66f});
        if (look == Pane::Shattered)
            glass({0.45f, 0.66f}, {0.2f, 0.66f}, {0.45f, 0.2f});
        break;
    case Pane::Boarded:
        pane.Box(Zero, {0.9f, 1.32f, 0.02f}, Dark);
        pane.Box({0, 0, 0.03f}, {1.15f, 0.16f, 0.04f}, Euler(0, 0, 28), 0x6A5040);
        pane.Box({0, 0, 0.045f}, {1.15f, 0.16f, 0.04f}, Euler(0, 0, -24), 0x6A5040);
        break;
    }
    // Bit 3 decides whether a shutter hangs here, and bit 4 on which side.
    if (hash & 8)
    {
        const float side = hash & 16 ? 1 : -1;
        window.Box({0.82f * side, -0.1f, 0.08f}, {0.5f, 1.45f, 0.05f}, Euler(0, 20 * side, 8 * side), 0x3A2E3E);
    }
}

void Windows(const ModelFrame& house)
{
    constexpr float Low = 2.1f, High = 5.4f, Front = 5.04f, Side = 5.54f;
    // The front takes seeds 0 to 5, the middle window 11, and the sides 20 to 22 and 25 to 27, so
    // no two windows share one. Changing the order of the loops gives the front windows other
    // looks.
    int seed = 0;
    for (const float y : {Low, High})
        for (const float x : {-2.3f, 2.3f, 3.9f})    // the tower stands before the others
            Window(house.Part({x, y, Front}), seed++);
    Window(house.Part({0, High, Front}), 11);
    for (const float s : Sides)
        for (int i = 0; i < 3; ++i)
            Window(house.Part({Side * s, i == 1 ? Low : High, 2.4f * i - 2.9f}, Euler(0, 90 * s, 0)), (s < 0 ? 20 : 25) + i);
}

void Roof(const ModelFrame& house)
{
    for (const float s : Sides)
    {
        const ModelFrame slope = house.Part({0, 9.45f, 2.7f * s}, Euler(Pitch * s, 0, 0));
        slope.Box(Zero, {11.8f, 0.3f, 6.49f}, s > 0 ? RoofFront : RoofBack);
        if (s > 0)
            slope.Box({2.6f, 0, -0.5f}, {1.6f, 0.34f, 1.2f}, Dark);    // a hole
        // The peak at 11.02 stays just below the underside of the roof, which is at about 11.07
        // there, so the wall does not poke through.
        const Vec3 gable[] = {house.Point(5.5f * s, 7.6f, -5), house.Point(5.5f * s, 7.6f, 5), house.Point(5.5f * s, 11.02f, 0)};
        Tri2(house.Mesh, gable[0], gable[1], gable[2], HighWall);
        house.Box({5.53f * s, 8.8f, 0}, {0.08f, 0.95f, 0.95f}, Euler(45, 0, 0), Trim);
        house.Box({5.56f * s, 8.8f, 0}, {0.08f, 0.7f, 0.7f}, Euler(45, 0, 0), Violet, Glow);
        const float chimney = s < 0 ? -3.4f : 3;
        house.Box({chimney, 11.4f, -1.2f}, {0.9f, 2.6f, 0.9f}, 0x4A3A40);
        house.Box({chimney, 12.75f, -1.2f}, {1.1f, 0.2f, 1.1f}, Trim);
    }
    house.Box({0, 11.25f, 0}, {12, 0.3f, 0.4f}, Trim);
}

void Tower(const ModelFrame& tower)
{
    // Turning the prism by an eighth of Pi brings its flat sides, not its corners, to multiples of
    // 45 degrees. FaceIn is cos(Pi / 8): how far out the middle of a flat side lies, compared with
    // a corner.
    constexpr float Tall = 9.6f, FaceTurn = Pi / 8, FaceIn = 0.924f;
    tower.Prism(Zero, 1.75f, 1.65f, Tall, 8, HighWall, Lit, false, FaceTurn);
    tower.Prism({0, Tall, 0}, 2.05f, 2.05f, 0.25f, 8, Trim, Lit, true, FaceTurn);
    tower.Prism({0, Tall + 0.25f, 0}, 2.1f, 0, 4, 8, RoofFront, Lit, true, FaceTurn);
    tower.Box({0, 14.2f, 0}, {0.06f, 1, 0.06f}, Trim);
    const ModelFrame vane = tower.Part({0, 14.55f, 0}, Euler(0, 30, 0));
    vane.Box(Zero, {0.7f, 0.06f, 0.06f}, Trim);
    vane.Box({0.38f, 0.05f, 0}, {0.2f, 0.16f, 0.04f}, Trim);
    for (int i = 0; i < 3; ++i)
    {
        const float y = 2.2f + 2.4f * i, heading = -45.0f * i;
        // The wall tapers, so the radius is taken at the height of the slit: at y 2.2 it is about
        // 1.73, and times FaceIn the slit sits 1.6 from the axis.
        const ModelFrame slit = tower.Part(HeadingVector(heading) * FaceIn * Lerp(1.75f, 1.65f, y / Tall) + Vec3(0, y, 0), Euler(0, heading, 0));
        slit.Box(Zero, {0.8f, 1.2f, 0.08f}, Trim);
        slit.Box(Zero, {0.6f, 1, 0.12f}, i == 1 ? WarmPane : Violet, Glow);
    }
}

void Porch(const ModelFrame& house)
{
    house.Box({0, 0.2f, 5.8f}, {4.4f, 0.4f, 1.6f}, Trim);
    // With the slab above, the tops go down as stairs: 0.4, 0.265 and 0.125.
    house.Box({0, 0.13f, 6.75f}, {3.6f, 0.27f, 0.5f}, 0x4A4250);
    house.Box({0, 0.06f, 7.1f}, {3.6f, 0.13f, 0.5f}, 0x4A4250);
    for (const float s : Sides)
    {
        house.Box({1.9f * s, 1.75f, 6.4f}, {0.28f, 2.7f, 0.28f}, Trim);
        house.Box({1.9f * s, 3.1f, 6.4f}, {0.4f, 0.12f, 0.4f}, Trim);
    }
    house.Box({0, 3.3f, 5.95f}, {4.9f, 0.18f, 2.1f}, Euler(8, 0, 0), RoofFront);
    house.Box({0, 1.75f, 5.03f}, {1.7f, 2.7f, 0.08f}, 0x2E2228);
    house.Box({0, 1.75f, 5.08f}, {0.05f, 2.5f, 0.02f}, GhostGreen, Glow);
    house.Box({0.4f, 1.6f, 5.09f}, {0.12f, 0.12f, 0.04f}, Brass);
}

}

void ManorHouse(const PropSite& site)
{
    // Copies the mesh, place and turn but not the size of the site's frame, so the house keeps the
    // measures written here.
    const ModelFrame house{site.Own.Mesh, site.Own.At, site.Own.Turn};
    house.Box({0, 0.25f, 0}, {11.5f, 0.5f, 10.5f}, Trim);
    house.Box({0, 2.05f, 0}, {11, 3.6f, 10}, LowWall);
    house.Box({0, 5.65f, 0}, {11, 3.6f, 10}, HighWall);
    house.Box({0, 3.85f, 0}, {11.3f, 0.22f, 10.3f}, Trim);
    house.Box({0, 7.5f, 0}, {11.4f, 0.25f, 10.4f}, Trim);
    Roof(house);
    Tower(house.Part({-4.9f, 0, 4.3f}));
    Porch(house);
    Windows(house);

    const ModelFrame lamp = house.Part({1.2f, 2.4f, 5.25f});
    lamp.Box(Zero, {0.3f, 0.4f, 0.3f}, FaceGlow, Glow);
    lamp.Box({0, 0.24f, 0}, {0.36f, 0.06f, 0.42f}, Iron);
    Shine(site.Lantern, lamp.At + site.Own.Turn * Vec3(0, 0, 0.4f), LampKind::Candle);
}

}
