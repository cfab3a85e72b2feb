/*
 * Builds the figures of several anomalies out of boxes, balls, spikes and turned meshes. Each
 * Build makes a root under the parent, gathers parts into lists and turns every list into a joint,
 * then returns pointers to the joints that callers may move, hide or scale. Parts in one list move
 * as one, so whatever must move by itself needs its own joint. The mask's face is shared between
 * the mask and the mannequin, and the statue alone also has its poses here.
 */
#include <tuple>

#include "games/scp/anomalies/BlockMesh.h"
#include "games/scp/anomalies/Figures.h"
#include "games/scp/anomalies/ModelMaker.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

OnlookerModel::Parts OnlookerModel::Build(Object& parent)
{
    constexpr Paint Skin{0xC9C6C0, 0.25f}, Limb{0x8E8A84, 0.2f}, Blade{0xE8E6E2, 0.8f}, Slit{0x0B0A0A}, Red{0xFF2C3C},
        Cyan{0x26E8FF};
    // Behind a box, its red and cyan pictures stand out to both sides
    const auto fringed = [&](PartList& to, const Part& part)
    {
        // The part itself goes in first, then two thin copies, each 0.012 wider and shifted by
        // 0.026. On a leg 0.12 wide a copy reaches 0.092 from the middle, so 0.032 of colour shows
        // beyond the edge at 0.06. The shift isn't turned along with the part, which holds up
        // because the parts fringed here have no turn.
        to.push_back(part);
        for (const auto& [colour, side] : {std::pair(Red, -1.0f), std::pair(Cyan, 1.0f)})
            to.push_back({colour, part.At + Vec3(0.026f * side, 0, -0.01),
                          Vec3(part.Size.x + 0.012f, part.Size.y + 0.012f, 0.04f), part.Turn, part.Taper});
    };
    ModelMaker make(parent, "Onlooker");
    Parts p{};
    p.Root = make.Root;
    PartList leg;
    // The leg hangs from its joint, so a turn of the joint swings it from the hip. It ends 1.245
    // below a joint at 1.25, just clear of the ground.
    fringed(leg, {Limb, {0, -0.62, 0}, {0.12, 1.25, 0.13}, {}, 0.3f});
    // Limbs are no mirrored pairs: red is on the left of each
    p.LegL = make.Joint(make.Root, "LegL", {-0.13, 1.25, 0}, leg);
    p.LegR = make.Joint(make.Root, "LegR", {0.13, 1.25, 0}, leg);

    PartList torso{{Skin, {0, 0.86, 0}, {0.62, 0.1, 0.19}}};
    fringed(torso, {Skin, {0, 0.45, 0}, {0.42, 0.84, 0.21}, {}, -0.4f});
    p.Body = make.Joint(make.Root, "Body", {0, 1.25, 0}, torso);

    PartList arm;
    fringed(arm, {Skin, {0, -0.55, 0}, {0.08, 1.1, 0.08}});
    // The blades fan out along z with turns of 7, 0 and -7 degrees. They start at about -1.06
    // while the arm ends at -1.1, and this overlap hides the seam.
    for (int i = 0; i < 3; ++i)
        arm.push_back({Blade,
                       {0, -1.31, -0.055f + 0.055f * static_cast<float>(i)},
                       {0.016, 0.5, 0.045},
                       {7.0f - 7.0f * static_cast<float>(i), 0, 0},
                       -0.8f});
    p.ArmL = make.Joint(p.Body, "ArmL", {-0.34, 0.86, 0}, arm);
    p.ArmR = make.Joint(p.Body, "ArmR", {0.34, 0.86, 0}, arm);

    // The slit's front lies at 0.141, just proud of the head's front at 0.13; any deeper and the
    // head would cover it.
    PartList head{{Slit, {0, 0.21, 0.131}, {0.03, 0.3, 0.02}}, {Skin, {0, 0, 0}, {0.08, 0.2, 0.08}}};
    fringed(head, {Skin, {0, 0.22, 0}, {0.26, 0.44, 0.26}, {}, 0.15f});
    p.Head = make.Joint(p.Body, "Head", {0, 0.96, 0.02}, head);
    return p;
}

