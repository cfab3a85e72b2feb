/*
 * Builds a walking tree on the bones shared by the giants, and poses it from a guardian's mood.
 * Build adds the bones first, then the limbs, trunk and face, and ends with the crown. Parts go to
 * the bone last chosen with On, so the order of these steps decides what moves with what.
 */
#include "games/quillnap/creatures/bodies/Limbs.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace Giant;
constexpr uint32_t Bark = 0x5A4632, Wood = 0x6B5440, Hollow = 0x2A2018, Moss = 0x6FA84A, Fern = 0x4F8A4A, Leaf = 0x3A7F63, Shade = 0x2F6B55;
constexpr int Glow = PaletteMesh::Glow;

void Limbs(RigBuilder& b)
{
    for (const float s : Sides)
    {
        const float x = 0.45f * s;
        // Phases of 0 and Pi put the legs half a cycle apart, so they step in turn.
        const auto leg = b.AddLeg({.Upper = s < 0 ? LegL : LegR, .Knee = {x, 0.98f, 0}, .Ankle = {x, 0.3f, 0},
                                   .Phase = s < 0 ? 0 : Pi, .Reach = 0.9f, .Lift = 0.5f});
        b.On(leg.Upper).Cylinder({x, 0.92f, 0}, 0.33f, 0.4f, 0.95f, Wood);
        b.On(leg.Lower).Ball({x, 0.98f, 0}, {0.68f, 0.5f, 0.68f}, Bark);
        b.Cylinder({x, 0.36f, 0}, 0.32f, 0.31f, 0.65f, Wood);
        b.Ball({x, 0.72f, 0.2f}, {0.5f, 0.34f, 0.36f}, Moss);
        b.On(leg.Foot).Cylinder({x, 0, 0}, 0.48f, 0.36f, 0.46f, Bark);
        // Three roots spread to the front and a shorter one points back as a heel. A pitch of 93
        // lays the upright prism down and 3 degrees past level, so its thin end dips toward the
        // ground.
        for (const float yaw : {-50.0f, 0.0f, 50.0f, 180.0f})    // roots
            b.Prism(Vec3(x, 0.13f, 0) + Euler(0, yaw, 0) * Vec3(0, 0, 0.2f), 0.17f, 0.05f, yaw > 90 ? 0.5f : 0.68f, 6,
                    Euler(93, yaw, 0), Bark);
    }
    for (const float s : Sides)
    {
        // The shoulder repeats the arm pivot that Build gives to AddBones, so the arm swings about
        // its own shoulder ball; change both together. The whole arm sits on one bone and the
        // elbow keeps its bend.
        const Vec3 shoulder(0.85f * s, 3.5f, 0), elbow(1.42f * s, 2.6f, 0.08f), hand(1.54f * s, 1.7f, 0.24f);
        b.On(s < 0 ? ArmL : ArmR).Ball(shoulder, Vec3(0.62f), Wood);
        b.Limb(shoulder, elbow, 0.24f, 0.2f, Bark);
        b.Ball(elbow, Vec3(0.46f), Wood);
        b.Limb(elbow, hand, 0.2f, 0.17f, Wood);
        b.Ball(hand, {0.46f, 0.42f, 0.46f}, Bark);
        b.Ball(elbow + Vec3(0.06f * s, 0.2f, -0.02f), {0.66f, 0.46f, 0.6f}, Leaf);
        // The spread grows along the finger: for j = 1 the knuckle is 0.16 to the side of the hand
        // and the tip 0.21.
        for (int j = -1; j <= 1; ++j)
        {
            const Vec3 knuckle = hand + Vec3(0.16f * j, -0.26f, 0.12f);
            EggModels::Stick(b, hand, knuckle, 0.13f, Bark);
            EggModels::Stick(b, knuckle, knuckle + Vec3(0.05f * j, -0.24f, 0.12f), 0.09f, Hollow);
        }
        b.Ball((shoulder + elbow) * 0.5f + Vec3(0, 0.12f, 0.12f), {0.34f, 0.5f, 0.3f}, Moss);
    }
}

// Chooses no bone itself. Build calls it while Head is still chosen, so branches, leaves and gems
// all nod with the head.
void Crown(RigBuilder& b)
{
    // Each pair is a direction, scaled small at the foot of the branch and larger at its end, so
    // branches lean outward: 0.32 runs from x 0.19 to 0.61.
    for (const auto& [u, v] : {std::pair(-0.3f, 0.0f), std::pair(0.32f, 0.05f), std::pair(0.0f, -0.3f)})
        EggModels::Stick(b, {0.6f * u, 4.6f, 0.6f * v}, {1.9f * u, 5.2f, 1.4f * v}, 0.2f, Bark);
    b.Ball({0, 5.3f, -0.05f}, {1.9f, 1.0f, 1.7f}, Shade);
    b.Ball({-0.72f, 5.1f, 0.15f}, {1.2f, 0.8f, 1.1f}, Leaf);
    b.Ball({0.76f, 5.12f, -0.1f}, {1.2f, 0.82f, 1.1f}, Leaf);
    b.Ball({0.1f, 5.56f, 0.2f}, {1.1f, 0.62f, 1.0f}, 0x4B9673);
    for (int i = 0; i < 5; ++i)
    {
        // Steps of 1.26 radians are about 72 degrees, so five gems go once round the crown.
        const float angle = 0.3f + 1.26f * i;
        EggModels::Gem(b, {1.0f * std::cos(angle), 5.28f + 0.2f * std::sin(2 * angle), 0.86f * std::sin(angle)}, 0.26f,
                       i % 2 ? 0xE6B8FF : 0x9CF0C8, Glow);
    }
}

