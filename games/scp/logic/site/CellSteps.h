#pragma once

#include "games/scp/logic/site/GridSteps.h"
#include "games/scp/logic/site/SiteMap.h"

namespace Zuvo::Games::Scp::Logic
{

/// Cells to walk through from one to each other, `NoWay` where none lead there.
inline std::vector<int> CellSteps(const SiteMap& map, int from)
{
    return GridSteps(static_cast<int>(map.Cells.size()), from, [&](int index, Links side)
    {
        const SiteCell& cell = map.Cells[static_cast<size_t>(index)];
        const SiteCell* next = Has(cell.Links, side) ? map.Cell(cell.X + StepX(side), cell.Z + StepZ(side)) : nullptr;
        return next ? next->Index : -1;
    });
}

/// Steps from a place to each tile, `NoWay` where none lead there.
inline std::vector<int> TileSteps(const SiteMap& map, const Vec3& from, DoorTest leads)
{
    return GridSteps(map.W * map.D, map.TileIndexAt(from), [&](int tile, Links side)
    {
        const int x = tile % map.W + StepX(side), z = tile / map.W + StepZ(side);
        return map.Passable(x, z, leads) ? map.Index(x, z) : -1;
    });
}

}
