/*
 * Holds the two tables that decide where a stage takes place and how that place is laid out. A
 * game's id picks a route, and the stage number walks along it and starts over at its end: the
 * remainder gives the zone, the quotient the number of completed rounds. The zone in turn picks a
 * layout from an array built out of the facility table. Both tables are filled while the program's
 * globals are initialised, so the functions here must not be called from the initialisers of
 * globals elsewhere. The spans and references handed out point into this static data, and callers
 * do not own them.
 */
#include "games/scp/logic/site/SiteZones.h"

#include <algorithm>
#include <array>
#include <vector>

namespace Zuvo::Games::Scp::Logic
{

namespace
{

using enum ZoneKind;
using P = RoomPattern;
using F = FurnitureKind;

// One game's journey through the zones. Routes may differ in length, since the length is taken
// from the row itself: the forest, stairwell, maze and village rows have five zones, the others
// six. A route must name at least one zone, because `For` and `VisitOf` divide by its length.
// Adding or removing a zone changes where later stages take place and also when the visit count
// goes up.
struct ZoneRoute
{
    // Compared with the game's id in `Route`. If two rows had the same id, the upper one would
    // win.
    std::string_view Game;
    // In the order of play: the first entry is stage 1, the second stage 2. `Route` hands out a
    // view into this vector, so it must stay unchanged while the program runs.
    std::vector<ZoneKind> Zones;
};

/// The first also serves games that have none.
const std::vector<ZoneRoute> Routes{
    {"scp173", {Containment, CellBlock, Offices, Warehouse, Sewers, Research}},
    {"scp096", {Isolation, Research, Caves, Barracks, Garage, Containment}},
    {"scp106", {Corroded, Sewers, Containment, Boiler, Caves, CellBlock}},
    {"scp049", {Medical, Chapel, Biolab, Archive, Barracks, Kitchen}},
    {"scp939", {Caves, Sewers, Boiler, Warehouse, Garage, PowerPlant}},
    {"scp966", {Barracks, Medical, Offices, Research, Hotel, Archive}},
    {"scp457", {Boiler, PowerPlant, Kitchen, Warehouse, Archive, Garage}},
    {"scp008", {Biolab, Medical, Research, ColdStorage, Kitchen, CellBlock}},
    {"scp280", {PowerPlant, Warehouse, Garage, Sewers, Theater, Caves}},
    {"scp513", {Manor, Attic, Chapel, Hotel, Archive, Nursery}},
    {"scp2006", {Studio, Theater, Manor, Attic, Hotel, Museum}},
    {"scp682", {AcidWorks, Boiler, Sewers, Containment, Caves, PowerPlant}},
    {"scp178", {Offices, Theater, Apartments, Hotel, Gallery, School}},
    {"scp372", {Warehouse, Garage, Offices, Archive, Kitchen, ServerCore}},
    {"scp303", {Hotel, Apartments, Offices, CellBlock, School, Manor}},
    {"scp079", {ServerCore, Research, Offices, PowerPlant, Isolation, Containment}},
    {"scp035", {Theater, Dressing, Manor, Gallery, Museum, Chapel}},
    {"scp3199", {Hive, Biolab, ColdStorage, Sewers, Caves, Research}},
    {"scp250", {Museum, Archive, Tomb, Gallery, Warehouse, Caves}},
    {"scp017", {School, Nursery, Theater, Attic, Apartments, Chapel}},
    {"scp019", {Tomb, Museum, Archive, Caves, Warehouse, Chapel}},
    {"scp1471", {Apartments, Hotel, Offices, Garage, School, Kitchen}},
    {"scp066", {Nursery, School, Attic, Apartments, Manor, Theater}},
    {"scp650", {Gallery, Museum, Manor, Chapel, Theater, Archive}},
    {"scp244", {ColdStorage, Research, Caves, Warehouse, Kitchen, Isolation}},
    {"scp125", {Dressing, Manor, Hotel, Apartments, Gallery, Theater}},
    {"scp3008", {StoreShowroom, StoreKitchens, StoreBaths, StoreKids, StoreLighting, StoreDepot}},
    {"scp860", {ForestPine, ForestBirch, ForestAutumn, ForestDead, ForestSwamp}},
    {"scp087", {StairsConcrete, StairsBrick, StairsTile, StairsIron, StairsWood}},
    {"scp432", {MazeRust, MazeSteel, MazeMoss, MazeSoot, MazePaint}},
    {"scp265", {VillageSummer, VillageAutumn, VillageWinter, VillageRain, VillageFog}},
};

// Ties a layout to its zone. A field that a row leaves out keeps its default from `ZoneLayout`,
// such as the 3.4 m ceiling or the bunks in the starting room; changing a default there therefore
// changes these zones too. `HallFill` is left out in every row, so it is 0.6 throughout. The
// fields a row does name must follow the order in which `ZoneLayout` declares them, as C++ demands
// of designated initialisers.
struct FacilityZone
{
    // Becomes the index in the array of layouts, so the rows themselves may stand in any order,
    // unlike the fills inside them.
    ZoneKind Zone;
    // Weights are relative and need not add up to 1. Containment has 0.5 for crates and 1.0 for
    // cabinets, thus one third and two thirds; with its `RoomFill` of 0.35 about 12 rooms in 100
    // get the crates, 23 the cabinets, and 65 stay without a fill. The rows that carve
    // `CarveStyle::Halls` are the ones that also list `Halls`, so a change of carving style should
    // be made together with that list.
    ZoneLayout Layout;
};

/// The generator picks among a zone's fills and pieces in their order here: another order is another site.
const std::vector<FacilityZone> FacilityZones{
    {Containment, {.Rooms = {{P::Corners, F::Crate, 0.5f}, {P::OuterCorners, F::Cabinet, 1.0f}}, .RoomFill = 0.35f}},
    {CellBlock,
     {.Maze = MazeStyle::Straight, .RoomShare = 0.34f, .Rooms = {{P::OuterCorners, F::Bunk, 1.0f}, {P::Rows, F::Bunk, 0.6f}},
      .AlongWalls = {F::Bunk, F::Locker}}},
    {Isolation,
     {.Ceiling = 3.8f, .Rooms = {{P::Pillars, F::Pod, 1.0f}, {P::Corners, F::Console, 1.0f}},
      .AlongWalls = {F::Console, F::Cabinet}}},
    {Medical,
     {.Maze = MazeStyle::Straight, .RoomShare = 0.3f,
      .Rooms = {{P::Rows, F::Bed, 1.4f}, {P::Corners, F::Trolley, 1.0f}, {P::RacksZ, F::Curtain, 0.6f}},
      .AlongWalls = {F::Bed, F::Cabinet, F::Trolley}}},
    {Biolab,
     {.Maze = MazeStyle::Looped, .Ceiling = 3.8f, .ExtraLoops = 2,
      .Rooms = {{P::Pillars, F::Tank, 1.2f}, {P::Rows, F::Bench, 1.0f}, {P::RacksX, F::Tank, 0.5f}},
      .AlongWalls = {F::Bench, F::Cabinet}}},
    {Research,
     {.Maze = MazeStyle::Looped, .ExtraLoops = 2, .Rooms = {{P::Rows, F::Bench, 1.2f}, {P::Corners, F::Console, 1.0f}},
      .AlongWalls = {F::Bench, F::Console, F::Cabinet}}},
    {ServerCore,
     {.Maze = MazeStyle::Looped, .RoomShare = 0.3f, .ExtraLoops = 1,
      .Rooms = {{P::RacksZ, F::Server, 1.0f}, {P::RacksX, F::Server, 1.0f}}, .RoomFill = 0.9f,
      .AlongWalls = {F::Server, F::Console}}},
    {Offices,
     {.Maze = MazeStyle::Looped, .RoomShare = 0.3f, .ExtraLoops = 2,
      .Rooms = {{P::Corners, F::Desk, 1.3f}, {P::Rows, F::Desk, 1.0f}, {P::RacksZ, F::Partition, 0.6f}},
      .AlongWalls = {F::Desk, F::Cabinet}}},
    {Archive,
     {.Ceiling = 3.8f,
      .Rooms = {{P::RacksZ, F::Bookcase, 1.0f}, {P::RacksX, F::Bookcase, 1.0f}, {P::Corners, F::Table, 0.4f}},
      .RoomFill = 0.9f, .AlongWalls = {F::Cabinet, F::Table}}},
    {Warehouse,
     {.Maze = MazeStyle::Branchy, .Carve = CarveStyle::Wide, .Ceiling = 5.6f,
      .Rooms = {{P::RacksZ, F::PalletRack, 1.0f}, {P::RacksX, F::PalletRack, 1.0f}, {P::Corners, F::Crate, 0.8f}},
      .RoomFill = 0.85f, .AlongWalls = {F::Crate, F::Barrel}}},
    {Boiler,
     {.Ceiling = 4.4f, .Rooms = {{P::Pillars, F::Furnace, 1.0f}, {P::Corners, F::Barrel, 0.7f}},
      .AlongWalls = {F::Barrel, F::Machine}}},
    {PowerPlant,
     {.Maze = MazeStyle::Looped, .Carve = CarveStyle::Wide, .Ceiling = 5.0f, .ExtraLoops = 1,
      .Rooms = {{P::Pillars, F::Generator, 1.0f}, {P::RacksX, F::Generator, 0.6f}}, .AlongWalls = {F::Machine, F::Console}}},
    {AcidWorks,
     {.Carve = CarveStyle::Wide, .Ceiling = 4.8f, .Rooms = {{P::Pillars, F::Vat, 1.0f}, {P::Corners, F::Barrel, 0.6f}},
      .AlongWalls = {F::Machine, F::Barrel}}},
    {Corroded,
     {.Carve = CarveStyle::Caves, .Rooms = {{P::Corners, F::Rubble, 1.0f}, {P::OuterCorners, F::Rubble, 1.0f}},
      .AlongWalls = {F::Rubble, F::Cabinet}}},
    {Caves,
     {.Maze = MazeStyle::Branchy, .Carve = CarveStyle::Caves, .Ceiling = 4.2f,
      .Rooms = {{P::Pillars, F::Rock, 1.2f}, {P::Corners, F::Stalagmite, 1.0f}, {P::OuterCorners, F::Stalagmite, 1.0f}},
      .RoomFill = 0.85f, .AlongWalls = {F::Stalagmite, F::Crate}, .Spawn = F::Crate}},
    {Sewers,
     {.Maze = MazeStyle::Straight, .Ceiling = 3.6f, .RoomShare = 0.16f,
      .Rooms = {{P::Pillars, F::Pillar, 1.0f}, {P::OuterCorners, F::Barrel, 1.0f}}, .AlongWalls = {F::Barrel, F::Machine}}},
    {Barracks,
     {.Maze = MazeStyle::Straight, .RoomShare = 0.3f,
      .Rooms = {{P::Rows, F::Bunk, 1.4f}, {P::OuterCorners, F::Locker, 1.0f}}, .AlongWalls = {F::Bunk, F::Locker}}},
    {Manor,
     {.Ceiling = 3.9f, .RoomShare = 0.34f,
      .Rooms = {{P::Corners, F::Armchair, 1.0f}, {P::OuterCorners, F::Cabinet, 1.0f}, {P::Pillars, F::Column, 0.4f}},
      .AlongWalls = {F::Cabinet, F::Table, F::Sofa, F::Piano}}},
    {Attic,
     {.Maze = MazeStyle::Branchy, .RoomShare = 0.3f,
      .Rooms = {{P::Corners, F::Boxes, 1.2f}, {P::OuterCorners, F::Trunk, 1.0f}, {P::Pillars, F::Beam, 0.6f}},
      .AlongWalls = {F::Boxes, F::Trunk}, .Spawn = F::Boxes}},
    {Theater,
     {.Carve = CarveStyle::Halls, .Ceiling = 6.0f, .RoomShare = 0.3f,
      .Rooms = {{P::Rows, F::Seat, 1.5f}, {P::Pillars, F::Curtain, 0.5f}},
      .Halls = {{P::Rows, F::Seat, 1.0f}, {P::Pillars, F::Column, 0.6f}}, .AlongWalls = {F::Seat, F::Cabinet}}},
    {Studio,
     {.Maze = MazeStyle::Looped, .Carve = CarveStyle::Halls, .Ceiling = 6.0f, .ExtraLoops = 1,
      .Rooms = {{P::RacksZ, F::Flat, 1.0f}, {P::RacksX, F::Flat, 1.0f}, {P::Corners, F::Spotlight, 1.0f}},
      .Halls = {{P::Corners, F::Spotlight, 1.0f}, {P::RacksZ, F::Flat, 0.7f}},
      .AlongWalls = {F::Crate, F::Spotlight, F::Table}}},
    {Museum,
     {.Carve = CarveStyle::Halls, .Ceiling = 6.0f, .Rooms = {{P::Corners, F::Case, 1.3f}, {P::Pillars, F::Column, 1.0f}},
      .RoomFill = 0.9f, .Halls = {{P::Pillars, F::Column, 1.0f}, {P::Corners, F::Plinth, 0.8f}},
      .AlongWalls = {F::Case, F::Bench}}},
    {Gallery,
     {.Maze = MazeStyle::Looped, .Carve = CarveStyle::Halls, .Ceiling = 4.6f, .ExtraLoops = 1,
      .Rooms = {{P::Corners, F::Plinth, 1.0f}, {P::RacksZ, F::Partition, 0.7f}}, .RoomFill = 0.9f,
      .Halls = {{P::Corners, F::Plinth, 0.8f}, {P::RacksX, F::Partition, 0.5f}}, .AlongWalls = {F::Bench}}},
    {Tomb,
     {.Carve = CarveStyle::Caves, .Ceiling = 3.9f,
      .Rooms = {{P::Pillars, F::Column, 1.0f}, {P::Corners, F::Pots, 1.0f}, {P::Rows, F::Sarcophagus, 0.6f}},
      .RoomFill = 0.85f, .AlongWalls = {F::Pots, F::Sarcophagus}, .Spawn = F::Crate}},
    {School,
     {.Maze = MazeStyle::Straight, .RoomShare = 0.34f,
      .Rooms = {{P::Rows, F::Desk, 1.5f}, {P::OuterCorners, F::Locker, 1.0f}}, .AlongWalls = {F::Locker, F::Table}}},
    {Nursery,
     {.Maze = MazeStyle::Looped, .RoomShare = 0.3f, .ExtraLoops = 1,
      .Rooms = {{P::Corners, F::Crib, 1.2f}, {P::OuterCorners, F::Toys, 1.0f}}, .AlongWalls = {F::Toys, F::Cabinet, F::Crib}}},
    {Hotel,
     {.Maze = MazeStyle::Straight, .RoomShare = 0.36f,
      .Rooms = {{P::OuterCorners, F::Wardrobe, 1.0f}, {P::Corners, F::Armchair, 0.6f}},
      .AlongWalls = {F::Bed, F::Wardrobe, F::Table}}},
    {Apartments,
     {.Maze = MazeStyle::Looped, .RoomShare = 0.34f, .ExtraLoops = 1,
      .Rooms = {{P::Corners, F::Sofa, 1.0f}, {P::OuterCorners, F::Counter, 1.0f}},
      .AlongWalls = {F::Sofa, F::Counter, F::Table, F::Bed}}},
    {ColdStorage,
     {.Ceiling = 3.8f, .Rooms = {{P::RacksZ, F::Freezer, 1.0f}, {P::RacksX, F::Freezer, 1.0f}, {P::Corners, F::Crate, 0.5f}},
      .RoomFill = 0.85f, .AlongWalls = {F::Crate, F::Cabinet}}},
    {Hive,
     {.Maze = MazeStyle::Branchy, .Carve = CarveStyle::Caves, .Ceiling = 4.0f,
      .Rooms = {{P::Pillars, F::Growth, 1.0f}, {P::OuterCorners, F::Nest, 1.0f}}, .AlongWalls = {F::Nest, F::Rubble},
      .Spawn = F::Crate}},
    {Dressing,
     {.Maze = MazeStyle::Straight, .RoomShare = 0.34f,
      .Rooms = {{P::Corners, F::Rail, 1.0f}, {P::OuterCorners, F::Trunk, 1.0f}}, .AlongWalls = {F::Vanity, F::Rail}}},
    {Chapel,
     {.Carve = CarveStyle::Halls, .Ceiling = 6.0f, .Rooms = {{P::Rows, F::Pew, 1.4f}, {P::Pillars, F::Column, 1.0f}},
      .Halls = {{P::Pillars, F::Column, 1.0f}, {P::Rows, F::Pew, 0.7f}}, .AlongWalls = {F::Pew, F::Candles}}},
    {Kitchen,
     {.Maze = MazeStyle::Looped, .ExtraLoops = 1, .Rooms = {{P::Corners, F::Counter, 1.0f}, {P::Rows, F::Table, 1.0f}},
      .AlongWalls = {F::Counter, F::Oven}}},
    {Garage,
     {.Maze = MazeStyle::Looped, .Carve = CarveStyle::Halls, .ExtraLoops = 2,
      .Rooms = {{P::Pillars, F::Pillar, 1.0f}, {P::OuterCorners, F::Barrel, 0.5f}},
      .Halls = {{P::Pillars, F::Pillar, 1.0f}, {P::Corners, F::Car, 0.8f}}, .AlongWalls = {F::Car, F::Barrel}}},
};

// Spreads the rows over an array indexed by zone, so that a lookup needs no search. Biolab, the
// fifth enumerator, lands at index 4 wherever its row stands. `ZoneKindCount` has to match the
// number of enumerators, because the index is not checked here.
std::array<ZoneLayout, ZoneKindCount> BuildLayouts()
{
    // Begins with default layouts in every place. The store, forest, stairs, maze and village
    // zones have no row and keep them, so asking for their layout gives a valid object without any
    // fills; `IsSite` tells such zones apart.
    std::array<ZoneLayout, ZoneKindCount> layouts;
    // A second row for the same zone would replace the first.
    for (const FacilityZone& row : FacilityZones)
        layouts[static_cast<size_t>(row.Zone)] = row.Layout;
    return layouts;
}

}

// Both `For` and `VisitOf` go through here, so the zone and the visit count of a stage come from
// the same route. The span stays valid as long as the table does.
std::span<const ZoneKind> SiteZones::Route(const ScpGame& game)
{
    const auto route = std::ranges::find(Routes, game.Id, &ZoneRoute::Game);
    // An unknown id falls back on the first row. The table must therefore not be empty, and
    // putting another row on top would move all such games to other places.
    return route == Routes.end() ? Routes.front().Zones : route->Zones;
}

ZoneKind SiteZones::For(const ScpGame& game, int stage)
{
    const auto route = Route(game);
    // Stages count from 1, the route from 0: stage 8 on a route of six gives 7 % 6 = 1, the second
    // zone. A stage of 0 or less counts as the first; without `max` a negative number would become
    // a huge one in the cast and pick an unrelated zone.
    return route[static_cast<size_t>(std::max(0, stage - 1)) % route.size()];
}

int SiteZones::VisitOf(const ScpGame& game, int stage)
{
    // The whole part of the division whose remainder `For` uses. On a route of six, stages 1 to 6
    // give 0 and stage 7 gives 1; on a route of five the count already rises at stage 6.
    return std::max(0, stage - 1) / static_cast<int>(Route(game).size());
}

const ZoneLayout& SiteZones::Layout(ZoneKind zone)
{
    // Built on the first call and just once, even if several threads arrive together, since C++
    // guards the initialisation of local statics. Later calls return references into the same
    // array.
    static const std::array<ZoneLayout, ZoneKindCount> layouts = BuildLayouts();
    // Throws `std::out_of_range` for a value past the last zone, where plain indexing would read
    // beyond the array.
    return layouts.at(static_cast<size_t>(zone));
}

}
