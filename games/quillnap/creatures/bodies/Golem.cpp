/*
 * Models the golem from boxes and balls on the shared upright skeleton and moves it by mood. Build
 * sets up the bones first, because the limbs, torso and head are then hung on bones picked by
 * their Giant numbers. A bone picked with On stays current for the shapes after it, so the order
 * of the calls decides what moves with what. Pose turns the same bones, and the species record at
 * the end hands on both functions with the golem's settings.
 */
#include "games/quillnap/creatures/bodies/Limbs.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

using namespace Giant;
constexpr uint32_t Stone = 0x8C8B80, Grey = 0x76756B, Dark = 0x5A5A52, Moss = 0x5E8A3A, Fern = 0x7FA84A, Rune = 0x7FE0C8;
constexpr int Glow = PaletteMesh::Glow;

void Limbs(RigBuilder& b)
{
    for (const float s : Sides)
    {
        // The same 0.74 as the leg joint that Build passes to AddBones; change both together or
        // the leg turns about a point beside its mesh.
        const float x = 0.74f * s;
        // The two phases lie half a cycle apart, so one foot lifts while the other stands.
        const auto leg = b.AddLeg({.Upper = s < 0 ? LegL : LegR, .Knee = {x, 1.18f, 0}, .Ankle = {x, 0.3f, 0},
                                   .Phase = s < 0 ? 0 : Pi, .Reach = 1.05f, .Lift = 0.6f});
        b.On(leg.Upper).Box({x, 1.74f, 0}, {0.95f, 1.3f, 1}, Grey);
        b.On(leg.Lower).Box({x, 0.86f, 0.03f}, {1.04f, 0.72f, 1.08f}, Stone);
        b.Ball({x, 0.38f, 0}, {0.7f, 0.6f, 0.7f}, Grey);
        b.Box({x, 1.14f, 0.5f}, {0.78f, 0.4f, 0.24f}, Euler(-10, 0, 0), Dark);
        b.Box({1.27f * s, 0.86f, 0.1f}, {0.08f, 0.46f, 0.08f}, Euler(0, 0, 12 * s), Rune, Glow);
        b.Box({x, 1.36f, 0.46f}, {0.62f, 0.1f, 0.3f}, Moss);
        // The foot is 0.32 high and centred at 0.16, so its sole lies at height 0; the toes, 0.24
        // high around 0.12, end there too.
        b.On(leg.Foot).Box({0.75f * s, 0.16f, 0.2f}, {1.2f, 0.32f, 1.55f}, Dark);
        b.Box({0.75f * s, 0.38f, 0.02f}, {0.96f, 0.2f, 1.0f}, Stone);
        for (int j = -1; j <= 1; ++j)
            b.Box({0.75f * s + 0.38f * j, 0.12f, 1.0f}, {0.3f, 0.24f, 0.26f}, Grey);
    }
    for (const float s : Sides)
    {
        // The arm has one bone, so the boxes down to the knuckles swing from the shoulder as one
        // stiff piece.
        b.On(s < 0 ? ArmL : ArmR).Box({1.75f * s, 3.35f, 0}, {0.8f, 1.4f, 0.85f}, Stone);
        b.Box({1.82f * s, 2.1f, 0.08f}, {1.06f, 1.3f, 1.06f}, Grey);
        b.Box({1.85f * s, 1.15f, 0.14f}, {1.25f, 0.85f, 1.2f}, Dark);
        for (int j = -1; j <= 1; ++j)    // knuckles
            b.Box({1.85f * s + 0.4f * j, 0.95f, 0.78f}, {0.32f, 0.42f, 0.2f}, Grey);
        b.Box({2.36f * s, 2.15f, 0.1f}, {0.08f, 0.7f, 0.08f}, Euler(0, 0, -15 * s), Rune, Glow);
        b.Box({1.82f * s, 2.78f, 0.1f}, {1.12f, 0.14f, 1.1f}, Moss);
    }
}