MaskModel::MaskFace MaskModel::Face(Object& parent)
{
    constexpr Paint Porcelain{0xEEE8DC, 0.85f}, Slit{0x100B07, 0.9f}, Tear{0x2B1D0E, 0.95f};
    ModelMaker make(parent, "Mask");
    PartList face{Part::Ball(Porcelain, Zero, {0.21, 0.29, 0.08}), {Porcelain, {0, 0.0, 0.042}, {0.026, 0.08, 0.03}, {}, 0.5f}};
    for (const float side : {-1.0f, 1.0f})
    {
        face.push_back(Part::Ball(Slit, {0.046f * side, 0.036, 0.032}, {0.062, 0.04, 0.014}));
        face.back().Turn.z = 16 * side;
        face.push_back({Porcelain, {0.046f * side, 0.07, 0.032}, {0.066, 0.014, 0.016}, {0, 0, 18 * side}});
        // The tears differ in length, but their centres are set so that both start at about the
        // same height under the eyes: -0.02 + 0.045 gives 0.025, and -0.006 + 0.03 gives 0.024.
        face.push_back({Tear, {0.052f * side, side > 0 ? -0.02 : -0.006, 0.034}, {0.011, side > 0 ? 0.09 : 0.06, 0.006}});
    }
    Object* const plate = make.Joint(make.Root, "Plate", Zero, face);
    // Makes one whole mouth as a joint of its own, so that expressions are swapped by switching
    // objects on and off. Corners above the middle with a positive roll give a smile; corners
    // below it with a negative roll give a frown.
    const auto mouth = [&](const char* name, float corners, float middle, float roll)
    {
        return make.Joint(plate, name, Zero,
                          {{Slit, {-0.046, corners, 0.03}, {0.048, 0.018, 0.008}, {0, 0, -roll}},
                           {Slit, {0, middle, 0.03}, {0.06, 0.02, 0.008}},
                           {Slit, {0.046, corners, 0.03}, {0.048, 0.018, 0.008}, {0, 0, roll}},
                           {Tear, {0.012, middle - 0.02f, 0.031}, {0.01, 0.035, 0.006}}});
    };
    Object* const smile = mouth("Smile", -0.058f, -0.071f, 26.0f);
    Object* const frown = mouth("Frown", -0.076f, -0.062f, -24.0f);
    // Both mouths occupy the same place, so only one should be active at a time. The mask starts
    // out smiling, and a change has to switch both.
    frown->SetActive(false);
    return {make.Root, smile, frown};
}

MaskModel::Parts MaskModel::Build(Object& parent)
{
    constexpr Paint Puddle{0x1B140C, 0.95f}, Lid{0x3F6470, 0.97f}, Frame{0xBFE8F2};
    ModelMaker make(parent, "Scp035");
    make.Joint(make.Root, "Pool", {0, 0.004, -0.04},
               {Part::Disc(Puddle, Zero, {0.46, 0.004, 0.4}), Part::Disc(Puddle, {0.2, 0, 0.14}, {0.16, 0.004, 0.13})});
    const MaskFace face = Face(*make.Root);
    // The face is built looking along +z; this turn lays it on its back, looking up out of the
    // pool.
    face.Mask->SetLocalPose({0, 0.035, 0}, Euler(-90, 0, 0));

    PartList cage{{Lid, {0, 0.36, 0}, {0.5, 0.02, 0.5}}};
    // Each pass adds two posts and four rails, and the two passes together make the twelve edges
    // of the case. For the rails, side serves first as a place along z and then as one along x.
    for (const float side : {-0.25f, 0.25f})
    {
        for (const float z : {-0.25f, 0.25f})
            cage.push_back({Frame, {side, 0.18, z}, {0.025, 0.37, 0.025}});
        for (const float height : {0.01f, 0.36f})
        {
            cage.push_back({Frame, {0, height, side}, {0.52, 0.025, 0.025}});
            cage.push_back({Frame, {side, height, 0}, {0.025, 0.025, 0.52}});
        }
    }
    Object* const around = make.Joint(make.Root, "Case", Zero, cage);
    // The case is built along with the mask but starts hidden, so showing it later needs no new
    // objects.
    around->SetActive(false);
    return {make.Root, face.Mask, face.Smile, face.Frown, around};
}

