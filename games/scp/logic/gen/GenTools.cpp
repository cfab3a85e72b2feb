/*
 * Picks the builder for a site and holds the tools that builders draw on, from numbering cells and
 * setting tiles to doors, lamps and the exit. A builder gets its map from NewSite and fills it
 * step by step. Exit and Spawns read `ExitCell`, `SpawnCell`, `ChamberCell` and the exit cell's
 * links, so these must be settled before the calls. Doors and spots are appended to the map's
 * lists and known by their position there.
 */
#include "games/scp/logic/gen/GenTools.h"

#include "games/scp/logic/site/CellSteps.h"

namespace Zuvo::Games::Scp::Logic::SiteGen
{

SiteMap Build(const SiteSpec& spec)
{
    switch (spec.Kind())
    {
    case AnomalyKind::Staff: return BuildStore(spec);
    case AnomalyKind::Woods: return BuildForest(spec);
    case AnomalyKind::Face: return BuildStairs(spec);
    case AnomalyKind::Prowler: return BuildCabinet(spec);
    case AnomalyKind::Volga: return BuildVillage(spec);
    // Kinds without a case of their own share the facility.
    default: return BuildFacility(spec);
    }
}

SiteMap NewSite(const SiteSpec& spec, bool open)
{
    SiteMap map(spec);
    // Row by row: with 6 cells across, cell 14 has X 2 and Z 2. The links need a loop of their
    // own, because Beside reads the neighbour's number.
    for (int i = 0; i < static_cast<int>(map.Cells.size()); ++i)
    {
        SiteCell& cell = map.Cells[i];
        cell.X = i % spec.CellsX;
        cell.Z = i / spec.CellsX;
        cell.Index = i;
    }
    if (open)
        for (SiteCell& cell : map.Cells)
            for (Links side : Sides)
                if (Beside(map, cell.Index, side) >= 0)
                    cell.Links |= side;
    return map;
}

void Set(SiteMap& map, int x, int z, Tile tile)
{
    if (map.InBounds(x, z))
        map.Tiles[map.Index(x, z)] = tile;
}

void SetRect(SiteMap& map, int x0, int z0, int x1, int z1, Tile tile)
{
    for (int z = z0; z <= z1; ++z)
        for (int x = x0; x <= x1; ++x)
            Set(map, x, z, tile);
}

int Beside(const SiteMap& map, int cell, Links side)
{
    // Goes by X and Z instead of the index, so the end of one row doesn't run on into the next.
    const SiteCell* next = map.Cell(map.Cells[cell].X + StepX(side), map.Cells[cell].Z + StepZ(side));
    return next == nullptr ? -1 : next->Index;
}

void Link(SiteMap& map, int cell, Links side)
{
    map.Cells[cell].Links |= side;
    // The cell must have a neighbour on that side: unlike Open, this doesn't test for -1.
    map.Cells[Beside(map, cell, side)].Links |= Opposite(side);
}

void Open(MazePlan& plan, int node, Links side)
{
    const int next = plan.Neighbor(node, side);
    if (next < 0)
        return;
    plan.Links[node] |= side;
    plan.Links[next] |= Opposite(side);
}

void Distances(SiteMap& map, int from)
{
    const std::vector<int> steps = CellSteps(map, from);
    for (SiteCell& cell : map.Cells)
        cell.Distance = steps[cell.Index];
}

void Flood(const SiteMap& map, int from, std::vector<bool>& reached)
{
    // `reached` is added to, not cleared, so several calls can gather their areas in it. A start
    // that is blocked or already reached adds nothing.
    if (!map.Passable(from, nullptr) || reached[from])
        return;
    std::vector<int> open{from};
    reached[from] = true;
    for (size_t i = 0; i < open.size(); ++i)
        for (Links side : Sides)
        {
            const int x = open[i] % map.W + StepX(side), z = open[i] / map.W + StepZ(side);
            if (!map.Passable(x, z, nullptr) || reached[map.Index(x, z)])
                continue;
            // Marked when queued, not when visited, so no tile enters the queue twice.
            reached[map.Index(x, z)] = true;
            open.push_back(map.Index(x, z));
        }
}

void Shuffle(std::vector<int>& list, SimRandom& rng)
{
    // Each round draws one of the first n entries and fixes it at place n - 1. Five entries take
    // four draws; an empty list or a single entry takes none.
    for (int n = static_cast<int>(list.size()); n > 1; --n)
        std::swap(list[rng.Range(0, n)], list[n - 1]);
}

void AddSpot(SiteMap& map, const Vec3& at, int cell)
{
    map.Spots.push_back({at, cell});
}

SiteDoor& AddDoor(SiteMap& map, int cellA, int cellB, bool acrossX, float width)
{
    return map.Doors.emplace_back(SiteDoor{
        .Id = static_cast<int>(map.Doors.size()), .CellA = cellA, .CellB = cellB, .AcrossX = acrossX, .Width = width});
}

void AddDoorTile(SiteMap& map, SiteDoor& door, int x, int z)
{
    // The tile, `DoorAt` and the door's own list must agree, so door tiles are set here and not
    // through Set. There is no bounds check: the tile must lie on the map.
    const int tile = map.Index(x, z);
    map.Tiles[tile] = Tile::Door;
    map.DoorAt[tile] = static_cast<int16_t>(door.Id);
    door.Tiles.push_back(tile);
}

void AddLamps(SiteMap& map, const SiteCell& cell, bool two)
{
    const auto hang = [&](float z) {
        const Spot corner = Corner(cell);
        map.Lamps.push_back({{static_cast<float>(corner.X) + 4.5f, 3.36f, static_cast<float>(corner.Z) + z}, cell.Index});
    };
    if (two)
    {
        hang(2.5f);
        hang(6.5f);
    }
    else
        hang(4.5f);
}

void Exit(SiteMap& map)
{
    const SiteCell& cell = map.Cells[map.ExitCell];
    // East holds if no other link is found. With several links the last match wins, so South beats
    // North and North beats West.
    Links entry = Links::East;
    for (Links side : {Links::West, Links::North, Links::South})
        if (Has(cell.Links, side))
            entry = side;

    // u runs across the cell, v away from its entrance.
    const Spot corner = Corner(cell);
    // Lets the rest be written once for four directions. Entered from the west, u = 2 and v = 5 is
    // the tile at corner.X + 5, corner.Z + 2; from the east, x counts back from the far edge.
    const auto tileAt = [&](int u, int v) -> Spot {
        switch (entry)
        {
        case Links::South: return {corner.X + u, corner.Z + v};
        case Links::North: return {corner.X + N - 1 - u, corner.Z + N - 1 - v};
        case Links::West: return {corner.X + v, corner.Z + u};
        default: return {corner.X + N - 1 - v, corner.Z + u};
        }
    };
    const auto centerAt = [&](int u, int v) { return SiteMap::Center(tileAt(u, v).X, tileAt(u, v).Z); };

    SiteDoor& gate = AddDoor(map, map.ExitCell, map.ExitCell, entry == Links::South || entry == Links::North, 5.0f);
    gate.Gate = true;
    gate.Center = centerAt(4, 5);
    map.GateDoor = gate.Id;
    // Walls at 1 and 7 close the row beside the gate, whose tiles 2 to 6 match its width of 5.
    for (int u : {1, 7})
        Set(map, tileAt(u, 5).X, tileAt(u, 5).Z, Tile::Wall);
    for (int u = 2; u <= 6; ++u)
        AddDoorTile(map, gate, tileAt(u, 5).X, tileAt(u, 5).Z);

    map.Panel = centerAt(1, 4);
    // Entered from the north, `a` has the larger coordinates, so the corners are put in order for
    // loops and tests that run from 0 to 1.
    const Spot a = tileAt(1, 6), b = tileAt(7, 7);
    map.EscapeX0 = std::min(a.X, b.X);
    map.EscapeZ0 = std::min(a.Z, b.Z);
    map.EscapeX1 = std::max(a.X, b.X);
    map.EscapeZ1 = std::max(a.Z, b.Z);
}

void Spawns(SiteMap& map)
{
    const Spot corner = Corner(map.Cells[map.SpawnCell]);
    for (const Spot& s : {Spot{3, 3}, Spot{5, 3}, Spot{3, 5}, Spot{5, 5}})
        map.Spawns.push_back(SiteMap::Center(corner.X + s.X, corner.Z + s.Z));
    // Without a chamber `AnomalyStart` is left as it was.
    if (map.ChamberCell >= 0)
    {
        const Spot chamber = Corner(map.Cells[map.ChamberCell]);
        map.AnomalyStart = SiteMap::Center(chamber.X + 4, chamber.Z + 4);
    }
}

}
