#pragma once

#include <optional>
#include <vector>

#include "games/gloamforge/logic/world/StageWorld.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The far isles' structure, read back from their blocks alone: of an island made here, received, or changed by play.
struct IslesMap
{
    std::vector<GatewayPair> Gates;
    std::vector<Cell> Hearts;
    std::vector<Cell> PillarTops;    ///< the cell above each pillar: its crystal, its heart or air
    std::vector<IsleInfo> Isles;     ///< the beacon's first
    std::vector<int> IsleOf;         ///< per column, x + SizeX × z: a place in `Isles`, or −1
    int SizeX = 0, SizeZ = 0;

    struct Exit
    {
        Cell Gate, Arrival;
    };

    static IslesMap Read(const VoxelGrid& grid, const Cell& beacon);
    /// What was read when the island was made.
    static IslesMap Of(const StageWorld& world);
    /// Reads a world anew and replaces its lists.
    static void Fill(StageWorld& world);

    /// The isle of a column; −1 over the void and off the map.
    int IsleAt(int x, int z) const;
    /// Where a gate leads.
    std::optional<Exit> Partner(const Cell& gate) const;
};

}
