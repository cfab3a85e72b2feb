/*
 * Builds a hound of bare bones and poses it from its mood. Build lays down the skeleton and the
 * legs, then Ribcage and Skull add their shapes to the same builder, so the bone chosen last
 * carries over from one to the next. Pose then turns the head, jaw and tail above a body that
 * bounds, and each of them answers to alert and chase in its own way.
 */
#include "games/quillnap/creatures/bodies/Limbs.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

enum { Body = 1, Head, LegFL, LegFR, LegBL, LegBR, Tail, Jaw };
constexpr uint32_t Bone = 0xE8E2D0, Old = 0xC9C2AE, Ink = 0x2A2630;

// Chooses no bone itself: the caller has to be on Body already.
void Ribcage(RigBuilder& b)
{
    for (int i = 0; i < 9; ++i)
        b.Ball({0, 1.55f - 0.015f * std::abs(i - 4), 0.95f - 0.22f * i}, {0.22f, 0.2f, 0.25f}, i % 2 ? Old : Bone);
    for (int i = 0; i < 5; ++i)
    {
        // Ribs get narrower toward the back, from 0.42 to 0.3. Each is three sticks that share
        // their end points, so a change to one end has to be made in both sticks.
        const float z = 0.65f - 0.24f * i, wide = 0.42f - 0.03f * i;
        for (const float s : Sides)
        {
            EggModels::Stick(b, {0.05f * s, 1.54f, z}, {wide * s, 1.36f, z}, 0.09f, Bone);
            EggModels::Stick(b, {wide * s, 1.36f, z}, {0.9f * wide * s, 1.12f, z + 0.02f}, 0.085f, Bone);
            EggModels::Stick(b, {0.9f * wide * s, 1.12f, z + 0.02f}, {0.12f * s, 0.96f + 0.03f * i, z + 0.04f}, 0.075f, Old);
        }
    }
    b.Box({0, 1.0f, 0.35f}, {0.14f, 0.09f, 0.8f}, Euler(6, 0, 0), Old);
    b.Ball({0, 1.38f, -0.8f}, {0.58f, 0.36f, 0.44f}, Bone);
    for (const float s : Sides)
        b.Ball({0.28f * s, 1.4f, 0.74f}, {0.12f, 0.5f, 0.38f}, Euler(-15, 0, 0), Bone);
    b.Ball({0, 1.28f, 0.3f}, {0.32f, 0.32f, 0.32f}, 0x7CFFC4, PaletteMesh::Glow);    // its heart
}

void Skull(RigBuilder& b)
{
    b.On(Head).Ball({0, 1.6f, 1.04f}, {0.24f, 0.4f, 0.44f}, Euler(-35, 0, 0), Old);
    b.Ball({0, 1.86f, 1.22f}, {0.66f, 0.58f, 0.64f}, Bone);
    b.Prism({0, 1.78f, 1.4f}, 0.24f, 0.15f, 0.52f, 8, Euler(94, 0, 0), Bone);
    b.Box({0, 1.85f, 1.9f}, {0.15f, 0.11f, 0.06f}, Ink);
    for (const float s : Sides)
    {
        b.Ball({0.17f * s, 1.92f, 1.47f}, {0.23f, 0.22f, 0.13f}, Ink);
        b.On(b.AddEye(Head, {0.17f * s, 1.92f, 1.53f})).Pupil({0.17f * s, 1.92f, 1.53f}, {0.13f, 0.13f, 0.04f});
        // Back to the head, or the horns and teeth would close with the eye.
        b.On(Head);
        b.Prism({0.22f * s, 2.04f, 1.1f}, 0.13f, 0.02f, 0.42f, 5, Euler(-14, 0, -20 * s), Old);
        for (int j = 0; j < 4; ++j)
            b.Prism({0.14f * s - 0.01f * s * j, 1.66f, 1.5f + 0.11f * j}, 0.035f, 0, j == 3 ? 0.16f : 0.1f, 4, Euler(180, 0, 0), 0xF6F2E8);
    }

    b.Prism({0, 1.56f, 0.98f}, 0.3f, 0.28f, 0.16f, 10, Euler(-30, 0, 0), 0x6A2E3E);    // collar
    for (int i = 0; i < 6; ++i)
    {
        // The ring of spikes is tipped like the collar. Its centre is half the collar's height
        // along that axis: 0.08 from (0, 1.56, 0.98) leads to (0, 1.63, 0.94). At 0.27 out, the
        // spikes' bases lie inside the collar.
        const Vec3 out = Euler(-30, 0, 0) * EggModels::Around(i * Pi / 3, 1);
        b.Prism(Vec3(0, 1.63f, 0.94f) + out * 0.27f, 0.055f, 0, 0.16f, 4, FromToRotation(Up, out), 0xB8B2C4);
    }
    b.Ball({0, 1.42f, 1.24f}, {0.17f, 0.2f, 0.06f}, 0xD8B04A);

    // On a bone of its own below Head, so it opens by itself yet follows every nod. The builder
    // stays on Jaw when this returns.
    b.On(Jaw).Box({0, 1.56f, 1.58f}, {0.27f, 0.09f, 0.56f}, Bone);
    for (const float s : Sides)
        for (int j = 0; j < 3; ++j)
            b.Prism({0.1f * s, 1.58f, 1.54f + 0.12f * j}, 0.03f, 0, 0.1f, 4, 0xF6F2E8);
}

