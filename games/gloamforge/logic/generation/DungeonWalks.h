#pragma once

#include <array>

#include "games/gloamforge/logic/generation/AnimalColumns.h"
#include "games/gloamforge/logic/generation/CellSet.h"
#include "games/gloamforge/logic/generation/Site.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// Sees to it that whoever gets into a dungeon can walk out again. Walks from each room, and where no walk leads into the open
/// digs the cheapest passage that does: around animals, trees, the beacon and other rooms.
class DungeonWalks
{
public:
    DungeonWalks(Site& site, const AnimalColumns& animals);

    /// Whether it had to dig.
    bool OpenWayOut(Dungeon& dungeon);

private:
    enum Ground { Somewhere, Nowhere, Walking };    ///< what the land beside a cell leads to

    /// One move of the digger: the cell it reaches, from which step, and what must be dug for it.
    struct Step
    {
        int At;
        int From;
        int Cost;
        std::array<int, 3> Dig;
    };

    void Begin(const Dungeon& dungeon);
    bool WalksOut(const Dungeon& dungeon);
    bool DigWayOut(Dungeon& dungeon);
    void DigMoves(const Dungeon& dungeon, int from, const Cell& at, const Side& side);
    void DigMove(const Dungeon& dungeon, int from, const Cell& to, std::initializer_list<Cell> cells);
    void Reach(const Cell& to, int from, int cost, const std::array<int, 3>& dig);
    /// What digging a cell costs, 0 for one that must stay.
    int Diggable(const Dungeon& dungeon, const Cell& c) const;

    /// Whether the land beside a cell leads anywhere.
    bool IsGood(const Cell& c);
    bool Join(const Cell& c);
    bool IsOutside(const Cell& c) const;

    bool IsFloor(const Cell& c) const;
    bool IsStand(const Cell& c) const;
    bool SeesSky(const Cell& c) const;
    /// The cells that one step on foot to a side reaches.
    template <typename Visit>
    void Moves(const Cell& at, const Side& side, Visit&& visit) const;
    template <typename Visit>
    void RoomFloor(const Dungeon& dungeon, Visit&& visit) const;

    Site& _site;
    VoxelGrid& _grid;
    const AnimalColumns& _animals;
    CellSet _rooms;
    CellMap _own;      ///< what was dug for the room in hand
    CellMap _known;    ///< Ground by cell
    CellMap _seen;
    std::vector<Cell> _queue, _region;

    static constexpr int Ring = 32;    ///< more than a move can cost
    std::vector<Step> _steps;
    CellMap _best;                               ///< the cheapest step to each cell
    std::array<std::vector<int>, Ring> _open;    ///< steps by cost
    int _pending = 0;
};

}
