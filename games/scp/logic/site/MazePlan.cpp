#include "games/scp/logic/site/MazePlan.h"

#include <algorithm>

#include "games/scp/logic/site/GridSteps.h"

namespace Zuvo::Games::Scp::Logic
{

Vec3 MazePlan::Center(int node) const
{
    return {static_cast<float>(TileOf(node % NX) + 1), 0.0f, static_cast<float>(TileOf(node / NX) + 1)};
}

int MazePlan::NodeAt(const Vec3& p) const
{
    const int x = static_cast<int>(std::floor(p.x)) - Origin, z = static_cast<int>(std::floor(p.z)) - Origin;
    if (x < 0 || z < 0 || x / Pitch >= NX || z / Pitch >= NZ)
        return -1;
    return Index(x / Pitch, z / Pitch);
}

int MazePlan::Neighbor(int node, Logic::Links side) const
{
    const int i = node % NX + StepX(side), j = node / NX + StepZ(side);
    return StepX(side) == StepZ(side) || i < 0 || j < 0 || i >= NX || j >= NZ ? -1 : Index(i, j);
}

bool MazePlan::EntranceAt(int node) const
{
    return std::ranges::find(Entrances, node, &MazeEntrance::Node) != Entrances.end();
}

std::vector<int> MazePlan::Steps(int from) const
{
    return GridSteps(Count(), from,
                     [this](int node, Logic::Links side) { return Has(Links[node], side) ? Neighbor(node, side) : -1; });
}

}
