/*
 * Turns a MechPose into the placing, bones, legs and lights of the mech. The constructor builds
 * the body and the loose arm and cell meshes, then takes a first pose. Pose boils its input down
 * to a Drive, which Place, Tread and Shine share so that hips, feet and lights agree. The points
 * and matrices at the end are read from the bones, so they show the latest pose.
 */
#include "games/quillnap/creatures/bosses/MechRig.h"

#include "games/quillnap/creatures/bosses/MechModel.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using namespace MechModel;

namespace
{

// StepSeconds is a full cycle, in which each foot lifts once.
constexpr float StepSeconds = 1.7f, DropHeight = 34.0f;
constexpr Color Calm = Color::Hex(0x6FE3FF), Angry = Color::Hex(0xFFB347), Furious = Color::Hex(0xFF5A4F), CellGreen = Color::Hex(0x9BFF5A);

Color Dimmed(const Color& c, float by) { return {c.R * by, c.G * by, c.B * by}; }

}

/// What the pose comes down to.
struct MechRig::Drive
{
    float Topple, Off, Crouch, Tread, Stride;
    Vec3 HipsAt;
    Quat HipsTurn;
};

MechRig::MechRig(Object& parent, EggArtKit& kit)
    : Creature(parent, "Giant Mech"), _lights(NewLight("MechLights", Calm)), _cellLight(NewLight("MechCells", CellGreen))
{
    RigBuilder b(*Model, kit);
    MechModel::Build(b);
    Wear(b, Bounds::FromCenter({0, 4.2f, 0.4f}, {9.5f, 9.5f, 7}), _lights, _cellLight);

    PaletteMesh cell(kit);
    MechModel::Cell({cell}, Zero, PaletteMesh::Glow);
    CellMesh = kit.MakeMesh(cell, "MechCell");
    for (const int side : {0, 1})
    {
        // Shifting by -ArmPivot puts the mesh's origin at the shoulder, so it lines up with the
        // bone that ArmMatrix reports. The Glow slot keeps its light coloured without the mech's
        // own materials.
        PaletteMesh arm(kit);
        Arm({arm, -ArmPivot(side)}, side, PaletteMesh::Glow);
        ArmMesh[side] = kit.MakeMesh(arm, "MechArm" + std::to_string(side));
    }
    Pose({});
}

void MechRig::Pose(const MechPose& pose)
{
    if (!Model)
        return;
    const float rise = Clamp01(pose.Rise), off = 1 - Clamp01(pose.Power);
    // The landing dip fills the last quarter of Rise: 0 at 0.75, deepest at 0.875 and back to 0 at
    // 1.
    const float dip = rise >= 0.75f && rise < 1 ? std::sin((rise - 0.75f) * 4 * Pi) : 0;
    // The larger of landing dip and power loss wins, so they never add up to a deeper crouch.
    // Tread and the hips are filled in below because they need Topple and Stride first.
    Drive drive{.Topple = SmoothStep(0, 1, pose.Fall), .Off = off, .Crouch = std::max(0.8f * dip, off),
                .Stride = std::sin(2 * Pi * pose.Time / StepSeconds)};
    drive.Tread = (1 - drive.Topple) * (1 - off) * Clamp01(pose.Walk);
    drive.HipsAt = HipsPivot + Vec3(0, 0.06f * std::abs(drive.Stride) * drive.Tread - 0.55f * drive.Crouch, 0);
    drive.HipsTurn = Euler(0, 0, 2.5f * drive.Stride * drive.Tread);
    Place(pose, drive);
    Tread(drive);

    const float recoil = Clamp01(pose.Recoil), sway = drive.Stride * drive.Tread;
    Bones[Hips]->SetLocalPose(drive.HipsAt, drive.HipsTurn);
    // Power loss also raises Crouch, so the factor 1 - off keeps that from leaning the torso back
    // against its 16 degree slump.
    Turn(Torso, 16 * off - 6 * recoil - 4 * drive.Crouch * (1 - off), 0, -2 * sway);
    // The idle glance fades as Twist grows: half is left at 15 degrees, none from 30 on.
    Turn(Head, 24 * off + 8 * std::sin(0.7f * pose.Time) * drive.Tread,
         (1 - off) * pose.Twist + 10 * std::sin(0.45f * pose.Time) * drive.Tread * (1 - Clamp01(std::abs(pose.Twist) / 30)));
    Turn(ArmL, 28 * off + 7 * sway - 5 * recoil, 0, 6 * off);
    Turn(ArmR, 28 * off - 7 * sway - 5 * recoil, 0, -6 * off);

    // Bits 0 to 3 of Broken stand for the cells, 4 and 5 for the arms, so the arm bits depend on
    // Cells being 4. A broken part shrinks to a thousandth, not to zero, which would leave its
    // matrix without an inverse.
    const auto keep = [&](int bone, int part) { Scale(bone, Vec3(pose.Broken >> part & 1 ? 0.001f : 1)); };
    for (int i = 0; i < Cells; ++i)
        keep(FirstCell + i, i);
    keep(ArmL, 4);
    keep(ArmR, 5);
    Shine(pose, drive);
}