MannequinModel::Parts MannequinModel::Build(Object& parent)
{
    constexpr Paint Plastic{0xDCD5C8, 0.6f}, Joints{0x8F877A, 0.5f}, Rot{0x3B2A16, 0.9f};
    ModelMaker make(parent, "Mannequin");
    Parts p{};
    p.Root = make.Root;
    // Only the left leg's place is given, and Pair returns both legs. They hang from the root, not
    // from the body, so bending the body leaves them standing.
    std::tie(p.LegL, p.LegR) = make.Pair(make.Root, "Leg", {-0.1, 0.95, 0},
                                         {{Plastic, {0, -0.23, 0}, {0.145, 0.44, 0.155}, {}, -0.25f},
                                          Part::Ball(Joints, {0, -0.47, 0}, {0.11, 0.11, 0.11}),
                                          {Plastic, {0, -0.7, 0}, {0.115, 0.42, 0.125}, {}, -0.3f},
                                          {Plastic, {0, -0.92, 0.05}, {0.09, 0.06, 0.23}, {}, 0.2f}});
    p.Body = make.Joint(make.Root, "Body", {0, 0.95, 0},
                        {{Plastic, {0, 0.05, 0}, {0.33, 0.18, 0.21}, {}, 0.15f},
                         Part::Ball(Joints, {0, 0.17, 0}, {0.22, 0.16, 0.16}),
                         {Plastic, {0, 0.44, 0}, {0.39, 0.46, 0.22}, {}, -0.28f},
                         {Plastic, {0, 0.65, 0}, {0.34, 0.08, 0.16}, {}, 0.4f},
                         {Plastic, {0, 0.73, 0}, {0.08, 0.14, 0.085}}});
    std::tie(p.ArmL, p.ArmR) =
        make.Pair(p.Body, "Arm", {-0.235, 0.62, 0},
                  {Part::Ball(Joints, Zero, {0.11, 0.1, 0.11}), {Plastic, {0, -0.17, 0}, {0.085, 0.3, 0.09}, {}, -0.2f}});
    PartList fore{Part::Ball(Joints, Zero, {0.08, 0.08, 0.08}),
                  {Plastic, {0, -0.15, 0}, {0.075, 0.27, 0.08}, {}, -0.25f},
                  {Plastic, {0, -0.32, 0.01}, {0.035, 0.09, 0.08}}};
    // The fingers must join the list before the two joints below are made from it. Each forearm
    // hangs from its own upper arm and so follows the shoulder as well as the elbow.
    AddFingers(fore, Plastic, {0, -0.36, 0.01}, 4, 0.019f, {0.018, 0.1, 0.018});
    p.ForeL = make.Joint(p.ArmL, "Fore", {0, -0.33, 0}, fore);
    p.ForeR = make.Joint(p.ArmR, "Fore", {0, -0.33, 0}, fore);
    p.Head = make.Joint(
        p.Body, "Head", {0, 0.78, 0},
        {{Plastic, {0, 0.13, 0}, {0.18, 0.25, 0.21}, {}, -0.25f}, {Plastic, {0, 0.255, -0.01}, {0.13, 0.05, 0.15}, {}, 0.3f}});
    // The worn mask is a child of the head and follows its turns. At 0.112 it sits just before the
    // head's front, which is at 0.105, and it stays hidden until somebody puts it on.
    p.Worn = MaskModel::Face(*p.Head);
    p.Worn.Mask->SetLocalPosition({0, 0.13, 0.112});
    p.Worn.Mask->SetLocalScale(Vec3(0.95f));
    p.Worn.Mask->SetActive(false);

    const auto patch = [&](size_t i, const char* name, Object* on, const Vec3& at, const Vec3& size)
    {
        // A patch is two lumps: the second is smaller and lies lower, but is a tenth deeper, so it
        // stands out from the first. For a size of 0.12 by 0.16 it is 0.06 by 0.08, moved by 0.036
        // and -0.072.
        p.Rot[i] = make.Joint(on, name, at, {{Rot, Zero, size}, {Rot, size * Vec3(0.3, -0.45, 0.2), size * Vec3(0.5, 0.5, 1.1)}});
        // At a scale of zero the patch can't be seen; raising the scale makes the rot grow from
        // its own centre.
        p.Rot[i]->SetLocalScale(Zero);
    };
    // The numbers are places in the Rot array that callers see, so reordering them changes which
    // patch grows when. Each patch hangs from the limb it lies on and moves with it.
    patch(0, "RotChest", p.Body, {0.06, 0.5, 0.1}, {0.12, 0.16, 0.02});
    patch(1, "RotSide", p.Body, {-0.165, 0.34, 0}, {0.03, 0.14, 0.12});
    patch(2, "RotHip", p.Body, {-0.06, 0.06, 0.1}, {0.1, 0.08, 0.02});
    patch(3, "RotArm", p.ForeL, {0, -0.14, 0.034}, {0.06, 0.12, 0.02});
    patch(4, "RotLeg", p.LegR, {0, -0.3, 0.062}, {0.1, 0.16, 0.03});
    return p;
}

