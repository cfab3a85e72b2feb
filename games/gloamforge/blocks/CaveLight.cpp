/*
 * Grades the daylight in an air cell by the roofs over it and around it. MoveTo stores the roof
 * height of each column in and near a chunk, and LevelAt only reads that store. So call MoveTo
 * first, and again after roofs change.
 */
#include "games/gloamforge/blocks/CaveLight.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

constexpr Cell Around[] = {{2, 0, 0}, {-2, 0, 0}, {0, 0, 2}, {0, 0, -2}, {3, 0, 3}, {3, 0, -3},
                           {-3, 0, 3}, {-3, 0, -3}, {CaveLight::Reach, 0, 0}, {-CaveLight::Reach, 0, 0}, {0, 0, CaveLight::Reach}, {0, 0, -CaveLight::Reach}};

}

int CaveLight::RoofBelow(const VoxelGrid& grid, int x, int y, int z)
{
    for (--y; y >= 0; --y)
        if (const Block block = grid.Get(x, y, z); Blocks::IsOpaque(block) && block != Block::Leaves && block != Block::Log)
            return y;
    return -1;
}

void CaveLight::MoveTo(const Int3& chunk)
{
    _x = chunk.x * VoxelMesher::Chunk - Reach - 1;
    _z = chunk.z * VoxelMesher::Chunk - Reach - 1;
    for (int z = 0; z < Across; ++z)
        for (int x = 0; x < Across; ++x)
            _roofs[static_cast<size_t>(x + z * Across)] = RoofBelow(_grid, _x + x, _grid.SizeY(), _z + z);
}

int CaveLight::LevelAt(const Cell& air) const
{
    if (RoofAt(air.X, air.Z) <= air.Y)
        return 0;
    int open = 0;
    for (const Cell& step : Around)
        open += RoofAt(air.X + step.X, air.Z + step.Z) <= air.Y;
    // Twelve columns were sampled: five or more open ones give 1, one to four give 2, none gives
    // 3.
    return open >= 5 ? 1 : open >= 1 ? 2 : 3;
}

}
