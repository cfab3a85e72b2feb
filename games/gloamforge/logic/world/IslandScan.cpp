/*
 * Walks the cells of a grid once and notes the few kinds of block worth finding again, so that
 * later users needn't search the whole grid. Kept blocks are listed by cell index, in ascending
 * order.
 */
#include "games/gloamforge/logic/world/IslandScan.h"

namespace Zuvo::Games::Gloamforge::Logic
{

bool IslandScan::Kept(Block b)
{
    switch (b)
    {
    case Block::CrystalOre:
    case Block::Bed:
    case Block::Spawner:
    case Block::Lava:
    case Block::Amethyst:
    case Block::Icicle:
    case Block::GlowLichen:
    case Block::Ear:
    case Block::Screamer:
    case Block::Eyeblossom:
    case Block::Heart:
    case Block::SoulFlame:
    case Block::GlowCluster:
    case Block::CryingObsidian:
    case Block::LightRod:
    case Block::Gateway:
    case Block::IronBars: return true;
    default: return false;
    }
}

IslandScan IslandScan::Of(const VoxelGrid& grid)
{
    IslandScan scan;
    scan.SizeX = grid.SizeX();
    scan.SizeY = grid.SizeY();
    scan.SizeZ = grid.SizeZ();
    scan.SeaSquares.resize(static_cast<size_t>(SquaresAcross(scan.SizeX)) * SquaresAcross(scan.SizeZ));
    const std::span<const uint8_t> cells = grid.RawCells();
    for (int i = 0; i < grid.CellCount(); ++i)
    {
        const Block b = static_cast<Block>(cells[i]);
        // The sea is noted by square instead of by cell, so its size doesn't lengthen the list. A
        // cell at X 40, Z 70 marks column 1 of row 2.
        if (b == Block::LavaSea)
        {
            const Cell c = grid.CellAt(i);
            scan.SeaSquares[c.X / 32 + c.Z / 32 * SquaresAcross(scan.SizeX)] = true;
            scan.HasSea = true;
        }
        else if (Kept(b))
            scan.Cells.push_back(i);
    }
    return scan;
}

}