ShadowModel::Parts ShadowModel::Build(Object& parent)
{
    constexpr Paint Darkness{0x020203}, Eyes{0xF4EEC8};
    ModelMaker make(parent, "Shadow");
    PartList body{{Darkness, {0, 0.78, 0}, {0.56, 0.9, 0.28}, {}, 0.1f}, {Darkness, {0, 1.5, 0}, {0.62, 0.74, 0.28}, {}, -0.2f}};
    // It doesn't stand: it frays out above the floor
    for (int i = 0; i < 7; ++i)
    {
        // The spikes stand 0.08 apart, from -0.24 to 0.24. The remainder of i * 3 by 4 runs 0, 3,
        // 2, 1 and repeats, which gives lengths of 0.34, 0.64, 0.54 and 0.44: a ragged hem that is
        // the same for every shadow.
        const float x = -0.24f + 0.08f * static_cast<float>(i), length = 0.34f + 0.1f * static_cast<float>(i * 3 % 4);
        body.push_back(Part::Spike(Darkness, {x, 0.46, 0.05f * static_cast<float>(i % 3 - 1)}, {0.13, length, 0.16}, {180, 0, 0}));
    }
    for (const float side : {-1.0f, 1.0f})
    {
        // The arms go into the body's own list, so they can't swing by themselves; of this figure
        // only the body and the head are joints to move.
        body.push_back({Darkness, {0.37f * side, 1.42, 0.02}, {0.11, 0.86, 0.12}, {0, 0, 6 * side}, -0.2f});
        // Turns of 176, 179, 182 and 185 degrees spread the four fingers around straight down.
        for (int i = 0; i < 4; ++i)
            body.push_back(Part::Spike(Darkness, {0.41f * side, 1.02, -0.05f + 0.045f * static_cast<float>(i)}, {0.04, 0.5, 0.04},
                                       {176.0f + 3.0f * static_cast<float>(i), 0, 4 * side}));
    }
    Object* const figure = make.Joint(make.Root, "Body", Zero, body);
    Object* const head = make.Joint(figure, "Head", {0, 1.95, 0},
                                    {{Darkness, {0, 0.14, 0}, {0.3, 0.4, 0.28}, {}, -0.25f},
                                     {Eyes, {-0.072, 0.19, 0.136}, {0.062, 0.03, 0.02}, {0, 0, -14}},
                                     {Eyes, {0.072, 0.19, 0.136}, {0.062, 0.03, 0.02}, {0, 0, 14}}});
    return {make.Root, figure, head};
}

