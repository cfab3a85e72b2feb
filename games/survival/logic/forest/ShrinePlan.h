#pragma once

#include <array>

#include "games/survival/logic/creatures/CultSpec.h"
#include "games/survival/logic/forest/Polar.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Survival::Logic
{

/// The Mist Shrine: a walled square with a chest, guarded by cultists, somewhere far out.
struct ShrineSpec
{
    Vec3 Center = Zero;
    float Yaw = 0;    ///< degrees; the gate faces the camp
    Vec3 Gate = Zero;
    Vec3 Chest = Zero;
};

namespace ShrinePlan
{

// Metres
inline constexpr float Size = 16;
inline constexpr float WallHeight = 3.6f, WallThick = 0.6f, GateWidth = 3.2f;
inline constexpr float Clearing = 13;    ///< Nothing grows this near to its centre.
inline constexpr float Edge = 11.52f;    ///< From its centre: players are sent there once the fog has left this circle.

struct Guard
{
    CultKind Kind;
    Vec3 Post;
};

ShrineSpec For(uint64_t seed);
inline bool Near(const ShrineSpec& shrine, const Vec3& p, float margin)
{
    return Platform::Logic::Flat::DistanceXZ(shrine.Center, p) < margin + Clearing;
}
/// A point across and along the enclosure, the gate ahead.
inline Vec3 Local(const ShrineSpec& shrine, float x, float z) { return shrine.Center + Polar::Turned(shrine.Yaw, x, z); }
std::array<Guard, 4> Guards(const ShrineSpec& shrine);

}

}
