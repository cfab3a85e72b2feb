#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "games/scp/logic/ScpGames.h"
#include "games/scp/logic/site/FurnitureKind.h"

namespace Zuvo::Games::Scp::Logic
{

/// How a stage's place looks and is laid out. Facility zones come first: see `SiteZones::IsSite`.
enum class ZoneKind : uint8_t
{
    Containment, CellBlock, Isolation, Medical, Biolab, Research, ServerCore, Offices, Archive, Warehouse,
    Boiler, PowerPlant, AcidWorks, Corroded, Caves, Sewers, Barracks, Manor, Attic, Theater,
    Studio, Museum, Gallery, Tomb, School, Nursery, Hotel, Apartments, ColdStorage, Hive,
    Dressing, Chapel, Kitchen, Garage,
    StoreShowroom, StoreKitchens, StoreBaths, StoreKids, StoreLighting, StoreDepot,
    ForestPine, ForestBirch, ForestAutumn, ForestDead, ForestSwamp,
    StairsConcrete, StairsBrick, StairsTile, StairsIron, StairsWood,
    MazeRust, MazeSteel, MazeMoss, MazeSoot, MazePaint,
    VillageSummer, VillageAutumn, VillageWinter, VillageRain, VillageFog,
};
inline constexpr int ZoneKindCount = 60;

enum class MazeStyle : uint8_t
{
    Labyrinth,
    Branchy,     ///< many short dead ends
    Straight,    ///< long corridors
    Looped,      ///< extra ways round
};

enum class CarveStyle : uint8_t
{
    Classic,    ///< corridors three tiles wide
    Wide,
    Halls,    ///< corridors as open as rooms
    Caves,
};

enum class RoomPattern : uint8_t
{
    None,
    Pillars,
    RacksZ,
    RacksX,
    Corners,
    Rows,
    OuterCorners,
};

/// One way of filling the middle of a cell, with its share among the zone's others.
struct ZoneFill
{
    RoomPattern Pattern = RoomPattern::None;
    FurnitureKind Piece = FurnitureKind::None;
    float Weight = 0.0f;

    /// Tall pieces hide what stands behind them.
    constexpr bool Tall() const { return Pattern >= RoomPattern::Pillars && Pattern <= RoomPattern::RacksX; }
};

struct ZoneLayout
{
    MazeStyle Maze = MazeStyle::Labyrinth;
    CarveStyle Carve = CarveStyle::Classic;
    float Ceiling = 3.4f;       ///< metres; never lower
    float RoomShare = 0.22f;    ///< chance of an ordinary corridor cell to be a room
    int ExtraLoops = 0;
    std::vector<ZoneFill> Rooms;
    float RoomFill = 0.7f;            ///< share of rooms with a fill
    std::vector<ZoneFill> Halls;    ///< for corridors, with `CarveStyle::Halls`
    float HallFill = 0.6f;
    std::vector<FurnitureKind> AlongWalls;
    FurnitureKind Spawn = FurnitureKind::Bunk;    ///< along the walls of the room where players start
};

/// Which zones a game travels through, stage by stage, and how each is laid out.
namespace SiteZones
{

std::span<const ZoneKind> Route(const ScpGame& game);
ZoneKind For(const ScpGame& game, int stage);
/// How often the game's route was completed before this stage; views tint the place by it.
int VisitOf(const ScpGame& game, int stage);
/// A facility zone: the others' sites have builders of their own and no layout that matters.
constexpr bool IsSite(ZoneKind zone) { return zone < ZoneKind::StoreShowroom; }
const ZoneLayout& Layout(ZoneKind zone);

}

}
