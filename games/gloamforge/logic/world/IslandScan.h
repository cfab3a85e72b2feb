#pragma once

#include <vector>

#include "games/gloamforge/logic/world/VoxelGrid.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// What a view needs to find in a fresh island: cells with a model, a light or a sound of their own, and where the lava sea
/// lies. Made once, on the thread that builds the island.
struct IslandScan
{
    std::vector<int> Cells;          ///< grid indices, ascending
    std::vector<char> SeaSquares;    ///< per square of 32 × 32 columns, as the chunk streamer numbers them
    bool HasSea = false;
    int SizeX = 0, SizeY = 0, SizeZ = 0;

    static IslandScan Of(const VoxelGrid& grid);

    bool Fits(const VoxelGrid& grid) const { return grid.SizeX() == SizeX && grid.SizeY() == SizeY && grid.SizeZ() == SizeZ; }

    static bool Kept(Block b);
    static constexpr int SquaresAcross(int cells) { return (cells + 31) / 32; }
};

}
