/*
 * Builds a heavy two-legged creature out of overlapping balls, with plants on its back, and poses
 * it from its mood. Build adds the shared giant's bones first and lets Limbs hang legs and arms on
 * them, then dresses the trunk and head. Pose moves the trunk, head and arms; the feet are left to
 * the legs' own stepping.
 */
#include "games/quillnap/creatures/bodies/Limbs.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace Giant;
constexpr uint32_t Skin = 0x4C5E38, Hide = 0x5A6C42, Belly = 0x8A9A5C, Claw = 0x22281C, Moss = 0x4F7A34;

void Limbs(RigBuilder& b)
{
    for (const float s : Sides)
    {
        const float x = 0.45f * s;
        // The legs are half a turn apart, so one stands straight under its hip while the other is
        // in the middle of its swing.
        const auto leg = b.AddLeg({.Upper = s < 0 ? LegL : LegR, .Knee = {x, 0.64f, 0}, .Ankle = {x, 0.16f, 0},
                                   .Phase = s < 0 ? 0 : Pi, .Reach = 0.65f, .Lift = 0.36f});
        b.On(leg.Upper).Ball({x, 0.95f, 0}, {0.82f, 0.95f, 0.84f}, Skin);
        b.On(leg.Lower).Ball({x, 0.44f, 0}, {0.62f, 0.76f, 0.64f}, Skin);
        b.On(leg.Foot).Ball({x, 0.12f, 0.2f}, {0.72f, 0.28f, 0.95f}, Hide);
        for (int j = -1; j <= 1; ++j)
            b.Prism({x + 0.21f * j, 0.08f, 0.55f}, 0.08f, 0, 0.26f, 5, Euler(94, 8 * j, 0), Claw);
    }
    for (const float s : Sides)
    {
        const Vec3 shoulder(0.9f * s, 2.45f, 0.05f), elbow(1.35f * s, 1.7f, 0.15f), hand(1.45f * s, 0.95f, 0.32f);
        b.On(s < 0 ? ArmL : ArmR).Ball(shoulder, Vec3(0.72f), Skin);
        // The angle is worked out by hand from the two joints: 0.45 outward over 0.75 down is
        // about 31 degrees. Moving the shoulder or the elbow means changing it too.
        b.Ball((shoulder + elbow) * 0.5f, {0.5f, 1.1f, 0.54f}, Euler(0, 0, 31 * s), Skin);
        b.Ball((elbow + hand) * 0.5f, {0.54f, 1.05f, 0.56f}, Euler(-12, 0, 8 * s), Hide);
        b.Ball(hand + Vec3(0, -0.08f, 0.04f), {0.58f, 0.46f, 0.6f}, Skin);
        for (int j = -1; j <= 1; ++j)
            b.Prism({hand.x + 0.16f * j, 0.78f, 0.54f}, 0.07f, 0, 0.32f, 5, Euler(155, 0, 0), Claw);
        b.Ball(elbow + Vec3(0, 0.12f, -0.14f), {0.44f, 0.34f, 0.36f}, Moss);
    }
}

