#pragma once

#include <optional>

#include "games/gloamforge/logic/generation/AirPieces.h"
#include "games/gloamforge/logic/generation/AnimalColumns.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// Finds out what a place for a dungeon room is worth, and digs it. Rooms are 7 × 5 × 7 cells with their walls and named by
/// their lowest corner.
class DungeonRooms
{
public:
    static constexpr int DungeonSize = 7, DungeonHeight = 5;

    DungeonRooms(Site& site, AirPieces& air, const AnimalColumns& animals) : _site(site), _air(air), _animals(animals) {}

    /// Whether there is rock to build in, clear of earlier rooms and their stairs.
    bool RoomFits(const Cell& corner) const;
    /// Negative for places that won't do. `beat` is the best score so far: what can't reach it is not looked at closely.
    float RoomScore(const Cell& corner, float beat);
    Dungeon DigDungeon(const Cell& corner, SimRandom& rng);

private:
    /// How a room touches the caves around it.
    struct WaysIn
    {
        int Open = 0;         ///< cells of walls and ceiling that are air
        int Doors = 0;        ///< of them those that lead on
        int DoorWorth = 0;    ///< of the best one
        int Walls = 0;        ///< wall cells that one dig would open ...
        int WallWorth = 0;    ///< ... the best one's worth ...
        Cell Wall;            ///< ... and the cell
        int Roofs = 0, RoofWorth = 0;
        Cell Roof;

        bool HasDoor() const { return Doors > 0 && DoorWorth > 0; }
        bool HasWall() const { return Walls > 0 && WallWorth >= 1; }
        bool HasRoof() const { return Roofs > 0 && RoofWorth >= 1; }
    };
    /// A way up out of the middle of one wall.
    struct Stair
    {
        int Side = 0, Steps = -1;
    };

    WaysIn FindWaysIn(const Cell& corner) const;
    int StairSteps(const Cell& corner, int side) const;
    Stair BestStair(const Cell& corner) const;
    void DigStair(const Cell& corner, const Stair& stair, std::vector<Cell>& dug);
    void LayShell(const Cell& corner, SimRandom& rng);
    bool Reached(const Dungeon& dungeon) const;
    MobKind CageKind(SimRandom& rng) const;
    void PlaceChests(Dungeon& dungeon, SimRandom& rng);
    bool ChestFits(const Dungeon& dungeon, const Cell& at, int side, bool strict) const;

    Site& _site;
    AirPieces& _air;
    const AnimalColumns& _animals;
};

}
