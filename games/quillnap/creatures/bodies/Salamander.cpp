/*
 * Builds a low, sprawling salamander with glowing embers and animates it as a wave that runs from
 * the body down the tail. The legs follow the shared Corners table and trot in diagonal pairs. The
 * tail is a chain of three bones, so a turn of one carries those behind it, and Pose counts on
 * that for both the walking wave and the curl in sleep. The embers are set on the back by solving
 * the shape of the body, which ties them to its size.
 */
#include "games/quillnap/creatures/bodies/Limbs.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

// The legs must keep the order of Corners for LegFL + i to hold, and the tail bones must follow
// one another for Tail1 + i in Pose.
enum { Body = 1, Head, LegFL, LegFR, LegBL, LegBR, Tail1, Tail2, Tail3 };

float Build(RigBuilder& b)
{
    b.AddBone("Body", 0, {0, 0.9f, 0});
    b.AddBone("Head", Body, {0, 1, 1.3f});
    for (const Corner& leg : Corners)
        b.AddBone(leg.Name, 0, {0.5f * leg.Side, 0.82f, 0.8f * leg.Way});
    b.AddBone("Tail1", Body, {0, 0.9f, -1.35f});
    b.AddBone("Tail2", Tail1, {0, 0.85f, -2.3f});
    b.AddBone("Tail3", Tail2, {0, 0.75f, -3.2f});

    constexpr uint32_t Skin = 0x3A2420, Limb = 0x4A2C24, Belly = 0x6A3A28, Flame = 0xE85A28, Ember = 0xFF7A2F;
    for (int i = 0; i < 4; ++i)
    {
        const float s = Corners[i].Side, z = 0.8f * Corners[i].Way;
        // The knee stands out to the side and above the hip, at 0.92 against 0.82, and KneeGoes
        // points up, so the legs bend like a lizard's and not under the body.
        const Vec3 hip(0.5f * s, 0.82f, z), knee(1.15f * s, 0.92f, z - 0.05f), ankle(1.25f * s, 0.1f, z + 0.05f);
        const auto leg = b.AddLeg({.Upper = LegFL + i, .Knee = knee, .Ankle = ankle, .KneeGoes = Up, .Phase = Corners[i].Trot,
                                   .Reach = 0.55f, .Lift = 0.25f});
        b.On(leg.Upper).Ball((hip + knee) * 0.5f, {0.92f, 0.42f, 0.46f}, Limb);
        b.On(leg.Lower).Ball((knee + ankle) * 0.5f, {0.36f, 1.0f, 0.38f}, Limb);
        b.On(leg.Foot).Ball(ankle + Vec3(0.02f * s, -0.02f, 0.08f), {0.42f, 0.18f, 0.46f}, Limb);
        for (int j = -1; j <= 1; ++j)
            b.Ball(ankle + Vec3(0.15f * j, -0.03f, 0.32f), {0.14f, 0.14f, 0.24f}, Flame);
    }

    b.On(Body).Ball({0, 0.95f, 0}, {1.4f, 0.95f, 3.0f}, Skin);
    b.Ball({0, 0.76f, 0}, {1.16f, 0.66f, 2.6f}, Belly);
    // The crest follows the back, highest between the third and fourth spike. The third spike is
    // the longest with 0.46, and the last has 0.37.
    for (int i = 0; i < 6; ++i)
        b.Prism({0, 1.32f - 0.035f * std::abs(i - 2.5f), 0.95f - 0.4f * i}, 0.17f, 0.01f, 0.46f - 0.03f * std::abs(i - 2), 4,
                Euler(-24, 0, 0), Flame);
    for (int i = 0; i < 8; ++i)    // embers on its back
    {
        // Odd embers go to the right and even ones to the left, at distances of 0.3, 0.4 and 0.5
        // in turn, so that they don't form straight rows.
        const float r = 0.3f + 0.1f * (i % 3), x = i % 2 ? r : -r, z = 0.9f - 0.25f * i;
        // Finds the height of the body's surface at x and z. The body is centred at 0.95 with half
        // sizes 0.7, 0.475 and 1.5, hence the squares 0.49 and 2.25; resizing it means changing
        // these too. For the first ember, x -0.3 and z 0.9 leave about 0.456 under the root, which
        // gives a height of 1.27. The zero keeps the root valid for points beyond the body's
        // outline.
        const float top = 0.95f + 0.475f * std::sqrt(std::max(0.0f, 1 - x * x / 0.49f - z * z / 2.25f));
        b.Ball({x, top, z}, {0.2f, 0.1f, 0.2f}, Euler(0, 0, -50 * x), Ember, PaletteMesh::Glow);
    }

    b.On(Head).Ball({0, 1.0f, 1.72f}, {1.2f, 0.78f, 1.3f}, Skin);
    b.Ball({0, 0.95f, 2.12f}, {0.94f, 0.52f, 0.7f}, Skin);
    b.Ball({0, 0.86f, 2.1f}, {0.86f, 0.16f, 0.74f}, 0xFFB04A, PaletteMesh::Glow);    // fire behind its lips
    b.Ball({0, 0.74f, 2.02f}, {0.86f, 0.26f, 0.8f}, Belly);
    for (const float s : Sides)
    {
        for (int j = 0; j < 3; ++j)    // gills
        {
            // The gills fan out at 20, 44 and 68 degrees. The bar and its glowing tip are offset
            // through the same turn, so both stay on one line from the gill's root.
            const Quat turn = Euler(0, 20 * s, s * (20 + 24 * j));
            const Vec3 at(0.52f * s, 1.08f + 0.1f * j, 1.5f - 0.1f * j);
            b.Box(at + turn * Vec3(0.26f * s, 0, 0), {0.56f, 0.08f, 0.2f}, turn, Flame);
            b.Ball(at + turn * Vec3(0.56f * s, 0, 0), Vec3(0.17f), Ember, PaletteMesh::Glow);
        }
        b.Ball({0.34f * s, 1.26f, 2.02f}, {0.36f, 0.36f, 0.34f}, Limb);
        b.Box({0.13f * s, 1.06f, 2.44f}, {0.07f, 0.05f, 0.06f}, Ember, PaletteMesh::Glow);
    }
    Face(b, Head, {0.35f, 1.3f, 2.15f}, 0.25f, Skin);

    constexpr struct
    {
        int Bone;
        Vec3 At, Size;
    } Tail[] = {{Tail1, {0, 0.9f, -1.75f}, {0.92f, 0.7f, 1.5f}}, {Tail2, {0, 0.82f, -2.7f}, {0.64f, 0.52f, 1.4f}},
                {Tail3, {0, 0.75f, -3.55f}, {0.42f, 0.36f, 1.3f}}};
    for (const auto& part : Tail)
    {
        b.On(part.Bone).Ball(part.At, part.Size, Skin);
        // At 0.42 of the full height the spike starts just inside the skin, whose top is at 0.5,
        // so no gap shows beneath it.
        b.Prism(part.At + Vec3(0, part.Size.y * 0.42f, 0), 0.12f, 0.01f, 0.3f, 4, Euler(-24, 0, 0), Flame);
    }
    // Tail3 is still current from the last pass of the loop, so the flame follows the tip of the
    // tail.
    b.Ball({0, 0.76f, -4.15f}, {0.34f, 0.36f, 0.6f}, Ember, PaletteMesh::Glow);
    b.Ball({0, 0.84f, -4.3f}, {0.2f, 0.24f, 0.5f}, Euler(25, 0, 0), 0xFFC85A, PaletteMesh::Glow);
    return 1.7f;
}

void Pose(Creature& body, const GuardianMood& mood)
{
    body.Hold(0, 0, 7 * mood.Moving * mood.Beat, mood.Wiggle);
    body.Turn(Head, 6 * mood.Chase - 22 * mood.Alert, -8 * mood.Moving * mood.Beat);
    const float sway = 6 * mood.Sway(1.2f);
    // Each bone lags 0.8 behind the one before and swings wider, by 12, 16 and 20 degrees, which
    // sends a growing wave down the tail. In sleep the 22 degrees add up along the chain to 66 at
    // the tip and curl the tail to one side.
    for (int i = 0; i < 3; ++i)
        body.Turn(Tail1 + i, 0, sway - (12 + 4 * i) * mood.Moving * std::sin(mood.Gait - 0.8f * i) + 22 * mood.Sleep);
}

}

const GuardianSpecies Salamander{.Build = Build, .Pose = Pose, .Scale = 1.25f, .Stride = 1.4f,
                                 .Reach = Bounds::FromCenter({0, 1.6f, 0}, {7, 4.5f, 10}),
                                 .Eyes = 0xFFE066, .SleepBone = Head, .SleepPitch = 9, .Sink = 0.4f};

}
