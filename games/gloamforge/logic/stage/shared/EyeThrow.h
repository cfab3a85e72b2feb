#pragma once

#include "games/gloamforge/logic/stage/shared/ActionResult.h"
#include "games/gloamforge/logic/world/VoxelGrid.h"

/// A thrown Watcher's eye carries its thrower onto the block that it was aimed at, if it comes down on top of it.
namespace Zuvo::Games::Gloamforge::Logic::EyeThrow
{

inline constexpr int ThrowReach = 24;        ///< metres from the thrower's eye to where it lands
inline constexpr float EyeLife = 4.0f;       ///< seconds
inline constexpr float VoidDepth = -6.0f;    ///< Whatever is lower has fallen out of the world.

/// Whether an eye thrown from here would land on the block.
ActionResult ThrowCheck(const VoxelGrid& world, const Vec3& eye, const Cell& c);
/// The middle of the block's top.
Vec3 EyeLandingPoint(const Cell& c);
bool TopStandable(const VoxelGrid& world, const Cell& c);

struct Arc
{
    Vec3 Velocity;
    float Seconds;
};
Arc EyeArc(const Vec3& from, const Vec3& to);

}
