/*
 * Plans roads and plots on the grid of cells. VillageRoads lays a main road from west to east,
 * hangs streets on it and may join neighbouring ones; each cell keeps its roads as a set of sides,
 * and cells whose road leaves the map are listed as exits. VillagePlots has to come after it, with
 * the start cell set, because the lake, houses and barns need a road beside them.
 */
#include "games/scp/logic/gen/VillageSteps.h"

namespace Zuvo::Games::Scp::Logic::SiteGen
{

namespace
{

/// How far a column's street runs from the main road: 0 where there is none.
struct Street
{
    int Column = 0;
    // Lengths in cells, without the cell on the main road.
    int North = 0, South = 0;
};

// Sets the link on both cells, so that the two always agree; the neighbour has to exist.
void LinkRoad(VillagePlan& plan, int cell, Links side)
{
    plan.Roads[cell] |= side;
    plan.Roads[plan.Neighbor(cell, side)] |= Opposite(side);
}

void LayStreet(VillagePlan& plan, int column, int row, Links side, int length, bool toEdge)
{
    int cell = plan.Index(column, row);
    for (int i = 0; i < length; ++i)
    {
        LinkRoad(plan, cell, side);
        cell = plan.Neighbor(cell, side);
    }
    // The last cell gets a side with no neighbour behind it, so LinkRoad can't be used here.
    if (toEdge)
    {
        plan.Roads[cell] |= side;
        plan.Exits.push_back(cell);
    }
}

/// A street to one side of the main road, or none; its length.
int MaybeStreet(VillagePlan& plan, int column, int row, Links side, int room, SimRandom& rng)
{
    if (room <= 0 || !rng.Chance(0.75f))
        return 0;
    // Both branches can give the full room: with room 3, the second draws 1, 2 or 3. The length is
    // therefore compared with the room to tell whether the street leaves the map.
    const int length = rng.Chance(0.45f) ? room : rng.Range(1, room + 1);
    LayStreet(plan, column, row, side, length, length == room);
    return length;
}

/// Joins two neighbouring streets with a road of their own, once on each side; one is enough for a small village.
void CrossStreets(VillagePlan& plan, const std::vector<Street>& streets, int mainRow)
{
    for (const bool north : {true, false})
    {
        const int row = north ? mainRow + 2 : mainRow - 2;
        if (row < 1 || row > plan.CellsZ - 2)
            continue;
        // The joining road lies two rows off the main road, so both streets have to be at least 2
        // long to meet it.
        const auto reaches = [&](const Street& s) { return (north ? s.North : s.South) >= 2; };
        for (size_t i = 1; i < streets.size(); ++i)
        {
            if (!reaches(streets[i - 1]) || !reaches(streets[i]))
                continue;
            // Stops one column short because each link also marks the cell to its east: streets at
            // 2 and 4 need links from 2 and 3.
            for (int column = streets[i - 1].Column; column < streets[i].Column; ++column)
                LinkRoad(plan, plan.Index(column, row), Links::East);
            if (plan.CellsZ < 9)
                return;
            break;
        }
    }
}

std::vector<Links> Fronts(const VillagePlan& plan, int cell)
{
    std::vector<Links> sides;
    for (Links side : Sides)
        if (plan.Drivable(plan.Neighbor(cell, side)))
            sides.push_back(side);
    return sides;
}

void PlaceLake(VillagePlan& plan, SimRandom& rng)
{
    const int startX = plan.Start % plan.CellsX, startZ = plan.Start / plan.CellsX;
    // The first pass wants a lake away from the map's edge; the second allows the edge. If both
    // find nothing, the plan stays without a lake.
    for (const bool inner : {true, false})
    {
        std::vector<int> candidates;
        for (int cell = 0; cell < plan.Count(); ++cell)
        {
            const int x = cell % plan.CellsX, z = cell / plan.CellsX;
            const bool edge = x == 0 || z == 0 || x == plan.CellsX - 1 || z == plan.CellsZ - 1;
            if (!plan.IsRoad(cell) && !Fronts(plan, cell).empty() && std::abs(x - startX) + std::abs(z - startZ) >= 3 &&
                !(inner && edge))
                candidates.push_back(cell);
        }
        if (candidates.empty())
            continue;
        plan.Lake = candidates[rng.Range(0, static_cast<int>(candidates.size()))];
        plan.Plots[plan.Lake] = PlotKind::Lake;
        // Candidates have at least one front, so there is a last one to take.
        plan.LakeShore = plan.Neighbor(plan.Lake, Fronts(plan, plan.Lake).back());
        return;
    }
}

/// The share of houses with their lights on.
float LitHouses(const SiteSpec& spec)
{
    // Falls from 0.72 at T = 0 to 0.45 at T = 1.
    return 0.72f - 0.27f * spec.T;
}

/// Towards a road, the main road if it can.
void AddHouse(VillagePlan& plan, int cell, const std::vector<Links>& fronts, bool barn, float lit, SimRandom& rng)
{
    Links facing = fronts.front();
    // Dividing an index by the width gives its row, so this looks for a neighbour in the main
    // road's row.
    for (Links side : fronts)
        if (plan.Neighbor(cell, side) / plan.CellsX == plan.Start / plan.CellsX)
            facing = side;
    VillageHouse house;
    // The id is also the index in Houses, which HouseAt relies on.
    house.Id = static_cast<int>(plan.Houses.size());
    house.Cell = cell;
    house.Road = plan.Neighbor(cell, facing);
    house.Facing = facing;
    house.Barn = barn;
    house.Lit = !barn && rng.Chance(lit);
    plan.HouseAt[cell] = house.Id;
    plan.Houses.push_back(house);
}

}

int VillageRoads(VillagePlan& plan, SimRandom& rng)
{
    const int x = plan.CellsX, z = plan.CellsZ;
    int row = z / 2;
    if (z > 5 && rng.Chance(0.5f))
        row += rng.Chance(0.5f) ? 1 : -1;
    // Leaves at least one row on either side of the main road, so the fallback street below has
    // room.
    row = std::max(1, std::min(z - 2, row));
    for (int column = 0; column < x; ++column)
        plan.Roads[plan.Index(column, row)] |= Links::East | Links::West;
    plan.Exits.push_back(plan.Index(x - 1, row));

    std::vector<Street> streets;
    // The first street is at column 1 or 2, and the next ones follow 2 or 3 columns apart, short
    // of the last column.
    for (int column = rng.Range(1, 3); column <= x - 2; column += rng.Range(2, 4))
        streets.push_back({column});
    if (streets.empty())
        streets.push_back({std::max(1, x / 2)});

    bool any = false;
    for (Street& street : streets)
    {
        street.North = MaybeStreet(plan, street.Column, row, Links::North, z - 1 - row, rng);
        street.South = MaybeStreet(plan, street.Column, row, Links::South, row, rng);
        any = any || street.North > 0 || street.South > 0;
    }
    // Guarantees one street, to the north edge, when all draws came out empty.
    if (!any)
    {
        streets.front().North = z - 1 - row;
        LayStreet(plan, streets.front().Column, row, Links::North, streets.front().North, true);
    }
    if (z > 5)
        CrossStreets(plan, streets, row);
    return row;
}

void VillagePlots(VillagePlan& plan, SimRandom& rng, const SiteSpec& spec)
{
    plan.Plots[plan.Start] = PlotKind::Truck;
    // The lake picks its cell before the houses, which then pass over it.
    PlaceLake(plan, rng);
    for (int cell = 0; cell < plan.Count(); ++cell)
    {
        if (plan.IsRoad(cell) || cell == plan.Lake)
            continue;
        const std::vector<Links> fronts = Fronts(plan, cell);
        if (fronts.empty())
        {
            plan.Plots[cell] = rng.Chance(0.5f) ? PlotKind::Field : PlotKind::Woods;
            continue;
        }
        const float draw = rng.NextFloat();
        // About 62 of 100 plots at a road become houses, 16 barns and 22 fields.
        plan.Plots[cell] = draw < 0.62f ? PlotKind::House : draw < 0.78f ? PlotKind::Barn : PlotKind::Field;
        if (plan.Plots[cell] != PlotKind::Field)
            AddHouse(plan, cell, fronts, plan.Plots[cell] == PlotKind::Barn, LitHouses(spec), rng);
    }
}

}
