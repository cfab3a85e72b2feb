/*
 * Builds a swan out of simple solids hung on bones, and turns a guardian's mood into angles for
 * those bones. Build and Pose meet in the GuardianSpecies constant at the end. They share nothing
 * but the bone numbers, so Build has to add its bones in the order of the enum.
 */
#include "games/quillnap/creatures/GuardianSpecies.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

// Counting starts at 1 because 0 is the parent that Body and both legs hang from.
enum { Body = 1, Neck1, Neck2, Head, WingL, WingR, LegL, LegR };

float Build(RigBuilder& b)
{
    b.AddBone("Body", 0, {0, 1, 0});
    b.AddBone("Neck1", Body, {0, 1.45f, 0.85f});
    b.AddBone("Neck2", Neck1, {0, 2.2f, 0.95f});
    b.AddBone("Head", Neck2, {0, 2.85f, 1.05f});
    b.AddBone("WingL", Body, {-0.6f, 1.5f, 0.3f});
    b.AddBone("WingR", Body, {0.6f, 1.5f, 0.3f});
    b.AddBone("LegL", 0, {-0.3f, 0.76f, 0.1f});
    b.AddBone("LegR", 0, {0.3f, 0.76f, 0.1f});

    constexpr uint32_t White = 0xF7F4EE, Shade = 0xE4E1D8, Black = 0x1F1F22;
    for (const float s : Sides)
    {
        const float x = 0.3f * s;
        const auto leg = b.AddLeg({.Upper = s < 0 ? LegL : LegR, .Knee = {x, 0.4f, 0.1f}, .Ankle = {x, 0.07f, 0.1f},
                                   .KneeGoes = -Forward, .Phase = s < 0 ? 0 : Pi, .Reach = 0.45f, .Lift = 0.24f});
        b.On(leg.Upper).Cylinder({x, 0.38f, 0.1f}, 0.08f, 0.13f, 0.4f, Black);
        b.On(leg.Lower).Cylinder({x, 0.05f, 0.1f}, 0.08f, 0.08f, 0.36f, Black);
        b.On(leg.Foot);
        // The same yaw places the toe and turns it, so the three fan out from one point at the
        // ankle.
        for (const float yaw : {-24.0f, 0.0f, 24.0f})
            b.Box(Vec3(x, 0.035f, 0.08f) + Euler(0, yaw, 0) * Vec3(0, 0, 0.23f), {0.15f, 0.06f, 0.48f}, Euler(0, yaw, 0), Black);
    }

    b.On(Body).Ball({0, 1.15f, 0}, {1.5f, 1.1f, 2.3f}, White);
    b.Ball({0, 1.3f, 0.62f}, {0.95f, 0.95f, 1.05f}, White);
    for (const float yaw : {-22.0f, 0.0f, 22.0f})
        b.Ball(Vec3(0, 1.42f, -0.85f) + Euler(0, yaw, 0) * Vec3(0, 0, -0.36f), {0.36f, 0.18f, 0.95f}, Euler(24, yaw, 0), Shade);

    // The neck is an S, thinner toward the head.
    b.On(Neck1).Muscle({0, 1.2f, 0.72f}, {0, 2.4f, 1.02f}, 0.56f, White);
    // The two neck pieces overlap from 1.95 to 2.4, around the joint at 2.2, so a bend there opens
    // no gap.
    b.On(Neck2).Muscle({0, 1.95f, 0.93f}, {0, 3.0f, 1.06f}, 0.45f, White);

    b.On(Head).Ball({0, 2.98f, 1.18f}, {0.64f, 0.58f, 0.76f}, White);
    b.Prism({0, 2.95f, 1.44f}, 0.17f, 0.08f, 0.52f, 8, Euler(98, 0, 0), 0xF28C28);
    b.Ball({0, 3.04f, 1.53f}, {0.2f, 0.16f, 0.2f}, Black);
    Face(b, Head, {0.2f, 3.09f, 1.41f}, 0.18f, Black);

    for (const float s : Sides)
    {
        b.On(s < 0 ? WingL : WingR).Ball({0.72f * s, 1.3f, -0.05f}, {0.26f, 0.8f, 1.7f}, Shade);
        for (int i = 0; i < 4; ++i)
            b.Ball({0.77f * s, 1.06f + 0.15f * i, -0.7f - 0.06f * i}, {0.16f, 0.24f, 1.0f}, Euler(10 - 3 * i, 0, 0), i % 2 ? Shade : White);
    }
    return 3.2f;
}

void Pose(Creature& body, const GuardianMood& mood)
{
    body.Hold(0.05f * mood.Moving * std::abs(mood.Beat), 4 * mood.Chase, 0, 5 * mood.Moving * mood.Beat + mood.Wiggle);
    body.Turn(Neck1, 30 * mood.Chase - 12 * mood.Alert);
    // The pitches add up along the neck. Alert gives -12 + 22 - 10 = 0, so the neck draws back
    // while the head stays level; Chase gives 30 + 12 - 30 = 12.
    body.Turn(Neck2, 22 * mood.Alert + 12 * mood.Chase + 50 * mood.Sleep);
    body.Turn(Head, -30 * mood.Chase - 10 * mood.Alert + 40 * mood.Sleep);
    // Taking the larger of Chase and Stuck keeps the flapping from doubling when both are set.
    const float spread = 80 * mood.Alert + std::max(mood.Chase, mood.Stuck) * (20 * mood.Sway(14) + 40);
    body.Turn(WingL, 0, 15 * mood.Alert, -spread);
    body.Turn(WingR, 0, -15 * mood.Alert, spread);
}

}

const GuardianSpecies Swan{.Build = Build, .Pose = Pose, .Stride = 2.5f, .Reach = Bounds::FromCenter({0, 1.6f, 0}, {7, 4.5f, 10}),
                           .Eyes = 0xFF7A2F, .SleepBone = Neck1, .SleepPitch = 20, .Sink = 0.55f};

}
