/*
 * Builds a hen from rounded shapes on its own small skeleton and animates its walk, pecking head,
 * wings and tail. Build adds the named bones in the order of the enum, then the legs, and then
 * hangs the shapes on whichever bone On picked last. Pose uses the same numbers to turn head,
 * wings and tail, while the legs are described to AddLeg and get no turns here.
 */
#include "games/quillnap/creatures/GuardianSpecies.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

// These numbers must follow the order of the AddBone calls in Build, whose results are not kept.
// The legs have 0 as their parent, not Body, so they don't inherit the turns of the body bone.
enum { Body = 1, Head, WingL, WingR, LegL, LegR, Tail };

float Build(RigBuilder& b)
{
    b.AddBone("Body", 0, {0, 1, 0});
    b.AddBone("Head", Body, {0, 1.8f, 0.45f});
    b.AddBone("WingL", Body, {-0.62f, 1.62f, 0.15f});
    b.AddBone("WingR", Body, {0.62f, 1.62f, 0.15f});
    b.AddBone("LegL", 0, {-0.32f, 0.95f, 0.05f});
    b.AddBone("LegR", 0, {0.32f, 0.95f, 0.05f});
    b.AddBone("Tail", Body, {0, 1.55f, -0.7f});

    constexpr uint32_t Brown = 0xA8643A, Dark = 0x8A4F2C, Orange = 0xF2A53A, Red = 0xD23A2E;
    for (const float s : Sides)
    {
        const Vec3 hip(0.32f * s, 0.95f, 0.05f), knee(0.32f * s, 0.5f, 0.05f), ankle(0.32f * s, 0.07f, 0.05f);
        // Hip, knee and ankle stand on one vertical line, which gives no hint where the knee
        // should bend; KneeGoes sends it backward, as on a bird.
        const auto leg = b.AddLeg({.Upper = s < 0 ? LegL : LegR, .Knee = knee, .Ankle = ankle, .KneeGoes = -Forward,
                                   .Phase = s < 0 ? 0 : Pi, .Reach = 0.5f, .Lift = 0.3f});
        b.On(leg.Upper).Ball({hip.x, 0.86f, 0.05f}, {0.42f, 0.5f, 0.5f}, Brown);
        b.Cylinder(knee, 0.085f, 0.12f, 0.4f, Orange);
        // Starts 0.03 below the ankle, at 0.04, and with its height of 0.46 ends exactly at the
        // knee, at 0.5.
        b.On(leg.Lower).Cylinder(ankle - Vec3(0, 0.03f, 0), 0.08f, 0.085f, 0.46f, Orange);
        b.On(leg.Foot);
        // One yaw turns both the toe and its offset from the foot, so the three toes spread from a
        // common point instead of lying side by side.
        for (const float yaw : {-28.0f, 0.0f, 28.0f})
            b.Box(Vec3(hip.x, 0.04f, 0.05f) + Euler(0, yaw, 0) * Vec3(0, 0, 0.2f), {0.1f, 0.08f, 0.42f}, Euler(0, yaw, 0), Orange);
        b.Box({hip.x, 0.04f, -0.12f}, {0.09f, 0.07f, 0.24f}, Orange);
    }

    b.On(Body).Ball({0, 1.38f, 0}, {1.5f, 1.32f, 1.85f}, Brown);
    b.Ball({0, 1.28f, 0.58f}, {1.04f, 1.0f, 0.9f}, 0xF2DFC2);
    // The side feathers in the loop below don't pick a bone, so they stay on Tail and wag with
    // this one.
    b.On(Tail).Ball({0, 1.9f, -0.98f}, {0.36f, 1.05f, 0.18f}, Euler(-28, 0, 0), 0x3E2A1E);
    for (const float s : Sides)
    {
        b.Ball({0.2f * s, 1.84f, -0.94f}, {0.34f, 0.95f, 0.18f}, Euler(-28, 20 * s, -16 * s), 0x5A3A26);
        b.Ball({0.34f * s, 1.72f, -0.86f}, {0.3f, 0.8f, 0.18f}, Euler(-28, 30 * s, -32 * s), 0x3E2A1E);
    }

    for (const float s : Sides)
    {
        b.On(s < 0 ? WingL : WingR).Ball({0.74f * s, 1.36f, -0.05f}, {0.28f, 0.85f, 1.25f}, Dark);
        for (int i = 0; i < 3; ++i)    // flight feathers
            b.Ball({0.78f * s, 1.2f + 0.15f * i, -0.52f - 0.05f * i}, {0.16f, 0.2f, 0.62f}, Euler(12, 0, 0), 0x5A3A26);
    }

    b.On(Head).Ball({0, 1.9f, 0.5f}, {0.66f, 0.8f, 0.62f}, Brown);
    b.Ball({0, 2.08f, 0.62f}, {0.78f, 0.78f, 0.8f}, Brown);
    b.Ball({0, 2.46f, 0.46f}, {0.14f, 0.3f, 0.24f}, Red);
    b.Ball({0, 2.54f, 0.64f}, {0.14f, 0.34f, 0.26f}, Red);
    b.Ball({0, 2.44f, 0.82f}, {0.14f, 0.26f, 0.2f}, Red);
    b.Box({0, 2.02f, 1.08f}, {0.24f, 0.12f, 0.34f}, Euler(14, 0, 0), Orange);
    b.Box({0, 1.93f, 1.04f}, {0.18f, 0.07f, 0.24f}, Euler(4, 0, 0), 0xD98A28);
    for (const float s : Sides)
        b.Ball({0.07f * s, 1.78f, 0.96f}, {0.13f, 0.26f, 0.13f}, Red);
    Face(b, Head, {0.2f, 2.19f, 0.93f}, 0.23f, 0x3E2A1E);
    return 2.62f;
}

void Pose(Creature& body, const GuardianMood& mood)
{
    // The absolute value makes the body hop up on both halves of the beat instead of dipping below
    // its rest height on one.
    body.Hold(0.09f * mood.Moving * std::abs(mood.Beat), 12 * mood.Chase - 6 * mood.Alert, 0, mood.Wiggle);
    // The head nods at twice the gait's pace, once for each foot, as the legs are half a cycle
    // apart.
    body.Turn(Head, 10 * mood.Chase + 10 * mood.Moving * std::sin(2 * mood.Gait) - 22 * mood.Alert);
    // The stronger of struggling and chasing sets the flapping; they don't add up. Adding 25 to
    // the swing keeps it from 0 to 50 degrees while Sway stays within -1 and 1: a full chase at
    // Sway 1 gives 0.8 * 50 = 40. The wings take it with opposite signs to beat as mirror images.
    const float flap = 70 * mood.Alert + std::max(mood.Stuck, 0.8f * mood.Chase) * (25 * mood.Sway(18) + 25);
    body.Turn(WingL, 0, 0, -flap);
    body.Turn(WingR, 0, 0, flap);
    body.Turn(Tail, 4 * mood.Sway(3) - 15 * mood.Alert);
}

}

const GuardianSpecies Hen{.Build = Build, .Pose = Pose, .Stride = 2.6f, .Reach = Bounds::FromCenter({0, 1.6f, 0}, {7, 4.5f, 10}),
                          .Eyes = 0xFFB347, .SleepBone = Head, .SleepPitch = 32, .Sink = 0.6f};

}