ShroudModel::Parts ShroudModel::Build(Object& parent)
{
    constexpr Paint Darkness{0x010102}, Smoke{0x07070A}, Eyes{0x9AA6C8};
    ModelMaker make(parent, "Shroud");
    Parts p{};
    p.Root = make.Root;
    p.Body = make.Joint(make.Root, "Body", Zero,
                        {{Darkness, {0, 0.3, 0}, {0.42, 0.6, 0.3}, {}, 0.35f}, {Darkness, {0, 0.57, 0}, {0.3, 0.2, 0.18}}});
    PartList arm{{Darkness, {0, -0.18, 0}, {0.09, 0.38, 0.1}, {}, 0.25f}};
    // Added before Pair is called, since both arms are made from this list.
    AddFingers(arm, Darkness, {0, -0.34, 0}, 3, 0.034f, {0.024, 0.16, 0.024});
    std::tie(p.ArmL, p.ArmR) = make.Pair(p.Body, "Arm", {-0.2, 0.63, 0}, arm);
    p.Head = make.Joint(p.Body, "Head", {0, 0.66, 0},
                        {{Darkness, {0, 0.12, 0}, {0.25, 0.25, 0.23}, {}, 0.25f},
                         {Eyes, {-0.045, 0.12, 0.108}, {0.028, 0.02, 0.012}},
                         {Eyes, {0.045, 0.12, 0.108}, {0.028, 0.02, 0.012}}});
    for (int i = 0; i < PuffCount; ++i)
    {
        const auto at = static_cast<size_t>(i);
        // The remainder picks sizes of 0.12, 0.36, 0.28 and 0.2 in turn, so neighbouring puffs
        // differ without any random numbers.
        const float angle = 2.0f * Pi * static_cast<float>(i) / PuffCount, size = 0.12f + 0.08f * static_cast<float>(3 * i % 4);
        // The homes lie on an oval around the body. Stepping by 5 through nine levels sets
        // neighbours far apart in height: the first puffs lie at levels 0, 5, 1 and 6, which is
        // 0.12, 0.59, 0.21 and 0.68. The home is kept beside the joint, so a puff that has been
        // moved can still find its place.
        p.PuffHome[at] = {0.24f * std::cos(angle), 0.12f + 0.09375f * static_cast<float>(5 * i % 9), 0.2f * std::sin(angle)};
        p.Puffs[at] = make.Joint(make.Root, "Puff", p.PuffHome[at], {Part::Ball(Smoke, Zero, {size, 0.7f * size, size})});
    }
    return p;
}

DoormanModel::Parts DoormanModel::Build(Object& parent)
{
    constexpr Paint Shadow{0x050505}, Eyes{0xB9B09A}, Skin{0xC9BFB2, 0.15f}, Nail{0x6E6258, 0.3f};
    ModelMaker make(parent, "Doorman");
    // The head leans by 12 degrees, and the eyes lean with it: over 0.115 sideways they drop by
    // 0.025, which is the same slope. Moving one eye alone would break that line.
    Object* const body = make.Joint(make.Root, "Shape", Zero,
                                    {{Shadow, {0, 0.72, 0}, {0.42, 1.44, 0.28}, {}, -0.15f},
                                     {Shadow, {0, 1.66, 0}, {0.58, 0.6, 0.3}, {}, 0.2f},
                                     {Shadow, {0, 1.98, 0.01}, {0.1, 0.2, 0.1}},
                                     {Shadow, {0.02, 2.2, 0.03}, {0.27, 0.34, 0.27}, {0, 0, -12}, -0.2f},
                                     {Eyes, {-0.03, 2.235, 0.163}, {0.026, 0.012, 0.008}, {0, 0, -12}},
                                     {Eyes, {0.085, 2.21, 0.163}, {0.026, 0.012, 0.008}, {0, 0, -12}}});
    // Fingers reach around the frame, toward +z
    PartList hand{{Skin, {0, 0, -0.06}, {0.06, 0.15, 0.13}, {}, 0.1f}, {Skin, {0, -0.1, -0.1}, {0.05, 0.1, 0.05}, {40, 0, 0}}};
    for (int i = 0; i < 4; ++i)
    {
        // The two middle fingers reach 0.04 further. Their first link grows by that much but its
        // centre moves by only half, so all four start at -0.015, and the later links shift by the
        // full reach to stay attached.
        const float y = 0.062f - 0.041f * static_cast<float>(i), reach = i == 0 || i == 3 ? 0.0f : 0.04f;
        hand.push_back({Skin, {0.014, y, 0.06f + reach * 0.5f}, {0.028, 0.03, 0.15f + reach}, {0, 8, 0}});
        hand.push_back(Part::Ball(Skin, {0.026, y, 0.135f + reach}, {0.034, 0.034, 0.034}));
        hand.push_back({Skin, {0.018, y, 0.19f + reach}, {0.025, 0.026, 0.12}, {0, -14, 0}});
        hand.push_back({Nail, {0.012, y, 0.255f + reach}, {0.026, 0.02, 0.045}, {0, -14, 0}});
    }
    // The hand hangs from the root rather than from the shape, so it can be placed and scaled
    // without moving the figure.
    Object* const reaching = make.Joint(make.Root, "Hand", Zero, hand);
    reaching->SetLocalScale(Vec3(1.6f));    // no man's
    return {make.Root, body, reaching};
}

