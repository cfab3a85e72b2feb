#pragma once

#include "games/gloamforge/logic/stage/shared/ActionResult.h"
#include "games/gloamforge/logic/world/StageWorld.h"

/// Where blocks may be placed, and what keeps them there.
namespace Zuvo::Games::Gloamforge::Logic::Placing
{

/// Whether a place takes a block at all: lava does, as air.
ActionResult Room(const VoxelGrid& world, const Cell& c);
/// Whether a player whose eye is there may put the block into a place with room. Whether somebody stands in its way isn't asked here.
ActionResult May(const StageWorld& gen, const Vec3& eye, const Cell& c, Block b);

/// Torches hold on floors and walls, some blocks only on floors, all others beside anything solid.
bool Supported(const VoxelGrid& world, const Cell& c, Block b);
bool TorchHolds(const VoxelGrid& world, const Cell& c);
bool TouchesSolid(const VoxelGrid& world, const Cell& c);

/// Players appear here.
bool IsSpawnCell(const StageWorld& gen, const Cell& c);
bool IsGateArrival(const StageWorld& gen, const Cell& c);

}
