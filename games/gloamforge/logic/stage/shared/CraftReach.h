#pragma once

#include <optional>

#include "games/gloamforge/logic/rules/MobKind.h"
#include "games/gloamforge/logic/stage/items/Recipes.h"
#include "games/gloamforge/logic/stage/shared/ActionResult.h"
#include "games/gloamforge/logic/stage/sky/CraftClock.h"
#include "games/gloamforge/logic/world/VoxelGrid.h"

namespace Zuvo::Games::Gloamforge::Logic
{

enum class StrikeReach : uint8_t { InReach, TooFar, NotFacing, Hidden };

/// What a player gets at. Phones ask the same questions before they offer or predict something; for strikes they ask a
/// little more strictly, so that the server still agrees when the request arrives.
namespace CraftReach
{

inline constexpr float Reach = 5.0f;    ///< Metres from the eye to the middle of a cell.

/// Metres on the ground, and how well one must face the target: the cosine.
struct StrikeLimits
{
    float Reach, Cone, AnimalCone;
};
inline constexpr StrikeLimits ServerStrike{2.8f, 0.26f, 0.8f};
inline constexpr StrikeLimits PhoneStrike{2.65f, 0.3f, 0.84f};

/// Whether the eye sees the cell's middle or that of one of its sides. Hands don't reach past torches, eyes do.
bool VisibleFrom(const VoxelGrid& world, const Vec3& eye, const Cell& c, bool pastTorches = false);
/// The torch or the plant that alone hides a cell from the eye.
std::optional<Cell> TorchBefore(const VoxelGrid& world, const Vec3& eye, const Cell& c);
/// The crystal right behind a torch or a plant, whose cell is mostly air. None where that way meets anything else first.
std::optional<Cell> CrystalPast(const VoxelGrid& world, const Vec3& from, const Vec3& way, float length);

/// The pickaxe that a block needs. Crystal ore needs what its stage says; without a stage the block's own.
ToolTier TierToBreak(const StageSpec* spec, Block b);
/// Whether a player may mine this cell now. Without a stage nothing sleeps.
ActionResult Dig(const VoxelGrid& world, const StageSpec* spec, const ClockReading& now, const Vec3& eye, const Cell& c,
                 ToolTier pickaxe);

/// Whether a strike from these feet meets a creature at those.
StrikeReach StrikeCheck(const VoxelGrid& world, const Vec3& me, const Vec3& mob, MobKind kind, float yaw,
                        const StrikeLimits& limits);
inline StrikeReach Strike(const VoxelGrid& world, const Vec3& me, const Vec3& mob, MobKind kind, float cameraYaw)
{
    return StrikeCheck(world, me, mob, kind, cameraYaw, PhoneStrike);
}
/// Of all creatures that a strike meets, it hits the one with the least of this: the nearest, dangers a little before others.
float StrikeOrder(const Vec3& me, const Vec3& mob, MobKind kind);
/// Whether a fireball or an orb can be struck out of the air.
bool FireballInReach(const VoxelGrid& world, const Vec3& eye, float yaw, const Vec3& ball, const StrikeLimits& limits);

/// The nearest table or furnace. For what the hand makes there is none to find: ask `IsAtHand`.
std::optional<Cell> StationNear(const VoxelGrid& world, const Vec3& feet, Station station, float reach = Recipes::StationReach);
inline bool IsAtHand(const VoxelGrid& world, const Vec3& feet, Station station)
{
    return station == Station::Hand || StationNear(world, feet, station);
}

/// The cell where a jumping player took off: a block can be put there ...
std::optional<Cell> BuildUpCell(const VoxelGrid& world, const Vec3& takeOffFeet);
/// ... as soon as their feet are clear of it.
inline bool ClearOf(float feetY, int cellY) { return feetY >= static_cast<float>(cellY) + 1.1f; }

}

}