float Build(RigBuilder& b)
{
    b.AddBone("Body", 0, {0, 1.25f, 0});
    b.AddBone("Head", Body, {0, 1.6f, 1.05f});
    for (const Corner& leg : Corners)
        b.AddBone(leg.Name, 0, {0.3f * leg.Side, 1.25f, 0.75f * leg.Way});
    b.AddBone("Tail", Body, {0, 1.42f, -1});
    // Added last to match the enum, and before any leg, since AddLeg takes the next free numbers.
    b.AddBone("Jaw", Head, {0, 1.6f, 1.3f});

    for (int i = 0; i < 4; ++i)
    {
        const float x = 0.3f * Corners[i].Side, z = 0.75f * Corners[i].Way;
        const bool front = Corners[i].Front();
        // The knees are set off from the straight line at rest, hind ones by 0.16 backward. Bend
        // measures the bones between these points, so moving one changes the leg's length too.
        const Vec3 hip(x, 1.25f, z), knee(x, 0.66f, z + (front ? 0.06f : -0.16f)), ankle(x, 0.13f, z + (front ? 0.1f : 0.02f));
        const auto leg = b.AddLeg({.Upper = LegFL + i, .Knee = knee, .Ankle = ankle, .KneeGoes = Corners[i].KneeGoes(),
                                   .Phase = Corners[i].Bound, .Reach = 0.7f, .Lift = 0.36f});
        // A ball at each joint hides the gap that would open where two bones turn against each
        // other.
        b.On(leg.Upper).Ball(hip, Vec3(0.22f), Old);
        b.Limb(hip, knee, 0.085f, 0.07f, Bone);
        b.On(leg.Lower).Ball(knee, Vec3(0.22f), Old);
        b.Limb(knee, ankle, 0.07f, 0.06f, Bone);
        b.On(leg.Foot).Ball(ankle + Vec3(0, -0.04f, 0.08f), {0.26f, 0.18f, 0.36f}, Bone);
        for (int j = -1; j <= 1; ++j)
            b.Prism({x + 0.08f * j, 0.06f, ankle.z + 0.2f}, 0.045f, 0, 0.17f, 4, Euler(98, 0, 0), Old);
    }

    b.On(Body);
    Ribcage(b);
    b.On(Tail).Limb({0, 1.45f, -1.02f}, {0, 1.92f, -1.73f}, 0.06f, 0.03f, Old);
    // The vertebrae follow the limb above: the last, at i = 6, lies at (0, 1.93, -1.74), right by
    // its end.
    for (int i = 0; i < 7; ++i)
        b.Ball({0, 1.45f + 0.08f * i, -1.02f - 0.12f * i}, Vec3(0.19f - 0.012f * i), i % 2 ? Old : Bone);
    Skull(b);
    return 2.2f;
}

void Pose(Creature& body, const GuardianMood& mood)
{
    // The body rises twice a turn but pitches once, half a radian ahead of the beat, which makes
    // it rock as it bounds.
    body.Hold(0.14f * mood.Moving * std::abs(mood.Beat), 4 * mood.Moving * std::sin(mood.Gait + 0.5f) + 5 * mood.Chase - 8 * mood.Alert,
              0, mood.Wiggle);
    const float eager = std::max(mood.Alert, mood.Chase);
    body.Turn(Head, 12 * mood.Chase - 24 * mood.Alert - 5 * mood.Moving * mood.Beat, (1 - eager) * 12 * mood.Sway(0.7f));
    // Shut when asleep, 6 degrees open when awake and 32 when alert. In a full chase it snaps
    // between 6 and 24, as the added 9 keeps the sine from going below zero.
    body.Turn(Jaw, (1 - mood.Sleep) * 6 + 26 * mood.Alert + (9 * mood.Sway(14) + 9) * mood.Chase);
    // A product, so any one of the three at 1 stops the wagging altogether.
    const float wag = (1 - mood.Alert) * (1 - mood.Chase) * (1 - mood.Sleep) * 32 * mood.Sway(9);
    body.Turn(Tail, 10 * mood.Alert + 25 * mood.Chase + 10, 12 * mood.Stuck * mood.Sway(15) + wag);
}

}

// The stride stays at 1 rad a metre, so a whole turn of the gait covers about 6.3 m, and a reach
// of 0.7 keeps each foot down for 1.4 of it.
const GuardianSpecies BoneHound{.Build = Build, .Pose = Pose, .Reach = Bounds::FromCenter({0, 1.3f, 0.2f}, {2.8f, 3.4f, 4.6f}),
                                .Eyes = 0x7CFFC4,
                                .SleepBone = Head, .SleepPitch = 28, .Sink = 0.84f};

}
