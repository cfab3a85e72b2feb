/*
 * Builds three separate meshes for a train: a passenger car, a locomotive and a wheel. Each Build
 * function makes its own PaletteMesh, lets the helpers add to it and returns it by value, so
 * nothing is shared between the models. The length of car and locomotive runs along x, and the
 * chimney end of the locomotive points to -x. No wheels are drawn on either; BuildWheel makes one
 * around its own axle, ready to be placed and turned apart from them.
 */
#include "games/quillnap/art/dimension/DimensionParts.h"
#include "games/quillnap/logic/events/PhantomExpress.h"

namespace Zuvo::Games::Quillnap::DimensionModels
{

namespace
{

constexpr uint32_t CarBody = 0x4E3850, CarDark = 0x33243A, Soot = 0x26222E;
constexpr float Wall = 1.2f, Sill = 0.55f;    // of the car: half its width, and the middle of its low walls

void Benches(PaletteMesh& m)
{
    // A bench spans the car and serves two seats, but takes its place from the even one alone, so
    // both seats of a pair need the same Along. Reading it from TrainRules keeps the benches in
    // step with the seats.
    for (int seat = 0; seat < TrainRules::Seats; seat += 2)
    {
        const float x = SeatSquash * TrainRules::SeatOffset(seat).Along;
        m.Box({x, 0.205f, 0}, {0.5f, 0.05f, 2.16f}, CarBody);
        // Half of its thickness below BenchTop, so the upper face of the cushion lies exactly at
        // BenchTop.
        m.Box({x, BenchTop - 0.015f, 0}, {0.46f, 0.03f, 2.08f}, 0x9A3A52);
        for (const float s : Sides)
            m.Box({x, 0.135f, 0.93f * s}, {0.4f, 0.09f, 0.08f}, CarDark);
    }
}

/// Riders get in on the −z side, and from car to car through the front.
void CarWalls(PaletteMesh& m)
{
    m.Box({0, Sill, Wall}, {2 * CarHalfLength, 0.95f, 0.1f}, CarBody);
    m.Box({-2.55f, Sill, 0}, {0.1f, 0.95f, 2.5f}, CarBody);
    for (const float s : Sides)
    {
        // The two halves run from 0.7 to 2.6 on either side, which leaves a doorway 1.4 wide in
        // the middle.
        m.Box({1.65f * s, Sill, -Wall}, {1.9f, 0.95f, 0.1f}, CarBody);
        m.Box({1.65f * s, 1.05f, -Wall}, {1.9f, 0.06f, 0.14f}, Brass);
        m.Box({2.55f, Sill, 0.925f * s}, {0.1f, 0.95f, 0.65f}, CarBody);
        m.Box({0, 0.23f, 1.28f * s}, {5, 0.22f, 0.1f}, CarDark);
        m.Box({0, 0.36f, 1.43f * s}, {4.8f, 0.08f, 0.14f}, Brass);
        for (int i = 0; i < 4; ++i)
        {
            const float x = 1.3f * i - 1.95f;
            // The panes sit at -1.95, -0.65, 0.65 and 1.95. On the -z side the inner two would
            // float in the doorway, so only the outer two are drawn.
            if (s > 0 || std::abs(x) > 0.8f)
                m.Box({x, 0.68f, 1.255f * s}, {0.6f, 0.34f, 0.02f}, GhostGreen, Glow);
        }
    }
    m.Box({0, 1.05f, Wall}, {2 * CarHalfLength + 0.06f, 0.06f, 0.14f}, Brass);
}

void Canopy(PaletteMesh& m)
{
    constexpr float Eaves = 2.45f, Post = 1.19f;
    for (const float z : Sides)
    {
        for (const float x : Sides)
        {
            m.Box({2.54f * x, 1.25f, Post * z}, {0.1f, 2.4f, 0.1f}, Brass);
            m.Box({2.35f * x, 2.15f, z}, {0.18f, 0.24f, 0.18f}, GhostGreen, Glow);
            m.Box({2.35f * x, 2.29f, z}, {0.22f, 0.04f, 0.22f}, Iron);
            m.Box({2.35f * x, 2.38f, z}, {0.03f, 0.14f, 0.03f}, Iron);
        }
        m.Box({0, Eaves, Post * z}, {2 * CarHalfLength, 0.08f, 0.08f}, Brass);
    }
    for (const float x : {-2.54f, 0.0f, 2.54f})
        for (int i = 0; i < 6; ++i)
        {
            // Half an ellipse in seven points: step 0 is on the -z beam at height 2.45, step 3 in
            // the middle at 2.9, and step 6 on the other beam.
            const auto hoop = [x](int step) { return Vec3(x, Eaves + 0.45f * std::sin(step * Pi / 6), -Post * std::cos(step * Pi / 6)); };
            Stick(m, hoop(i), hoop(i + 1), 0.06f, Brass);
        }
}

void Boiler(const ModelFrame& loco)
{
    constexpr uint32_t Colour = 0x44365E;
    // Lays the axis of a prism along -x, so a drum begins at its x and grows towards the front.
    // The boiler runs from 0.9 to -2.1, where the brass ring takes over.
    const Quat ahead = Euler(0, 0, 90);
    const auto drum = [&](float x, float y, float radius, float length, int sides, uint32_t colour, int slot = Lit)
    {
        loco.Prism({x, y, 0}, radius, radius, length, sides, ahead, colour, slot);
    };
    drum(0.9f, 1.25f, 0.78f, 3, 12, Colour);
    drum(-2.1f, 1.25f, 0.84f, 0.2f, 12, Brass);
    for (const float x : {-1.2f, -0.3f, 0.6f})
        drum(x, 1.25f, 0.81f, 0.08f, 12, Brass);
    drum(-2.3f, 1.25f, 0.62f, 0.06f, 12, 0x5A4A74);
    drum(-2.1f, 2.1f, 0.3f, 0.34f, 10, Brass);
    drum(-2.44f, 2.1f, 0.24f, 0.04f, 10, GhostGreen, Glow);

    loco.Prism({-1.65f, 1.9f, 0}, 0.26f, 0.22f, 1, 8, Soot);
    loco.Prism({-1.65f, 2.85f, 0}, 0.22f, 0.44f, 0.45f, 8, Soot);
    loco.Prism({-1.65f, 3.3f, 0}, 0.46f, 0.46f, 0.06f, 8, Brass);
    loco.Prism({-0.6f, 1.95f, 0}, 0.32f, 0.24f, 0.35f, 8, Brass);
    loco.Ball({-0.6f, 2.3f, 0}, {0.48f, 0.28f, 0.48f}, Brass);
}

void Bell(const ModelFrame& bell)
{
    for (const float s : Sides)
        bell.Box({0.18f * s, 0, 0}, {0.04f, 0.46f, 0.04f}, Brass);
    bell.Box({0, 0.22f, 0}, {0.4f, 0.04f, 0.04f}, Brass);
    // Turned over, so the narrow end is at the top and the mouth opens downward.
    bell.Prism({0, 0.2f, 0}, 0.06f, 0.14f, 0.22f, 8, Euler(180, 0, 0), 0xE8C547);
}

}

PaletteMesh BuildCar(EggArtKit& kit)
{
    PaletteMesh m(kit);
    m.Box({0, 0.04f, 0}, {2 * CarHalfLength, 0.08f, 2 * CarHalfWidth}, CarDark);
    m.Box({0, 0.09f, 0}, {4.9f, 0.02f, 2.2f}, 0x6E2A3C);
    Benches(m);
    CarWalls(m);
    Canopy(m);
    return m;
}

PaletteMesh BuildLoco(EggArtKit& kit)
{
    PaletteMesh m(kit);
    const ModelFrame loco{m};
    loco.Box({0, 0.42f, 0}, {LocoLength, 0.3f, 2.5f}, Soot);
    Boiler(loco);
    Bell(loco.Part({0.15f, 2.2f, 0}));
    loco.Box({1.5f, 1.5f, 0}, {1.3f, 2, 2.5f}, 0x5A4A74);
    loco.Box({1.5f, 2.57f, 0}, {1.6f, 0.15f, 2.8f}, Soot);
    for (const float s : Sides)
    {
        loco.Box({1.5f, 1.8f, 1.26f * s}, {0.7f, 0.6f, 0.03f}, WarmPane, Glow);
        // The cab wall ends at x 0.85, so these panes stand just before it and look out past the
        // boiler.
        loco.Box({0.84f, 2.1f, 0.95f * s}, {0.03f, 0.4f, 0.35f}, WarmPane, Glow);
        loco.Box({-0.35f, 0.62f, 1.27f * s}, {2.6f, 0.08f, 0.08f}, Brass);
    }
    for (int i = -2; i <= 2; ++i)    // a fan of bars sweeps the rails
        Stick(loco, {-2.15f, 0.5f, 0.42f * i}, {-2.8f, 0.12f, 0.3f * i}, 0.08f, Brass);
    loco.Box({-2.8f, 0.12f, 0}, {0.1f, 0.08f, 1.4f}, Brass);
    return m;
}

PaletteMesh BuildWheel(EggArtKit& kit)
{
    const Quat axle = Euler(90, 0, 0);
    PaletteMesh m(kit);
    // The axis lies along z, and starting at -0.08 with a length of 0.16 centres the wheel on the
    // origin. A spin about z therefore does not wobble.
    m.Prism({0, 0, -0.08f}, 1, 1, 0.16f, 14, axle, 0x3A3446);
    for (const float s : Sides)
    {
        // The dark disc of the next line lies further out and is smaller, so only a glowing ring
        // from 0.86 to 0.98 remains visible.
        m.Prism({0, 0, 0.1f * s - 0.02f}, 0.98f, 0.98f, 0.04f, 14, axle, GhostGreen, Glow);
        m.Prism({0, 0, 0.12f * s - 0.02f}, 0.86f, 0.86f, 0.04f, 14, axle, 0x3A3446);
    }
    // A bar crosses the whole wheel, so four of them at 45 degrees make eight spokes.
    for (int i = 0; i < 4; ++i)
        m.Box(Zero, {1.7f, 0.12f, 0.32f}, Euler(0, 0, 45 * i), Brass);
    m.Prism({0, 0, -0.19f}, 0.2f, 0.2f, 0.38f, 8, axle, Brass);
    return m;
}

}
