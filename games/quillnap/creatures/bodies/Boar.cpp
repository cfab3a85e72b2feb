/*
 * Builds the boar's skeleton and shapes, and poses it from its mood. Build and Pose are reached
 * through the Boar entry at the end; their names are local, so every body can use the same ones.
 * The feet aren't posed here: Pose leaves a scraping offset in the leg, which Leg::StepAt adds to
 * the foot's place.
 */
#include "games/quillnap/creatures/bodies/Limbs.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

// Has to match the order of the AddBone calls in Build. AddLeg appends more bones, so all of these
// come first.
enum { Body = 1, Head, LegFL, LegFR, LegBL, LegBR, Tail };

float Build(RigBuilder& b)
{
    b.AddBone("Body", 0, {0, 1.1f, 0});
    b.AddBone("Head", Body, {0, 1.3f, 1.05f});
    for (const Corner& leg : Corners)
        b.AddBone(leg.Name, 0, {0.45f * leg.Side, 0.86f, 0.85f * leg.Way});
    b.AddBone("Tail", Body, {0, 1.45f, -1.3f});

    constexpr uint32_t Fur = 0x5A3E2B, Dark = 0x4A3122, Bristle = 0x2B1D14;
    for (int i = 0; i < 4; ++i)
    {
        const float x = 0.45f * Corners[i].Side, z = 0.85f * Corners[i].Way;
        const auto leg = b.AddLeg({.Upper = LegFL + i, .Knee = {x, 0.48f, z}, .Ankle = {x, 0.14f, z},
                                   .KneeGoes = Corners[i].KneeGoes(), .Phase = Corners[i].Trot, .Reach = 0.5f, .Lift = 0.24f});
        b.On(leg.Upper).Ball({x, 0.8f, z}, {0.5f, 0.78f, 0.62f}, Fur);
        b.On(leg.Lower).Cylinder({x, 0.14f, z}, 0.14f, 0.2f, 0.42f, Dark);
        b.On(leg.Foot).Cylinder({x, 0, z + 0.03f}, 0.21f, 0.17f, 0.16f, 0x241812);
    }

    b.On(Body).Ball({0, 1.28f, 0}, {1.55f, 1.4f, 2.7f}, Fur);
    b.Ball({0, 1.38f, 0.55f}, {1.5f, 1.4f, 1.5f}, Fur);
    b.Ball({0, 1.02f, 0.1f}, {1.25f, 0.92f, 2.1f}, 0x6E4C35);
    for (int i = 0; i < 7; ++i)
    {
        const float z = 1.0f - 0.32f * i;
        // Follows the arch of the back, highest at z = 0.3: the first bristle, at z = 1, starts at
        // y = 1.89 and the last, at z = -0.92, at 1.72. The root needs z to stay within 1.66 of
        // 0.3.
        b.Prism({0, 1.22f + 0.74f * std::sqrt(1 - 0.36f * (z - 0.3f) * (z - 0.3f)), z}, 0.17f, 0.02f, 0.4f, 5, Euler(-40, 0, 0), Bristle);
    }
    b.On(Tail).Box({0, 1.36f, -1.4f}, {0.09f, 0.36f, 0.09f}, Euler(30, 0, 0), Dark);
    b.Ball({0, 1.19f, -1.5f}, {0.16f, 0.22f, 0.16f}, Bristle);

    b.On(Head).Ball({0, 1.3f, 1.35f}, {1.18f, 1.12f, 1.3f}, Fur);
    b.Box({0, 1.2f, 1.72f}, {0.74f, 0.62f, 0.66f}, Fur);
    // Tipped by 90 degrees, the disc runs forward from z = 1.98 to 2.2, where the nostrils are
    // set.
    b.Prism({0, 1.12f, 1.98f}, 0.33f, 0.29f, 0.22f, 10, Euler(90, 0, 0), 0xB98068);
    for (const float s : Sides)
    {
        b.Box({0.11f * s, 1.13f, 2.2f}, {0.09f, 0.12f, 0.03f}, Bristle);
        b.Prism({0.36f * s, 0.94f, 1.92f}, 0.09f, 0.06f, 0.26f, 6, Euler(24, 0, -24 * s), 0xF4ECDC);
        b.Prism({0.46f * s, 1.16f, 2.03f}, 0.06f, 0.01f, 0.26f, 6, Euler(-6, 0, 6 * s), 0xF4ECDC);
        b.Prism({0.42f * s, 1.68f, 1.2f}, 0.2f, 0.03f, 0.46f, 5, Euler(-12, 0, -28 * s), Dark);
    }
    Face(b, Head, {0.27f, 1.56f, 1.83f}, 0.22f, Bristle);
    return 2.1f;
}

void Pose(Creature& body, const GuardianMood& mood)
{
    // It scrapes the ground before it charges.
    const float scrape = mood.Alert * std::max(mood.Sway(20), 0.0f);
    // Legs[0] is the front left one. Only the positive half of the sine counts, so the foot rests
    // between strokes, and the offset goes back to zero with Alert.
    body.Legs[0].Paw = {0, 0.1f * scrape, -0.28f * scrape};
    body.Hold(0.06f * mood.Moving * std::abs(mood.Beat), 6 * mood.Chase - 8 * mood.Alert, 0, mood.Wiggle);
    body.Turn(Head, 4 * mood.Moving * std::sin(2 * mood.Gait) + 6 * mood.Chase - 18 * mood.Alert);
    body.Turn(Tail, 20 * mood.Sway(9) + 25);
}

}

// Other files can link to this constant because the header declares it extern first; without that
// declaration a const here would be local.
const GuardianSpecies Boar{.Build = Build, .Pose = Pose, .Stride = 1.9f, .Reach = Bounds::FromCenter({0, 1.6f, 0}, {7, 4.5f, 10}),
                           .Eyes = 0xFF5A3C, .SleepBone = Head, .SleepPitch = 12, .Sink = 0.4f};

}
