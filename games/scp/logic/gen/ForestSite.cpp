/*
 * Lays out a wood on the tile grid in a fixed sequence, with `map.Trail` as the thread that runs
 * through it. BuildForest opens the ground, marks gate, start and trail, and measures how far each
 * tile lies from the trail. Those distances choose the clearings and thin the trees. Clearings
 * shut in by trees then get a way cut to them, and the spots for fuses and batteries come last, on
 * the finished ground. One random stream passes through the steps, so their order is part of the
 * result.
 */
#include "games/scp/logic/gen/GenTools.h"
#include "games/scp/logic/site/GridSteps.h"

// Woodland between two concrete walls: a trail winds from the door in the west to the gate in the east, and the fuses lie
// in clearings off it.
namespace Zuvo::Games::Scp::Logic::SiteGen
{

namespace
{

// Clearings at least this deep are kept without limit; shallower ones merely fill up the number.
constexpr int DeepClearing = 5;

struct Clearing
{
    Spot At;
    int Cell = 0;
    int Depth = 0;    ///< tiles to the trail
};

/// How far off the trail clearings should lie.
int ClearingDepth(const SiteSpec& spec)
{
    // With T at 0 this gives 7, with T at 1 it gives 10.
    return static_cast<int>(3.0f * spec.T + 0.5f) + 7;
}

void Mark(SiteMap& map, const Spot& s)
{
    // Points on the border or in the eastern concrete are dropped silently, so the trail can't
    // breach the walls. `EastWall` has to be set before the first call.
    if (s.X < 1 || s.X >= map.EastWall || s.Z < 1 || s.Z > map.D - 2)
        return;
    map.Tiles[map.Index(s.X, s.Z)] = Tile::Floor;
    map.Trail[map.Index(s.X, s.Z)] = true;
}

/// A staircase from tile to tile, mostly along the longer axis.
void Trail(SiteMap& map, const Spot& from, const Spot& to, SimRandom& rng)
{
    Mark(map, from);
    for (Spot at = from; at != to; Mark(map, at))
    {
        const int dx = to.X - at.X, dz = to.Z - at.Z;
        // With 6 tiles to go in x and 2 in z, x is taken with a chance of 6 / 8 = 0.75. The sum
        // can't be zero, as the loop ends on reaching `to`.
        const float share = static_cast<float>(std::abs(dx)) / static_cast<float>(std::abs(dx) + std::abs(dz));
        // On a straight remainder no random number is drawn, so the number of draws depends on the
        // course of the trail.
        const bool alongX = dz == 0 || (dx != 0 && rng.NextFloat() < share);
        if (alongX)
            at.X += dx > 0 ? 1 : -1;
        else
            at.Z += dz > 0 ? 1 : -1;
    }
}

/// Tiles from every tile to the nearest of the trail, diagonals counting as one: across everything, or round the trees.
std::vector<int> TrailDistances(const SiteMap& map, bool onFoot = false)
{
    std::vector<int> distance(map.Tiles.size(), NoWay);
    // A breadth-first search that starts from the whole trail at once, so the first visit to a
    // tile has the shortest distance. `NoWay` doubles as the mark for tiles not visited yet.
    std::vector<int> open;
    for (int tile = 0; tile < static_cast<int>(distance.size()); ++tile)
        if (map.Trail[tile])
        {
            distance[tile] = 0;
            open.push_back(tile);
        }
    for (size_t i = 0; i < open.size(); ++i)
        for (int dz = -1; dz <= 1; ++dz)
            for (int dx = -1; dx <= 1; ++dx)
            {
                const int x = open[i] % map.W + dx, z = open[i] / map.W + dz;
                // A step is blocked by a tree on its target and, when diagonal, by one on either
                // tile beside it, so nobody cuts a corner.
                const bool isBlocked = map.At(x, z) == Tile::Wall || map.At(x - dx, z) == Tile::Wall || map.At(x, z - dz) == Tile::Wall;
                if (!map.InBounds(x, z) || distance[map.Index(x, z)] != NoWay || (onFoot && isBlocked))
                    continue;
                distance[map.Index(x, z)] = distance[open[i]] + 1;
                open.push_back(map.Index(x, z));
            }
    return distance;
}

/// From the door to the gate, two points in every column of cells.
std::vector<Spot> Waypoints(const SiteMap& map, int spawnRow, int exitRow, SimRandom& rng)
{
    std::vector<Spot> points{{4, N * spawnRow + 4}};
    int row = spawnRow;
    const int last = map.CellsX() - 1;
    for (int column = 0; column <= last; ++column)
    {
        if (column > 0 && column < last)
        {
            // Heads for the exit's row, then lets chance interfere. If that row lies to one side,
            // the way stays level in 0.4 of cases, turns towards it in 0.6 * (0.55 + 0.45 * 0.5) =
            // 0.465 and away in 0.135. Once level with it, either turn has 0.3. The clamp below
            // makes a turn past the edge a straight.
            int turn = exitRow > row ? 1 : exitRow < row ? -1 : 0;
            if (!rng.Chance(0.6f))
                turn = 0;
            else if (!rng.Chance(0.55f) || turn == 0)
                turn = rng.Chance(0.5f) ? 1 : -1;
            row = std::clamp(row + turn, 0, map.CellsZ() - 1);
        }
        for (int half : {1, 5})
        {
            int x = N * column + rng.Range(half, half + 3);
            // The last column takes the exit's row whatever `row` has become, so the walk above
            // needn't arrive there.
            const int z = N * (column == last ? exitRow : row) + rng.Range(1, 8);
            // Stays west of the final point at `W - 8`, so that the trail doesn't overshoot and
            // double back.
            if (column == last)
                x = std::min(x, map.W - 9);
            if (column == 0)
                x = std::max(x, 6);
            points.push_back({x, z});
        }
    }
    points.push_back({map.W - 8, N * exitRow + 4});
    return points;
}

/// The best place for a clearing in each cell; the deep ones, and as many others as the fuses need.
std::vector<Clearing> FindClearings(const SiteMap& map, const std::vector<int>& trailDistance, SimRandom& rng)
{
    std::vector<Clearing> deep, shallow;
    for (const SiteCell& cell : map.Cells)
    {
        if (cell.Index == map.SpawnCell || cell.Index == map.ExitCell)
            continue;
        // `Cell` at -1 means that no tile has been found yet. The winner is the tile whose depth
        // comes closest to ClearingDepth, not the deepest one.
        Clearing best{.Cell = -1};
        int least = 0;
        const auto [x0, z0] = Corner(cell);
        for (int z = z0 + 2; z <= z0 + 6; ++z)
            for (int x = x0 + 2; x <= x0 + 6; ++x)
            {
                if (x >= map.W - 6 || map.At(x, z) != Tile::Floor)
                    continue;
                // Anything beyond 15 counts as 15. If 10 is asked for, a tile 20 off misses by 5,
                // just like one at 15 or at 5.
                const int depth = std::min(trailDistance[map.Index(x, z)], 15);
                const int miss = std::abs(depth - ClearingDepth(map.Spec));
                if (best.Cell >= 0 && miss > least)
                    continue;
                // A later tile that is equally good takes over with a chance of 0.3, and random
                // numbers are drawn for such ties alone.
                if (best.Cell >= 0 && miss == least && !rng.Chance(0.3f))
                    continue;
                best = {{x, z}, cell.Index, depth};
                least = miss;
            }
        // A cell whose best tile is within 2 of the trail gets no clearing. Depths 3 and 4 are
        // shallow.
        if (best.Cell >= 0 && best.Depth > 2)
            (best.Depth >= DeepClearing ? deep : shallow).push_back(best);
    }

    SortDown(shallow, [](const Clearing& c) { return c.Depth; });
    // For 5 fuses 8 clearings are wanted: 6 deep ones are joined by the 2 deepest of the shallow,
    // while 9 deep ones all stay and none is added.
    const size_t wanted = static_cast<size_t>(map.Spec.Fuses) + 3;
    for (const Clearing& c : shallow)
        if (deep.size() < wanted)
            deep.push_back(c);
    return deep;
}

/// Thinner beside the trail.
void PlantTrees(SiteMap& map, const std::vector<int>& trailDistance, const std::vector<Clearing>& clearings, SimRandom& rng)
{
    // Round each clearing a 5 by 5 square without its four corners stays free of trees, 21 tiles
    // in all.
    std::vector<bool> keepFree(map.Tiles.size());
    for (const Clearing& c : clearings)
        for (int dz = -2; dz <= 2; ++dz)
            for (int dx = -2; dx <= 2; ++dx)
                if (std::abs(dx) + std::abs(dz) <= 3 && map.InBounds(c.At.X + dx, c.At.Z + dz))
                    keepFree[map.Index(c.At.X + dx, c.At.Z + dz)] = true;

    const float share = TreeShare(map.Spec);
    for (int z = 1; z <= map.D - 2; ++z)
        for (int x = 1; x <= map.W - 5; ++x)
        {
            const int tile = map.Index(x, z);
            if (map.Tiles[tile] != Tile::Floor || map.Trail[tile] || keepFree[tile])
                continue;
            // At T = 1 the share is 0.42, and 0.55 * 0.42 = 0.231 for tiles that touch the trail.
            if (rng.Chance(trailDistance[tile] < 2 ? 0.55f * share : share))
                map.Tiles[tile] = Tile::Wall;
        }
}

/// Cuts a way through the trees to the nearest tile of the trail.
void CutWay(SiteMap& map, const Spot& from)
{
    Spot target = from;
    int nearest = -1;
    for (int z = 0; z < map.D; ++z)
        for (int x = 0; x < map.W; ++x)
        {
            const int distance = (x - from.X) * (x - from.X) + (z - from.Z) * (z - from.Z);
            if (!map.Trail[map.Index(x, z)] || (nearest >= 0 && distance >= nearest))
                continue;
            nearest = distance;
            target = {x, z};
        }
    // First along x, then along z, so the way is an L. Trees give way; the border and the eastern
    // concrete stay.
    for (Spot at = from; at != target;)
    {
        if (at.X != target.X)
            at.X += target.X > at.X ? 1 : -1;
        else
            at.Z += target.Z > at.Z ? 1 : -1;
        if (map.At(at.X, at.Z) == Tile::Wall && at.X > 0 && at.Z > 0 && at.X < map.EastWall && at.Z < map.D - 1)
            Set(map, at.X, at.Z, Tile::Floor);
    }
}

/// No clearing stays closed in by trees.
void ReachAll(SiteMap& map, const std::vector<Clearing>& clearings, const Spot& onTrail)
{
    std::vector<bool> reached(map.Tiles.size());
    Flood(map, map.Index(onTrail.X, onTrail.Z), reached);
    for (const Clearing& c : clearings)
    {
        const int tile = map.Index(c.At.X, c.At.Z);
        if (reached[tile])
            continue;
        CutWay(map, c.At);
        // The cut has joined this clearing to the trail, so whatever can be walked to from it
        // counts as reached too, and later clearings in the same pocket need no cut of their own.
        Flood(map, tile, reached);
    }
}

void ForestSpots(SiteMap& map, const std::vector<Clearing>& clearings, SimRandom& rng)
{
    std::vector<int> fuses, batteries;
    const auto add = [&](const Spot& s, int cell, std::vector<int>& list) {
        // Taken before AddSpot appends, so the index is that of the new spot.
        list.push_back(static_cast<int>(map.Spots.size()));
        AddSpot(map, SiteMap::Center(s.X, s.Z), cell);
    };
    for (const Clearing& c : clearings)
    {
        add(c.At, c.Cell, fuses);
        for (int d : {1, -1})
            if (map.At(c.At.X + d, c.At.Z + d) == Tile::Floor)
                add({c.At.X + d, c.At.Z + d}, c.Cell, batteries);
    }

    // Counts the trail's floor tiles row by row and puts a battery spot on the 9th, the 18th and
    // so on, away from the start and the gate.
    int onTrail = 0;
    for (int z = 0; z < map.D; ++z)
        for (int x = 6; x < map.EastWall - 5; ++x)
            if (const int tile = map.Index(x, z); map.Trail[tile] && map.Tiles[tile] == Tile::Floor && ++onTrail % 9 == 0)
                if (const SiteCell* cell = map.CellAt(SiteMap::Center(x, z)))
                    add({x, z}, cell->Index, batteries);

    // Those with the shortest way from the trail first: whoever is off it for long is taken
    const std::vector<int> walk = TrailDistances(map, true);
    // Shuffling before a stable sort leaves equally far spots in random order. The minus sign
    // turns SortDown round, to the shortest walk first.
    Shuffle(fuses, rng);
    SortDown(fuses, [&](int spot) { return -walk[map.TileIndexAt(map.Spots[spot].Position)]; });
    Shuffle(batteries, rng);

    // With 4 fuses 7 spots are wanted. If there are 5 clearings, the 2 battery spots in the cells
    // farthest from the spawn join the end of the fuse order. The remaining batteries are shuffled
    // again to undo the sort.
    const size_t wanted = static_cast<size_t>(map.Spec.Fuses) + 3;
    if (fuses.size() < wanted)
    {
        SortDown(batteries, [&](int spot) { return map.Cells[map.Spots[spot].Cell].Distance; });
        const auto moved = batteries.begin() + static_cast<std::ptrdiff_t>(std::min(wanted - fuses.size(), batteries.size()));
        fuses.insert(fuses.end(), batteries.begin(), moved);
        batteries.erase(batteries.begin(), moved);
        Shuffle(batteries, rng);
    }
    map.FuseOrder = std::move(fuses);
    map.BatteryOrder = std::move(batteries);
}

/// The gate in the eastern concrete, and the way out behind it.
void ForestGate(SiteMap& map, int exitRow)
{
    const int z0 = N * exitRow;
    // The exit cell stands on both sides of the gate. Its five tiles, `z0 + 2` to `z0 + 6`, match
    // the width, and 4.5 is the middle of the centre one.
    SiteDoor& gate = AddDoor(map, map.ExitCell, map.ExitCell, false, 5.0f);
    gate.Gate = true;
    gate.Center = {static_cast<float>(map.EastWall) + 0.5f, 0.0f, static_cast<float>(z0) + 4.5f};
    map.GateDoor = gate.Id;
    for (int z = z0 + 2; z <= z0 + 6; ++z)
    {
        AddDoorTile(map, gate, map.EastWall, z);
        map.Trail[map.Index(map.EastWall, z)] = true;
    }

    map.EscapeX0 = map.W - 3;
    map.EscapeZ0 = z0 + 1;
    map.EscapeX1 = map.W - 2;
    map.EscapeZ1 = z0 + 7;
    for (int z = map.EscapeZ0; z <= map.EscapeZ1; ++z)
        for (int x = map.EscapeX0; x <= map.EscapeX1; ++x)
        {
            Set(map, x, z, Tile::Floor);
            map.Trail[map.Index(x, z)] = true;
        }
    map.Panel = SiteMap::Center(map.W - 5, z0 + 1);
}

// Takes both x before both z, unlike SetRect. Tiles without floor are left alone, so the ground
// must be laid first.
void MarkFloor(SiteMap& map, int x0, int x1, int z0, int z1)
{
    for (int z = z0; z <= z1; ++z)
        for (int x = x0; x <= x1; ++x)
            if (map.At(x, z) == Tile::Floor)
                map.Trail[map.Index(x, z)] = true;
}

/// Midway along the trail, or where players start if there is no trail.
Vec3 TrailMiddle(const SiteMap& map)
{
    // `Spawns` must not be empty here, which is why BuildForest fills it first. The tile sought is
    // the one nearest to the centre of the map, not halfway by length.
    Vec3 best = map.Spawns.front();
    float nearest = -1.0f;
    for (int z = 0; z < map.D; ++z)
        for (int x = 0; x < map.W; ++x)
        {
            const int tile = map.Index(x, z);
            const float dx = static_cast<float>(x) - static_cast<float>(map.W) * 0.5f;
            const float dz = static_cast<float>(z) - static_cast<float>(map.D) * 0.5f;
            const float distance = dx * dx + dz * dz;
            if (!map.Trail[tile] || map.Tiles[tile] != Tile::Floor || (nearest >= 0.0f && distance >= nearest))
                continue;
            nearest = distance;
            best = SiteMap::Center(x, z);
        }
    return best;
}

}

SiteMap BuildForest(const SiteSpec& spec)
{
    SiteMap map = NewSite(spec, true);
    // ForestGate and MarkFloor write to `Trail`, and Mark reads `EastWall`, so both are set up
    // before those steps.
    map.Trail.assign(map.Tiles.size(), false);
    map.EastWall = map.W - 4;
    SimRandom rng(spec.Seed);

    // Keeps off the first and the last row: 5 rows give 1 to 3, as Range leaves out its upper end.
    // With 3 rows or fewer the result is 1.
    const int spawnRow = rng.Range(1, std::max(2, spec.CellsZ - 1));
    const int exitRow = rng.Range(1, std::max(2, spec.CellsZ - 1));
    map.SpawnCell = spawnRow * spec.CellsX;
    map.ExitCell = (exitRow + 1) * spec.CellsX - 1;
    map.Cells[map.SpawnCell].Kind = RoomKind::Spawn;
    map.Cells[map.ExitCell].Kind = RoomKind::Exit;
    Distances(map, map.SpawnCell);

    SetRect(map, 1, 1, map.W - 5, map.D - 2, Tile::Floor);
    map.EntryDoor = {0.5f, 0.0f, static_cast<float>(N * spawnRow) + 4.5f};
    ForestGate(map, exitRow);
    MarkFloor(map, 1, 4, N * spawnRow + 2, N * spawnRow + 6);
    MarkFloor(map, map.W - 8, map.W - 5, N * exitRow + 1, N * exitRow + 7);
    const std::vector<Spot> points = Waypoints(map, spawnRow, exitRow, rng);
    for (size_t i = 1; i < points.size(); ++i)
        Trail(map, points[i - 1], points[i], rng);

    // Measured across open ground, before there are trees; ForestSpots measures again on foot once
    // they stand.
    const std::vector<int> trailDistance = TrailDistances(map);
    const std::vector<Clearing> clearings = FindClearings(map, trailDistance, rng);
    for (const Clearing& c : clearings)
        map.Cells[c.Cell].Kind = RoomKind::Room;
    PlantTrees(map, trailDistance, clearings, rng);
    ReachAll(map, clearings, points.front());

    // These lie on the floor marked as trail above, which PlantTrees skips, so no player starts in
    // a tree.
    for (const Spot& s : {Spot{2, 3}, Spot{3, 3}, Spot{2, 5}, Spot{3, 5}})
        map.Spawns.push_back(SiteMap::Center(s.X, N * spawnRow + s.Z));
    map.AnomalyStart = TrailMiddle(map);
    ForestSpots(map, clearings, rng);
    return map;
}

}
