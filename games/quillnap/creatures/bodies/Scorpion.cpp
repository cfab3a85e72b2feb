/*
 * Builds a scorpion with eight legs, two pincers and a jointed tail that arches over its back,
 * then animates claws and tail by mood. TailCurve works out the tail once, and Build uses its
 * points for both the bones and the shapes, so joints and mesh agree. Legs and tail joints are
 * addressed by number from the first of their kind, which makes the order of the AddBone calls
 * binding. In Pose the turns of the tail add up from joint to joint.
 */
#include "games/quillnap/creatures/GuardianSpecies.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

// The eight legs take 2 to 9, so ClawL has to be 10, and the tail starts at 12. Another number of
// legs would shift everything after them.
enum { Body = 1, FirstLeg = 2, ClawL = 10, ClawR, FirstTail };
constexpr float LegZ[]{0.72f, 0.26f, -0.22f, -0.68f};
constexpr int Joints = 5;

/// Where the tail's joints lie, and the sting: it curls up and forward over the back.
std::array<Vec3, Joints + 1> TailCurve()
{
    std::array<Vec3, Joints + 1> points{{{0, 0.85f, -1.05f}}};
    for (int k = 0; k < Joints; ++k)
    {
        // The direction climbs from 35 to 175 degrees in steps of 35. Its cosine turns negative
        // after the second step, so the tail first leads backward and then forward again. The
        // first step goes from (0.85, -1.05) in height and depth to about (1.17, -1.51).
        const float rise = (35 + 35 * k) * DegToRad;
        points[k + 1] = points[k] + 0.56f * Vec3(0, std::sin(rise), -std::cos(rise));
    }
    return points;
}

float Build(RigBuilder& b)
{
    constexpr uint32_t Shell = 0x8A3B22, Plate = 0x5C2414, Limb = 0x6E2E1A, Claw = 0xA8452A;
    const auto tail = TailCurve();
    b.AddBone("Body", 0, {0, 0.75f, 0});
    // Adds the four legs of one side before those of the other. The loop that builds them takes
    // the first four as left and finds the row by i % 4, so the nesting of these loops must not be
    // swapped.
    for (const float s : Sides)
        for (const float z : LegZ)
            b.AddBone("Leg", 0, {0.55f * s, 0.78f, 0.9f * z});
    b.AddBone("ClawL", Body, {-0.5f, 0.82f, 1.15f});
    b.AddBone("ClawR", Body, {0.5f, 0.82f, 1.15f});
    // The first joint hangs from the body and each later one from the joint before it.
    for (int k = 0; k < Joints; ++k)
        b.AddBone("Tail" + std::to_string(k), k == 0 ? Body : FirstTail + k - 1, tail[k]);

    for (int i = 0; i < 8; ++i)
    {
        // Fan spreads the legs away from the middle. For the front pair z is 0.72 and fan 0.324:
        // the hip lies at 0.648, the knee at 1.044 and the ankle at about 1.24.
        const float s = i < 4 ? -1 : 1, z = LegZ[i % 4], fan = 0.45f * z;
        const Vec3 hip(0.55f * s, 0.78f, z * 0.9f), knee(1.22f * s, 1.12f, z + fan), ankle(1.5f * s, 0.06f, z + 1.6f * fan);
        // Neighbours on one side are a quarter cycle apart, and opposite legs half a cycle, so the
        // steps ripple along the body.
        const auto leg = b.AddLeg({.Upper = FirstLeg + i, .Knee = knee, .Ankle = ankle, .KneeGoes = Up,
                                   .Phase = (i % 4) * Pi / 2 + (s > 0 ? Pi : 0), .Reach = 0.36f, .Lift = 0.22f});
        b.On(leg.Upper);
        b.Limb(hip, knee, 0.12f, 0.1f, Limb);
        b.On(leg.Lower).Ball(knee, Vec3(0.2f), Plate);
        b.Limb(knee, ankle, 0.09f, 0.06f, Limb);
        // Turned upside down, the cone points to the ground: it starts 0.1 above the ankle's 0.06
        // and is 0.16 long, so its tip touches height 0.
        b.On(leg.Foot).Prism(ankle + Vec3(0, 0.1f, 0), 0.08f, 0, 0.16f, 5, Euler(180, 0, 0), Plate);
    }

    b.On(Body);
    constexpr struct
    {
        Vec3 At, Size;
    } Segments[] = {{{0, 0.78f, 0.6f}, {1.35f, 0.56f, 0.95f}}, {{0, 0.82f, -0.05f}, {1.5f, 0.64f, 1.0f}},
                    {{0, 0.78f, -0.72f}, {1.2f, 0.54f, 0.9f}}};
    for (const auto& segment : Segments)
    {
        b.Ball(segment.At, segment.Size, Shell);
        b.Box(segment.At + Vec3(0, 0.26f, -0.04f), {segment.Size.x * 0.66f, 0.1f, 0.52f}, Plate);
    }
    b.Ball({0, 0.78f, 1.1f}, {1.05f, 0.52f, 0.7f}, Shell);
    for (const float s : Sides)
    {
        b.Ball({0.43f * s, 0.92f, 1.24f}, Vec3(0.16f), 0xF2D9A0);
        b.Pupil({0.43f * s, 0.92f, 1.31f}, {0.08f, 0.09f, 0.04f});
        b.Prism({0.13f * s, 0.66f, 1.38f}, 0.08f, 0.01f, 0.3f, 5, Euler(110, 0, 0), 0x2B120A);    // jaws
    }
    Face(b, Body, {0.19f, 1.02f, 1.3f}, 0.22f, Plate);

    for (const float s : Sides)
    {
        b.On(s < 0 ? ClawL : ClawR);
        const Vec3 elbow(1.0f * s, 0.86f, 1.45f), palm(0.95f * s, 0.92f, 1.92f);
        b.Limb({0.45f * s, 0.8f, 1.05f}, elbow, 0.13f, 0.15f, Limb);
        b.Ball(elbow, Vec3(0.34f), Plate);
        b.Ball(palm, {0.74f, 0.5f, 0.78f}, Claw);
        // Each finger bends in toward the other.
        for (const auto& [out, thick] : {std::pair(0.27f, 0.17f), std::pair(-0.25f, 0.14f)})
        {
            // A positive out is the outer finger, a negative one the inner. The offset grows to
            // 1.5 times out at the knuckle and shrinks to 0.35 at the tip: the outer finger goes
            // from 0.27 over 0.405 to about 0.09, which closes the pincer.
            const Vec3 root = palm + Vec3(out * s, 0, 0.2f), knuckle = palm + Vec3(1.5f * out * s, 0, 0.58f);
            b.Limb(root, knuckle, thick, 0.8f * thick, Claw);
            b.Ball(knuckle, Vec3(1.6f * thick), Claw);
            b.Limb(knuckle, palm + Vec3(0.35f * out * s, 0, 0.98f), 0.8f * thick, 0.02f, Plate);
        }
    }

    for (int k = 0; k < Joints; ++k)
    {
        const float thick = 0.48f - 0.045f * k;
        b.On(FirstTail + k).Ball(tail[k], Vec3(thick * 0.9f), Limb);
        // The joints lie 0.56 apart and the segments are 0.72 long, so they overlap by 0.08 at
        // either end and hide the gaps when the tail bends.
        b.Ball((tail[k] + tail[k + 1]) * 0.5f, {thick, thick, 0.72f}, LookRotation(tail[k + 1] - tail[k]), k % 2 ? Plate : Shell);
    }
    // The last point of the curve has no bone. The last tail joint is still current here, so the
    // glowing bulb and the sting move with it.
    const Vec3& sting = tail[Joints];
    b.Ball(sting + Vec3(0, 0, 0.1f), {0.42f, 0.4f, 0.46f}, 0xFFB347, PaletteMesh::Glow);
    b.Prism(sting + Vec3(0, -0.02f, 0.24f), 0.09f, 0, 0.5f, 6, Euler(140, 0, 0), 0x2B120A);
    return 2.8f;
}

