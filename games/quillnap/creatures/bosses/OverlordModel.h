#pragma once

#include "games/quillnap/creatures/RigBuilder.h"

/// What the overlord is made of. Places are the model's own; its front is +z.
namespace Zuvo::Games::Quillnap::OverlordModel
{

enum { Hips = 1, Chest, Head, FirstLimb, Jaw = FirstLimb + 4 };

inline constexpr Vec3 HipsPivot{0, 4.3f, 0}, ChestPivot{0, 5.4f, 0}, HeadPivot{0, 7.7f, 0.25f}, JawPivot{0, 7.55f, 0.65f};
/// Left arm, right arm, left leg, right leg.
inline constexpr std::array<Vec3, 4> LimbPivot{{{-2.45f, 7.1f, 0.15f}, {2.45f, 7.1f, 0.15f}, {-1.6f, 4.1f, 0}, {1.6f, 4.1f, 0}}};

void Build(RigBuilder& b);
void Limb(const ModelFrame& m, int limb);

}
