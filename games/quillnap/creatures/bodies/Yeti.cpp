/*
 * Builds a furry giant on the shared giant bones, and poses it from a guardian's mood. The arms go
 * through the shared PoseArms, while the hips, chest and head are turned here. The closing
 * constant joins both functions with the settings for stride, size and sleep.
 */
#include "games/quillnap/creatures/bodies/Limbs.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace Giant;

float Build(RigBuilder& b)
{
    // One arm and one leg pivot, both on the +x side, serve for the pair. They are places in the
    // model, not offsets from a parent bone.
    AddBones(b, {{0, 1.2f, 0}, {0, 1.7f, 0}, {0, 2.85f, 0.1f}, {1, 2.6f, 0}, {0.42f, 1.15f, 0}});

    constexpr uint32_t Fur = 0xEEF2F5, Shade = 0xDCE4EB, Skin = 0x7F93A8, Ink = 0x2A2A33;
    for (const float s : Sides)
    {
        const float x = 0.42f * s;
        const auto leg = b.AddLeg({.Upper = s < 0 ? LegL : LegR, .Knee = {x, 0.66f, 0}, .Ankle = {x, 0.2f, 0},
                                   .Phase = s < 0 ? 0 : Pi, .Reach = 0.62f, .Lift = 0.4f});
        b.On(leg.Upper).Ball({x, 0.96f, 0}, {0.78f, 0.95f, 0.82f}, Shade);
        b.On(leg.Lower).Ball({x, 0.46f, 0}, {0.66f, 0.74f, 0.7f}, Shade);
        b.On(leg.Foot).Ball({x, 0.16f, 0.16f}, {0.72f, 0.34f, 1.0f}, Skin);
        for (int j = -1; j <= 1; ++j)
            b.Ball({x + 0.2f * j, 0.12f, 0.6f}, {0.22f, 0.24f, 0.26f}, Skin);
    }

    b.On(Hips).Ball({0, 1.35f, 0}, {1.5f, 0.95f, 1.1f}, Shade);
    b.On(Chest).Ball({0, 2.15f, 0}, {1.95f, 1.7f, 1.35f}, Fur);
    b.Ball({0, 1.95f, 0.44f}, {1.15f, 1.0f, 0.66f}, Shade);
    // The shoulders belong to Chest, not to the arms, so they stay put and cover the joint while
    // an arm swings.
    for (const float s : Sides)
        b.Ball({0.86f * s, 2.62f, 0}, {0.85f, 0.72f, 0.85f}, Fur);

    b.On(Head).Ball({0, 3.06f, 0.15f}, {1.34f, 1.16f, 1.08f}, Fur);
    b.Ball({0, 3.0f, 0.42f}, {0.96f, 0.84f, 0.62f}, Skin);
    for (int i = -1; i <= 1; ++i)    // a tuft
        b.Prism({0.14f * i, 3.52f, 0.2f}, 0.13f, 0.01f, 0.34f, 5, Euler(18, 0, -24 * i), Fur);
    b.Box({0, 2.8f, 0.69f}, {0.46f, 0.14f, 0.06f}, Ink);
    for (const float s : Sides)
    {
        b.Prism({0.14f * s, 2.74f, 0.73f}, 0.055f, 0.005f, 0.19f, 4, 0xFFFFFF);
        // The horn is built in two pieces. This one leans out 55 degrees and ends near (0.8,
        // 3.53), where the ball hides the bend and the second piece starts. Moving or stretching
        // it means moving those two as well.
        b.Prism({0.52f * s, 3.34f, 0.08f}, 0.13f, 0.1f, 0.34f, 6, Euler(0, 0, -55 * s), 0xC9B79C);
        b.Ball({0.79f * s, 3.53f, 0.08f}, Vec3(0.2f), 0xC9B79C);
        b.Prism({0.79f * s, 3.52f, 0.08f}, 0.1f, 0.01f, 0.4f, 6, Euler(0, 0, -4 * s), 0xC9B79C);
    }
    Face(b, Head, {0.2f, 3.11f, 0.68f}, 0.23f, Ink);

    for (const float s : Sides)
    {
        b.On(s < 0 ? ArmL : ArmR).Ball({1.08f * s, 2.2f, 0}, {0.64f, 1.1f, 0.66f}, Shade);
        b.Ball({1.1f * s, 1.5f, 0.02f}, {0.7f, 1.0f, 0.72f}, Fur);
        b.Ball({1.1f * s, 1.0f, 0.06f}, {0.6f, 0.52f, 0.62f}, Skin);
        for (int j = -1; j <= 1; ++j)
            b.Prism({1.1f * s + 0.16f * j, 0.84f, 0.24f}, 0.06f, 0.005f, 0.24f, 5, Euler(160, 0, 0), Ink);
    }
    return 3.75f;
}

void Pose(Creature& body, const GuardianMood& mood)
{
    body.Hold(0.12f * mood.Moving * std::abs(mood.Beat), 0, 0, mood.Wiggle);
    body.Turn(Hips, 14 * mood.Chase);
    body.Turn(Chest, -6 * mood.Alert, 6 * mood.Moving * mood.Beat);
    body.Turn(Head, 4 * mood.Alert * mood.Sway(30) - 24 * mood.Alert);
    // The second angle opens the arms from 10 degrees at rest to 160 at full Alert. Sleep only
    // brings them forward here; the bowed head comes from SleepBone and SleepPitch below.
    PoseArms(body, -45 * mood.Chase - 48 * mood.Sleep, 150 * mood.Alert + 10,
             30 * mood.Stuck * mood.Sway(12) - 18 * mood.Moving * mood.Beat);
}

}

const GuardianSpecies Yeti{.Build = Build, .Pose = Pose, .Scale = 0.97f, .Stride = 1.5f,
                           .Reach = Bounds::FromCenter({0, 1.6f, 0}, {7, 7, 10}),
                           .Eyes = 0x9FE3FF, .SleepBone = Head, .SleepPitch = 30, .Sink = 0.78f, .Spread = {0.15f, 0, 0.75f}};

}