MaloModel::Parts MaloModel::Build(Object& parent)
{
    constexpr Paint Fur{0x1C1820, 0.25f}, Bone{0xD8D0BF, 0.3f}, Hair{0x0B090B, 0.5f}, Socket{0x010101}, Glint{0xF2F6FF};
    ModelMaker make(parent, "Scp1471-A");
    PartList body{{Fur, {0, 1.36, 0}, {0.46, 0.92, 0.25}, {}, -0.35f},
                  {Fur, {0, 1.79, 0}, {0.58, 0.12, 0.23}, {}, 0.3f},
                  {Fur, {0, 1.88, 0}, {0.12, 0.16, 0.12}}};
    for (const float side : {-1.0f, 1.0f})
    {
        // Legs, arms and fingers all end up in the body's one list, so the figure stands stiff and
        // only its head has a joint of its own.
        body.push_back({Fur, {0.09f * side, 0.47, 0}, {0.12, 0.95, 0.12}, {}, 0.25f});
        body.push_back({Fur, {0.09f * side, 0.03, 0.05}, {0.11, 0.06, 0.24}});
        body.push_back({Fur, {0.31f * side, 1.3, 0}, {0.08, 1.05, 0.085}, {0, 0, 4 * side}, 0.2f});
        PartList hand{{Fur, {0.35f * side, 0.73, 0.01}, {0.05, 0.14, 0.11}, {0, 0, 6 * side}}};
        AddFingers(hand, Fur, {0.355f * side, 0.67, 0.01}, 4, 0.032f, {0.024, 0.24, 0.024});
        body.insert(body.end(), hand.begin(), hand.end());
    }
    Object* const figure = make.Joint(make.Root, "Body", Zero, body);

    PartList head{{Bone, {0, 0.15, -0.02}, {0.22, 0.21, 0.26}, {}, 0.15f},
                  {Bone, {0, 0.1, 0.2}, {0.13, 0.1, 0.3}, {6, 0, 0}},
                  {Bone, {0, 0.03, 0.16}, {0.1, 0.035, 0.26}, {-4, 0, 0}},
                  {Socket, {0, 0.105, 0.345}, {0.055, 0.035, 0.02}},
                  {Hair, {0, 0.26, -0.05}, {0.26, 0.07, 0.26}, {}, 0.3f}};
    for (const float side : {-1.0f, 1.0f})
    {
        head.push_back({Socket, {0.066f * side, 0.17, 0.104}, {0.075, 0.065, 0.02}});
        // The glint's front is at about 0.1185 and the socket's at 0.114, so the glint shows as a
        // point of light inside the dark.
        head.push_back({Glint, {0.066f * side, 0.17, 0.116}, {0.018, 0.018, 0.005}});
        // The teeth run forward along the snout, and the foremost is longer, as a fang.
        for (int i = 0; i < 4; ++i)
            head.push_back(Part::Spike(Bone, {0.05f * side, 0.075, 0.14f + 0.055f * static_cast<float>(i)},
                                       {0.018, i == 3 ? 0.055 : 0.035, 0.018}, {180, 0, 0}));
    }
    for (int i = 0; i < 9; ++i)
    {
        // Nine strands go from -110 to 110 degrees around the back of the head, with the fifth
        // straight behind. The length varies between 0.6 and 0.85, and the centre is set half a
        // length below 0.24, so the strands begin level and only their ends are uneven.
        const float angle = (-110.0f + 27.5f * static_cast<float>(i)) * DegToRad,
                    length = 0.6f + 0.25f * std::abs(std::sin(1.7f * static_cast<float>(i)));
        head.push_back({Hair,
                        {0.13f * std::sin(angle), 0.24f - length * 0.5f, -0.02f - 0.15f * std::cos(angle)},
                        {0.075, length, 0.05},
                        {-6.0f * std::cos(angle), 0, 5.0f * std::sin(angle)},
                        -0.5f});
    }
    return {make.Root, figure, make.Joint(figure, "Head", {0, 1.9, 0}, head)};
}

