#pragma once

#include <optional>
#include <span>

#include "games/quillnap/logic/map/Sight.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Something to shoot at.
struct SlingTarget
{
    int Index;    ///< its id, from `SlingTargets`
    Vec3 Point;
};

/// One number for everything that can be hit: parts of a boss are 0 to 8.
namespace SlingTargets
{
inline constexpr int DroneBase = 100, CrateBase = 200, HeadBase = 300;

constexpr int Drone(int i) { return DroneBase + i; }
constexpr int Crate(int i) { return CrateBase + i; }
constexpr int Head(int i) { return HeadBase + i; }
constexpr bool IsPart(int id) { return id >= 0 && id < 9; }
constexpr bool IsDrone(int id) { return id >= DroneBase && id < DroneBase + 16; }
constexpr bool IsCrate(int id) { return id >= CrateBase && id < CrateBase + 3; }
constexpr bool IsHead(int id) { return id >= HeadBase && id < HeadBase + 16; }
// -1 for the id of something else
constexpr int DroneOf(int id) { return IsDrone(id) ? id - DroneBase : -1; }
constexpr int CrateOf(int id) { return IsCrate(id) ? id - CrateBase : -1; }
constexpr int HeadOf(int id) { return IsHead(id) ? id - HeadBase : -1; }
}

/// Aiming, the same on the phone that shoots and on the server that judges. Yaw in degrees; no sight check: nothing hides.
namespace Sling
{
/// How many degrees off the aim a point lies; none for one that can't be hit.
std::optional<float> Passes(const Vec3& shooter, float yaw, const Vec3& point, const ISightCheck* sight);
/// The place in the list of what a shot hits, or -1. The hint is the id that the player saw marked; it counts while it can be
/// hit.
int Pick(const Vec3& shooter, float yaw, std::span<const SlingTarget> targets, int hint, const ISightCheck* sight);
/// Where a shot lands when it hits nothing.
Vec3 MissPoint(const Vec3& shooter, float yaw);
}

}
