/*
 * Builds a whole facility from a seed. Generate links the cells into a maze, picks the exit and
 * the chamber by distance from cell 0, gives the cells their kinds and only then carves and
 * furnishes them. One stream feeds these steps in a fixed order, so moving a step or adding a draw
 * changes every site after that point. BuildFacility checks the finished map for early stages and
 * generates it anew with the next seed until it passes.
 */
#include "games/scp/logic/gen/FacilitySteps.h"
#include "games/scp/logic/site/SiteRegions.h"

namespace Zuvo::Games::Scp::Logic::SiteGen
{

namespace
{

constexpr int BeginnerStages = 5;

/// Grows from its edge in all directions: many short dead ends.
void GrowMaze(SiteMap& map, SimRandom& rng, int start)
{
    // inFrontier keeps a cell from being listed twice, which would link it to the maze a second
    // time and close a loop.
    std::vector<bool> inMaze(map.Cells.size()), inFrontier(map.Cells.size());
    std::vector<int> frontier;
    const auto add = [&](int cell) {
        inMaze[cell] = true;
        for (Links side : Sides)
            if (const int next = Beside(map, cell, side); next >= 0 && !inMaze[next] && !inFrontier[next])
            {
                inFrontier[next] = true;
                frontier.push_back(next);
            }
    };

    add(start);
    while (!frontier.empty())
    {
        // Any cell of the frontier may be next, not just the newest, which is why the branches
        // stay short.
        const auto pick = frontier.begin() + rng.Range(0, static_cast<int>(frontier.size()));
        const int cell = *pick;
        frontier.erase(pick);
        inFrontier[cell] = false;

        // Never empty: a cell enters the frontier only through a neighbor that is already in the
        // maze.
        std::vector<Links> ways;
        for (Links side : Sides)
            if (const int next = Beside(map, cell, side); next >= 0 && inMaze[next])
                ways.push_back(side);
        Link(map, cell, ways[rng.Range(0, static_cast<int>(ways.size()))]);
        add(cell);
    }
}

int FarthestDeadEnd(const SiteMap& map)
{
    int best = -1;
    // The start is left out even if it is a dead end. Should no other exist, the last cell serves
    // as the exit.
    for (const SiteCell& cell : map.Cells)
        if (cell.Index != 0 && Degree(cell.Links) == 1 && (best < 0 || cell.Distance > map.Cells[best].Distance))
            best = cell.Index;
    return best < 0 ? static_cast<int>(map.Cells.size()) - 1 : best;
}

/// Extra ways between cells, so that nobody can be cornered everywhere. The exit stays a dead end.
void AddLoops(SiteMap& map, SimRandom& rng, int wanted, int exitCell)
{
    // The limit ends the search when hardly any closed border is left, so fewer ways than wanted
    // may be added.
    for (int tries = 0; tries < 900 && wanted > 0; ++tries)
    {
        const int cell = rng.Range(0, static_cast<int>(map.Cells.size()));
        const Links side = Sides[rng.Range(0, 4)];
        const int next = Beside(map, cell, side);
        // Both ends are tested, so the start gains no extra way either.
        const auto closed = [&](int c) { return c == 0 || c == exitCell; };
        if (next < 0 || Has(map.Cells[cell].Links, side) || closed(cell) || closed(next))
            continue;
        Link(map, cell, side);
        --wanted;
    }
}

/// The anomaly is held about halfway to the exit, and not close to where players start.
int PickChamber(const SiteMap& map, SimRandom& rng)
{
    const float halfway = static_cast<float>(map.Cells[map.ExitCell].Distance) * 0.5f;
    int best = -1;
    float lowest = 0.0f;
    for (const SiteCell& cell : map.Cells)
    {
        if (cell.Index == 0 || cell.Index == map.ExitCell)
            continue;
        // The lowest score wins. Distances from halfway differ by whole steps, so a draw below 0.8
        // only decides between cells equally far from it: with the exit at 14, a cell at 7 always
        // beats those at 6 and 8. Cells fewer than 3 steps from the start are a last resort.
        const float score =
            std::abs(static_cast<float>(cell.Distance) - halfway) + (cell.Distance < 3 ? 10.0f : 0.0f) + rng.NextFloat() * 0.8f;
        if (best < 0 || score < lowest)
        {
            best = cell.Index;
            lowest = score;
        }
    }
    return best;
}

/// What only one game has. Each of these has a stream of its own, so that none shifts another's numbers.
void AddFixtures(SiteMap& map, const SiteSpec& spec)
{
    const auto stream = [&](uint32_t salt) { return SimRandom(spec.Seed ^ salt); };

    if (spec.HasPocket())
        Pocket(map);
    if (spec.AcidRoomCount() > 0)
    {
        SimRandom rng = stream(0x0682A51Du);
        AcidRooms(map, rng);
    }
    // Stays at -1 when the site has no plain room.
    if (spec.Kind() == AnomalyKind::Doorman)
        map.Storeroom = FarthestRoom(map);
    // The three below index map.Cells with ChamberCell, which is -1 if there is no cell besides
    // start and exit.
    if (map.ChamberCell >= 0)
    {
        if (spec.Kind() == AnomalyKind::Haunt)
            BellStand(map);
        if (spec.Kind() == AnomalyKind::Ai)
            TerminalDesk(map);
        if (spec.Kind() == AnomalyKind::Vase)
            PotStand(map);
    }
    if (spec.CameraShare() > 0.0f)
    {
        SimRandom rng = stream(0x079CA3E1u);
        Cameras(map, rng);
    }
    if (spec.MirrorShare() > 0.0f)
    {
        SimRandom rng = stream(0x125A1E05u);
        Mirrors(map, rng);
    }
    if (spec.TeslaCount() > 0)
    {
        SimRandom rng = stream(0x0797E51Au);
        Teslas(map, rng);
    }
}

/// Whether the anomaly's own room is the only way to the panel, or to more fuses than there are to spare.
bool LeadsThroughChamber(const SiteMap& map)
{
    SiteRegions regions(map);
    const int start = map.TileIndexAt(map.Spawns.front());
    // Treats doors of the chamber as closed, so whatever is no longer connected to the start lies
    // behind it.
    const auto around = [&](int door) { return !map.Doors[door].Chamber; };
    const auto isBehind = [&](int spot) { return !regions.Connected(start, map.TileIndexAt(map.Spots[spot].Position), around); };
    // One fuse more than needed, taken from the front of the order. If 5 are needed, 6 are looked
    // at: one behind the chamber can be spared, two can't.
    const int placed = std::min(map.Spec.NeededFor(4) + 1, static_cast<int>(map.FuseOrder.size()));
    return !regions.Connected(start, map.TileIndexAt(map.Panel), around) ||
           std::count_if(map.FuseOrder.begin(), map.FuseOrder.begin() + placed, isBehind) > 1;
}

SiteMap Generate(const SiteSpec& spec)
{
    SiteMap map = NewSite(spec, false);
    SimRandom rng(spec.Seed);
    const ZoneLayout& layout = SiteZones::Layout(spec.Zone);
    map.Ceiling = std::max(SiteSpec::CeilingHeight, layout.Ceiling);

    // Either way grows from cell 0, from which all distances are measured.
    if (layout.Maze == MazeStyle::Branchy)
        GrowMaze(map, rng, 0);
    else
        WalkMaze(
            static_cast<int>(map.Cells.size()), 0, layout.Maze == MazeStyle::Straight ? 0.72f : 0.0f, rng,
            [&](int cell, Links side) { return Beside(map, cell, side); }, [&](int cell, Links side) { Link(map, cell, side); });
    Distances(map, 0);
    map.SpawnCell = 0;
    // Chosen before the loops, while the maze still has all its dead ends, so that AddLoops can
    // leave it alone.
    map.ExitCell = FarthestDeadEnd(map);

    const int count = static_cast<int>(map.Cells.size());
    // With 4 loops in the spec, 1 extra in the layout and a looped maze of 48 cells, this asks for
    // 4 + 3 + 5 = 12.
    AddLoops(map, rng, spec.Loops + 3 * layout.ExtraLoops + (layout.Maze == MazeStyle::Looped ? count / 12 + 1 : 0),
             map.ExitCell);
    // Measured again because the loops shorten ways; the chamber, the fuses and the Teslas rely on
    // these numbers.
    Distances(map, 0);
    map.Cells[map.SpawnCell].Kind = RoomKind::Spawn;
    map.Cells[map.ExitCell].Kind = RoomKind::Exit;
    map.ChamberCell = PickChamber(map, rng);
    if (map.ChamberCell >= 0)
        map.Cells[map.ChamberCell].Kind = RoomKind::Chamber;

    // Only corridors change, so start, exit and chamber keep their kinds. A dead end always
    // becomes a room, without a draw.
    for (SiteCell& cell : map.Cells)
        if (cell.Kind == RoomKind::Corridor && (Degree(cell.Links) == 1 || rng.Chance(layout.RoomShare)))
            cell.Kind = RoomKind::Room;
    for (SiteCell& cell : map.Cells)
        if (cell.Kind != RoomKind::Spawn && cell.Kind != RoomKind::Exit)
            cell.Dark = rng.Chance(spec.DarkCells);

    // Every cell is carved before any doorway is cut, as a doorway reaches into both cells.
    for (const SiteCell& cell : map.Cells)
        Carve(map, cell, layout.Carve, rng);
    Doorways(map, rng);
    Furniture(map, rng, layout);
    Fills(map, rng, layout);
    Exit(map);
    Spawns(map);
    Lamps(map);
    Spots(map, rng);
    // Last, since it needs the doors, the furniture and the distances.
    AddFixtures(map, spec);
    return map;
}

}

/// Beginners, who may be alone, needn't pass the anomaly's door: the first seed that spares them makes the site.
SiteMap BuildFacility(const SiteSpec& spec)
{
    SiteMap map = Generate(spec);
    // The seed is raised before each new attempt. If 100 and 101 fail, the site of 102 is
    // returned, the same one that a spec with seed 102 would give. Later stages keep their first
    // site unchecked.
    for (SiteSpec next = spec; spec.Stage <= BeginnerStages && LeadsThroughChamber(map); map = Generate(next))
        ++next.Seed;
    return map;
}

}
