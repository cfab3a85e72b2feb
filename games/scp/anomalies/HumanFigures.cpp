/*
 * Assembles upright figures from tables of coloured boxes, cones and discs. Each `Build` lets a
 * `ModelMaker` create the root below the parent, then adds joints from the hips or robe outward,
 * parents first, since a joint needs the object it hangs on. Positions in a table are relative to
 * their joint, so turning a joint carries its parts and all joints below it. Meshes are shared
 * between figures of one model, so the tables and the order of joints must be the same on every
 * call; what differs between two figures belongs on the joints that are handed back.
 */
#include <tuple>

#include "games/scp/anomalies/Figures.h"
#include "games/scp/anomalies/ModelMaker.h"

namespace Zuvo::Games::Scp
{

namespace
{

/// A leg with a knee: `length` from hip to sole.
void AddLegs(ModelMaker& make, Humanoid& figure, Object* on, const Vec3& hip, float length, float thickness, Paint look,
             Paint foot)
{
    // The knee is halfway down. Callers put the hip at a height equal to `length`, which brings
    // the soles to the floor.
    const float half = length * 0.5f;
    // The thigh is 1.04 halves long around its middle, so it passes both hip and knee by 0.02 of a
    // half and no gap opens there.
    std::tie(figure.LegL, figure.LegR) = make.Pair(
        on, "Leg", hip, {{look, {0, -half * 0.5f, 0}, {thickness * 1.25f, half * 1.04f, thickness * 1.3f}, {}, -0.25f}});
    // The foot's box is 0.08 high and centred 0.04 above the end, so its underside is exactly one
    // half below the knee. It is shifted toward +z, where the toes point.
    const PartList shin{{look, {0, -half * 0.48f, 0}, {thickness, half * 0.98f, thickness * 1.05f}, {}, -0.3f},
                        {foot, {0, -half + 0.04f, thickness * 0.6f}, {thickness * 1.05f, 0.08f, thickness * 2.3f}, {}, 0.25f}};
    // The shins hang on different legs, so `Pair` can't make them. One table does for both, as
    // nothing in it is off centre or turned.
    figure.ShinL = make.Joint(figure.LegL, "ShinL", {0, -half, 0}, shin);
    figure.ShinR = make.Joint(figure.LegR, "ShinR", {0, -half, 0}, shin);
}

}

ShyGuyModel::Parts ShyGuyModel::Build(Object& parent)
{
    // A paint without a smoothness glows, as `Glint` does; `Dark` names 0.0 to set a smoothness of
    // its own.
    constexpr Paint Skin{0xDAD3CA, 0.12f}, Pale{0xB9B0A6, 0.08f}, Dark{0x0A0909, 0.0f}, Glint{0xF4F1E6};
    ModelMaker make(parent, "ShyGuy", true);
    Parts p{};
    p.Root = make.Root;
    AddLegs(make, p, make.Root, {-0.1, 1.15, 0}, 1.15f, 0.085f, Pale, Skin);

    PartList torso{{Pale, {0, 0.05, 0}, {0.27, 0.14, 0.16}, {}, -0.2f},
                   {Skin, {0, 0.27, 0}, {0.2, 0.36, 0.13}, {}, -0.15f},
                   {Skin, {0, 0.6, 0}, {0.34, 0.4, 0.18}, {}, -0.35f},
                   {Skin, {0, 0.81, 0}, {0.5, 0.08, 0.13}},
                   {Skin, {0, 0.93, 0.03}, {0.07, 0.2, 0.08}, {14, 0, 0}}};
    // Ribs, 0.085 apart. They widen from 0.2 to 0.305 because the chest behind them tapers toward
    // the waist, and they stand out from its front.
    for (int i = 0; i < 4; ++i)
        torso.push_back(
            {Pale, {0, 0.44f + 0.085f * static_cast<float>(i), 0.08}, {0.2f + 0.035f * static_cast<float>(i), 0.03, 0.03}});
    p.Body = make.Joint(make.Root, "Body", {0, 1.15, 0}, torso);

    // The upper arm ends at −0.64 and the elbow is at −0.62, so the two boxes overlap. From a
    // shoulder 1.95 above the floor the fingers, which end 1.63 lower, reach down to about 0.32,
    // below the knees.
    std::tie(p.ArmL, p.ArmR) = make.Pair(p.Body, "Arm", {-0.24, 0.8, 0}, {{Skin, {0, -0.31, 0}, {0.075, 0.66, 0.08}, {}, -0.3f}});
    PartList fore{{Skin, {0, -0.31, 0}, {0.06, 0.64, 0.065}, {}, -0.25f}, {Pale, {0, -0.68, 0.01}, {0.05, 0.16, 0.11}}};
    AddFingers(fore, Pale, {0, -0.75, 0.01}, 4, 0.032f, {0.022, 0.26, 0.024});
    p.ForeL = make.Joint(p.ArmL, "ForeL", {0, -0.62, 0}, fore);
    p.ForeR = make.Joint(p.ArmR, "ForeR", {0, -0.62, 0}, fore);

    // Details of the face are stacked by depth: the hollows of the eyes end at z = 0.128 and the
    // glints at 0.132. A glint that ended behind its hollow would be hidden by it.
    p.Head = make.Joint(p.Body, "Head", {0, 1, 0.02},
                        {{Skin, {0, 0.24, 0}, {0.25, 0.32, 0.25}, {}, -0.2f},
                         {Dark, {0, 0.05, 0.01}, {0.15, 0.12, 0.19}},
                         {Skin, {0, 0.315, 0.112}, {0.2, 0.03, 0.04}},
                         {Dark, {-0.055, 0.265, 0.118}, {0.062, 0.07, 0.02}},
                         {Dark, {0.055, 0.265, 0.118}, {0.062, 0.07, 0.02}},
                         {Glint, {-0.052, 0.262, 0.129}, {0.016, 0.016, 0.006}},
                         {Glint, {0.052, 0.262, 0.129}, {0.016, 0.016, 0.006}},
                         {Dark, {0, 0.1, 0.1}, {0.13, 0.03, 0.03}}});
    // The hinge is at the back of the head and the chin ahead of it, so pitching this joint opens
    // the mouth. The dark plate shows on top of the jaw.
    p.Jaw = make.Joint(p.Head, "Jaw", {0, 0.07, -0.04},
                       {{Skin, {0, -0.07, 0.07}, {0.19, 0.09, 0.2}, {}, -0.25f}, {Dark, {0, -0.022, 0.07}, {0.13, 0.02, 0.14}}});
    return p;
}

SleepKillerModel::Parts SleepKillerModel::Build(Object& parent)
{
    // No paint here has a smoothness, so the whole body glows.
    constexpr Paint Body{0x9FD89A}, Dark{0x3C6A3A}, Eyes{0xF2FFF0};
    ModelMaker make(parent, "SleepKiller");
    Parts p{};
    p.Root = make.Root;
    AddLegs(make, p, make.Root, {-0.1, 0.9, 0}, 0.9f, 0.075f, Body, Dark);

    PartList torso{{Body, {0, 0.16, 0}, {0.17, 0.36, 0.12}, {}, -0.1f}, {Body, {0, 0.5, 0}, {0.3, 0.38, 0.17}, {}, -0.3f}};
    // Cones point up until they are turned; −62 degrees lays them back, so they stand out behind
    // the spine.
    for (int i = 0; i < 6; ++i)
        torso.push_back(Part::Spike(Dark, {0, 0.06f + 0.12f * static_cast<float>(i), -0.06}, {0.05, 0.12, 0.05}, {-62, 0, 0}));
    for (int i = 0; i < 3; ++i)
        torso.push_back({Dark, {0, 0.4f + 0.09f * static_cast<float>(i), 0.08}, {0.2, 0.03, 0.02}});
    // Leans forward by 24 degrees. Arms and head hang on this joint and lean with it, so an arm
    // that should hang plumb needs −24 of its own.
    p.Body = make.Joint(make.Root, "Body", {0, 0.9, 0}, torso, {24, 0, 0});

    // Upper and lower arm are parts of one joint: there is no elbow to bend.
    PartList arm{{Body, {0, -0.26, 0}, {0.06, 0.54, 0.065}, {}, -0.2f},
                 {Body, {0, -0.74, 0.02}, {0.05, 0.5, 0.055}, {-5, 0, 0}, 0.2f}};
    AddFingers(arm, Dark, {0, -0.96, 0.05}, 3, 0.045f, {0.028, 0.32, 0.028});
    std::tie(p.ArmL, p.ArmR) = make.Pair(p.Body, "Arm", {-0.18, 0.66, 0}, arm);

    p.Head = make.Joint(p.Body, "Head", {0, 0.76, 0.04},
                        {{Body, {0, 0.14, 0}, {0.21, 0.24, 0.24}, {}, -0.25f},
                         {Dark, {-0.052, 0.15, 0.112}, {0.07, 0.07, 0.02}},
                         {Dark, {0.052, 0.15, 0.112}, {0.07, 0.07, 0.02}},
                         {Eyes, {-0.052, 0.15, 0.124}, {0.042, 0.042, 0.01}},
                         {Eyes, {0.052, 0.15, 0.124}, {0.042, 0.042, 0.01}},
                         {Dark, {0, 0.05, 0.1}, {0.13, 0.04, 0.03}}});
    return p;
}

StaffModel::Parts StaffModel::Build(Object& parent)
{
    constexpr Paint Skin{0xC9B8A6, 0.25f}, Shade{0xB4A18E, 0.2f}, Shirt{0x1F4E5A, 0.15f}, Trousers{0x8C7B5E, 0.1f},
        Shoes{0x1E1C1A, 0.2f}, Badge{0xE3B92E, 0.3f}, Print{0x27343A, 0.1f};
    ModelMaker make(parent, "Staff");
    Parts p{};
    p.Root = make.Root;
    AddLegs(make, p, make.Root, {-0.11, 1.1, 0}, 1.1f, 0.12f, Trousers, Shoes);

    p.Body = make.Joint(make.Root, "Body", {0, 1.1, 0},
                        {{Trousers, {0, 0.06, 0}, {0.34, 0.16, 0.2}},
                         {Shirt, {0, 0.46, 0}, {0.42, 0.76, 0.23}, {}, -0.22f},
                         {Shirt, {0, 0.86, 0}, {0.54, 0.1, 0.19}, {}, 0.2f},
                         {Shirt, {0, 0.93, 0.02}, {0.19, 0.07, 0.17}},
                         {Badge, {0.1, 0.7, 0.112}, {0.11, 0.06, 0.02}},
                         {Print, {0.1, 0.705, 0.123}, {0.07, 0.012, 0.004}},
                         {Skin, {0, 1.02, 0}, {0.08, 0.2, 0.09}}});
    // The arms differ in length, so `Pair`, which mirrors a single table, won't do. Everything
    // below the sleeve is placed by `length`: the fingers end 0.57 + `length` below the shoulder,
    // at 1.39 on the left and 1.21 on the right.
    const auto arm = [&](const char* name, float side, float length)
    {
        PartList parts{{Shirt, {0, -0.14, 0}, {0.13, 0.32, 0.14}, {}, 0.15f},
                       {Skin, {0, -0.28f - length * 0.5f, 0}, {0.075, length, 0.08}, {}, 0.15f},
                       {Skin, {0, -0.34f - length, 0.01}, {0.05, 0.14, 0.1}}};
        AddFingers(parts, Skin, {0, -0.4f - length, 0.01}, 4, 0.027f, {0.022, 0.17, 0.023});
        return make.Joint(p.Body, name, {0.25f * side, 0.86, 0}, parts);
    };
    p.ArmL = arm("ArmL", -1, 0.82f);
    p.ArmR = arm("ArmR", 1, 0.64f);
    // Where a face would be there are only the hollows for one
    p.Head = make.Joint(p.Body, "Head", {0, 1.08, 0.01},
                        {{Skin, {0, 0.15, 0}, {0.18, 0.27, 0.2}, {}, -0.15f},
                         {Shade, {-0.04, 0.17, 0.093}, {0.045, 0.035, 0.012}},
                         {Shade, {0.04, 0.17, 0.093}, {0.045, 0.035, 0.012}},
                         {Shade, {0, 0.07, 0.086}, {0.06, 0.014, 0.012}}});
    return p;
}

DoctorModel::Parts DoctorModel::Build(Object& parent)
{
    constexpr Paint Robe{0x24212A, 0.18f}, Fold{0x17151A, 0.15f}, Collar{0x3A3342, 0.15f}, Mask{0xD9CFB8, 0.25f},
        Rim{0x2A2018, 0.5f}, Lens{0xC6E39A}, Leather{0x3A2618, 0.3f}, Brass{0xA9853E, 0.7f};
    ModelMaker make(parent, "Doctor", true);
    Parts p{};
    p.Root = make.Root;
    PartList cloth{{Robe, {0, 0.6, 0}, {0.84, 1.2, 0.7}, {}, 0.42f},     {Robe, {0, 1.36, 0}, {0.5, 0.5, 0.34}, {}, -0.05f},
                   {Collar, {0, 1.48, 0}, {0.78, 0.34, 0.46}, {}, 0.5f}, {Collar, {0, 1.64, 0}, {0.34, 0.1, 0.3}},
                   {Leather, {0, 1.16, 0}, {0.5, 0.07, 0.41}},           {Brass, {0, 1.16, 0.206}, {0.08, 0.09, 0.02}}};
    // Folds around the robe, on an ellipse of 0.33 by 0.28. Starting at 22.5 and going on by 45
    // degrees, none of them falls on an axis.
    for (int i = 0; i < 8; ++i)
    {
        const float way = 22.5f + 45.0f * static_cast<float>(i);
        cloth.push_back({Fold, HeadingVector(way) * Vec3(0.33, 0, 0.28) + Up * 0.5f, {0.07, 1.0, 0.05}, {-8, way, 0}, 0.4f});
    }
    // There are no legs. The robe's joint is on the floor, so heights in its table count from
    // there.
    p.Robe = make.Joint(make.Root, "Robe", Zero, cloth);

    const auto arm = [&](const char* name, float side, bool bag)
    {
        PartList parts{{Robe, {0, -0.32, 0}, {0.22, 0.68, 0.24}, {}, 0.4f}, {Leather, {0, -0.7, 0.02}, {0.06, 0.14, 0.11}}};
        AddFingers(parts, Leather, {0, -0.75, 0.02}, 4, 0.03f, {0.024, 0.17, 0.026});
        // The bag belongs to the arm's own mesh: it swings with the arm and can't be put down. Its
        // top at −0.88 is above the fingertips at about −0.92, so the hand seems to hold it.
        if (bag)
        {
            parts.push_back({Leather, {0, -0.98, 0.04}, {0.14, 0.2, 0.34}, {}, 0.2f});
            parts.push_back({Brass, {0, -0.89, 0.04}, {0.15, 0.03, 0.06}});
        }
        return make.Joint(p.Robe, name, {0.3f * side, 1.58, 0}, parts);
    };
    p.ArmL = arm("ArmL", -1, false);
    p.ArmR = arm("ArmR", 1, true);

    // The beak is a cone that stands on its position. Turned by 112 degrees it points forward and
    // 22 below level, with its tip near y = −0.07, z = 0.57.
    PartList head{{Robe, {0, 0.15, -0.03}, {0.32, 0.34, 0.3}},
                  {Mask, {0, 0.15, 0.07}, {0.24, 0.27, 0.2}},
                  Part::Spike(Mask, {0, 0.1, 0.14}, {0.17, 0.46, 0.15}, {112, 0, 0}),
                  {Rim, {0, 0.02, 0.15}, {0.2, 0.02, 0.03}},
                  {Robe, {0, 0.33, 0}, {0.74, 0.035, 0.74}, {-3, 0, 0}},
                  {Leather, {0, 0.365, 0}, {0.34, 0.05, 0.34}},
                  {Robe, {0, 0.47, 0}, {0.32, 0.22, 0.32}, {}, 0.2f}};
    // Discs lie flat, so 90 degrees turn them to the front. The lens ends at z = 0.181, ahead of
    // its rim at 0.174, and glows.
    for (const float x : {-0.066f, 0.066f})
    {
        head.push_back(Part::Disc(Rim, {x, 0.19, 0.168}, {0.095, 0.012, 0.095}, {90, 0, 0}));
        head.push_back(Part::Disc(Lens, {x, 0.19, 0.178}, {0.064, 0.006, 0.064}, {90, 0, 0}));
    }
    p.Head = make.Joint(p.Robe, "Head", {0, 1.66, 0.02}, head);
    return p;
}

OldManModel::Parts OldManModel::Build(Object& parent)
{
    constexpr Paint Flesh{0x3A3129, 0.35f}, Rot{0x5C4E3D, 0.3f}, Pool{0x050505, 0.85f}, Eyes{0xE8CF7A}, Teeth{0xA89B78, 0.4f};
    ModelMaker make(parent, "OldMan", true);
    Parts p{};
    p.Root = make.Root;
    p.Pool = make.Joint(make.Root, "Pool", {0, 0.01, 0}, {Part::Disc(Pool, Zero, {1, 1, 1})});
    // The disc is made one metre across, so the scale is its size in metres: 1.9 wide and 0.006
    // thick.
    p.Pool->SetLocalScale({1.9, 0.006, 1.9});
    // This model casts shadows, but its pool must not. It can only be set after `Joint` has placed
    // the mesh.
    p.Pool->Get<MeshRenderer>()->Casting = ShadowCasting::Off;
    // An empty joint that carries legs and torso. The pool is beside it under the root, so the
    // body can sink or rise while the pool stays.
    p.Body = make.Joint(make.Root, "Body", Zero);
    AddLegs(make, p, p.Body, {-0.11, 0.85, 0}, 0.85f, 0.11f, Flesh, Rot);

    PartList chest{{Flesh, {0, 0.16, 0}, {0.27, 0.36, 0.19}, {}, -0.1f},
                   {Flesh, {0, 0.44, -0.02}, {0.42, 0.34, 0.27}, {}, -0.1f},
                   {Rot, {0.08, 0.38, 0.112}, {0.18, 0.22, 0.04}},
                   {Rot, {-0.1, 0.14, -0.09}, {0.16, 0.2, 0.05}}};
    for (int i = 0; i < 5; ++i)
        chest.push_back({Rot, {0, 0.16f + 0.1f * static_cast<float>(i), -0.15}, {0.06, 0.06, 0.07}, {45, 0, 0}});
    // The stoop is on a joint of its own that isn't handed out, so a motion may set the rotation
    // of `Body` without straightening the back.
    Object* const torso = make.Joint(p.Body, "Torso", {0, 0.85, 0}, chest, {26, 0, 0});

    PartList arm{{Flesh, {0, -0.2, 0}, {0.1, 0.42, 0.11}, {4, 0, 0}, -0.15f},
                 {Flesh, {0, -0.58, 0.02}, {0.075, 0.4, 0.08}, {-8, 0, 0}},
                 {Rot, {0, -0.82, 0.05}, {0.05, 0.12, 0.12}}};
    AddFingers(arm, Rot, {0, -0.87, 0.05}, 4, 0.036f, {0.026, 0.22, 0.028});
    std::tie(p.ArmL, p.ArmR) = make.Pair(torso, "Arm", {-0.24, 0.56, 0}, arm);

    PartList head{{Flesh, {0, 0.15, 0}, {0.26, 0.28, 0.27}, {}, -0.2f},
                  {Flesh, {0, 0.2, 0.13}, {0.23, 0.04, 0.05}},
                  {Rot, {-0.08, 0.24, 0.1}, {0.1, 0.1, 0.07}},
                  {Pool, {0, 0.065, 0.115}, {0.2, 0.055, 0.03}}};
    for (const float x : {-0.058f, 0.058f})
    {
        head.push_back({Pool, {x, 0.155, 0.128}, {0.07, 0.055, 0.02}});
        head.push_back({Eyes, {x, 0.155, 0.139}, {0.028, 0.028, 0.008}});
    }
    // Six teeth from x = −0.075 to 0.075. At 0.022 wide and 0.03 apart they leave gaps of 0.008,
    // through which the dark mouth shows.
    for (int i = 0; i < 6; ++i)
        head.push_back({Teeth, {-0.075f + 0.03f * static_cast<float>(i), 0.075, 0.129}, {0.022, 0.03, 0.012}});
    p.Head = make.Joint(torso, "Head", {0, 0.64, 0.05}, head);
    return p;
}

HauntModel::Parts HauntModel::Build(Object& parent)
{
    constexpr Paint Skin{0x5A5D64, 0.05f}, Shade{0x34363C, 0.02f}, Hollow{0x050506}, Glint{0xC9D6E6};
    ModelMaker make(parent, "Haunt");
    Parts p{};
    p.Root = make.Root;
    // Hips at 1.3 put the shoulders at 2.1 and the top of the head near 2.67.
    AddLegs(make, p, make.Root, {-0.09, 1.3, 0}, 1.3f, 0.07f, Shade, Shade);

    PartList torso{{Shade, {0, 0.04, 0}, {0.22, 0.12, 0.13}},
                   {Skin, {0, 0.26, 0}, {0.15, 0.42, 0.1}},
                   {Skin, {0, 0.6, 0}, {0.28, 0.42, 0.15}, {}, -0.4f},
                   {Skin, {0, 0.81, 0}, {0.44, 0.07, 0.12}},
                   {Skin, {0, 0.94, 0.03}, {0.06, 0.24, 0.06}, {12, 0, 0}}};
    for (int i = 0; i < 4; ++i)
        torso.push_back(
            {Shade, {0, 0.46f + 0.08f * static_cast<float>(i), 0.07}, {0.17f + 0.02f * static_cast<float>(i), 0.03, 0.03}});
    p.Body = make.Joint(make.Root, "Body", {0, 1.3, 0}, torso);

    PartList arm{{Skin, {0, -0.32, 0}, {0.06, 0.66, 0.06}, {}, -0.2f},
                 {Skin, {0, -0.92, 0.02}, {0.05, 0.62, 0.05}, {-4, 0, 0}},
                 {Skin, {0, -1.28, 0.05}, {0.05, 0.2, 0.14}}};
    // Fingers of 0.46 that begin 1.36 below the shoulder end about 0.28 above the floor.
    AddFingers(arm, Shade, {0, -1.36, 0.05}, 4, 0.042f, {0.024, 0.46, 0.024});
    std::tie(p.ArmL, p.ArmR) = make.Pair(p.Body, "Arm", {-0.22, 0.8, 0}, arm);

    PartList head{{Skin, {0, 0.18, 0}, {0.2, 0.34, 0.22}, {}, -0.3f}, {Hollow, {0, 0.06, 0.09}, {0.07, 0.09, 0.03}}};
    for (const float x : {-0.05f, 0.05f})
    {
        // The hollow ends at z = 0.11 and the glint at 0.1145, so the glint stays visible.
        head.push_back({Hollow, {x, 0.21, 0.1}, {0.066, 0.08, 0.02}});
        head.push_back({Glint, {x, 0.205, 0.112}, {0.014, 0.014, 0.005}});
    }
    p.Head = make.Joint(p.Body, "Head", {0, 1.02, 0.04}, head);
    return p;
}

}