float Build(RigBuilder& b)
{
    // Has to come before Limbs, since AddLeg looks up the upper leg bones by number and throws if
    // they aren't there.
    AddBones(b, {{0, 1.3f, 0}, {0, 1.9f, 0}, {0, 2.75f, 0.25f}, {0.9f, 2.45f, 0.05f}, {0.45f, 1.15f, 0}});
    Limbs(b);

    b.On(Hips).Ball({0, 1.42f, 0}, {1.6f, 1.05f, 1.3f}, Skin);
    b.On(Chest).Ball({0, 2.1f, 0}, {1.95f, 1.6f, 1.5f}, Skin);
    b.Ball({0, 1.92f, 0.44f}, {1.3f, 1.16f, 0.98f}, Belly);
    b.Ball({0.5f, 2.6f, -0.25f}, {0.9f, 0.62f, 0.9f}, Moss);
    b.Ball({-0.55f, 2.52f, -0.3f}, {0.85f, 0.6f, 0.85f}, 0x3E6A34);
    b.Ball({0, 2.45f, -0.5f}, {1.0f, 0.8f, 0.6f}, Moss);
    for (int i = 0; i < 6; ++i)    // reeds grow on its back
    {
        const float height = 0.7f + 0.4f * std::abs(std::sin(1.7f * i));
        const Vec3 foot(0.22f * i - 0.55f, 2.55f, i % 2 ? -0.62f : -0.5f);
        // Fans the reeds out: the first, at x = -0.55, rolls 10 degrees to the left, the last, at
        // 0.55, as far to the right.
        const Quat lean = Euler(4 * i - 22, 0, 10 - 4 * i);
        b.Prism(foot, 0.04f, 0.025f, height, 5, lean, 0x6F8A3E);
        // The head of every second reed. It starts 0.1 below the tip, measured along the leaning
        // stem, so the two stay joined at any height.
        if (i % 2 == 0)
            b.Prism(foot + lean * Vec3(0, height - 0.1f, 0), 0.075f, 0.065f, 0.3f, 6, lean, 0x6A4A30);
    }
    for (int j = 0; j < 5; ++j)    // weed hangs from its belt
    {
        // From -0.84 to 0.84 rad, about 48 degrees to each side of the front. The same angle
        // places a strand and turns it to face outward. The strands still follow the chest, the
        // last bone chosen.
        const float angle = (j - 2) * 0.42f, drop = j % 2 ? 0.5f : 0.36f;
        const Vec3 at(0.74f * std::sin(angle), 1.5f, 0.74f * std::cos(angle));
        b.Box(at, {0.12f, drop, 0.06f}, Euler(0, angle * RadToDeg, 0), 0x2E4426);
        b.Ball(at - Vec3(0, drop / 2, 0), Vec3(0.13f), 0xB4E05A, PaletteMesh::Glow);
    }

    // A wide toad's face, eyes on top
    b.On(Head).Ball({0, 2.92f, 0.4f}, {1.45f, 0.86f, 1.15f}, Hide);
    b.Ball({0, 2.78f, 0.5f}, {1.3f, 0.56f, 1.08f}, Belly);
    b.Box({0, 2.84f, 0.93f}, {0.86f, 0.06f, 0.12f}, Claw);
    for (const float s : Sides)
    {
        b.Box({0.49f * s, 2.87f, 0.82f}, {0.24f, 0.06f, 0.1f}, Euler(0, 36 * s, 14 * s), Claw);
        b.Ball({0.36f * s, 3.3f, 0.46f}, {0.52f, 0.52f, 0.48f}, Hide);
        // Ball and pupil follow the eye's own bone, so they close together. Going back to Head
        // afterwards keeps the lid above them and the tooth out of the blink.
        b.On(b.AddEye(Head, {0.37f * s, 3.33f, 0.56f})).Ball({0.37f * s, 3.33f, 0.56f}, {0.42f, 0.42f, 0.4f}, 0x22281C);
        b.Pupil({0.36f * s, 3.32f, 0.75f}, {0.2f, 0.22f, 0.05f});
        b.On(Head);
        b.Ball({0.36f * s, 3.47f, 0.52f}, {0.56f, 0.24f, 0.54f}, Euler(0, 0, 16 * s), Skin);
        b.Prism({0.32f * s, 2.8f, 0.95f}, 0.06f, 0, 0.24f, 5, Euler(8, 0, 0), 0xE8E2D0);
    }
    b.Ball({0, 3.36f, 0.1f}, {0.5f, 0.1f, 0.5f}, 0x6FAE4A);    // a lily leaf for a hat
    b.Ball({0.05f, 3.43f, 0.12f}, {0.2f, 0.16f, 0.2f}, 0xF2A7C8);
    return 3.4f;
}

void Pose(Creature& body, const GuardianMood& mood)
{
    // The step swings from -1 to 1 with the gait and fades as it stops. Its absolute value lifts
    // the body twice a turn, while its sign rolls the hips and turns the chest.
    const float step = mood.Moving * mood.Beat, eager = std::max(mood.Alert, mood.Chase);
    body.Hold(0.16f * std::abs(step), 14 * mood.Chase * mood.Moving - 6 * mood.Alert, 0, 5 * step + mood.Wiggle);
    body.Turn(Chest, 10 * mood.Chase - 8 * mood.Alert + 2 * mood.Sway(0.9f), -8 * step);
    // It looks around idly while calm; the larger of Alert and Chase takes that away, so that it
    // stares ahead.
    body.Turn(Head, 4 * mood.Chase - 14 * mood.Alert, (1 - eager) * 14 * mood.Sway(0.5f), 5 * mood.Alert * mood.Sway(9));
    // Moods add up instead of excluding each other: halfway from alert to chase, at 0.5 each, the
    // first angle is -60 - 25 = -85 degrees.
    PoseArms(body, -50 * mood.Chase - 120 * mood.Alert - 42 * mood.Sleep, 10 + 20 * mood.Alert,
             24 * mood.Stuck * mood.Sway(10) - 22 * step);
}

}

// Lowered by 0.78, the hips are 0.21 above the ankles. The spread puts the feet 0.7 forward, so it
// sits with its legs out in front instead of folded under it.
const GuardianSpecies BogLurker{.Build = Build, .Pose = Pose, .Stride = 0.75f,
                                .Reach = Bounds::FromCenter({0, 2.1f, 0.1f}, {5.6f, 5.4f, 4.4f}),
                                .Eyes = 0xE0FF5A, .SleepBone = Head, .SleepPitch = 22, .Sink = 0.78f, .Spread = {0.2f, 0, 0.7f}};

}
