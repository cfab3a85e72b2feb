#pragma once

#include <algorithm>
#include <array>
#include <vector>

#include "games/gloamforge/logic/rules/StageSpec.h"
#include "games/gloamforge/logic/world/StageWorld.h"
#include "platform/logic/SimRandom.h"

// What every step of making an island works on and asks.
namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

using Platform::Logic::SimRandom;

/// An island in the making.
struct Site
{
    Site(const StageSpec& spec, StageWorld& world)
        : Spec(spec), World(world), Grid(world.World), Height(static_cast<size_t>(spec.SizeX) * spec.SizeZ),
          CenterX(spec.SizeX / 2), CenterZ(spec.SizeZ / 2)
    {
    }

    const StageSpec& Spec;
    StageWorld& World;
    VoxelGrid& Grid;            ///< the world's
    std::vector<int> Height;    ///< per column: the first cell above its ground as it was laid, before anything was dug
    int CenterX, CenterZ;       ///< the beacon's column

    int Column(int x, int z) const { return x + z * Spec.SizeX; }
    int HeightAt(int x, int z) const { return Height[Column(x, z)]; }

    int SquaredFromCenter(int x, int z) const
    {
        return (x - CenterX) * (x - CenterX) + (z - CenterZ) * (z - CenterZ);
    }
    /// In the square around the beacon that stays free of whatever might trip or burn those who arrive.
    bool OverClearing(int x, int z) const { return std::abs(x - CenterX) < 6 && std::abs(z - CenterZ) < 6; }

    /// A generator of one step alone: what others draw never shifts it.
    SimRandom Stream(uint64_t stream) const { return SimRandom(Spec.Seed ^ stream); }
};

struct Side
{
    int X, Z;
};
/// West, east, south, north.
inline constexpr std::array<Side, 4> Sides{{{-1, 0}, {1, 0}, {0, -1}, {0, 1}}};
/// East, west, north, south: the order of trees and of the far isles.
inline constexpr std::array<Side, 4> EastFirst{{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}};
inline constexpr std::array<Cell, 6> Sides6{{{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}};

/// The next cell of a vein: one step in a drawn direction, kept this far from the edges on the ground and within
/// `lowest` .. SizeY − 2.
inline Cell Stray(const Cell& c, const StageSpec& spec, int edge, int lowest, SimRandom& rng)
{
    constexpr std::array<Cell, 6> Steps{{{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, 1, 0}, {0, -1, 0}}};
    const Cell next = c + Steps[rng.Range(0, 6)];
    return {std::clamp(next.X, edge, spec.SizeX - 1 - edge), std::clamp(next.Y, lowest, spec.SizeY - 2),
            std::clamp(next.Z, edge, spec.SizeZ - 1 - edge)};
}

constexpr bool IsOre(Block b)
{
    return b == Block::CoalOre || b == Block::CrystalOre || b == Block::IronOre || b == Block::DiamondOre;
}
constexpr bool IsRock(Block b)
{
    return b == Block::Stone || b == Block::Deepslate;
}
constexpr bool IsSoil(Block b)
{
    return b == Block::Grass || b == Block::Dirt || b == Block::Stone;
}
constexpr bool IsGround(Block b)
{
    return IsSoil(b) || IsOre(b) || b == Block::Deepslate || b == Block::Calcite || b == Block::Amethyst;
}

/// Whether some of the six neighbours passes.
template <typename Test>
bool AnyNeighbour(const VoxelGrid& grid, const Cell& c, Test&& test)
{
    return std::any_of(Sides6.begin(), Sides6.end(), [&](const Cell& side) { return test(grid.Get(c + side)); });
}
/// Whether it can be seen from a cave or the open.
inline bool Exposed(const VoxelGrid& grid, const Cell& c)
{
    return AnyNeighbour(grid, c, [](Block b) { return b == Block::Air; });
}
inline bool BesideOre(const VoxelGrid& grid, const Cell& c)
{
    return AnyNeighbour(grid, c, IsOre);
}

/// Foliage fills air alone, and wood pushes foliage aside.
inline void Leaf(VoxelGrid& grid, int x, int y, int z)
{
    if (grid.Get(x, y, z) == Block::Air)
        grid.SetQuiet(x, y, z, Block::Leaves);
}
inline void Wood(VoxelGrid& grid, int x, int y, int z)
{
    if (const Block b = grid.Get(x, y, z); b == Block::Air || b == Block::Leaves)
        grid.SetQuiet(x, y, z, Block::Log);
}

}
