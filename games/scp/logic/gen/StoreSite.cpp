/*
 * Builds the store from a site's spec. BuildStore settles the cells' kinds and distances first,
 * then floors the whole inside, walls the exit, and fills corridors with shelves and rooms with
 * furniture. One generator seeded from the spec feeds these draws in a fixed order, so an added
 * draw changes what follows. StoreSpots runs last because it probes the finished tiles.
 */
#include "games/scp/logic/gen/GenTools.h"

// A furniture store without end: aisles of shelves, showrooms with wardrobes to hide in, the gate in the far corner.
namespace Zuvo::Games::Scp::Logic::SiteGen
{

namespace
{

/// High shelves that hide what is behind them: two rows along x, two along z, or one block.
void Shelves(SiteMap& map, const SiteCell& cell, int pattern)
{
    const int x0 = Corner(cell).X, z0 = Corner(cell).Z;
    // Bounds are inclusive, so equal ends give a shelf one tile thick.
    const auto shelf = [&](int fromX, int toX, int fromZ, int toZ) {
        SetRect(map, x0 + fromX, z0 + fromZ, x0 + toX, z0 + toZ, Tile::Wall);
    };
    if (pattern == 0)
    {
        shelf(1, 7, 2, 2);
        shelf(1, 7, 6, 6);
    }
    else if (pattern == 1)
    {
        shelf(2, 2, 1, 7);
        shelf(6, 6, 1, 7);
    }
    else
        shelf(3, 5, 3, 5);
}

void Showroom(SiteMap& map, const SiteCell& cell, bool second)
{
    const int x0 = Corner(cell).X, z0 = Corner(cell).Z;
    const auto put = [&](int lx, int lz, FurnitureKind piece) {
        Set(map, x0 + lx, z0 + lz, Tile::Prop);
        map.Pieces[map.Index(x0 + lx, z0 + lz)] = piece;
    };
    const auto wardrobe = [&](int lx, int lz) {
        const int x = x0 + lx, z = z0 + lz;
        put(lx, lz, FurnitureKind::Wardrobe);
        // The id is the list's size before the push, so it equals the spot's index. The second
        // position is one tile down in z, which the furniture has to leave free: 2,6 for the
        // wardrobe at 2,7.
        map.HideSpots.push_back(
            {static_cast<int>(map.HideSpots.size()), map.Index(x, z), SiteMap::Center(x, z), SiteMap::Center(x, z - 1), 180.0f});
    };
    wardrobe(2, 7);
    put(5, 6, FurnitureKind::Bed);
    put(6, 6, FurnitureKind::Bed);
    put(2, 3, FurnitureKind::Sofa);
    put(3, 3, FurnitureKind::Sofa);
    put(5, 3, FurnitureKind::Table);
    if (second)
        wardrobe(7, 3);
}

void StoreSpots(SiteMap& map, SimRandom& rng)
{
    std::vector<int> fuses, batteries;
    for (const SiteCell& cell : map.Cells)
    {
        if (cell.Kind == RoomKind::Spawn || cell.Kind == RoomKind::Exit)
            continue;
        const auto [x0, z0] = Corner(cell);
        bool first = true;
        // The first free probe of a cell becomes its fuse spot, the others battery spots. Where
        // the shelves form one block, 4,4 is wall, so 4,1 takes the fuse and 1,1 and 7,7 the
        // batteries.
        for (const Spot& probe : {Spot{4, 4}, Spot{4, 1}, Spot{1, 1}, Spot{7, 7}})
        {
            if (map.At(x0 + probe.X, z0 + probe.Z) != Tile::Floor)
                continue;
            (first ? fuses : batteries).push_back(static_cast<int>(map.Spots.size()));
            first = false;
            AddSpot(map, SiteMap::Center(x0 + probe.X, z0 + probe.Z), cell.Index);
        }
    }
    Shuffle(fuses, rng);
    SortDown(fuses, [&](int spot) { return map.Cells[map.Spots[spot].Cell].Distance + Jitter(spot, map.Spec.Seed); });
    Shuffle(batteries, rng);
    map.FuseOrder = std::move(fuses);
    map.BatteryOrder = std::move(batteries);
}

}

SiteMap BuildStore(const SiteSpec& spec)
{
    SiteMap map = NewSite(spec, true);
    map.Store = true;
    SimRandom rng(spec.Seed);

    // The exit is a room of its own in the corner, entered from the south.
    map.SpawnCell = 0;
    map.ExitCell = static_cast<int>(map.Cells.size()) - 1;
    SiteCell& exit = map.Cells[map.ExitCell];
    exit.Links = Links::South;
    map.Cells[Beside(map, map.ExitCell, Links::South)].Links &= ~Links::North;
    map.Cells[Beside(map, map.ExitCell, Links::West)].Links &= ~Links::East;
    Distances(map, map.SpawnCell);
    map.Cells[map.SpawnCell].Kind = RoomKind::Spawn;
    exit.Kind = RoomKind::Exit;

    // The draw is taken before the kind is tested, so each cell uses up one number whether or not
    // it can become a room.
    for (SiteCell& cell : map.Cells)
        if (const float draw = rng.NextFloat(); cell.Kind == RoomKind::Corridor && cell.Distance >= 2 && draw < 0.27f)
            cell.Kind = RoomKind::Room;

    SetRect(map, 1, 1, map.W - 2, map.D - 2, Tile::Floor);
    const auto [x0, z0] = Corner(exit);
    // These walls go over the floor laid just before, and the gap at local x 3 to 5 has to be cut
    // after them.
    SetRect(map, x0, z0, x0 + 8, z0, Tile::Wall);
    SetRect(map, x0 + 3, z0, x0 + 5, z0, Tile::Floor);
    SetRect(map, x0, z0, x0, z0 + 8, Tile::Wall);

    for (const SiteCell& cell : map.Cells)
    {
        const int pattern = rng.Range(0, 3);
        const bool second = rng.Chance(0.5f);
        if (cell.Kind == RoomKind::Room)
            Showroom(map, cell, second);
        else if (cell.Kind == RoomKind::Corridor)
            Shelves(map, cell, pattern);
    }

    Exit(map);
    Spawns(map);
    // The middle tile can be inside a shelf block, so this needs the shelves in place and takes
    // the nearest floor.
    map.AnomalyStart = map.NearestFloor(SiteMap::Center(N * (spec.CellsX / 2) + 4, N * (spec.CellsZ / 2) + 4));
    for (const SiteCell& cell : map.Cells)
        AddLamps(map, cell, true);
    StoreSpots(map, rng);
    return map;
}

}
