/*
 * Builds a floating butler with a ghostly tail in place of legs, a tray on his right arm and a
 * napkin over his left. Build adds the bones, shapes the body from the bottom up, and calls Face
 * and Tray to fill in details; Tray relies on the bone that is current when it is called. Pose
 * lets him hover and lean, with much livelier movement in the free arm than in the one with the
 * tray.
 */
#include "games/quillnap/creatures/GuardianSpecies.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

// Matches the order of the AddBone calls in Build. CoatTails hangs from Body and not from Chest,
// so turns of the chest leave it alone.
enum { Body = 1, Chest, Head, ArmL, ArmR, CoatTails };
constexpr uint32_t Coat = 0x2A2440, Black = 0x14121A, Linen = 0xF2F2F8, Brass = 0xC9A85A, Pale = 0xDDE6F4;
constexpr int Ghost = PaletteMesh::Ghost, Glow = PaletteMesh::Glow;

void Face(RigBuilder& b)
{
    b.On(Head).Ball({0, 2.77f, 0.03f}, {0.56f, 0.62f, 0.52f}, Pale);
    b.Ball({0, 2.92f, -0.07f}, {0.59f, 0.42f, 0.48f}, Black);
    b.Ball({0.1f, 3.02f, 0.16f}, {0.34f, 0.14f, 0.2f}, Euler(0, 0, -14), Black);
    b.Ball({0, 2.72f, 0.27f}, {0.09f, 0.16f, 0.14f}, Pale);
    for (const float s : Sides)
    {
        b.On(b.AddEye(Head, {0.11f * s, 2.81f, 0.25f})).Pupil({0.11f * s, 2.81f, 0.25f}, {0.1f, 0.12f, 0.05f});
        // The pupil has just made the eye's bone current. Without going back to Head, brow and
        // moustache would roll with the eye.
        b.On(Head);
        b.Box({0.11f * s, 2.9f, 0.26f}, {0.13f, 0.03f, 0.04f}, Euler(0, 0, 14 * s), Black);
        b.Ball({0.09f * s, 2.64f, 0.27f}, {0.19f, 0.055f, 0.06f}, Euler(0, 0, -12 * s), Black);
        b.Ball({0.18f * s, 2.67f, 0.26f}, {0.045f, 0.1f, 0.05f}, Euler(0, 0, -24 * s), Black);
    }
    for (int i = 0; i < 8; ++i)    // the monocle's rim
    {
        // Eight bars at steps of 45 degrees form an octagon around the right eye. At a radius of
        // 0.095 a side needs about 0.079, so bars of 0.085 overlap a little and leave no gaps.
        const Quat turn = Euler(0, 0, 45 * i);
        b.Box(Vec3(0.105f, 2.81f, 0.29f) + turn * Vec3(0, 0.095f, 0), {0.085f, 0.02f, 0.02f}, turn, Brass);
    }
    b.Box({0.19f, 2.66f, 0.25f}, {0.014f, 0.24f, 0.014f}, Euler(0, 0, -10), Brass);
}

// Picks no bone of its own: Build calls it while the right arm is current, so the tray and all
// that stands on it follow that arm. The right hand reaches up to 1.96 + 0.085 = 2.045, and the
// tray's underside at 2.04 rests on it; move one and the other has to follow.
void Tray(RigBuilder& b)
{
    b.Prism({0.55f, 2.04f, 0.55f}, 0.38f, 0.42f, 0.035f, 14, 0xC8CCD6);
    b.Prism({0.68f, 2.07f, 0.66f}, 0.07f, 0.1f, 0.11f, 8, Linen);
    b.Box({0.8f, 2.13f, 0.66f}, {0.06f, 0.07f, 0.02f}, Linen);
    b.Prism({0.4f, 2.07f, 0.5f}, 0.045f, 0.04f, 0.2f, 8, 0xF2E8D0);
    EggModels::Gem(b, {0.4f, 2.36f, 0.5f}, 0.15f, 0xFFD36E, Glow);
}

