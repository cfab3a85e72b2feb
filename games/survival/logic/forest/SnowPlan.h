#pragma once

#include "games/survival/logic/forest/ForestLayout.h"

/// One wedge of the forest, far out behind the big cabin, lies under snow.
namespace Zuvo::Games::Survival::Logic::SnowPlan
{

inline constexpr float From = ForestLayout::S(70);    ///< metres from the camp
inline constexpr float Fade = ForestLayout::S(6);     ///< metres until it is deep
inline constexpr float HalfAngle = 38;                ///< degrees to either side of the bearing

inline float BearingOf(const Vec3& p) { return Polar::YawOf(p); }
float Bearing();
/// a − b within −180..180: the opposite sign of `Zuvo::DeltaAngle`.
float DeltaAngle(float a, float b);
/// 0 to 1.
float Depth(const Vec3& p);
inline bool Contains(const Vec3& p) { return Depth(p) > 0; }
/// A point of the snow's wedge, `offBearing` degrees off its bearing.
inline Vec3 At(float offBearing, float distance) { return Polar::Heading(Bearing() + offBearing) * distance; }

}