float Build(RigBuilder& b)
{
    AddBones(b, {{0, 1.75f, 0}, {0, 2.5f, 0}, {0, 3.8f, 0.1f}, {0.85f, 3.5f, 0}, {0.45f, 1.7f, 0}});
    Limbs(b);

    b.On(Hips).Cylinder({0, 1.45f, 0}, 0.7f, 0.8f, 0.8f, Bark);
    b.On(Chest).Prism({0, 2.05f, 0}, 0.82f, 0.7f, 1.85f, 10, Bark);
    for (int i = 0; i < 8; ++i)
    {
        // Eight strips, 45 degrees apart. The yaw of 90 minus the angle turns each strip's thin
        // side outward; the first, at 0.3 radians or about 17 degrees, gets a yaw of about 73.
        const float angle = i * Pi / 4 + 0.3f;
        b.Box(EggModels::Around(angle, 0.74f, 2.95f), {0.2f, 1.6f, 0.14f}, Euler(0, 90 - angle * RadToDeg, 0) * Euler(-4, 0, 5),
              i % 2 ? 0x47362A : Wood);
    }
    b.Ball({0, 3.1f, -0.55f}, {1.0f, 1.4f, 0.5f}, Moss);
    for (const float s : Sides)
    {
        b.Ball({0.5f * s, 3.8f, 0}, {0.85f, 0.36f, 1.0f}, Fern);
        for (int n = 0; n < 2; ++n)
        {
            const Vec3 foot(s * (0.52f + 0.24f * n), 3.92f, -0.2f + 0.34f * n);
            b.Prism(foot, 0.055f, 0.045f, 0.2f, 6, 0xE8E2D6);
            b.Prism(foot + Vec3(0, 0.17f, 0), 0.18f, 0.04f, 0.13f, 8, n == 0 ? 0x9CF0C8 : 0x8FE3FF, Glow);
        }
    }

    b.On(Head).Prism({0, 3.8f, 0.05f}, 0.66f, 0.5f, 1.0f, 10, Wood);
    for (const float s : Sides)
    {
        b.On(Head).Ball({0.25f * s, 4.42f, 0.52f}, {0.46f, 0.44f, 0.24f}, Hollow);
        // The pupil goes on the eye's own bone, so Head must be chosen again for the brow. That
        // last choice also holds for the nose, mouth, beard and crown below.
        b.On(b.AddEye(Head, {0.25f * s, 4.41f, 0.64f})).Pupil({0.25f * s, 4.41f, 0.64f}, {0.22f, 0.22f, 0.06f});
        b.On(Head).Box({0.26f * s, 4.66f, 0.6f}, {0.5f, 0.14f, 0.22f}, Euler(0, 0, 16 * s), Bark);
    }
    b.Prism({0, 4.26f, 0.5f}, 0.14f, 0.08f, 0.44f, 6, Euler(80, 0, 0), Wood);    // a knotty nose
    b.Box({0, 4.08f, 0.68f}, {0.42f, 0.13f, 0.08f}, Hollow);
    // A pitch of 176 makes the strands hang down. The middle one is 0.72 long and the outer ones
    // 0.48, which gives the beard a point.
    for (int i = -2; i <= 2; ++i)
        b.Prism({0.13f * i, 4.02f - 0.03f * std::abs(i), 0.68f - 0.03f * std::abs(i)}, 0.12f, 0.02f, 0.72f - 0.12f * std::abs(i), 5,
                Euler(176, 0, 0), i % 2 ? Moss : Fern);
    Crown(b);
    return 5.6f;
}

void Pose(Creature& body, const GuardianMood& mood)
{
    const float step = mood.Moving * mood.Beat;
    body.Hold(0.18f * std::abs(step), 10 * mood.Chase * mood.Moving - 6 * mood.Alert, 0, 3.5f * step + mood.Wiggle);
    body.Turn(Chest, 8 * mood.Chase - 10 * mood.Alert, -9 * step, (1 - mood.Moving) * 2 * mood.Sway(0.8f));
    // The slow look from side to side fades out as Chase nears 1, so a chasing treant faces
    // straight ahead. The quick roll comes only with Alert.
    body.Turn(Head, 5 * mood.Chase - 14 * mood.Alert + 3 * mood.Sway(0.6f), (1 - mood.Chase) * 8 * mood.Sway(0.4f),
              6 * mood.Alert * mood.Sway(9));
    PoseArms(body, -55 * mood.Chase - 130 * mood.Alert, 8 + 16 * mood.Alert, 24 * mood.Stuck * mood.Sway(10) - 25 * step);
}

}

// Asleep it is a tree that has bowed its head.
const GuardianSpecies Treant{.Build = Build, .Pose = Pose, .Stride = 0.55f, .Reach = Bounds::FromCenter({0, 3.2f, 0.2f}, {7, 8, 6.6f}),
                             .Eyes = 0x9CF0C8, .DayEyes = 0x9CF0C8, .SleepBone = Head, .SleepPitch = 26, .Sink = 0.3f};

}
