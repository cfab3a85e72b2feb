#pragma once

#include "games/mystery/logic/StationPlan.h"
#include "platform/logic/Flat.h"

/// The station in play, on this machine, and how far players reach in every one of them. Lengths in metres.
namespace Zuvo::Games::Mystery::Logic::StationMap
{

inline constexpr float WallHeight = 3.0f;
inline constexpr float CorridorWidth = 4.0f;
inline constexpr float WorkReach = 2.2f;
inline constexpr float BellReach = 4.2f;          ///< From the middle of the table, on which it stands.
inline constexpr float FreezeReach = 2.0f;
inline constexpr float ReportReach = 3.0f;
inline constexpr float ServerReachSlack = 0.8f;    ///< The server allows this much more: the player has moved on meanwhile.
inline constexpr float TableRadius = 2.0f;
inline constexpr float TableClearance = 0.8f;
inline constexpr float SpawnRadius = 2.5f;

/// The polar station until one is selected.
const StationPlan& Current();
/// False for an unknown id, which gives the polar station.
bool Select(std::string_view mapId);

/// How near a player must be to work there.
constexpr float Reach(const Spot& spot) { return spot.Kind == SpotKind::Bell ? BellReach : WorkReach; }

/// On the ground: heights don't count.
Vec3 ClosestOnSegment(const Vec3& p, const Vec3& a, const Vec3& b);
/// On the ground: heights don't count.
inline float DistanceToSegment(const Vec3& p, const Vec3& a, const Vec3& b)
{
    return Platform::Logic::Flat::DistanceXZ(p, ClosestOnSegment(p, a, b));
}

}