float Build(RigBuilder& b)
{
    // The last two joints are for the right arm and leg; AddBones mirrors them for the left. This
    // must come before Limbs, which already refers to the leg and arm bones.
    AddBones(b, {{0, 2.35f, 0}, {0, 2.9f, 0}, {0, 4.3f, 0.35f}, {1.62f, 4.05f, 0}, {0.74f, 2.25f, 0}});
    Limbs(b);

    b.On(Hips).Box({0, 2.45f, 0}, {2, 0.75f, 1.2f}, Grey);
    b.On(Chest).Box({0, 3.55f, 0}, {2.9f, 1.8f, 1.6f}, Stone);
    b.Box({0, 2.75f, 0}, {2.2f, 0.4f, 1.35f}, Dark);
    b.Box({0, 3.5f, 0.82f}, {2.2f, 1.3f, 0.14f}, Grey);
    // Three diamonds lie on top of each other, each smaller and 0.04 further forward than the one
    // before. The grey one covers the middle of the first, which leaves a glowing ring around a
    // glowing core.
    b.Box({0, 3.55f, 0.9f}, {0.66f, 0.66f, 0.08f}, Euler(0, 0, 45), Rune, Glow);
    b.Box({0, 3.55f, 0.94f}, {0.4f, 0.4f, 0.08f}, Euler(0, 0, 45), Grey);
    b.Box({0, 3.55f, 0.98f}, {0.16f, 0.16f, 0.08f}, Euler(0, 0, 45), Rune, Glow);
    for (const float s : Sides)    // runes run from its heart to its shoulders
    {
        b.Box({0.62f * s, 3.82f, 0.9f}, {0.08f, 0.62f, 0.06f}, Euler(0, 0, -52 * s), Rune, Glow);
        b.Box({0.58f * s, 3.24f, 0.9f}, {0.08f, 0.42f, 0.06f}, Euler(0, 0, 40 * s), Rune, Glow);

        b.Ball({1.45f * s, 4.3f, 0}, {1.35f, 1.1f, 1.35f}, Grey);
        b.Ball({1.45f * s, 4.6f, 0}, {1.16f, 0.62f, 1.14f}, Moss);
        // Blades of grass get shorter toward the outside: 0.56, 0.46 and 0.36 high at 1.2, 1.45
        // and 1.7 from the middle.
        for (int j = 0; j < 3; ++j)
            b.Box({s * (1.2f + 0.25f * j), 4.36f, 0.6f - 0.03f * j}, {0.14f, 0.56f - 0.1f * j, 0.06f}, Fern);
    }
    b.Box({0, 4.48f, -0.1f}, {1.7f, 0.12f, 1.3f}, Moss);
    b.Box({0, 4, -0.82f}, {1.7f, 0.95f, 0.12f}, Moss);
    b.Box({-0.4f, 3.4f, -0.83f}, {0.16f, 0.6f, 0.08f}, Fern);

    b.On(Head).Box({0, 4.66f, 0.55f}, {1.2f, 0.95f, 1.05f}, Stone);
    b.Box({0, 4.34f, 0.72f}, {1.0f, 0.3f, 0.9f}, Grey);
    b.Box({0, 4.99f, 1.02f}, {1.3f, 0.22f, 0.34f}, Dark);
    b.Box({0, 5.17f, 0.5f}, {1.08f, 0.14f, 0.96f}, Moss);
    b.Box({0.25f, 5.3f, 0.45f}, {0.06f, 0.24f, 0.06f}, Fern);
    b.Ball({0.38f, 5.44f, 0.45f}, {0.28f, 0.06f, 0.17f}, Euler(0, 0, 24), Fern);
    b.Ball({0.12f, 5.41f, 0.45f}, {0.26f, 0.06f, 0.16f}, Euler(0, 0, -24), Fern);
    for (const float s : Sides)
    {
        // Head has to be picked again on each pass, because the next line leaves the eye's own
        // bone current and the second socket would otherwise move with the first eye.
        b.On(Head).Box({0.29f * s, 4.73f, 1.06f}, {0.44f, 0.32f, 0.06f}, 0x34342E);
        b.On(b.AddEye(Head, {0.29f * s, 4.73f, 1.1f})).Pupil({0.29f * s, 4.73f, 1.1f}, {0.28f, 0.2f, 0.06f});
    }
    b.On(Head).Box({0, 4.36f, 1.18f}, {0.6f, 0.09f, 0.06f}, 0x34342E);
    return 5.25f;
}

void Pose(Creature& body, const GuardianMood& mood)
{
    // Keeps the sign of Beat, so body, chest and arms swing to both sides. The lift below uses
    // Beat squared instead and rises for either sign: at Moving 1, a Beat of 0.5 or -0.5 gives
    // 0.26 * 0.25 = 0.065.
    const float step = mood.Moving * mood.Beat;
    body.Hold(0.26f * mood.Moving * mood.Beat * mood.Beat, 7 * mood.Chase - 5 * mood.Alert, 0, 4.5f * step + mood.Wiggle);
    body.Turn(Chest, 9 * mood.Chase - 4 * mood.Alert + 12 * mood.Sleep, -7 * step);
    body.Turn(Head, 6 * mood.Chase - 16 * mood.Alert + 3 * mood.Sway(0.7f), (1 - mood.Chase) * 6 * mood.Sway(0.45f));
    // The last argument reaches the two arms with opposite signs: a step of 1 turns the left arm
    // by -21 degrees and the right one by 21.
    PoseArms(body, -28 * mood.Chase - 150 * mood.Alert - 36 * mood.Sleep, 6 + 14 * mood.Alert, 22 * mood.Stuck * mood.Sway(11) - 21 * step);
}

}

// The eye colours repeat the value of Rune, so a new rune colour has to be entered here as well.
const GuardianSpecies Golem{.Build = Build, .Pose = Pose, .Stride = 0.8f, .Reach = Bounds::FromCenter({0, 3.4f, 0.2f}, {7.5f, 9, 7}),
                            .Eyes = 0x7FE0C8, .DayEyes = 0x7FE0C8, .SleepBone = Head, .SleepPitch = 24, .Sink = 0.54f,
                                .Spread = {0.25f, 0, 0.2f}};

}
