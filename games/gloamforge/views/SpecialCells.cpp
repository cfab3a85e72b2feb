/*
 * Decides which blocks are tracked as special, and picks the nearest or a random cell around a
 * point by scanning a list once.
 */
#include "games/gloamforge/views/SpecialCells.h"

#include "base/Random.h"
#include "games/gloamforge/logic/world/IslandScan.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

bool SpecialCells::Holds(Block block)
{
    switch (block)
    {
    case Block::Torch:
    case Block::FurnaceLit:
    case Block::JackOLantern:
    case Block::TntLit: return true;
    default: return IslandScan::Kept(block);
    }
}

std::optional<Cell> NearestOf(std::span<const Cell> cells, const Vec3& point, float within)
{
    std::optional<Cell> nearest;
    for (const Cell& cell : cells)
        if (const float distance = glm::distance(cell.Center(), point); distance < within)
        {
            // The limit shrinks with each find, so on a tie the earlier cell stays.
            within = distance;
            nearest = cell;
        }
    return nearest;
}

std::optional<Cell> RandomNear(std::span<const Cell> cells, const Vec3& point, float within)
{
    std::optional<Cell> chosen;
    int seen = 0;
    // The nth cell in reach replaces the choice with chance 1/n, which makes all equally likely:
    // of three, the first stays with 1/2 × 2/3 = 1/3.
    for (const Cell& cell : cells)
        if (glm::distance(cell.Center(), point) <= within && Random::Shared().Below(++seen) == 0)
            chosen = cell;
    return chosen;
}

}
