/*
 * Builds a fox with nine tails that bounds on four legs and fans its tails by mood. The legs come
 * from the shared Corners table, whose order sets both the bone numbers and the gait. The tails
 * share one root and differ only by their place in the fan, which Build and Pose work out by the
 * same formula. Bones are added first, since legs, shapes and face refer to them by number.
 */
#include "games/quillnap/creatures/bodies/Limbs.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

// LegFL to LegBR keep the order of Corners, so that LegFL + i is the leg of corner i. FirstTail
// stands last because all nine tails are numbered from it.
enum { Body = 1, Head, LegFL, LegFR, LegBL, LegBR, FirstTail };
constexpr int Tails = 9;

float Build(RigBuilder& b)
{
    const Vec3 root(0, 1.5f, -1.2f);

    b.AddBone("Body", 0, {0, 1.3f, 0});
    b.AddBone("Head", Body, {0, 1.75f, 1.15f});
    // The hip positions are worked out again in the leg loop below from the same three factors;
    // they have to agree.
    for (const Corner& leg : Corners)
        b.AddBone(leg.Name, 0, {0.32f * leg.Side, 1.15f, 0.88f * leg.Way});
    for (int i = 0; i < Tails; ++i)
        b.AddBone("Tail" + std::to_string(i), Body, root);

    constexpr uint32_t Fur = 0xF4EEE6, Paw = 0xE8B9A6, White = 0xFFFFFF, Mark = 0xE8507A;
    for (int i = 0; i < 4; ++i)
    {
        const float x = 0.32f * Corners[i].Side, z = 0.88f * Corners[i].Way;
        const bool front = Corners[i].Front();
        // The front knee sits slightly before the hip and the hind knee 0.2 behind it: a hind leg
        // with its hip at z -0.88 has its knee at -1.08 and its ankle at -0.94.
        const Vec3 hip(x, 1.15f, z), knee(x, 0.64f, front ? z + 0.02f : z - 0.2f), ankle(x, 0.14f, front ? z + 0.04f : z - 0.06f);
        const auto leg = b.AddLeg({.Upper = LegFL + i, .Knee = knee, .Ankle = ankle, .KneeGoes = Corners[i].KneeGoes(),
                                   .Phase = Corners[i].Bound, .Reach = 0.7f, .Lift = 0.4f});
        b.On(leg.Upper).Ball((hip + knee) * 0.5f + Vec3(0, 0.06f, 0), front ? Vec3(0.34f, 0.8f, 0.42f) : Vec3(0.44f, 0.86f, 0.66f), Fur);
        b.On(leg.Lower);
        b.Muscle(knee, ankle, 0.26f, Fur);
        b.On(leg.Foot).Ball(ankle + Vec3(0, -0.02f, 0.07f), {0.28f, 0.24f, 0.4f}, Paw);
    }

    b.On(Body).Ball({0, 1.38f, -0.05f}, {1.0f, 0.95f, 2.4f}, Fur);
    b.Ball({0, 1.42f, 0.74f}, {0.98f, 1.08f, 1.0f}, White);
    b.Ball({0, 1.26f, 1.02f}, {0.62f, 0.84f, 0.5f}, Euler(20, 0, 0), White);    // ruff
    // The marks in the middle lie higher, to follow the arch of the back: about 1.80, 1.83, 1.83
    // and 1.80 from front to rear.
    for (int i = 0; i < 4; ++i)
        b.Box({0, 1.85f - 0.035f * std::abs(i - 1.5f), 0.42f - 0.42f * i}, {0.19f, 0.06f, 0.19f}, Euler(0, 45, 0), Mark);

    b.On(Head).Ball({0, 1.74f, 1.18f}, {0.6f, 0.82f, 0.74f}, Euler(-30, 0, 0), White);
    b.Ball({0, 2.05f, 1.5f}, {1.08f, 0.9f, 0.92f}, Fur);
    b.Prism({0, 1.9f, 1.74f}, 0.26f, 0.09f, 0.5f, 8, Euler(94, 0, 0), White);
    b.Ball({0, 1.91f, 2.24f}, {0.18f, 0.15f, 0.14f}, 0x2B2026);
    for (const float s : Sides)
    {
        b.Ball({0.36f * s, 1.9f, 1.54f}, {0.5f, 0.4f, 0.56f}, Euler(0, 0, -20 * s), White);    // cheek tuft
        b.Prism({0.27f * s, 2.28f, 1.42f}, 0.2f, 0.01f, 0.62f, 4, Euler(-8, 0, -14 * s), Fur);
        b.Prism({0.265f * s, 2.33f, 1.51f}, 0.12f, 0.005f, 0.42f, 4, Euler(-8, 0, -14 * s), 0xF2A7B5);
    }
    // The right-hand rotation applies first: the square is turned into a diamond in its own plane
    // and then tilted back onto the forehead.
    b.Box({0, 2.38f, 1.82f}, {0.13f, 0.13f, 0.06f}, Euler(-38, 0, 0) * Euler(0, 0, 45), Mark);
    Face(b, Head, {0.23f, 2.12f, 1.87f}, 0.22f, 0xB03A5A);

    for (int i = 0; i < Tails; ++i)
    {
        // Runs from -1 for the first tail over 0 for the fifth to 1 for the last. The outer tails
        // thus point 66 degrees to the sides at a pitch of 30, and the middle one straight back at
        // 54, which makes a rounded fan.
        const float w = (i - 4) * 0.25f;
        const Vec3 along = Euler(30 + 24 * (1 - std::abs(w)), 66 * w, 0) * -Forward;
        const Quat turn = LookRotation(along);
        // The three balls overlap along the tail: the first ends at 0.45 + 0.55 = 1.0, where the
        // second has already begun at about 0.58.
        b.On(FirstTail + i).Ball(root + along * 0.45f, {0.27f, 0.27f, 1.1f}, turn, Fur);
        b.Ball(root + along * 1.15f, {0.48f, 0.46f, 1.15f}, turn, i % 2 ? Fur : White);
        b.Ball(root + along * 1.68f, {0.36f, 0.35f, 0.66f}, turn, White, RigBuilder::Tips);
    }
    return 2.85f;
}