float Build(RigBuilder& b)
{
    b.AddBone("Body", 0, {0, 1.4f, 0});
    b.AddBone("Chest", Body, {0, 1.95f, 0});
    b.AddBone("Head", Chest, {0, 2.55f, 0.03f});
    b.AddBone("ArmL", Chest, {-0.42f, 2.3f, 0});
    b.AddBone("ArmR", Chest, {0.42f, 2.3f, 0});
    b.AddBone("CoatTails", Body, {0, 1.5f, -0.18f});

    // A ghost's tail instead of legs
    b.On(Body).Prism({0, 0.72f, -0.02f}, 0.24f, 0.34f, 0.7f, 10, 0x8A8AB4, Ghost);
    // Narrows from 0.24 at the top to 0.06 at the tip. Its top, near 0.36 + 0.38 = 0.74, meets the
    // lower end of the piece above, which has the same radius.
    b.Prism({0, 0.36f, -0.1f}, 0.06f, 0.24f, 0.38f, 10, Euler(10, 0, 0), 0x9C9CC8, Ghost);
    b.Prism({0, 1.2f, 0}, 0.46f, 0.36f, 0.45f, 10, Coat);
    b.On(CoatTails);
    for (const float s : Sides)
        b.Box({0.15f * s, 1.05f, -0.34f}, {0.24f, 0.95f, 0.06f}, Euler(12, 0, 6 * s), Coat);

    b.On(Chest).Ball({0, 2.0f, 0}, {0.86f, 0.98f, 0.54f}, Coat);
    b.Ball({0, 2.04f, 0.1f}, {0.38f, 0.8f, 0.4f}, Linen);
    for (int i = 0; i < 3; ++i)
        b.Ball({0, 1.86f + 0.13f * i, 0.29f}, {0.05f, 0.05f, 0.03f}, Black);
    for (const float s : Sides)
    {
        b.Box({0.2f * s, 2.12f, 0.25f}, {0.14f, 0.5f, 0.05f}, Euler(0, 18 * s, -10 * s), 0x4A4268);
        // Each half of the bow tie is thin at the middle and widens outward; the ball after the
        // loop covers the place where they meet.
        b.Prism({0, 2.36f, 0.27f}, 0.02f, 0.08f, 0.16f, 4, Euler(0, 0, -90 * s), 0x8A2E4A);
    }
    b.Ball({0, 2.36f, 0.28f}, Vec3(0.075f), 0x8A2E4A);
    b.Prism({0, 2.34f, 0.02f}, 0.17f, 0.15f, 0.2f, 10, Linen);
    Face(b);

    for (const float s : Sides)
    {
        // Shoulders and elbows are mirrored but the hands are not: the left one hangs low for the
        // napkin, and the right one is raised forward to carry the tray.
        const Vec3 shoulder(0.42f * s, 2.3f, 0), elbow(0.6f * s, 1.85f, 0.12f),
            hand = s < 0 ? Vec3(-0.52f, 1.55f, 0.3f) : Vec3(0.55f, 1.96f, 0.5f);
        b.On(s < 0 ? ArmL : ArmR).Ball(shoulder, Vec3(0.26f), Coat);
        // Upper and lower arm share one bone, so the elbow keeps this bend in each pose.
        EggModels::Stick(b, shoulder, elbow, 0.19f, Coat);
        EggModels::Stick(b, elbow, hand, 0.17f, Coat);
        b.Ball(hand, {0.2f, 0.17f, 0.22f}, 0xF8F8FF);
        if (s > 0)
            Tray(b);
        else
            for (const float side : Sides)    // a napkin over his arm
                b.Box({-0.57f + 0.11f * side, 1.54f, 0.2f}, {0.04f, 0.42f, 0.24f}, Euler(0, 0, 6 * side), Linen);
    }
    return 2.9f;
}

void Pose(Creature& body, const GuardianMood& mood)
{
    // Rush needs both a chase and actual movement, so he doesn't lean forward while standing
    // still; calm fades out the idle swaying as the chase takes over.
    const float rush = mood.Chase * mood.Moving, calm = 1 - mood.Chase;
    // At rest he floats around 0.35, and the sway moves him by 0.08 if it stays within -1 and 1.
    // Being stuck at 1 scales the whole height to 40 percent, so 0.35 becomes 0.14.
    body.Hold((1 - 0.6f * mood.Stuck) * (0.3f * mood.Alert + 0.08f * mood.Sway(1.9f) + 0.35f), 18 * rush - 8 * mood.Alert, 0,
              2.5f * mood.Sway(1.1f) + mood.Wiggle);
    body.Turn(Chest, 5 * mood.Chase - 6 * mood.Alert, calm * 4 * mood.Sway(0.8f));
    body.Turn(Head, -8 * mood.Alert - 10 * mood.Chase, calm * 10 * mood.Sway(0.45f), calm * 6 * mood.Sway(0.7f));
    body.Turn(ArmL, 5 * mood.Sway(1) - 70 * rush - 110 * mood.Alert + 25 * mood.Stuck * mood.Sway(12), 0, -16 * mood.Alert - 6);
    // Unlike the left arm, this one has no shaking when stuck and only 8 degrees for an alert,
    // where the left arm turns by 110.
    body.Turn(ArmR, 8 * mood.Alert - 18 * rush + 2 * mood.Sway(1.3f));    // never spills a drop
    body.Turn(CoatTails, 22 * mood.Moving + 10 * mood.Chase + 6 * mood.Sway(2.2f) + 8 * mood.Stuck * mood.Sway(13), 0, 5 * mood.Sway(1.4f));
}

}

// Stride is left at its default, as there are no legs to step with.
const GuardianSpecies PhantomButler{.Build = Build, .Pose = Pose, .Reach = Bounds::FromCenter({0, 1.8f, 0}, {3.4f, 4.2f, 3}),
                                    .Eyes = 0xBFE4FF,
                                    .SleepBone = Head, .SleepPitch = 24};

}
