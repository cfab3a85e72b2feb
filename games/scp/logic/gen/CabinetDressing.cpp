/*
 * Furnishes a planned maze with item spots, lamps and pipes. CabinetSpots lists the spots and the
 * orders in which fuses and batteries fill them, CabinetBulbs places lamps and derives each cell's
 * light from them, and CabinetPipes lays pipes along the walls. Each draws from the given `rng` in
 * loop order, so adding, dropping or moving a draw changes what comes after it for the same seed.
 */
#include "games/scp/logic/gen/CabinetSteps.h"
#include "games/scp/logic/site/GridSteps.h"

namespace Zuvo::Games::Scp::Logic::SiteGen
{

/// Fuses lie in dead ends first, the farthest before the others.
void CabinetSpots(SiteMap& map, const std::vector<int>& steps, SimRandom& rng)
{
    const MazePlan& plan = *map.Maze;
    std::vector<bool> entrance(plan.Links.size()), barred(plan.Links.size());
    for (const MazeEntrance& e : plan.Entrances)
        entrance[e.Node] = true;

    std::vector<int> spotOf(plan.Links.size(), -1), deadEnds, others;
    for (int node = 0; node < plan.Count(); ++node)
    {
        // Entrances and nodes that can't be reached get no spot; they join neither list, so their
        // -1 is never used as an index.
        if (entrance[node] || steps[node] == NoWay)
            continue;
        const SiteCell* cell = map.CellAt(plan.Center(node));
        // The index that the spot is about to get, so this must come before AddSpot.
        spotOf[node] = static_cast<int>(map.Spots.size());
        AddSpot(map, plan.Center(node), cell == nullptr ? 0 : cell->Index);
        // Barred nodes keep a spot for batteries but never get a fuse. Barred dead ends go to
        // `others` too, where the last loop filters them out.
        barred[node] = cell == nullptr || cell->Index == map.SpawnCell || steps[node] < 4;
        (barred[node] || !plan.DeadEnd(node) ? others : deadEnds).push_back(node);
    }
    Shuffle(deadEnds, rng);
    SortDown(deadEnds, [&](int node) { return steps[node] + 3 * Jitter(node, map.Spec.Seed); });
    SortDown(others, [&](int node) { return steps[node]; });
    for (int node : deadEnds)
        map.FuseOrder.push_back(spotOf[node]);
    for (int node : others)
        if (!barred[node])
            map.FuseOrder.push_back(spotOf[node]);

    // Four more than the fuses needed are kept clear of batteries: 5 fuses reserve the first 9
    // spots, or all of them if there are fewer. Later fuse spots may also hold batteries.
    const size_t reserved = std::min(map.FuseOrder.size(), static_cast<size_t>(map.Spec.Fuses) + 4);
    std::vector<bool> forFuses(map.Spots.size());
    for (size_t i = 0; i < reserved; ++i)
        forFuses[map.FuseOrder[i]] = true;
    for (int spot = 0; spot < static_cast<int>(map.Spots.size()); ++spot)
        if (!forFuses[spot])
            map.BatteryOrder.push_back(spot);
    Shuffle(map.BatteryOrder, rng);
}

/// The maze's only lamps, and which cells they leave dark, flickering or full of glass.
void CabinetBulbs(SiteMap& map, int start, SimRandom& rng)
{
    MazePlan& plan = *map.Maze;
    std::vector<bool> hasBulb(map.Cells.size());
    for (int node = 0; node < plan.Count(); ++node)
    {
        // Drawn before any test, so each node uses one draw whatever becomes of it. The start gets
        // its lamp even when the draw fails.
        const bool chosen = rng.Chance(0.5f);
        const Vec3 center = plan.Center(node);
        const SiteCell* cell = map.CellAt(center);
        if ((!chosen && node != start) || cell == nullptr)
            continue;
        plan.BulbNodes.push_back(node);
        map.Lamps.push_back({center + Vec3(0.0f, MazePlan::Ceiling - 0.32f, 0.0f), cell->Index});
        hasBulb[cell->Index] = true;
    }

    const SiteCell* startCell = map.CellAt(plan.Center(start));
    // Shares stacked into limits for a single draw. With 0.2 dark, 0.1 glass and 0.3 flicker, the
    // limits are 0.2, 0.3 and 0.6, so a draw of 0.25 smashes the lamp and 0.5 makes it flicker.
    const float dark = map.Spec.DarkCells, glass = dark + map.Spec.GlassCells, flicker = glass + map.Spec.FlickerCells;
    for (SiteCell& cell : map.Cells)
    {
        const float draw = rng.NextFloat();
        // Skipped only after its draw, so the cells behind it keep theirs. The start cell's flags
        // stay untouched.
        if (&cell == startCell)
            continue;
        const bool smashed = hasBulb[cell.Index] && draw >= dark && draw < glass;
        cell.Glass = smashed;
        // A cell without a lamp is dark whatever it drew, and a smashed one is dark as well as
        // full of glass.
        cell.Dark = smashed || !hasBulb[cell.Index] || draw < dark;
        cell.Flicker = !cell.Dark && draw < flicker;
    }
}

/// Along straight corridors, over four nodes at most.
void CabinetPipes(MazePlan& plan, SimRandom& rng)
{
    std::vector<bool> used(plan.Links.size());
    for (int node = 0; node < plan.Count(); ++node)
    {
        const bool chosen = rng.Chance(0.14f), farWall = rng.Chance(0.5f);
        if (!chosen || used[node])
            continue;
        for (Links side : {Links::East, Links::North})
        {
            const int next = Has(plan.Links[node], side) ? plan.Neighbor(node, side) : -1;
            // Wants the corridor to run on past the next node, so a single link is not enough.
            if (next < 0 || !Has(plan.Links[next], side))
                continue;

            used[node] = true;
            int last = node;
            // Three more nodes at most. A node that already carries a pipe ends this one,
            // whichever way that pipe runs.
            for (int i = 0; i < 3 && Has(plan.Links[last], side); ++i)
            {
                const int ahead = plan.Neighbor(last, side);
                if (ahead < 0 || used[ahead])
                    break;
                used[ahead] = true;
                last = ahead;
            }

            // A node number is row times NX plus column: with NX 10, node 23 is column 3, row 2.
            // The ends add 1 to reach the far edge of the last tile.
            const int x = MazePlan::TileOf(node % plan.NX), z = MazePlan::TileOf(node / plan.NX);
            const int endX = MazePlan::TileOf(last % plan.NX) + 1, endZ = MazePlan::TileOf(last / plan.NX) + 1;
            if (side == Links::East)
            {
                const int row = farWall ? z + 1 : z;
                plan.Pipes.push_back({x, row, endX, row, farWall ? Links::North : Links::South});
            }
            else
            {
                const int column = farWall ? x + 1 : x;
                plan.Pipes.push_back({column, z, column, endZ, farWall ? Links::East : Links::West});
            }
            // One pipe for each starting node; north is tried only when east doesn't fit.
            break;
        }
    }
}

}
