/*
 * Builds two-legged creatures and an egg from fixed lists of simple shapes hung on a tree of
 * joints. For the bipeds the hips are the centre: legs and body hang from them, the neck from the
 * body, the head from the neck and the jaw from the head. Turns add up along such a chain, so
 * several joints carry an angle that cancels those above it. The build order follows the tree,
 * because each joint needs its parent's pointer, and the joints worth moving are returned in
 * `Parts`.
 */
#include <tuple>

#include "games/scp/anomalies/Beasts.h"
#include "games/scp/anomalies/ModelMaker.h"

namespace Zuvo::Games::Scp
{

// Legs and tail hang from the hips, while ribs, arms, neck and head hang from `Body`. Turning
// `Body` thus leans the front half alone, and moving `Hips` takes everything.
AllosaurModel::Parts AllosaurModel::Build(Object& parent)
{
    constexpr Paint Bone{0xCDBB97, 0.35f}, Old{0xA8916B, 0.3f}, Plaster{0xECEAE2, 0.2f}, Dark{0x120E0A, 0.6f}, Ember{0xFFB85A};
    ModelMaker make(parent, "Scp250");
    Parts p{};
    p.Root = make.Root;
    p.Hips =
        make.Joint(make.Root, "Hips", {0, 1.55, 0},
                   {{Bone, Zero, {0.42, 0.36, 0.5}, {}, 0.3f}, {Old, {0, -0.38, 0.12}, {0.14, 0.5, 0.12}, {-18, 0, 0}, -0.3f}});

    const PartList thigh{{Bone, {0, -0.38, 0}, {0.17, 0.74, 0.18}, {}, -0.3f},
                         {Bone, {0, -0.06, 0}, {0.22, 0.16, 0.24}},
                         {Old, {0, -0.78, 0.02}, {0.2, 0.13, 0.22}}};
    // `std::tie` lets the pair be stored straight into two existing fields. Both thighs share one
    // list, whose knob at y = -0.78 marks the knee where the shin is joined.
    std::tie(p.ThighL, p.ThighR) = make.Pair(p.Hips, "Thigh", {-0.24, -0.05, 0}, thigh, {-12, 0, 0});
    // Builds one lower leg and returns the shin's joint. The foot's joint is not handed out, so a
    // motion of the shin carries the foot rigidly along.
    const auto shin = [&](Object* thighJoint, Paint tibia)
    {
        Object* const joint =
            make.Joint(thighJoint, "Shin", {0, -0.78, 0}, {{tibia, {0, -0.33, 0}, {0.12, 0.66, 0.13}, {}, 0.25f}}, {34, 0, 0});
        PartList foot{{Bone, {0, -0.1, 0.03}, {0.13, 0.24, 0.13}, {}, -0.2f}};
        for (int toe = -1; toe <= 1; ++toe)
        {
            const float way = 16.0f * static_cast<float>(toe);
            foot.push_back({Old, {0.08f * static_cast<float>(toe), -0.2, 0.18}, {0.055, 0.06, 0.28}, {0, way, 0}});
            // The claw starts 0.13 from the toe's centre along its heading. The toe reaches 0.14,
            // so the two overlap a little and leave no gap.
            foot.push_back(Part::Spike(Dark, Vec3(0.08f * static_cast<float>(toe), -0.2f, 0.18f) + HeadingVector(way) * 0.13f,
                                       {0.05, 0.15, 0.05}, {105, way, 0}));
        }
        // The turns down the leg cancel: -12 + 34 - 22 = 0, so the foot lies level in the rest
        // pose. Changing the thigh or shin angle means changing this one.
        make.Joint(joint, "Foot", {0, -0.66, 0}, foot, {-22, 0, 0});
        return joint;
    };
    p.ShinL = shin(p.ThighL, Plaster);
    p.ShinR = shin(p.ThighR, Bone);

    PartList back;
    // Seven vertebrae 0.2 apart and 0.16 long leave a small gap between bones, and rise from y =
    // 0.12 to 0.24 toward the neck.
    for (int i = 0; i < 7; ++i)
    {
        const float along = static_cast<float>(i), z = 0.3f + 0.2f * along;
        back.push_back({i == 3 ? Plaster : Bone, {0, 0.12f + 0.02f * along, z}, {0.14, 0.16, 0.16}});
        back.push_back({Old, {0, 0.31f + 0.02f * along, z - 0.02f}, {0.05, 0.24, 0.07}, {-14, 0, 0}, 0.4f});
        // The first and last vertebrae carry no ribs, which leaves five pairs.
        if (i == 0 || i == 6)
            continue;
        // A rib is an arch: out from the spine, then down and in
        const float bow = std::sin(0.6f * along), height = 0.5f + 0.18f * bow;
        for (const float side : {-1.0f, 1.0f})
        {
            const Paint look = i == 4 && side > 0.0f ? Plaster : Bone;
            back.push_back({look, {0.15f * side, 0.09, z}, {0.2, 0.055, 0.06}, {0, 0, -18 * side}});
            // Centred 0.4 of the height below y = 0.07 and 0.8 of it long, so the top stays at
            // 0.07 however deep the rib is. The inward piece after it also moves down with
            // `height`, which keeps the arch joined.
            back.push_back({look, {0.27f * side, 0.07f - height * 0.4f, z}, {0.05, height * 0.8f, 0.065}, {0, 0, 4 * side}});
            back.push_back(
                {look, {0.2f * side, 0.02f - height * 0.88f, z + 0.02f}, {0.045, 0.22, 0.055}, {0, 0, -40 * side}, -0.4f});
        }
    }
    back.push_back({Old, {0, -0.55, 0.95}, {0.1, 0.06, 0.7}});
    p.Body = make.Joint(p.Hips, "Body", Zero, back);

    PartList arm{{Bone, {0, -0.15, 0}, {0.07, 0.3, 0.07}}, {Bone, {0, -0.32, 0.08}, {0.06, 0.22, 0.06}, {-40, 0, 0}}};
    for (int claw = -1; claw <= 1; ++claw)
        arm.push_back(Part::Spike(Dark, {0.03f * static_cast<float>(claw), -0.4, 0.14}, {0.035, 0.17, 0.035}, {125, 0, 0}));
    std::tie(p.ArmL, p.ArmR) = make.Pair(p.Body, "Arm", {-0.16, -0.05, 1.45}, arm, {-30, 0, 0});

    PartList neck;
    for (int i = 0; i < 4; ++i)
    {
        neck.push_back({Bone, {0, 0.1f + 0.16f * static_cast<float>(i), 0}, {0.13, 0.14, 0.15}});
        neck.push_back({Old, {0, 0.1f + 0.16f * static_cast<float>(i), -0.11}, {0.04, 0.07, 0.1}});
    }
    // The neck is built upright and then pitched 38 degrees forward at its joint. The head's joint
    // pitches back by the same amount, so the skull looks straight ahead; alter the two together.
    p.Neck = make.Joint(p.Body, "Neck", {0, 0.25, 1.65}, neck, {38, 0, 0});

    // Openings in the skull are solid dark boxes, not holes. The one at z = 0.52 is 0.285 wide
    // against 0.28 for the bone, just enough to show on both sides.
    PartList head{{Bone, {0, 0.16, 0.12}, {0.34, 0.34, 0.42}, {}, 0.2f},
                  {Bone, {0, 0.12, 0.5}, {0.28, 0.26, 0.46}, {4, 0, 0}, 0.25f},
                  {Old, {0, 0.06, 0.8}, {0.24, 0.2, 0.28}, {8, 0, 0}, 0.3f},
                  {Dark, {0, 0.14, 0.52}, {0.285, 0.11, 0.17}},
                  {Dark, {0, 0.14, 0.88}, {0.19, 0.05, 0.06}}};
    for (const float side : {-1.0f, 1.0f})
    {
        head.push_back({Dark, {0.158f * side, 0.18, 0.2}, {0.04, 0.14, 0.16}});
        head.push_back(Part::Ball(Ember, {0.172f * side, 0.18, 0.21}, {0.03, 0.05, 0.05}));    // something still looks out
        head.push_back({Old, {0.12f * side, 0.32, 0.3}, {0.06, 0.08, 0.3}, {14, 0, -14 * side}, 0.4f});
        for (int i = 0; i < 6; ++i)
            head.push_back(Part::Spike(Plaster, {0.11f * side, 0.0, 0.4f + 0.09f * static_cast<float>(i)},
                                       {0.04, i % 2 ? 0.13 : 0.1, 0.045}, {180, 0, 0}));
    }
    p.Head = make.Joint(p.Neck, "Head", {0, 0.72, 0}, head, {-38, 0, 0});

    PartList jaw{{Bone, {-0.11, -0.06, 0.4}, {0.06, 0.1, 0.84}},
                 {Bone, {0.11, -0.06, 0.4}, {0.06, 0.1, 0.84}},
                 {Old, {0, -0.06, 0.78}, {0.24, 0.1, 0.1}}};
    // With the jaw's offset of 0.02 these teeth begin at z = 0.44 in head space, between the upper
    // ones at 0.40 and 0.49. Both rows step by 0.09, so they mesh along their length.
    for (const float side : {-1.0f, 1.0f})
        for (int i = 0; i < 5; ++i)
            jaw.push_back(
                Part::Spike(Plaster, {0.105f * side, -0.02, 0.42f + 0.09f * static_cast<float>(i)}, {0.035, 0.1, 0.04}));
    p.Jaw = make.Joint(p.Head, "Jaw", {0, -0.08, 0.02}, jaw);

    // The tail starts from the hips, and each piece then becomes the parent of the next.
    Object* on = p.Hips;
    for (size_t k = 0; k < p.Tail.size(); ++k)
    {
        PartList tail;
        const float thick = 0.15f - 0.035f * static_cast<float>(k);
        for (int j = 0; j < 4; ++j)
        {
            // The last of four bones is at z = -0.61. The next piece begins at -0.68 with its
            // first bone 0.1 behind, at -0.78, so the spacing of 0.17 carries on across the joint.
            const float z = -0.1f - 0.17f * static_cast<float>(j);
            tail.push_back({k == 1 && j == 2 ? Plaster : Bone, {0, 0, z}, {thick, thick, 0.14}});
            tail.push_back({Old, {0, thick * 0.8f, z - 0.03f}, {0.03, thick * 0.8f, 0.05}, {-25, 0, 0}});
        }
        // The turns are relative to the piece before, so 4, -4 and -4 add up to 4, 0 and -4
        // against the hips, a slight arch. The names are numbered from `Tail0`.
        on = p.Tail[k] = make.Joint(on, "Tail" + std::to_string(k), k == 0 ? Vec3(0, 0.04f, -0.3f) : Vec3(0, 0, -0.68f), tail,
                                    {k == 0 ? 4.0f : -4.0f, 0, 0});
    }
    return p;
}

BreederModel::Parts BreederModel::Build(Object& parent)
{
    constexpr Paint Skin{0xE2B4A2, 0.4f}, Raw{0xC98476, 0.45f}, Shank{0xB98C6A, 0.3f}, Dark{0x0D0807, 0.8f}, Pale{0xE9E4D2};
    ModelMaker make(parent, "Scp3199");
    Parts p{};
    p.Root = make.Root;
    // A bare pivot with nothing to draw. The body and both thighs hang from it.
    p.Hips = make.Joint(make.Root, "Hips", {0, 1.18, 0});
    std::tie(p.ThighL, p.ThighR) =
        make.Pair(p.Hips, "Thigh", {-0.17, 0, 0}, {{Skin, {0, -0.27, 0}, {0.22, 0.62, 0.26}, {}, -0.45f}}, {-25, 0, 0});
    const auto shin = [&](Object* thigh)
    {
        Object* const joint =
            make.Joint(thigh, "Shin", {0, -0.58, 0},
                       {{Raw, Zero, {0.13, 0.12, 0.14}}, {Shank, {0, -0.33, 0}, {0.085, 0.66, 0.09}, {}, 0.25f}}, {50, 0, 0});
        PartList foot{{Shank, {0, -0.01, 0}, {0.1, 0.07, 0.1}},
                      Part::Spike(Dark, {0, -0.02, -0.04}, {0.05, 0.16, 0.05}, {-100, 0, 0})};
        for (int toe = -1; toe <= 1; ++toe)
        {
            const float way = 26.0f * static_cast<float>(toe);
            foot.push_back({Shank, Vec3(0, -0.02, 0) + HeadingVector(way) * 0.14f, {0.045, 0.045, 0.24}, {0, way, 0}});
            foot.push_back(
                Part::Spike(Dark, Vec3(0, -0.015, 0) + HeadingVector(way) * 0.25f, {0.045, 0.12, 0.045}, {104, way, 0}));
        }
        // Here too the leg's turns cancel: -25 + 50 - 25 = 0. The ankle rests at about 1.18 -
        // (0.58 + 0.66) * cos 25 = 0.056, and the toes reach 0.0425 below it, close to the root's
        // level. Leg lengths, angles and hip height hang together.
        make.Joint(joint, "Foot", {0, -0.66, 0}, foot, {-25, 0, 0});
        return joint;
    };
    p.ShinL = shin(p.ThighL);
    p.ShinR = shin(p.ThighR);
    PartList body{{Skin, {0, 0.2, 0}, {0.52, 0.5, 0.76}, {-8, 0, 0}, 0.25f},
                  {Skin, {0, 0.22, -0.38}, {0.38, 0.34, 0.28}, {12, 0, 0}, 0.2f},
                  {Raw, {0, 0.34, -0.55}, {0.15, 0.12, 0.16}, {30, 0, 0}, 0.5f},
                  {Skin, {0, 0.38, 0.32}, {0.42, 0.42, 0.28}, {14, 0, 0}, 0.3f},
                  {Raw, {0, 0.2, 0.47}, {0.12, 0.34, 0.07}, {-10, 0, 0}, 0.4f}};
    // Turned 45 degrees about x, these boxes stand on edge and make a row of knobs along the
    // spine.
    for (int i = 0; i < 5; ++i)
        body.push_back({Raw,
                        {0, 0.46f + 0.03f * static_cast<float>(i), -0.3f + 0.15f * static_cast<float>(i)},
                        {0.07, 0.07, 0.08},
                        {45, 0, 0}});
    p.Body = make.Joint(p.Hips, "Body", Zero, body);
    // The three fingers hang down and fan out in steps of 10 degrees around 182. As the list hangs
    // from the shoulder, turning the joint swings the whole wing.
    std::tie(p.WingL, p.WingR) = make.Pair(p.Body, "Wing", {-0.27, 0.44, 0.12},
                                           {{Skin, {0, -0.17, 0}, {0.07, 0.36, 0.17}, {}, 0.3f},
                                            Part::Spike(Raw, {0, -0.32, 0.05}, {0.04, 0.15, 0.04}, {172, 0, 0}),
                                            Part::Spike(Raw, {0, -0.32, 0}, {0.04, 0.18, 0.04}, {182, 0, 0}),
                                            Part::Spike(Raw, {0, -0.32, -0.05}, {0.04, 0.13, 0.04}, {192, 0, 0})});
    // The three neck sections overlap, and the top one ends at 0.72 + 0.14 = 0.86, where the head
    // is joined. The head's pitch of -12 undoes the 12 given here.
    p.Neck = make.Joint(p.Body, "Neck", {0, 0.52, 0.4},
                        {{Skin, {0, 0.12, 0}, {0.19, 0.3, 0.2}, {}, 0.3f},
                         {Skin, {0, 0.42, 0}, {0.125, 0.4, 0.13}, {}, 0.12f},
                         {Raw, {0, 0.72, 0}, {0.105, 0.28, 0.11}},
                         {Raw, {0, 0.3, 0.07}, {0.03, 0.3, 0.05}}},
                        {12, 0, 0});
    PartList head{{Skin, {0, 0.11, 0.01}, {0.2, 0.21, 0.24}, {}, 0.12f},
                  {Raw, {0, 0.05, 0.17}, {0.12, 0.06, 0.12}, {10, 0, 0}, 0.2f}};
    for (const float side : {-1.0f, 1.0f})
    {
        // Round, and never shut
        head.push_back(Part::Ball(Raw, {0.07f * side, 0.13, 0.1}, {0.096, 0.1, 0.06}));
        // Lid, eyeball and pupil end at z = 0.13, 0.141 and 0.146, so each shows in front of the
        // last.
        head.push_back(Part::Ball(Pale, {0.071f * side, 0.13, 0.116}, {0.076, 0.08, 0.05}));
        head.push_back(Part::Ball(Dark, {0.069f * side, 0.13, 0.139}, {0.024, 0.026, 0.014}));
    }
    p.Head = make.Joint(p.Neck, "Head", {0, 0.86, 0}, head, {-12, 0, 0});
    PartList jaw{{Raw, {0, -0.02, 0.06}, {0.14, 0.05, 0.2}, {}, -0.2f}, {Dark, {0, 0.006, 0.06}, {0.11, 0.015, 0.17}}};
    for (const float side : {-1.0f, 1.0f})
        for (int i = 0; i < 3; ++i)
            jaw.push_back(
                Part::Spike({0xF2EBDA, 0.4f}, {0.045f * side, 0.0, 0.06f + 0.04f * static_cast<float>(i)}, {0.016, 0.04, 0.016}));
    p.Jaw = make.Joint(p.Head, "Jaw", {0, 0.01, 0.04}, jaw);
    return p;
}

EggModel::Parts EggModel::Build(Object& parent)
{
    constexpr Paint Shell{0xE4CBB8, 0.55f}, Vein{0x8E4B47, 0.5f}, Wet{0x3A2C22, 0.95f}, Ice{0xBFE4F6, 0.98f}, Rime{0xE6F7FF};
    ModelMaker make(parent, "Egg");
    // The puddle hangs from the root and not from the shell, so it stays flat when the egg rocks.
    // It is lifted by 0.004 so as not to coincide with a floor at the root's level.
    make.Joint(make.Root, "Wet", {0, 0.004, 0},
               {Part::Disc(Wet, Zero, {0.8, 0.004, 0.7}), Part::Disc(Wet, {0.3, 0, 0.26}, {0.3, 0.004, 0.24})});
    PartList egg{{Shell, Zero, {0.5, 0.7, 0.5}, {}, 0.0f, Platform::MeshOf(Platform::Shape::Sphere)}};
    for (int i = 0; i < 4; ++i)
    {
        const float way = 20.0f + 90.0f * static_cast<float>(i), height = i % 2 ? -0.06f : 0.04f;
        egg.push_back({Vein, HeadingVector(way) * 0.238f + Up * height, {0.018, 0.32, 0.022}, {0, way, i % 2 ? -10 : 14}});
        // Each vein gets a shorter branch 9 degrees further round and 0.08 higher, leaning the
        // opposite way: -42 against 14, or 38 against -10.
        egg.push_back(
            {Vein, HeadingVector(way + 9.0f) * 0.232f + Up * (height + 0.08f), {0.014, 0.16, 0.018}, {0, way, i % 2 ? 38 : -42}});
    }
    // Raised by half the egg's height of 0.7, so that it stands on the root's level.
    Object* const body = make.Joint(make.Root, "Shell", {0, 0.35, 0}, egg);
    // The ice is a second sphere 0.06 larger across than the shell on each axis, a coat 0.03
    // thick.
    PartList frost{{Ice, Zero, {0.56, 0.76, 0.56}, {}, 0.0f, Platform::MeshOf(Platform::Shape::Sphere)}};
    for (int i = 0; i < 7; ++i)
    {
        // Spikes come in rings of three, 120 degrees apart, with each ring 17 degrees further
        // round and 0.12 lower. The seventh, i = 6, starts a third ring alone at 34 degrees past
        // two full turns.
        const float way = 120.0f * static_cast<float>(i) + 17.0f * static_cast<float>(i / 3);
        frost.push_back(Part::Spike(Rime, HeadingVector(way) * 0.24f + Up * (0.14f - 0.12f * static_cast<float>(i / 3)),
                                    {0.06, 0.13, 0.06}, {62, way, 0}));
    }
    // As a child of the shell, the frost follows it when it moves. It starts hidden and is shown
    // by activating `Frost`.
    Object* const cold = make.Joint(body, "Frost", Zero, frost);
    cold->SetActive(false);
    // Filled by position in the order `Root`, `Shell`, `Frost`; the puddle is left out, as nothing
    // hands it to motions.
    return {make.Root, body, cold};
}

}
