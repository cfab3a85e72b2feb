#pragma once

#include "games/quillnap/logic/map/Spaces.h"

/// The three portals: valley to dimension, dimension to valley, hollow to the dimension's station. A player who walks through
/// an opening comes out elsewhere.
namespace Zuvo::Games::Quillnap::Logic::PortalRules
{

inline constexpr float OpeningHalfSpan = 1.6f, OpeningHalfDepth = 0.45f;
inline constexpr double HoldSeconds = 0.5;     ///< a player stands still after a pass, so that the move can reach the phone
inline constexpr double RearmSeconds = 1.5;    ///< before the same player may pass again, or they would bounce back
inline constexpr double RefuseEvery = 3.0;     ///< between two refusals told to the same player
inline constexpr float SweepMax = 60.0f;       ///< a longer move was a jump, not a walk

inline constexpr float MainFacing = 90.0f, HomeFacing = 0.0f, HollowFacing = 0.0f;

inline constexpr Vec3 IntoDimension{2150.0f, 0.0f, 31.0f};
inline constexpr Vec3 IntoMain{-52.5f, 0.0f, 24.0f};
inline constexpr Vec3 IntoStation{2215.0f, 0.0f, 37.0f};
inline constexpr float IntoDimensionYaw = 0.0f, IntoMainYaw = 90.0f, IntoStationYaw = 270.0f;

const Vec3& MainPortal();
const Vec3& HomePortal();
const Vec3& HollowPortal();

// The portal that leads out of a space
const Vec3& PortalOf(EggSpace space);
float FacingOf(EggSpace space);
const Vec3& ExitOf(EggSpace space);
float ExitYawOf(EggSpace space);

/// Whether a straight move touches the opening of a portal in the middle, turned to a heading.
bool Touches(const Vec3& from, const Vec3& to, const Vec3& middle, float facing);
inline bool Touches(const Vec3& from, const Vec3& to, EggSpace space)
{
    return Touches(from, to, PortalOf(space), FacingOf(space));
}
inline bool InOpening(const Vec3& p, const Vec3& middle, float facing) { return Touches(p, p, middle, facing); }

}