void Pose(Creature& body, const GuardianMood& mood)
{
    body.Hold(0.03f * mood.Moving * std::abs(mood.Beat), -4 * mood.Alert, 0, 0.5f * mood.Wiggle);
    // Without an alert or a chase both terms are 0 and the claws keep still. The two claws take
    // the angle with opposite signs, so they open away from each other.
    const float snap = 16 * std::max(mood.Alert, mood.Chase) * mood.Sway(11), open = 12 * (mood.Alert + mood.Chase) + snap;
    body.Turn(ClawL, 0, -open);
    body.Turn(ClawR, 0, open);

    // The joints share out the curl unevenly, most at the third. With a full alert they turn by
    // -6, 10.8, 18, 14.4 and 10.8, which adds up to 48 degrees at the sting.
    const float sway = 8 * mood.Sway(1.4f), curl = 18 * mood.Alert + 8 * mood.Chase;
    // Three joints in the middle droop by 30 degrees each, together 90, and two of them also turn
    // sideways to lay the sleeping tail beside the body.
    const float droop = -30 * mood.Sleep;
    body.Turn(FirstTail, -6 * mood.Alert, sway);
    body.Turn(FirstTail + 1, 0.6f * curl + droop, 0.4f * sway);
    body.Turn(FirstTail + 2, curl + droop, 20 * mood.Sleep);
    body.Turn(FirstTail + 3, 0.8f * curl + droop, 25 * mood.Sleep);
    body.Turn(FirstTail + 4, 0.6f * curl + 6 * mood.Chase * mood.Sway(6));
}

}

// There is no head bone to lower in sleep, as the head is part of Body; the tail's first joint
// takes that place.
const GuardianSpecies Scorpion{.Build = Build, .Pose = Pose, .Stride = 2.6f, .Reach = Bounds::FromCenter({0, 1.6f, 0}, {7, 4.5f, 10}),
                               .Eyes = 0x7CFF8A, .SleepBone = FirstTail, .SleepPitch = -45, .Sink = 0.4f};

}
