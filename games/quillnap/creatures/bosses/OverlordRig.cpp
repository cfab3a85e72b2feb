#include "games/quillnap/creatures/bosses/OverlordRig.h"

#include "games/quillnap/creatures/bosses/OverlordModel.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;
using namespace OverlordModel;

namespace
{

constexpr Color Violet = Color::Hex(0xE07CFF), Pink = Color::Hex(0xFF9AF0);

/// A blow swings out fast and comes back slowly.
float SwingOf(float strike) { return strike <= 0 ? 0 : strike < 0.2f ? strike / 0.2f : 1 - SmoothStep(0, 1, (strike - 0.2f) / 0.8f); }
float HeldBack(float windup, float strike) { return strike <= 0 ? SmoothStep(0, 1, windup) : std::max(0.0f, 1 - strike / 0.2f); }

}

OverlordRig::OverlordRig(Object& parent, EggArtKit& kit) : Creature(parent, "Abyss Overlord"), _eyes(NewLight("OverlordEyes", Violet))
{
    RigBuilder b(*Model, kit);
    OverlordModel::Build(b);
    Wear(b, Bounds::FromCenter({0, 5, 0.3f}, {12, 13, 9}), _eyes);
    for (int i = 0; i < Limbs; ++i)
    {
        PaletteMesh limb(kit);
        Limb({limb, -LimbPivot[i]}, i);
        LimbMesh[i] = kit.MakeMesh(limb, "OverlordLimb" + std::to_string(i));
    }
    Pose({});
}

void OverlordRig::Pose(const OverlordPose& pose)
{
    if (!Model)
        return;
    const float t = pose.Time, burst = Clamp01(pose.Burst), rise = SmoothStep(0, 1, pose.Rise), sink = Clamp01(pose.Sink);
    Root->SetRotation(Euler(0, pose.Yaw + 360 * SmoothStep(0, 1, pose.SweepSpin), 0));
    const float rumble = 2 * sink * (1 - sink) + 4 * rise * (1 - rise);
    Model->SetLocalPosition({0.08f * std::sin(37 * t) * rumble, -9.6f * (1 - rise) - 10.5f * sink * sink,
                             0.06f * std::sin(41 * t) * rumble});
    Model->SetLocalScale(Vec3(burst < 0.25f ? 1 + 0.48f * burst : std::max(0.001f, 1.12f * (1 - (burst - 0.25f) / 0.75f))));

    const float strike = Clamp01(pose.SlamStrike), swing = SwingOf(strike), held = HeldBack(pose.SlamWindup, strike);
    const float sweep = SmoothStep(0, 1, pose.SweepWindup), spinning = pose.SweepSpin > 0 && pose.SweepSpin < 1;
    const float reach = std::max(sweep, spinning), open = std::max(held, sweep);
    // Its feet stay put: it winds up and sways above the hips.
    Turn(Chest, 1.5f * std::sin(1.2f * t) + (pose.SlamArm < 0 ? 26 * swing - 18 * held : 22 * swing - 8 * held),
         3 * std::sin(0.55f * t) - 40 * sweep * (1 - spinning),
         2.2f * std::sin(0.8f * t));
    const float breath = std::sin(1.2f * t);
    Scale(Chest, {1 + 0.015f * breath, 1 + 0.02f * breath, 1 + 0.015f * breath});
    Turn(Head, 8 * swing + 6 * std::sin(0.7f * t) + 10 - 14 * held, 8 * std::sin(0.45f * t));
    Turn(Jaw, 4 * std::max(0.0f, std::sin(1.9f * t)) + 26 * open + 8);
    for (const int arm : {0, 1})
    {
        const float blow = arm == pose.SlamArm ? 165 * held + 48 * swing : 0, side = arm == 0 ? -1 : 1;
        Turn(FirstLimb + arm, 6 * std::sin(0.9f * t + 1.7f * arm) - blow, 0, side * (8 + 75 * reach));
    }
    for (int i = 0; i < Limbs; ++i)
        Scale(FirstLimb + i, Vec3(pose.Broken >> i & 1 ? 0.001f : 1));

    const float rage = Clamp01((pose.Phase - 1) / 2.0f), bright = 1 + 0.4f * open + 0.6f * burst;
    _eyes->BaseColor = {Lerp(Violet.R, Pink.R, rage) * bright, Lerp(Violet.G, Pink.G, rage) * bright,
                        Lerp(Violet.B, Pink.B, rage) * bright};
}

Vec3 OverlordRig::Heart() const { return PointOf(Chest, {0, 0.6f, 1.25f}, 6); }
Vec3 OverlordRig::HeadPoint() const { return PointOf(Head, {0, 0.3f, 0.15f}, 8); }
Mat4 OverlordRig::LimbMatrix(int limb) const { return limb >= 0 && limb < Limbs ? PlaceOf(FirstLimb + limb) : Mat4(1.0f); }

Vec3 OverlordRig::LimbRestPoint(int limb) const
{
    if (!Root)
        return Zero;
    return limb >= 0 && limb < Limbs ? TransformPoint(Root->LocalToWorld(), LimbPivot[limb]) : Root->Position();
}

}
