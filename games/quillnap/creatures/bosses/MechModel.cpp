/*
 * Shapes the mech: its skeleton, armour, cockpit, and the arms and cells that can also be made as
 * separate meshes. Build adds the bones in the order of the header's enum, then fills them part by
 * part. Arm and Cell draw into a ModelFrame rather than a RigBuilder, so the same code serves the
 * rig and the loose meshes of MechRig. Many places come from the header's constants, which MechRig
 * also uses to find points on the moving body.
 */
#include "games/quillnap/creatures/bosses/MechModel.h"

#include "games/quillnap/logic/events/MechRules.h"

namespace Zuvo::Games::Quillnap::MechModel
{

using namespace Platform;

namespace
{

constexpr uint32_t White = 0xD8DEE6, Steel = 0xB8C2CC, Dark = 0x3A3F46, Darker = 0x2B2F34, Yellow = 0xFFD24D, Hazard = 0x1E1A18;
constexpr uint32_t LightColour = 0x6FE3FF, CellColour = 0x9BFF5A;
// The mech borrows the rig's eye and tip slots for its two lights. MechRig hands Wear one material
// for each, and recolours them in every pose. Shapes in these slots are white so that the material
// alone sets their colour.
constexpr int Glow = PaletteMesh::Glow, Lights = RigBuilder::Eyes, CellLights = RigBuilder::Tips;

/// Takes the colour that the fight gives it.
void Lamp(RigBuilder& b, const Vec3& at, const Vec3& size) { b.Box(at, size, 0xFFFFFF, Lights); }

void Legs(RigBuilder& b)
{
    for (const float s : Sides)
    {
        const float x = 1.15f * s;
        // Phase and Reach are left out because MechRig::Tread works out the steps itself. Of these
        // settings it reads the ankle and Lift.
        const auto leg = b.AddLeg({.Upper = s < 0 ? ThighL : ThighR, .Knee = {x, 1.75f, 0.1f}, .Ankle = {x, 0.5f, 0}, .Lift = 0.5f});
        // The roll of -90 * s lays the hip joint on its side, growing outward from 0.85 to 1.4 on
        // either side.
        b.On(leg.Upper).Prism({0.85f * s, 3.05f, 0}, 0.5f, 0.5f, 0.55f, 10, Euler(0, 0, -90 * s), Dark);
        b.Box({1.1f * s, 2.4f, 0}, {0.8f, 1.3f, 0.9f}, Steel);
        b.Box({1.1f * s, 2.5f, 0.48f}, {0.86f, 0.8f, 0.14f}, Euler(-6, 0, 0), White);
        b.Box({1.52f * s, 2.45f, 0}, {0.06f, 0.9f, 0.5f}, Yellow);

        b.On(leg.Lower).Box({x, 1.78f, 0.36f}, {0.95f, 0.62f, 0.62f}, Euler(12, 0, 0), Yellow);
        b.Ball({x, 1.75f, 0.05f}, {0.86f, 0.72f, 0.8f}, Dark);
        b.Box({x, 1.05f, 0.1f}, {0.8f, 1.3f, 0.85f}, White);
        b.Box({x, 1.1f, 0.54f}, {0.58f, 0.9f, 0.08f}, Euler(-4, 0, 0), Steel);
        Lamp(b, {x, 1.35f, 0.59f}, {0.34f, 0.1f, 0.06f});
        b.Prism({x, 0.45f, -0.4f}, 0.12f, 0.12f, 1.05f, 6, 0xC9D3DA);

        b.On(leg.Foot).Box({x, 0.25f, 0.3f}, {1.05f, 0.48f, 1.8f}, Dark);
        b.Ball({x, 0.5f, 0}, {0.9f, 0.6f, 0.9f}, Darker);
        b.Box({x, 0.17f, 1.26f}, {0.96f, 0.3f, 0.46f}, Euler(10, 0, 0), Darker);
        b.Box({x, 0.2f, -0.68f}, {0.55f, 0.36f, 0.4f}, Darker);
        for (int i = -1; i <= 1; ++i)
            b.Box({x + 0.3f * i, 0.5f, 0.95f}, {0.14f, 0.06f, 0.4f}, i == 0 ? Yellow : Hazard);
    }
}

void Body(RigBuilder& b)
{
    b.On(Hips).Box({0, 3.3f, 0}, {2.6f, 0.8f, 1.5f}, Dark);
    for (int i = 0; i < 6; ++i)
        b.Box({0.4f * i - 1, 3.32f, 0.77f}, {0.3f, 0.3f, 0.05f}, Euler(0, 0, 30), i % 2 ? Hazard : Yellow);

    b.On(Torso).Box({0, 3.95f, 0}, {2, 0.8f, 1.3f}, Dark);
    b.Box({0, 5.25f, 0}, {3.4f, 2.3f, 1.6f}, White);
    b.Box({0, 4.2f, 0}, {2.7f, 0.5f, 1.5f}, Steel);
    b.Box({0, 6.5f, 0}, {3.9f, 0.85f, 1.8f}, Steel);
    b.Box({0, 5.3f, -0.86f}, {3, 2.2f, 0.14f}, Dark);
    for (const float s : Sides)    // chest plates frame the core
    {
        b.Box({1.2f * s, 5.5f, 0.84f}, {0.86f, 1.4f, 0.14f}, Euler(0, 0, 6 * s), Steel);
        for (int i = 0; i < 3; ++i)
            b.Box({1.5f * s, 4.55f + 0.18f * i, 0.82f}, {0.3f, 0.1f, 0.1f}, Euler(0, 0, 30 * s), i % 2 ? Hazard : Yellow);
    }
    b.Prism({0, 4.8f, 0.78f}, 0.9f, 0.8f, 0.18f, 14, Euler(90, 0, 0), Yellow);
    // MechRig::Core reports this same CoreAt. The ring and clamps around it have their height of
    // 4.8 written out, so moving the core means moving them too.
    b.Ball(CoreAt, {1.1f, 1.1f, 0.7f}, 0xFFFFFF, Lights);
    for (int i = 0; i < 4; ++i)
    {
        // One turn both places a clamp on the ring and tilts it to point away from the centre, at
        // 45, 135, 225 and 315 degrees.
        const Quat turn = Euler(0, 0, 45 + 90 * i);
        b.Box(Vec3(0, 4.8f, 0.97f) + turn * Vec3(0, 0.72f, 0), {0.16f, 0.32f, 0.16f}, turn, Darker);
    }
    for (int i = -1; i <= 1; ++i)
        b.Box({0.6f * i, 6.05f, 0.82f}, {0.4f, 0.12f, 0.06f}, Darker);
    // The sockets are part of Torso, not of the cell bones, so they stay on the back when MechRig
    // shrinks a broken cell away.
    for (int i = 0; i < Cells; ++i)
        b.Box({CellAt(i).x, CellAt(i).y, -0.98f}, {0.36f, 0.3f, 0.4f}, Darker);

    for (const float s : Sides)
    {
        // The top of this box is at 7.2 + 0.25 = 7.45, the height that PodAt gives in the header.
        b.Box({1.25f * s, 7.2f, -0.2f}, {1, 0.5f, 1.2f}, Steel);
        b.Box({1.25f * s, 7.2f, 0.41f}, {1, 0.16f, 0.06f}, Yellow);
        // Six tubes in two rows of three. k % 3 picks the column and the whole-number k / 3 the
        // row, which puts the rows at z -0.45 and 0.05.
        for (int k = 0; k < 6; ++k)
            b.Prism({1.25f * s + 0.3f * (k % 3 - 1), 7.43f, 0.5f * (k / 3 - 0.5f) - 0.2f}, 0.11f, 0.11f, 0.05f, 6, Darker);
        b.Prism({0.45f * s, 6.9f, -0.75f}, 0.17f, 0.2f, 0.75f, 8, Dark);
        b.Disc({0.45f * s, 7.66f, -0.75f}, 0.14f, 0.14f, 8, 0xFF8A3D, Glow);
    }
}

/// Its head is an open cockpit, with the doctor in it.
void Cockpit(RigBuilder& b)
{
    b.On(Head).Box({0, 7.45f, 0}, {1.5f, 1, 1}, White);
    b.Box({0, 7.94f, 0.6f}, {1.56f, 0.18f, 0.75f}, Steel);
    b.Box({0, 7.0f, 0.66f}, {1.56f, 0.22f, 0.64f}, Steel);
    b.Box({0, 7.5f, 0.51f}, {1.3f, 0.8f, 0.04f}, 0x1C2026);
    b.Ball({0, 7.43f, 0.72f}, {0.46f, 0.5f, 0.4f}, 0xF2D2B8);
    for (int i = 0; i < 5; ++i)
        b.Ball({0.11f * (i - 2), 7.68f + 0.03f * (i % 2), 0.68f}, {0.18f, 0.22f, 0.28f}, Euler(0, 0, -16 * (i - 2)), 0xF4F4F4);
    for (const float s : Sides)
    {
        b.Box({0.7f * s, 7.48f, 0.68f}, {0.14f, 0.86f, 0.6f}, Steel);
        b.Ball({0.24f * s, 7.46f, 0.68f}, {0.16f, 0.24f, 0.24f}, 0xF4F4F4);
        b.Ball({0.1f * s, 7.48f, 0.9f}, {0.2f, 0.2f, 0.1f}, Darker);
        b.Ball({0.1f * s, 7.48f, 0.93f}, {0.14f, 0.14f, 0.08f}, 0x9FE8FF, Glow);
        Lamp(b, {0.55f * s, 6.94f, 0.99f}, {0.22f, 0.12f, 0.06f});
    }
    b.Box({0, 7.3f, 0.91f}, {0.16f, 0.04f, 0.03f}, 0x7A4A3A);
    Lamp(b, {0, 7.08f, 0.99f}, {1.2f, 0.08f, 0.06f});
    b.Box({0.45f, 8.2f, -0.2f}, {0.06f, 0.5f, 0.06f}, Darker);
    EggModels::Gem(b, {0.45f, 8.5f, -0.2f}, 0.2f, 0xFF5A4F, Glow);
}

}

// The places come from the fight's rules, so the drawn cells sit where the rules put them. A
// number out of range gets the nearest cell: -1 gives cell 0 and 9 gives cell 3.
Vec3 CellAt(int cell) { return MechRules::PartOffsets[std::clamp(cell, 0, Cells - 1)]; }

// Side 0 is the left arm, at -x, and any other value draws the right one. Places are those of the
// whole model; a caller that wants the shoulder at the origin shifts the frame, as MechRig does
// with -ArmPivot.
void Arm(const ModelFrame& m, int side, int glow)
{
    const float s = side == 0 ? -1 : 1, x = 3.4f * s;
    const Quat forward = Euler(90, 0, 0);
    m.Ball({2.35f * s, 6.25f, 0.1f}, {1.2f, 1.2f, 1.3f}, Dark);
    m.Box({2.5f * s, 6.4f, 0.1f}, {1.1f, 0.9f, 1.2f}, Euler(0, 0, -8 * s), Steel);
    m.Box({2.52f * s, 6.88f, 0.1f}, {1.16f, 0.2f, 1.26f}, Euler(0, 0, -8 * s), Yellow);
    m.Box({2.95f * s, 5.7f, 0.1f}, {0.7f, 1.1f, 0.75f}, Euler(0, 0, 12 * s), White);
    m.Box({x, 5.2f, 0.05f}, {0.95f, 0.8f, 0.9f}, Dark);
    m.Prism({x, 5.2f, -0.2f}, 0.42f, 0.42f, 2.2f, 10, forward, White);
    for (const float z : {0.35f, 1.1f})
        m.Prism({x, 5.2f, z}, 0.47f, 0.47f, 0.14f, 10, forward, Yellow);
    m.Prism({x, 5.2f, 1.75f}, 0.52f, 0.46f, 0.3f, 10, forward, Dark);
    // In the Glow slot the lens carries its own colour; in another slot it is white and takes the
    // material's. Its front is just short of z 2.1, where MuzzleAt lies.
    m.Box({x, 5.2f, 2.07f}, {0.46f, 0.46f, 0.05f}, Euler(0, 0, 45), glow == Glow ? LightColour : 0xFFFFFF, glow);
}

// `at` is the middle of the cell. The tube reaches 0.62 up and down from it, and the two caps
// overlap its ends and reach 0.73.
void Cell(const ModelFrame& m, const Vec3& at, int glow)
{
    m.Prism(at - Vec3(0, 0.62f, 0), 0.4f, 0.4f, 1.24f, 8, glow == Glow ? CellColour : 0xFFFFFF, glow, false);
    m.Prism(at + Vec3(0, 0.55f, 0), 0.47f, 0.42f, 0.18f, 8, Steel);
    m.Prism(at - Vec3(0, 0.73f, 0), 0.42f, 0.47f, 0.18f, 8, Steel);
    for (int i = 0; i < 4; ++i)
    {
        const Quat turn = Euler(0, 22.5f + 90 * i, 0);
        m.Box(at + turn * Vec3(0, 0, 0.43f), {0.09f, 1.2f, 0.09f}, turn, Darker);
    }
    m.Prism(at - Vec3(0, 0.5f, 0), 0.44f, 0.44f, 0.1f, 8, Yellow, PaletteMesh::Lit, false);
}

void Build(RigBuilder& b)
{
    // Each call must match its place in the enum, since the code below and MechRig use the numbers
    // alone. The cells come last because they are counted on from FirstCell.
    b.AddBone("Hips", 0, HipsPivot);
    b.AddBone("Torso", Hips, TorsoPivot);
    b.AddBone("Head", Torso, HeadPivot);
    b.AddBone("ArmL", Torso, ArmPivot(0));
    b.AddBone("ArmR", Torso, ArmPivot(1));
    b.AddBone("ThighL", 0, {-1.1f, 3.05f, 0});
    b.AddBone("ThighR", 0, {1.1f, 3.05f, 0});
    for (int i = 0; i < Cells; ++i)
        b.AddBone("Cell" + std::to_string(i), Torso, CellAt(i));

    Legs(b);
    Body(b);
    Cockpit(b);
    for (const int side : {0, 1})
        Arm({b.On(ArmL + side)}, side, Lights);
    for (int i = 0; i < Cells; ++i)
        Cell({b.On(FirstCell + i)}, CellAt(i), CellLights);
}

}
