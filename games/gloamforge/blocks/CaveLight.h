#pragma once

#include <vector>

#include "games/gloamforge/logic/world/VoxelMesher.h"

namespace Zuvo::Games::Gloamforge
{

/// How much daylight reaches the air in front of a chunk's faces. Under a roof it comes in from the sides, a few steps far; deeper
/// in a cave there is none. Trees don't count as roofs.
class CaveLight
{
public:
    static constexpr int Reach = 5;     ///< Cells that daylight comes in.
    static constexpr int Levels = 4;    ///< 0 is the open, the last a cave.

    explicit CaveLight(const Logic::VoxelGrid& grid) : _grid(grid) {}

    /// Looks at the roofs over that chunk and around it.
    void MoveTo(const Int3& chunk);
    int LevelAt(const Logic::Cell& air) const;
    /// The highest roof of a column below a height; −1 without any.
    static int RoofBelow(const Logic::VoxelGrid& grid, int x, int y, int z);

private:
    static constexpr int Across = Logic::VoxelMesher::Chunk + 2 * (Reach + 1);

    int RoofAt(int x, int z) const { return _roofs[static_cast<size_t>(x - _x + (z - _z) * Across)]; }

    const Logic::VoxelGrid& _grid;
    int _x = 0, _z = 0;
    std::vector<int> _roofs = std::vector<int>(Across * Across);
};

}
