#pragma once

#include <vector>

#include "games/quillnap/logic/map/Spaces.h"

/// What bots know by heart of valley, dimension and hollow: what stands in the way, how long a walk is, where one can stand.
/// Lengths are metres on the ground.
namespace Zuvo::Games::Quillnap::BotGround
{

using namespace Logic;

inline constexpr float NoWay = 100000.0f;     ///< The length of a way that can't be walked.
inline constexpr float Body = 0.35f;          ///< A bot's radius.
inline constexpr float NorthZ = 76.0f;        ///< Here farms and plaza end, and the valley's road begins.
inline constexpr float SpineZ = 78.0f;        ///< Everybody crosses that line on the road, this far north
inline constexpr float SpineHalf = 3.0f;      ///< and this near to its middle.

inline bool North(const Vec3& p) { return p.z >= NorthZ; }

/// How far it is to walk, through portals too. Obstacles and farm gates don't count.
float TripLength(const Vec3& a, const Vec3& b);

/// Everything round that stops a body within the range, gates and stalls left out. The list is emptied first.
void PropsNear(const Vec3& p, float range, std::vector<Blocker>& into);
/// The gates' pillars, the stalls and the vault of the map that a point lies on.
const std::vector<Blocker>& StallsAndGates(const Vec3& p);
/// Walked into, not around, by whoever wants to get through.
bool IsPortal(const Blocker& b);
/// Whether a body would touch something there.
bool StandBlocked(const Vec3& p, float margin);

/// A free place at that distance from a target, on the side that the bot comes from.
Vec3 StandNear(const Vec3& target, float distance, const Vec3& from);
/// Whether a place lies between the valley's sides, or in another space.
bool InStripBounds(const Vec3& p);

}
