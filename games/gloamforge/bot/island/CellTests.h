#pragma once

#include "games/gloamforge/logic/world/VoxelGrid.h"

/// Small questions about a cell and what is around it.
namespace Zuvo::Games::Gloamforge::Logic::CellTests
{

/// How many solid cells lie below it in its column, of which two are enough.
int SolidUnder(const VoxelGrid& world, const Cell& c);
/// Air beside, above or below it.
bool Open(const VoxelGrid& world, const Cell& c);
bool BurnsBeside(const VoxelGrid& world, const Cell& c);
bool ColumnEmpty(const VoxelGrid& world, int x, int z);
/// Only iron bars that can be reached hide the target.
bool BarHides(const VoxelGrid& world, const Vec3& eye, const Cell& target);

}
