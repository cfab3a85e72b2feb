/*
 * Turns the village's plan into tiles: roads, buildings, fields, woods, the lake and the truck,
 * then lamps and item spots. SetGround writes a tile and its material together, and RoadTiles
 * marks the road tiles that FreeFloor later refuses, so roads have to be laid before the plots.
 * Buildings and fences are laid out in plot coordinates, which PlotTile turns towards the road.
 * VillageLamps reads the outlines that Building stores, and VillageSpots starts from the spawn
 * points that Truck sets.
 */
#include <span>

#include "games/scp/logic/gen/VillageSteps.h"

namespace Zuvo::Games::Scp::Logic::SiteGen
{

namespace
{

/// A tile of a plot as seen from its road: u from left to right, v away from it.
Spot PlotTile(const SiteCell& cell, Links facing, int u, int v)
{
    // The four cases are rotations, not mirrorings, so a layout keeps its left and right. Row v =
    // 0 is the cell's edge at the road: u 4, v 1 becomes local 4,7 facing north and 1,4 facing
    // west.
    const auto [x0, z0] = Corner(cell);
    switch (facing)
    {
    case Links::North: return {x0 + 8 - u, z0 + 8 - v};
    case Links::South: return {x0 + u, z0 + v};
    case Links::West: return {x0 + v, z0 + 8 - u};
    default: return {x0 + 8 - v, z0 + u};
    }
}

/// What houses and barns are made of, in plot tiles: X is u, Z is v.
struct BuildingPlan
{
    int Back;    ///< the row of the back wall
    Ground Wall, Inside;
    // Values of u. The front door is cut into row 2 and the back door into row Back; an empty list
    // means no back door.
    std::span<const int> FrontDoor, BackDoor;
    std::span<const Spot> Paths, Props;
    Ground Prop;
    std::span<const Spot> ItemSpots;
};
// The plans below hold spans into these arrays, so the arrays have to live as long as the program.
constexpr int HouseFront[]{4, 5}, HouseBack[]{3, 4}, BarnFront[]{3, 4, 5};
constexpr Spot HousePaths[]{{4, 1}, {5, 1}, {3, 7}, {4, 7}}, BarnPaths[]{{3, 1}, {4, 1}, {5, 1}};
// Props have to keep clear of the tiles inside the doors and of the item spots, since VillageSpots
// drops a spot whose tile isn't floor. A house has u 2 to 6 and v 3 to 5 to share out.
constexpr Spot HouseProps[]{{2, 5}, {6, 5}, {6, 3}}, BarnProps[]{{2, 6}, {3, 6}, {6, 6}, {6, 5}};
constexpr Spot HouseSpots[]{{2, 3}, {6, 4}, {5, 5}}, BarnSpots[]{{2, 3}, {5, 5}, {4, 6}};
constexpr BuildingPlan HousePlan{
    6, Ground::HouseWall, Ground::Boards, HouseFront, HouseBack, HousePaths, HouseProps, Ground::Furniture, HouseSpots};
constexpr BuildingPlan BarnPlan{7, Ground::BarnWall, Ground::Earth, BarnFront, {}, BarnPaths, BarnProps, Ground::Hay, BarnSpots};

// Makes one door out of several tiles of a wall row and returns its id. It overwrites wall tiles,
// so the walls have to be drawn first. The door's centre is the mean of its tiles: for u 4 and 5
// it lies on the line between them.
int HouseDoor(SiteMap& map, const VillageHouse& house, std::span<const int> us, int v)
{
    const bool acrossX = house.Facing == Links::North || house.Facing == Links::South;
    SiteDoor& door = AddDoor(map, house.Cell, house.Cell, acrossX, static_cast<float>(us.size()));
    Vec3 sum{};
    for (int u : us)
    {
        const auto [x, z] = PlotTile(map.Cells[house.Cell], house.Facing, u, v);
        SetGround(map, x, z, Tile::Door, Ground::Boards);
        AddDoorTile(map, door, x, z);
        sum += SiteMap::Center(x, z);
    }
    door.Center = sum / static_cast<float>(us.size());
    return door.Id;
}

}

// Ignores tiles outside the map and replaces whatever was there. It doesn't touch the road marks,
// and it needs the village's plan to exist.
void SetGround(SiteMap& map, int x, int z, Tile tile, Ground ground)
{
    if (!map.InBounds(x, z))
        return;
    map.Tiles[map.Index(x, z)] = tile;
    map.Village->Grounds[map.Index(x, z)] = ground;
}

void RoadTiles(SiteMap& map, int cell)
{
    const auto [x0, z0] = Corner(map.Cells[cell]);
    const Links roads = map.Village->Roads[cell];
    for (int lz = 0; lz < N; ++lz)
        for (int lx = 0; lx < N; ++lx)
        {
            const bool midX = lx >= 3 && lx <= 5, midZ = lz >= 3 && lz <= 5;
            // Rows decide before columns, so a corner tile also gets an arm, but the band test
            // below drops it. Local 4,7 is in the middle band and needs a link to the north; 7,7
            // is in neither band and is skipped.
            const Links arm = lz > 5 ? Links::North : lz < 3 ? Links::South : lx > 5 ? Links::East : Links::West;
            if (!(midX && midZ) && !((midX || midZ) && Has(roads, arm)))
                continue;
            // Dashes lie on even tiles of the middle line, such as 2,4 and 6,4. The 3 by 3
            // crossing has none.
            const bool dash = (!midX && lz == 4 && lx % 2 == 0) || (!midZ && lx == 4 && lz % 2 == 0);
            SetGround(map, x0 + lx, z0 + lz, Tile::Floor, dash ? Ground::RoadLine : Ground::Asphalt);
            map.Road[map.Index(x0 + lx, z0 + lz)] = true;
        }
}

// Draws the block of walls and floor first, then cuts the doors, clears the paths and sets the
// props, since each step overwrites tiles of the earlier ones. The cell has to hold a house or
// barn, because its entry in HouseAt is used as an index unchecked.
void Building(SiteMap& map, int cellIndex)
{
    VillageHouse& house = map.Village->Houses[map.Village->HouseAt[cellIndex]];
    const SiteCell& cell = map.Cells[cellIndex];
    const BuildingPlan& plan = house.Barn ? BarnPlan : HousePlan;
    const auto tileAt = [&](int u, int v) { return PlotTile(cell, house.Facing, u, v); };
    const auto put = [&](const Spot& s, Tile tile, Ground ground) {
        SetGround(map, tileAt(s.X, s.Z).X, tileAt(s.X, s.Z).Z, tile, ground);
    };

    for (int v = 2; v <= plan.Back; ++v)
        for (int u = 1; u <= 7; ++u)
        {
            const bool wall = u == 1 || u == 7 || v == 2 || v == plan.Back;
            put({u, v}, wall ? Tile::Wall : Tile::Floor, wall ? plan.Wall : plan.Inside);
        }
    // Rotation can swap which corner is smaller. For a house facing north they are local 7,6 and
    // 1,2, which give the outline 1,2 to 7,6, both ends included.
    const Spot a = tileAt(1, 2), b = tileAt(7, plan.Back);
    house.X0 = std::min(a.X, b.X);
    house.Z0 = std::min(a.Z, b.Z);
    house.X1 = std::max(a.X, b.X);
    house.Z1 = std::max(a.Z, b.Z);
    house.Front = HouseDoor(map, house, plan.FrontDoor, 2);
    if (!plan.BackDoor.empty())
        house.Back = HouseDoor(map, house, plan.BackDoor, plan.Back);

    // Clears trees that EdgeTrees may have planted before the doors: with its back to the map's
    // edge, a house has its back path at v 7, in the row next to the border. The border row itself
    // and the roads are left alone.
    for (const Spot& s : plan.Paths)
        if (const auto [x, z] = tileAt(s.X, s.Z); x > 0 && z > 0 && x < map.W - 1 && z < map.D - 1 && !map.Road[map.Index(x, z)])
            SetGround(map, x, z, Tile::Floor, Ground::Earth);
    for (const Spot& s : plan.Props)
        put(s, Tile::Prop, plan.Prop);
    // Unlike the paths above, this recolours only tiles that are already floor, so trees stay.
    for (int v = 0; v <= 1; ++v)
        for (int u = 3; u <= 6; ++u)
            if (const auto [x, z] = tileAt(u, v); map.At(x, z) == Tile::Floor)
                SetGround(map, x, z, Tile::Floor, Ground::Earth);
    if (!house.Barn)
        for (int u : {0, 1, 7, 8})
            if (const auto [x, z] = tileAt(u, 0); FreeFloor(map, x, z))
                SetGround(map, x, z, Tile::Prop, Ground::Fence);

    // The driveway starts in the middle of the road cell and looks from there towards the house.
    house.Driveway = map.Village->Center(house.Road);
    house.DrivewayYaw = VillagePlan::Yaw(Opposite(house.Facing));
}

void Field(SiteMap& map, int cellIndex, SimRandom& rng)
{
    const SiteCell& cell = map.Cells[cellIndex];
    const auto [x0, z0] = Corner(cell);
    for (int z = z0 + 1; z <= z0 + 7; ++z)
        for (int x = x0 + 1; x <= x0 + 7; ++x)
            if (FreeFloor(map, x, z))
                SetGround(map, x, z, Tile::Floor, Ground::Furrows);

    int bales = rng.Range(2, 4);
    // Two or three bales are wanted, but the tries are limited, so a crowded field ends up with
    // fewer instead of looping on.
    for (int tries = 0; tries < 30 && bales > 0; ++tries)
    {
        // Local 2 to 6, the same window that VillageSpots searches for bales.
        const int x = x0 + rng.Range(2, 7);
        const int z = z0 + rng.Range(2, 7);
        if (!FreeFloor(map, x, z))
            continue;
        SetGround(map, x, z, Tile::Prop, Ground::Hay);
        --bales;
    }

    for (Links side : Sides)
    {
        if (!map.Village->Drivable(map.Village->Neighbor(cellIndex, side)))
            continue;
        // The gap is two tiles wide and starts at 2 to 5, so it stays off the corners, where a
        // fence along the next side could close it.
        const int gap = rng.Range(2, 6);
        for (int u = 0; u < N; ++u)
            if (const auto [x, z] = PlotTile(cell, side, u, 0); u != gap && u != gap + 1 && FreeFloor(map, x, z))
                SetGround(map, x, z, Tile::Prop, Ground::Fence);
    }
}

/// Woods with two paths that cross in the middle.
void Copse(SiteMap& map, int cellIndex, SimRandom& rng)
{
    const auto [x0, z0] = Corner(map.Cells[cellIndex]);
    const float share = TreeShare(map.Spec);
    // Row 4 and column 4 get no tree here, whatever the share. Tiles that aren't free use up no
    // draw.
    for (int lz = 0; lz < N; ++lz)
        for (int lx = 0; lx < N; ++lx)
            if (lx != 4 && lz != 4 && FreeFloor(map, x0 + lx, z0 + lz) && rng.Chance(share))
                PlantTree(map, x0 + lx, z0 + lz);
}

void Lake(SiteMap& map, int cellIndex)
{
    const auto [x0, z0] = Corner(map.Cells[cellIndex]);
    for (int lz = 0; lz < N; ++lz)
        for (int lx = 0; lx < N; ++lx)
        {
            // A disc of radius 3.7 around tile 4,4, so squared distances below 13.69 are water:
            // 7,6 gives 13 and is in, 7,7 gives 18 and is out.
            const float x = static_cast<float>(lx - 4) / 3.7f, z = static_cast<float>(lz - 4) / 3.7f;
            if (z * z + x * x < 1.0f && FreeFloor(map, x0 + lx, z0 + lz))
                SetGround(map, x0 + lx, z0 + lz, Tile::Prop, Ground::Water);
        }
}

// Draws a ring of body around a floor of three by two tiles, with the gate in its east side at
// local rows 3 and 4. The escape area is exactly that floor, both ends included. The panel and the
// spawn points lie outside the body, on ground that EdgeTrees leaves without trees.
void Truck(SiteMap& map)
{
    const int start = map.Village->Start;
    const auto [x0, z0] = Corner(map.Cells[start]);
    for (int lz = 2; lz <= 5; ++lz)
        for (int lx = 1; lx <= 5; ++lx)
        {
            const bool body = lz == 2 || lz == 5 || lx == 1 || lx == 5;
            SetGround(map, x0 + lx, z0 + lz, body ? Tile::Wall : Tile::Floor, body ? Ground::Truck : Ground::TruckFloor);
        }

    SiteDoor& gate = AddDoor(map, start, start, false, 2.0f);
    gate.Gate = true;
    gate.Center = {static_cast<float>(x0) + 5.5f, 0.0f, static_cast<float>(z0 + 4)};
    map.GateDoor = gate.Id;
    for (int lz : {3, 4})
        AddDoorTile(map, gate, x0 + 5, z0 + lz);

    map.EscapeX0 = x0 + 2;
    map.EscapeZ0 = z0 + 3;
    map.EscapeX1 = x0 + 4;
    map.EscapeZ1 = z0 + 4;
    map.Panel = SiteMap::Center(x0 + 3, z0 + 1);
    map.Spawns = {SiteMap::Center(x0 + 6, z0 + 1), SiteMap::Center(x0 + 7, z0 + 1), SiteMap::Center(x0 + 6, z0 + 6),
                  SiteMap::Center(x0 + 7, z0 + 6)};
}

void VillageLamps(SiteMap& map)
{
    const VillagePlan& plan = *map.Village;
    for (const SiteCell& cell : map.Cells)
    {
        const Vec3 corner(static_cast<float>(N * cell.X), 0.0f, static_cast<float>(N * cell.Z));
        // Tested before the roads because the main road also runs through the start cell.
        if (cell.Index == plan.Start)
            map.Lamps.push_back({corner + Vec3(6.2f, 2.5f, 4.0f), cell.Index});
        else if (plan.IsRoad(cell.Index))
            map.Lamps.push_back({corner + Vec3(5.3f, 4.2f, 5.3f), cell.Index});
        else if (plan.Plots[cell.Index] == PlotKind::House)
        {
            const VillageHouse& house = plan.Houses[plan.HouseAt[cell.Index]];
            // The outline's last tiles are included, hence the added 1: tiles 1 to 7 have their
            // middle at 4.5.
            map.Lamps.push_back(
                {{static_cast<float>(house.X0 + house.X1 + 1) / 2.0f, 2.3f, static_cast<float>(house.Z0 + house.Z1 + 1) / 2.0f},
                 cell.Index});
        }
    }
}

/// Indoors, and beside the bales of the fields. Nothing lies where trees have closed the way.
void VillageSpots(SiteMap& map, SimRandom& rng)
{
    const VillagePlan& plan = *map.Village;
    std::vector<bool> reach(map.Tiles.size());
    // Marks what can be walked to from the first spawn point, so Truck has to have run and the
    // tiles have to be final.
    Flood(map, map.TileIndexAt(map.Spawns.front()), reach);
    const auto free = [&](const Spot& s) { return map.At(s.X, s.Z) == Tile::Floor && reach[map.Index(s.X, s.Z)]; };

    const auto besideBales = [&](const SiteCell& cell) {
        std::vector<Spot> found;
        const auto [x0, z0] = Corner(cell);
        for (int z = z0 + 2; z <= z0 + 6; ++z)
            for (int x = x0 + 2; x <= x0 + 6; ++x)
            {
                // Each bale offers at most one free neighbour, and a field at most two spots.
                if (plan.GroundAt(x, z) != Ground::Hay || found.size() >= 2)
                    continue;
                for (const Spot& s : {Spot{x + 1, z}, Spot{x - 1, z}, Spot{x, z + 1}, Spot{x, z - 1}})
                    if (free(s))
                    {
                        found.push_back(s);
                        break;
                    }
            }
        return found;
    };
    const auto indoors = [&](const SiteCell& cell, const VillageHouse& house) {
        std::vector<Spot> found;
        for (const Spot& s : (house.Barn ? BarnPlan : HousePlan).ItemSpots)
            found.push_back(PlotTile(cell, house.Facing, s.X, s.Z));
        return found;
    };

    std::vector<int> fuses, batteries;
    for (const SiteCell& cell : map.Cells)
    {
        std::vector<Spot> candidates;
        if (plan.HouseAt[cell.Index] >= 0)
            candidates = indoors(cell, plan.Houses[plan.HouseAt[cell.Index]]);
        else if (plan.Plots[cell.Index] == PlotKind::Field)
            candidates = besideBales(cell);
        // Only the first usable candidate holds a fuse, so a cell has at most one. A house with
        // all three spots free gives one fuse spot and two battery spots.
        bool first = true;
        for (const Spot& s : candidates)
        {
            if (!free(s))
                continue;
            (first ? fuses : batteries).push_back(static_cast<int>(map.Spots.size()));
            first = false;
            AddSpot(map, SiteMap::Center(s.X, s.Z), cell.Index);
        }
    }
    Shuffle(fuses, rng);
    // The jitter comes from the spot and the seed, not from the generator, so it doesn't shift the
    // battery shuffle.
    SortDown(fuses, [&](int spot) { return map.Cells[map.Spots[spot].Cell].Distance + Jitter(spot, map.Spec.Seed); });
    Shuffle(batteries, rng);
    map.FuseOrder = std::move(fuses);
    map.BatteryOrder = std::move(batteries);
}

}