void MechRig::Place(const MechPose& pose, const Drive& drive) const
{
    Root->SetRotation(Euler(0, pose.Yaw, 0));
    // It tips over its heels.
    const Quat lean = Euler(-84 * drive.Topple, 0, 0);
    const Vec3 heels(0, 0, -0.75f);
    // The fall ends at Rise 0.75. Squaring slows it near the ground: the height is 34 at Rise 0,
    // 8.5 at 0.375 and 0 at 0.75.
    const float drop = std::max(0.0f, 1 - Clamp01(pose.Rise) / 0.75f);
    Model->SetLocalPose(heels - lean * heels + Vec3(0, DropHeight * drop * drop, 0), lean);

    const float burst = Clamp01(pose.Burst), recall = Clamp01(pose.Recall);
    // The body swells to 1.1 by Burst 0.25, then shrinks to almost nothing. Both halves meet at
    // 1.1, so a change to one needs the other changed too.
    const float size = burst < 0.25f ? 1 + 0.4f * burst : std::max(0.001f, 1.1f * (1 - (burst - 0.25f) / 0.75f));
    Model->SetLocalScale(size * Vec3(1 - 0.95f * recall, 1 + 0.6f * recall, 1 - 0.95f * recall));
}

void MechRig::Tread(const Drive& drive) const
{
    for (size_t side = 0; side < Legs.size(); ++side)
    {
        const Leg& leg = Legs[side];
        const float lift = drive.Tread * std::max(0.0f, side == 0 ? drive.Stride : -drive.Stride);
        // The thighs do not hang from Hips, so the hip end of each leg is carried along with the
        // hips by hand. Opposite signs of Stride lift the two feet, so one is always down.
        leg.Bend(drive.HipsAt + drive.HipsTurn * (leg.Hip - HipsPivot), leg.Ankle + Vec3(0, leg.Lift, 0.25f) * lift, Euler(6 * lift, 0, 0));
    }
}

void MechRig::Shine(const MechPose& pose, const Drive& drive) const
{
    const float t = pose.Time, power = 1 - drive.Off;
    const float hurt = pose.Hurt > 0.01f ? 1 - 0.35f * pose.Hurt * std::max(0.0f, std::sin(47 * t)) : 1;
    // Flickers only while power is partly gone; fully on or fully off, the light is steady.
    const float flicker = drive.Off > 0.01f && drive.Off < 0.99f && std::sin(31 * t) <= 0.2f ? 0.45f : 1;
    const float pulse = 0.85f + 0.15f * std::sin(2.6f * t) + 0.8f * Clamp01(pose.Burst) + 0.9f * Clamp01(pose.Charge);
    const Color& mood = pose.Phase > 2 ? Furious : pose.Phase == 2 ? Angry : Calm;
    _lights->BaseColor = Dimmed(mood, flicker * (0.06f + 0.94f * power) * hurt * pulse);
    _cellLight->BaseColor = Dimmed(CellGreen, (0.8f + 0.2f * std::sin(3.3f * t + 1)) * (0.05f + 0.95f * power) * flicker);
}

Vec3 MechRig::Core() const { return PointOf(Torso, CoreAt - TorsoPivot, 4.8f); }
Vec3 MechRig::Pod(int side) const { return PointOf(Torso, PodAt(side) - TorsoPivot, 7.4f); }
Vec3 MechRig::Muzzle(int side) const { return PointOf(ArmL + side, MuzzleAt(side) - ArmPivot(side), 5); }
Mat4 MechRig::CellMatrix(int cell) const { return cell >= 0 && cell < Cells ? PlaceOf(FirstCell + cell) : Mat4(1.0f); }
Mat4 MechRig::ArmMatrix(int side) const { return side == 0 || side == 1 ? PlaceOf(ArmL + side) : Mat4(1.0f); }

Vec3 MechRig::Foot(int side) const
{
    const Leg& leg = Legs.at(side);
    // The foot bone sits at the ankle, so going down by the ankle's height reaches the sole.
    return leg.Foot ? TransformPoint(leg.Foot->LocalToWorld(), {0, -leg.Ankle.y, 0.3f}) : PointOf(-1, Zero, 0);
}

}
