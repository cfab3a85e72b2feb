#pragma once

#include <optional>

#include "games/gloamforge/logic/world/VoxelGrid.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge::Logic
{
namespace Flat = Platform::Logic::Flat;
}

/// What a body in the grid stands in, under and on. A body is an upright box or cylinder over its feet; metres.
namespace Zuvo::Games::Gloamforge::Logic::Bodies
{

// A player's, for what burns, carries or blocks.
inline constexpr float PlayerRadius = 0.35f, PlayerHeight = 1.8f;

/// The cell that a body at these feet stands in. Feet may hang a little below it.
inline Cell StandCellOf(const Vec3& feet) { return Cell::Of(feet + Vec3(0.0f, 0.05f, 0.0f)); }

/// A body must reach 4 cm into a cell to be in it.
bool Overlaps(const Cell& c, const Vec3& feet, float radius, float height);
/// Whether one of `cells` cells, from the feet's upward, holds lava or a gateway.
bool LavaIn(const VoxelGrid& world, const Cell& feet, int cells);
bool GateIn(const VoxelGrid& world, const Cell& feet, int cells);
/// The lowest cell of these blocks that a player's body is in.
std::optional<Cell> Touching(const VoxelGrid& world, const Vec3& feet, bool (*of)(Block));
bool TouchesLava(const VoxelGrid& world, const Vec3& feet);
bool TouchesSoulFlame(const VoxelGrid& world, const Vec3& feet);

/// Whether nothing solid lies above the feet's cell.
bool OpenSky(const VoxelGrid& world, const Vec3& feet);
/// How much of their speed players and creatures keep on the ground here.
float GroundSpeedAt(const VoxelGrid& world, const Vec3& feet, bool player);

/// From a point to the nearest one between a and b.
float DistanceToSegment(const Vec3& point, const Vec3& a, const Vec3& b);

/// Where on its way from a to b (0..1) something first enters an upright cylinder from `low` to `high` above the feet.
std::optional<float> SegmentHitsBody(const Vec3& a, const Vec3& b, const Vec3& feet, float low, float high, float radius);

}
