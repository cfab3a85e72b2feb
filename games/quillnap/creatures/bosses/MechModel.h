#pragma once

#include "games/quillnap/creatures/RigBuilder.h"

/// What the mech is made of. Places are the model's own; its front is +z.
namespace Zuvo::Games::Quillnap::MechModel
{

enum { Hips = 1, Torso, Head, ArmL, ArmR, ThighL, ThighR, FirstCell };
inline constexpr int Cells = 4;

inline constexpr Vec3 HipsPivot{0, 3.2f, 0}, TorsoPivot{0, 3.7f, 0}, HeadPivot{0, 6.95f, 0.05f}, CoreAt{0, 4.8f, 0.85f};
constexpr Vec3 OnSide(int side, const Vec3& right) { return {side == 0 ? -right.x : right.x, right.y, right.z}; }
constexpr Vec3 ArmPivot(int side) { return OnSide(side, {2.3f, 6.25f, 0.1f}); }
constexpr Vec3 PodAt(int side) { return OnSide(side, {1.25f, 7.45f, -0.2f}); }
constexpr Vec3 MuzzleAt(int side) { return OnSide(side, {3.4f, 5.2f, 2.1f}); }
Vec3 CellAt(int cell);

void Build(RigBuilder& b);
/// `glow`: the slot of what shines on it.
void Arm(const ModelFrame& m, int side, int glow);
void Cell(const ModelFrame& m, const Vec3& at, int glow);

}
