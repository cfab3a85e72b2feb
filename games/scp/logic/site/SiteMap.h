#pragma once

#include <cmath>
#include <optional>
#include <vector>

#include "base/Math.h"
#include "games/scp/logic/site/DoorTest.h"
#include "games/scp/logic/site/FurnitureKind.h"
#include "games/scp/logic/site/MazePlan.h"
#include "games/scp/logic/site/SiteFixtures.h"
#include "games/scp/logic/site/SiteSpec.h"
#include "games/scp/logic/site/StairPlan.h"
#include "games/scp/logic/site/VillagePlan.h"

namespace Zuvo::Games::Scp::Logic
{

enum class Tile : uint8_t
{
    Wall,
    Floor,
    Door,    ///< passable while its door is open
    Prop,    ///< furniture: stops feet, not eyes
};

/// The generated site of one stage: one-metre tiles, cells of 9 × 9 of them, doors, lamps and fixtures. Server, clients
/// and bots build the same one. A match changes it only by `ActivateEntrance` and by smashing a cell's bulbs; what doors
/// and fixtures are doing is the match's own.
///
/// Tile (x, z) covers x..x + 1 and z..z + 1 metres. On pocket maps the tiles reach beyond the cells.
struct SiteMap
{
    static constexpr float TrailSlack = 0.85f;

    explicit SiteMap(const SiteSpec& spec);

    SiteSpec Spec;
    int W, D;    ///< tiles along x and z
    std::vector<Tile> Tiles;
    std::vector<int16_t> DoorAt;    ///< by tile, -1 where no door is
    std::vector<SiteCell> Cells;
    std::vector<SiteDoor> Doors;
    std::vector<SiteLamp> Lamps;
    std::vector<ItemSpot> Spots;
    int SpawnCell = 0, ExitCell = 0;
    int ChamberCell = -1;
    std::vector<Vec3> Spawns;
    Vec3 AnomalyStart{};
    Vec3 Panel{};    ///< takes the fuses
    int GateDoor = -1;
    int EscapeX0 = 0, EscapeZ0 = 0, EscapeX1 = 0, EscapeZ1 = 0;    ///< tiles beyond the gate, both ends included
    std::vector<int> FuseOrder, BatteryOrder;                      ///< spots in the order in which they are used

    bool HasPocket = false;
    Vec3 PocketCenter{};
    std::vector<Vec3> PocketExits;
    int PocketX0 = 0, PocketZ0 = 0;

    std::vector<AcidRoom> AcidRooms;
    int Storeroom = -1;    ///< the room cell farthest from the players' start; only where the doorman hides things
    std::vector<SiteCamera> Cameras;
    std::vector<TeslaGate> Teslas;
    std::vector<SiteMirror> Mirrors;
    bool HasTerminal = false;
    Vec3 Terminal{};
    int TerminalTile = -1;
    std::vector<FurnitureKind> Pieces;    ///< by tile
    std::vector<HideSpot> HideSpots;
    bool Store = false;
    bool HasBell = false;
    Vec3 Bell{};
    int BellTile = -1;
    bool HasPot = false;
    Vec3 Pot{};
    int PotTile = -1;

    std::vector<bool> Trail;    ///< by tile; empty off the forest
    int EastWall = -1;          ///< forest: the first column of its concrete edge
    Vec3 EntryDoor{};           ///< forest: where players come in
    std::optional<StairPlan> Stairs;
    std::optional<VillagePlan> Village;
    std::vector<bool> Road;    ///< by tile; empty off the village
    std::optional<MazePlan> Maze;
    float Ceiling = SiteSpec::CeilingHeight;
    int ActiveEntrance = -1;    ///< of the maze; -1 while none is open

    int CellsX() const { return Spec.CellsX; }
    int CellsZ() const { return Spec.CellsZ; }
    bool Forest() const { return !Trail.empty(); }
    bool Stairwell() const { return Stairs.has_value(); }
    bool Rural() const { return Village.has_value(); }
    bool Cabinet() const { return Maze.has_value(); }

    bool InBounds(int x, int z) const { return x >= 0 && z >= 0 && x < W && z < D; }
    int Index(int x, int z) const { return x + z * W; }
    /// A wall outside the map.
    Tile At(int x, int z) const { return InBounds(x, z) ? Tiles[Index(x, z)] : Tile::Wall; }
    static int TileOf(float v) { return static_cast<int>(std::floor(v)); }
    /// -1 outside the map.
    int TileIndexAt(const Vec3& p) const;
    static Vec3 Center(int x, int z) { return {static_cast<float>(x) + 0.5f, 0.0f, static_cast<float>(z) + 0.5f}; }
    Vec3 CenterOf(int index) const { return Center(index % W, index / W); }
    bool OnFloor(const Vec3& p) const { return At(TileOf(p.x), TileOf(p.z)) == Tile::Floor; }
    /// Null outside the cells, as in the pocket dimension.
    const SiteCell* CellAt(const Vec3& p) const;
    const SiteCell* Cell(int cx, int cz) const;
    FurnitureKind PieceAt(int x, int z) const { return InBounds(x, z) ? Pieces[Index(x, z)] : FurnitureKind::None; }

    bool Passable(int index, DoorTest doorOpen) const;
    bool Passable(int x, int z, DoorTest doorOpen) const { return InBounds(x, z) && Passable(Index(x, z), doorOpen); }
    /// Whether the line on the ground crosses nothing that stops it: sight passes furniture, a walk doesn't.
    bool ClearLine(const Vec3& a, const Vec3& b, DoorTest doorOpen, bool walk = false) const;
    /// Whether a body of that radius can walk the line.
    bool ClearWalk(const Vec3& a, const Vec3& b, float radius, DoorTest doorOpen) const;

    /// The middle of the cell that the point's own leads to by its nearest doorway; none on sites without rooms.
    std::optional<Vec3> BehindNearestDoorway(const Vec3& from) const;
    /// Heading for players who come in there: toward what takes the fuses, or out of where they stand.
    float EntryYaw(const Vec3& at) const;
    bool InEscape(const Vec3& p) const;
    Vec3 EscapeCenter() const;
    /// The middle of the nearest floor tile, at most five tiles away; else the point itself.
    Vec3 NearestFloor(const Vec3& p) const;
    bool InPocket(const Vec3& p) const;
    bool OnPot(int x, int z) const;
    /// The floor's height; 0 everywhere but on stairs.
    float HeightAt(const Vec3& p) const { return Stairs ? Stairs->HeightAt(*this, p) : 0.0f; }
    bool OnRoad(const Vec3& p, float slack) const;
    /// True off the forest.
    bool OnTrail(const Vec3& p) const;
    bool Concrete(int x, int) const { return Forest() && (x < 1 || x >= EastWall); }
    /// Behind one of the maze's entrances.
    bool BeyondCabinet(int x, int z) const;
    /// Makes this entrance the way out, and the place where players start; -1 shuts all.
    void ActivateEntrance(int id);

    /// Whether a flickering cell's light is off at that moment.
    static bool FlickerOff(int cell, float elapsed);
};

}