FaceModel::Parts FaceModel::Build(Object& parent)
{
    constexpr Paint Skin{0xCFCBC2}, Shade{0x8E8A82}, Socket{0x1A1816}, Eye{0xF2F0EA}, Pupil{0x0A0908};
    ModelMaker make(parent, "Face");
    PartList face{{Skin, {0, 0.02, 0}, {0.25, 0.26, 0.08}, {}, 0.1f},
                  {Skin, {0, 0.15, -0.01}, {0.21, 0.08, 0.06}, {}, 0.3f},
                  {Skin, {0, -0.15, -0.005}, {0.18, 0.12, 0.06}, {}, -0.35f},
                  {Shade, {0, -0.205, -0.01}, {0.1, 0.03, 0.05}},
                  {Shade, {0, -0.03, 0.04}, {0.03, 0.05, 0.02}},
                  {Shade, {-0.085, -0.07, 0.03}, {0.014, 0.1, 0.026}, {0, 0, 14}},
                  {Shade, {0.085, -0.07, 0.03}, {0.014, 0.1, 0.026}, {0, 0, -14}}};
    // Socket, eye and pupil are stacked towards the viewer, with fronts at about 0.049, 0.0575 and
    // 0.06. Each must stand out from the one before or it would vanish inside it.
    for (const float x : {-0.058f, 0.058f})
    {
        face.push_back(Part::Ball(Socket, {x, 0.045, 0.034}, {0.088, 0.078, 0.03}));
        face.push_back(Part::Ball(Eye, {x, 0.045, 0.045}, {0.06, 0.052, 0.025}));
        face.push_back(Part::Ball(Pupil, {x, 0.045, 0.056}, {0.012, 0.012, 0.008}));
    }
    return {make.Root, make.Joint(make.Root, "Front", Zero, face)};
}

// The statue

namespace
{

std::shared_ptr<Mesh> Tapered(float length, float radius, const char* name)
{
    // Each point is a radius and a height, from the tip up to just above the joint. The limb lies
    // below the origin, so it turns about its thick end. The two heights given to Lathe repeat the
    // lowest and highest of the profile and must be changed along with it.
    const Vec2 profile[] = {{0, -length},
                            {0.3f * radius, 0.015f - length},
                            {0.45f * radius, 0.06f - length},
                            {0.75f * radius, -0.55f * length},
                            {radius, -0.12f * length},
                            {0.9f * radius, 0},
                            {0, 0.03f}};
    return BlockMesh().Lathe(profile, -length, 0.03f, 16).ToMesh(name);
}

std::shared_ptr<Mesh> StatueTorso()
{
    constexpr Vec2 Profile[] = {{0, -0.09f},    {0.11f, -0.04f}, {0.13f, 0.04f}, {0.11f, 0.2f},  {0.14f, 0.42f},
                                {0.17f, 0.52f}, {0.12f, 0.58f},  {0.05f, 0.61f}, {0.045f, 0.66f}};
    // The outline closes to a point at the bottom but ends with a radius of 0.045 at the top,
    // where the neck is.
    return BlockMesh().Lathe(Profile, -0.09f, 0.66f, 22).ToMesh("Scp650 Torso");
}

std::shared_ptr<Mesh> StatueHead()
{
    std::array<Vec2, 11> profile;
    for (size_t i = 0; i < profile.size(); ++i)
    {
        // Half a circle in steps of 18 degrees, stretched to a radius of 0.095 and a height of
        // 0.22. It starts at height 0, so the head nods about its base and not about its middle.
        const float angle = Pi * static_cast<float>(i) / 10.0f;
        profile[i] = {0.095f * std::sin(angle), 0.11f - 0.11f * std::cos(angle)};
    }
    return BlockMesh().Lathe(profile, 0.0f, 0.22f, 20).ToMesh("Scp650 Head");
}

/// Degrees of every joint, and how far the hips sink.
struct StatuePose
{
    Vec3 Body, Head, ArmL, ArmR, LegL, LegR;
    float Drop;
};
// Pose picks a row by the number of the stance, so the rows must keep the order of the enum.
constexpr StatuePose StatuePoses[] = {
    {{0, 0, 0}, {-36, 0, 0}, {-168, 0, -10}, {-170, 0, 10}, {0, 0, -2}, {0, 0, 2}, 0.0f},
    {{14, 0, 0}, {22, 0, 0}, {-128, 0, -18}, {-122, 0, 18}, {-6, 0, -3}, {8, 0, 3}, 0.0f},
    {{-4, 0, 0}, {8, 18, 0}, {-38, 0, -8}, {-42, 0, 8}, {-90, 0, -4}, {-88, 0, 4}, 0.4f},
    {{-58, 0, 0}, {-10, -20, 0}, {-170, 0, -38}, {-168, 0, 38}, {-82, 0, -6}, {-70, 0, 10}, 0.42f},
    {{48, 0, 0}, {38, 0, 0}, {-62, 0, -26}, {-62, 0, 26}, {-128, 0, -8}, {-126, 0, 8}, 0.55f},
};

}

