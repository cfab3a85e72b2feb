/*
 * Answers small questions about single cells by reading the voxel grid, without any state of its
 * own; the neighbour tests share one table of the six faces.
 */
#include "games/gloamforge/bot/island/CellTests.h"

#include "games/gloamforge/bot/island/BotRoutes.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr Cell Sides[]{{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};

}

int CellTests::SolidUnder(const VoxelGrid& world, const Cell& c)
{
    int solid = 0;
    // Stops at the second solid cell, so 2 means two or more; an empty column is read down to y =
    // 0.
    for (int y = c.Y - 1; y >= 0 && solid < 2; --y)
        solid += world.IsSolid(c.X, y, c.Z);
    return solid;
}

bool CellTests::Open(const VoxelGrid& world, const Cell& c)
{
    return std::ranges::any_of(Sides, [&](const Cell& side) { return world.Get(c + side) == Block::Air; });
}

bool CellTests::BurnsBeside(const VoxelGrid& world, const Cell& c)
{
    return std::ranges::any_of(Sides, [&](const Cell& side) { return BotRoutes::Burns(world.Get(c + side)); });
}

bool CellTests::ColumnEmpty(const VoxelGrid& world, int x, int z)
{
    for (int y = 0; y < world.SizeY(); ++y)
        if (world.IsSolid(x, y, z))
            return false;
    return true;
}

bool CellTests::BarHides(const VoxelGrid& world, const Vec3& eye, const Cell& target)
{
    constexpr float Beyond = 0.6f, BarReach = 4.0f;
    const Vec3 way = target.Center() - eye;
    const float distance = glm::length(way);
    // The ray runs 0.6 past the target's centre. With the eye at that centre there is no direction
    // to cast in, and the answer is false.
    const std::optional<VoxelHit> hit = distance > 0.001f ? world.Raycast(eye, way, distance + Beyond, true) : std::nullopt;
    return hit && world.Get(hit->Cell) == Block::IronBars && glm::distance(eye, hit->Cell.Center()) <= BarReach;
}

}
