/*
 * Carves a maze on a grid of nodes and turns it into a finished site. BuildCabinet first fills the
 * MazePlan held by the map, and the later steps read its links to lay tiles, doors and whatever
 * else goes in. Entrances come after the links are final, because they prefer dead ends, and the
 * exit cell is then found from the first entrance's panel. One random stream runs through all but
 * the pipes, so a draw that is added or moved changes everything after it for the same seed.
 */
#include <limits>

#include "games/scp/logic/gen/CabinetSteps.h"
#include "games/scp/logic/site/GridSteps.h"

// Narrow corridors inside a cabinet. Several ways lead out, and one of them is open at a time.
namespace Zuvo::Games::Scp::Logic::SiteGen
{

namespace
{

/// Opens some dead ends: fewer on later stages.
void AddLoops(MazePlan& plan, int start, float chance, SimRandom& rng)
{
    // Dead ends are tested while the plan changes, so a node that has just been joined to an
    // earlier one may no longer count and then draws nothing.
    for (int node = 0; node < plan.Count(); ++node)
    {
        if (node == start || !plan.DeadEnd(node) || !rng.Chance(chance))
            continue;
        // Sides without a neighbor are left out, so a loop never breaks through the outer wall.
        std::vector<Links> closed;
        for (Links side : Sides)
            if (plan.Neighbor(node, side) >= 0 && !Has(plan.Links[node], side))
                closed.push_back(side);
        if (!closed.empty())
            Open(plan, node, closed[rng.Range(0, static_cast<int>(closed.size()))]);
    }
}

// A node is 2 by 2 tiles, and a link opens the two wall tiles beyond it. For a node at tile (4,
// 4), the floor is 4 to 5 both ways and an east link opens column 6 in rows 4 and 5. South and
// west links aren't read here: that passage appears only if the neighbor carries the matching
// north or east link.
void LayTiles(SiteMap& map, const MazePlan& plan)
{
    for (int node = 0; node < plan.Count(); ++node)
    {
        const int x = MazePlan::TileOf(node % plan.NX), z = MazePlan::TileOf(node / plan.NX);
        SetRect(map, x, z, x + 1, z + 1, Tile::Floor);
        if (Has(plan.Links[node], Links::East))
            SetRect(map, x + 2, z, x + 2, z + 1, Tile::Floor);
        if (Has(plan.Links[node], Links::North))
            SetRect(map, x, z + 2, x + 1, z + 2, Tile::Floor);
    }
}

/// A door in the maze's outer wall, its panel inside, and a pocket outside in which players have escaped.
void AddEntrance(SiteMap& map, int node, Links side)
{
    MazePlan& plan = *map.Maze;
    const int x = MazePlan::TileOf(node % plan.NX), z = MazePlan::TileOf(node / plan.NX);
    const bool acrossX = StepZ(side) != 0;
    // With the node at tile (4, 4) and the side south, the door fills row 3, its center is (5, 0,
    // 3.5), the panel is at z = 4.5 and the pocket takes rows 1 and 2. To the north, the door is
    // row 6 and the pocket rows 7 and 8.
    const int door = (acrossX ? z : x) + (side == Links::North || side == Links::East ? 2 : -1);    // tile row or column
    const int outX = StepX(side), outZ = StepZ(side);

    SiteDoor& gate = AddDoor(map, 0, 0, acrossX, 2.0f);
    gate.Gate = true;
    for (int i = 0; i < 2; ++i)
        AddDoorTile(map, gate, acrossX ? x + i : door, acrossX ? door : z + i);
    const Vec3 middle(static_cast<float>(x + 1), 0.0f, static_cast<float>(z + 1));
    const Vec3 out(static_cast<float>(outX), 0.0f, static_cast<float>(outZ));
    gate.Center = middle + out * 1.5f;
    // The door stands outside the node's own tiles, where there may be no cell; 0 is used then.
    const SiteCell* cell = map.CellAt(gate.Center);
    gate.CellA = gate.CellB = cell == nullptr ? 0 : cell->Index;

    MazeEntrance& entrance = plan.Entrances.emplace_back();
    entrance.Id = static_cast<int>(plan.Entrances.size()) - 1;
    entrance.Node = node;
    entrance.Side = side;
    entrance.Door = gate.Id;
    entrance.Panel = middle + out * 0.5f;
    entrance.EscapeX0 = x + 3 * outX;
    entrance.EscapeZ0 = z + 3 * outZ;
    entrance.EscapeX1 = entrance.EscapeX0 + 1;
    entrance.EscapeZ1 = entrance.EscapeZ0 + 1;
    SetRect(map, entrance.EscapeX0, entrance.EscapeZ0, entrance.EscapeX1, entrance.EscapeZ1, Tile::Floor);
    entrance.Spawns = {SiteMap::Center(x, z), SiteMap::Center(x + 1, z), SiteMap::Center(x, z + 1),
                       SiteMap::Center(x + 1, z + 1)};
    entrance.Yaw = VillagePlan::Yaw(Opposite(side));
}

/// The first in the south, where the maze began; the others far from each other, in dead ends if possible.
void CabinetEntrances(SiteMap& map, int start, SimRandom& rng)
{
    struct Candidate
    {
        int Node;
        Links Side;
        float Draw;
    };
    const MazePlan& plan = *map.Maze;
    // A node in a corner of the grid gives two candidates, one for each outer side.
    std::vector<Candidate> candidates;
    for (int node = 0; node < plan.Count(); ++node)
        for (Links side : Sides)
            if (plan.Neighbor(node, side) < 0)
                candidates.push_back({node, side, rng.NextFloat()});

    const size_t wanted = static_cast<size_t>(SiteSpec::ByWalk(map.Spec.Stage / 6 + 6));
    const int farEnough = SiteSpec::ByWalk(12);
    // Index 0 must be the node where the maze began: BuildCabinet takes the exit from the front
    // entrance and activates number 0. South is an outer side there, since the start lies in the
    // first row.
    std::vector<std::pair<int, Links>> chosen{{start, Links::South}};
    while (chosen.size() < wanted)
    {
        const Candidate* best = nullptr;
        float highest = 0.0f;
        for (const Candidate& c : candidates)
        {
            // Steps on the grid, regardless of walls, to the nearest entrance chosen so far.
            int away = std::numeric_limits<int>::max();
            for (const auto& [node, side] : chosen)
                away = std::min(away, std::abs(c.Node % plan.NX - node % plan.NX) + std::abs(c.Node / plan.NX - node / plan.NX));
            // This also drops nodes already chosen, whose distance is 0, so no node gets two
            // entrances.
            if (away <= 2)
                continue;
            // Below the cap on distance, a dead end 6 steps away with a draw of 0.4 scores 0.6 + 2
            // + 6 = 8.6 and beats an open node 8 steps away with a draw of 0.2, at 8.3.
            const float score =
                1.5f * c.Draw + (plan.DeadEnd(c.Node) ? 2.0f : 0.0f) + static_cast<float>(std::min(away, farEnough));
            if (best == nullptr || score > highest)
            {
                best = &c;
                highest = score;
            }
        }
        // A small maze can run out of nodes far enough apart, and then has fewer entrances than
        // wanted.
        if (best == nullptr)
            break;
        chosen.emplace_back(best->Node, best->Side);
    }
    for (const auto& [node, side] : chosen)
        AddEntrance(map, node, side);
}

}

SiteMap BuildCabinet(const SiteSpec& spec)
{
    SiteMap map = NewSite(spec, true);
    SimRandom rng(spec.Seed);
    map.Ceiling = MazePlan::Ceiling;
    MazePlan& plan = map.Maze.emplace();
    plan.NX = spec.MazeX;
    plan.NZ = spec.MazeZ;
    plan.Links.assign(static_cast<size_t>(plan.Count()), Links::None);

    const int third = plan.NX / 3;
    // Somewhere in the middle third of the first row: with NX = 10, third is 3 and the start is
    // node 3 to 6.
    const int start = rng.Range(third, std::max(third + 1, plan.NX - third));
    WalkMaze(plan.Count(), start, 0.45f, rng, [&](int node, Links side) { return plan.Neighbor(node, side); },
             [&](int node, Links side) { Open(plan, node, side); });
    AddLoops(plan, start, 0.35f - 0.2f * spec.T, rng);
    LayTiles(map, plan);
    CabinetEntrances(map, start, rng);

    // The panel is inside the node while the door isn't, so the cell is looked up from the panel.
    // Players start in the cell they leave from.
    const int exit = map.CellAt(plan.Entrances.front().Panel)->Index;
    map.Cells[exit].Kind = RoomKind::Exit;
    map.SpawnCell = map.ExitCell = exit;
    Distances(map, exit);
    map.ActivateEntrance(0);

    const std::vector<int> steps = plan.Steps(start);
    int deepest = start;
    // Nodes that can't be reached hold NoWay and must not win as the deepest; among equals the
    // first stays.
    for (int node = 0; node < plan.Count(); ++node)
        if (steps[node] != NoWay && steps[node] > steps[deepest])
            deepest = node;
    map.AnomalyStart = plan.Center(deepest);

    CabinetSpots(map, steps, rng);
    CabinetBulbs(map, start, rng);
    // A stream of its own: however many numbers the spots and bulbs use, the pipes still draw the
    // same ones.
    SimRandom pipes(spec.Seed ^ 0x432F1BE5u);
    CabinetPipes(plan, pipes);
    return map;
}

}