StatueModel::Parts StatueModel::Build(Object& parent)
{
    constexpr Paint Polish{0x0B0B0E, 0.85f};
    // The meshes are made on the first call and shared by all statues from then on, so a change to
    // one of them would show on every statue.
    static const std::shared_ptr<Mesh> torso = StatueTorso(), head = StatueHead(), arm = Tapered(0.64f, 0.05f, "Scp650 Arm"),
                                       leg = Tapered(0.86f, 0.07f, "Scp650 Leg");
    ModelMaker make(parent, "Scp650");
    Parts p{};
    p.Root = make.Root;
    p.Body = make.Joint(make.Root, "Body", {0, HipHeight, 0}, {Part::Of(Polish, torso)});
    p.Head = make.Joint(p.Body, "Head", {0, NeckHeight - HipHeight, 0}, {Part::Of(Polish, head)});
    std::tie(p.ArmL, p.ArmR) = make.Pair(p.Body, "Arm", {-0.19, ShoulderHeight - HipHeight, 0}, {Part::Of(Polish, arm)});
    std::tie(p.LegL, p.LegR) = make.Pair(make.Root, "Leg", {-0.08, HipHeight, 0}, {Part::Of(Polish, leg)});
    // A blend of 1 puts the new figure straight into the first stance instead of easing it there
    // from its unturned joints.
    Pose(p, Stance::Reaching, 1.0f);
    return p;
}

// Moves every joint from where it is now towards the stance, by the share given as blend. A blend
// of 1 arrives at once; smaller ones cover part of what is left, so two calls with 0.5 come three
// quarters of the way. No progress is stored, so a new stance can take over at any moment.
void StatueModel::Pose(const Parts& figure, Stance stance, float blend)
{
    const auto index = static_cast<size_t>(stance);
    // A stance beyond the table falls back to the first row instead of reading past the end.
    const StatuePose& pose = StatuePoses[index < std::size(StatuePoses) ? index : 0];
    const auto turn = [blend](Object* joint, const Vec3& to)
    { joint->SetLocalRotation(Slerp(joint->LocalRotation(), Euler(to), blend)); };
    turn(figure.Body, pose.Body);
    turn(figure.Head, pose.Head);
    turn(figure.ArmL, pose.ArmL);
    turn(figure.ArmR, pose.ArmR);
    turn(figure.LegL, pose.LegL);
    turn(figure.LegR, pose.LegR);
    // Legs and body are siblings under the root, so the hips sink only if all three get the same
    // height. It is worked out once from the body, before anything moves, which keeps them
    // together during a blend; x and z stay as they were built.
    const float hip = Lerp(figure.Body->LocalPosition().y, HipHeight - pose.Drop, blend);
    for (Object* joint : {figure.Body, figure.LegL, figure.LegR})
        joint->SetLocalPosition({joint->LocalPosition().x, hip, joint->LocalPosition().z});
}

}
