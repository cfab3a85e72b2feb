/*
 * Answers whether a block fits a cell, whether a player may put it there and whether its
 * neighbours hold it. Room looks only at the cell itself; May takes that as settled and tests
 * reach, sight, protected cells and support, in this order, so the first failure is the reason
 * given. Nothing here changes the world.
 */
#include "games/gloamforge/logic/stage/shared/Placing.h"

#include <algorithm>

#include "games/gloamforge/logic/stage/shared/CraftReach.h"

namespace Zuvo::Games::Gloamforge::Logic
{

using enum ActionResult;

namespace
{

constexpr Cell Sides[]{{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}};

/// Feet or head of somebody who stands there.
bool IsBody(const Cell& stand, const Cell& c)
{
    // A body fills two cells, so the one above the feet is protected too.
    return c == stand || c == stand.Offset(0, 1, 0);
}

}

ActionResult Placing::Room(const VoxelGrid& world, const Cell& c)
{
    if (!world.In(c))
        return OutOfWorld;
    const Block there = world.Get(c);
    return there == Block::Air || Blocks::IsLava(there) ? Ok : Occupied;
}

ActionResult Placing::May(const StageWorld& gen, const Vec3& eye, const Cell& c, Block b)
{
    if (glm::distance(eye, c.Center()) > CraftReach::Reach)
        return TooFar;
    if (!gen.World.LineOfSight(eye, c.Center()))
        return Hidden;
    // Torches are exempt, as bodies don't collide with them. A bed isn't solid either, but is
    // still refused.
    if (b != Block::Torch && (IsSpawnCell(gen, c) || IsGateArrival(gen, c)))
        return Protected;
    return Supported(gen.World, c, b) ? Ok : NoSupport;
}

bool Placing::Supported(const VoxelGrid& world, const Cell& c, Block b)
{
    if (b == Block::Torch)
        return TorchHolds(world, c);
    // A bed thus needs the cell below to be solid, while planks may also hang from a ceiling.
    return Blocks::NeedsFloor(b) ? world.IsSolid(c.Offset(0, -1, 0)) : TouchesSolid(world, c);
}

bool Placing::TorchHolds(const VoxelGrid& world, const Cell& c)
{
    // The cell above is left out: a torch never hangs from a ceiling.
    return world.IsSolid(c.Offset(0, -1, 0)) || std::ranges::any_of(Sides, [&](const Cell& side) { return world.IsSolid(c + side); });
}

bool Placing::TouchesSolid(const VoxelGrid& world, const Cell& c)
{
    return TorchHolds(world, c) || world.IsSolid(c.Offset(0, 1, 0));
}

bool Placing::IsSpawnCell(const StageWorld& gen, const Cell& c)
{
    return std::ranges::any_of(gen.Spawns, [&](const Cell& spawn) { return IsBody(spawn, c); });
}

bool Placing::IsGateArrival(const StageWorld& gen, const Cell& c)
{
    return std::ranges::any_of(gen.Gateways, [&](const GatewayPair& pair) { return IsBody(pair.OutA, c) || IsBody(pair.OutB, c); });
}

}