void Pose(Creature& body, const GuardianMood& mood)
{
    body.Hold(0.16f * mood.Moving * std::abs(mood.Beat), 5 * mood.Moving * std::sin(mood.Gait + 0.5f) + 6 * mood.Chase - 8 * mood.Alert, 0,
              mood.Wiggle);
    // Taking the larger value keeps the tails from spreading twice as far when alert and chasing
    // overlap.
    const float eager = std::max(mood.Alert, mood.Chase);
    body.Turn(Head, 14 * mood.Chase - 20 * mood.Alert - 6 * mood.Moving * mood.Beat, (1 - eager) * 10 * mood.Sway(0.6f));
    for (int i = 0; i < Tails; ++i)
    {
        // Must stay the same as in Build, or a tail would move as if it stood elsewhere in the
        // fan.
        const float w = (i - 4) * 0.25f;
        // The offsets that grow with i let the tails ripple one after another instead of swinging
        // together. Eagerness pushes the outer ones up to 20 degrees further apart and pitches the
        // middle one the most, by -12.
        body.Turn(FirstTail + i, 8 * mood.Moving + 5 * mood.Sway(1.5f, 1.3f * i) - 12 * eager * (1 - std::abs(w)) - 24 * mood.Sleep,
                  20 * eager * w + (6 * mood.Moving + 7) * mood.Sway(2.1f, 0.73f * i) + 10 * mood.Stuck * mood.Sway(16, i));
    }
}

}

const GuardianSpecies Kitsune{.Build = Build, .Pose = Pose, .Stride = 1.05f, .Reach = Bounds::FromCenter({0, 1.8f, -0.6f}, {6.5f, 4.6f, 8}),
                              .Eyes = 0xFFD36B, .SleepBone = Head, .SleepPitch = 24, .Sink = 0.78f};

}
