#pragma once

#include <algorithm>

#include "games/gloamforge/logic/world/CellMap.h"
#include "games/gloamforge/logic/world/VoxelGrid.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// The ground under grazing animals, which nobody digs away.
class AnimalColumns
{
public:
    AnimalColumns(const VoxelGrid& grid, const std::vector<Cell>& spots) : _sizeX(grid.SizeX())
    {
        for (const Cell& c : spots)
        {
            const int* known = _lowest.Find(c.X + c.Z * _sizeX);
            _lowest.Set(c.X + c.Z * _sizeX, known ? std::min(*known, c.Y) : c.Y);
        }
    }

    bool Holds(const Cell& c) const
    {
        const int* lowest = _lowest.Find(c.X + c.Z * _sizeX);
        return lowest && c.Y >= *lowest - 2;
    }

private:
    int _sizeX;
    CellMap _lowest;    ///< by column
};

}
