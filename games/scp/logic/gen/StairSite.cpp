/*
 * Lays a stairwell out on a flat grid: flight n runs from landing n to landing n + 1 in a lane
 * given by LaneX, and the height is kept apart in `StairPlan`. BuildStairs fills the plan from the
 * top down, then marks sticky landings, makes holes and places the spots. Holes and spots look
 * landings up by number, so the landings must be complete by then.
 */
#include <cmath>

#include "games/scp/logic/gen/GenTools.h"

// A dark stairwell: the gate and a lobby at the top, the anomaly at the bottom.
namespace Zuvo::Games::Scp::Logic::SiteGen
{

namespace
{

/// Landings with a hole in their floor.
int HoleCount(const SiteSpec& spec)
{
    // Before ByArea, stage 3 gives 1, stage 12 gives 3, and from stage 30 on it is 6.
    return spec.Stage <= 2 ? 0 : SiteSpec::ByArea(std::min(6, spec.Stage / 6 + 1));
}

void AddLanding(SiteMap& map, int index, int x0, int x1, bool north)
{
    StairPlan& plan = *map.Stairs;
    const int z0 = north ? StairPlan::NorthZ0 : StairPlan::SouthZ0, z1 = z0 + 1;
    SetRect(map, x0, z0, x1, z1, Tile::Floor);
    for (int z = z0; z <= z1; ++z)
        for (int x = x0; x <= x1; ++x)
            plan.LandingOf[map.Index(x, z)] = index;
    const float y = StairPlan::LandingY(index);
    // The middle of the landing: x0 = 4 and x1 = 8 give 6.5, and `z1` is the line between its two
    // rows.
    const Vec3 center(static_cast<float>(x0 + x1 + 1) / 2.0f, y, static_cast<float>(z1));
    // Landings must be added in order of their index, since the other steps use it as the position
    // in this list.
    plan.Landings.push_back({index, x0, x1, z0, z1, y, center, north ? z1 : z0});
}

void AddHoles(SiteMap& map, SimRandom& rng)
{
    StairPlan& plan = *map.Stairs;
    int left = HoleCount(map.Spec);
    // The limit ends the search where too few landings qualify; there are then fewer holes. A
    // rejected try has used up a draw as well.
    for (int tries = 0; tries < 600 && left > 0; ++tries)
    {
        const int index = rng.Range(5, std::max(6, plan.Flights));
        const StairLanding& landing = plan.Landings[index];
        // The third of the landing's five tiles, in the outer row, so the inner row remains as a
        // way past.
        const int tile = map.Index(landing.X0 + 2, landing.OuterZ);
        if (index >= plan.Flights || index == plan.GougeLanding || plan.Hole[tile])
            continue;
        map.Tiles[tile] = Tile::Prop;
        plan.Hole[tile] = true;
        // A hole doesn't stick, so the sticky landings have to be marked before this step.
        plan.Sticky[tile] = false;
        --left;
    }
}

/// Fuses lie in the deeper half, batteries on the way there.
void StairSpots(SiteMap& map, SimRandom& rng)
{
    const StairPlan& plan = *map.Stairs;
    // With 21 flights 0.45 * 21 = 9.45 becomes 10: fuses go on landings 10 to 20, batteries on 2
    // to 9.
    const int deep = std::max(3, static_cast<int>(std::ceil(0.45f * static_cast<float>(plan.Flights))));
    std::vector<int> westFuses, eastFuses;
    const auto add = [&](const StairLanding& landing, int x, std::vector<int>& list) {
        if (map.At(x, landing.OuterZ) != Tile::Floor)
            return;
        const SiteCell* cell = map.CellAt(SiteMap::Center(x, landing.OuterZ));
        list.push_back(static_cast<int>(map.Spots.size()));
        AddSpot(map, SiteMap::Center(x, landing.OuterZ) + Vec3(0.0f, landing.Y, 0.0f), cell == nullptr ? 0 : cell->Index);
    };
    // Runs from the bottom up, so each fuse list begins with its deepest spot. The last landing,
    // where the anomaly starts, and the first two get none.
    for (int n = plan.Flights - 1; n > 1; --n)
    {
        const StairLanding& landing = plan.Landings[n];
        if (n < deep)
            add(landing, landing.X0 + 1, map.BatteryOrder);
        else
        {
            add(landing, landing.X0, westFuses);
            add(landing, landing.X1, eastFuses);
        }
    }
    // The spots at the west ends come before those at the east ends, and this order isn't
    // shuffled, unlike the batteries.
    map.FuseOrder = std::move(westFuses);
    map.FuseOrder.insert(map.FuseOrder.end(), eastFuses.begin(), eastFuses.end());
    Shuffle(map.BatteryOrder, rng);
}

}

SiteMap BuildStairs(const SiteSpec& spec)
{
    SiteMap map = NewSite(spec, true);
    SimRandom rng(spec.Seed);
    const size_t tiles = map.Tiles.size();
    // AddLanding and the steps after it dereference `map.Stairs`, so the plan must exist first. In
    // the tables below -1 stands for a tile on no flight or landing.
    StairPlan& plan = map.Stairs.emplace();
    plan.Flights = spec.Flights;
    plan.FlightOf.assign(tiles, -1);
    plan.LandingOf.assign(tiles, -1);
    plan.Hole.assign(tiles, false);
    plan.Sticky.assign(tiles, false);

    for (SiteCell& cell : map.Cells)
        cell.Dark = true;
    map.SpawnCell = spec.CellsX;
    map.ExitCell = 0;
    map.Cells[map.SpawnCell].Kind = RoomKind::Spawn;
    map.Cells[map.ExitCell].Kind = RoomKind::Exit;
    Distances(map, map.SpawnCell);

    map.EscapeX0 = 1;
    map.EscapeZ0 = 4;
    map.EscapeX1 = 4;
    map.EscapeZ1 = 8;
    SetRect(map, map.EscapeX0, map.EscapeZ0, map.EscapeX1, map.EscapeZ1, Tile::Floor);
    SiteDoor& gate = AddDoor(map, map.ExitCell, map.SpawnCell, true, 2.0f);
    gate.Gate = true;
    gate.Center = {3.0f, 0.0f, 9.5f};
    map.GateDoor = gate.Id;
    for (int x : {2, 3})
        AddDoorTile(map, gate, x, StairPlan::SouthWall);

    // Landing 0 comes before the flights, each of which then adds the landing at its far end.
    AddLanding(map, 0, 1, StairPlan::LaneX(0) + 1, false);
    map.Panel = SiteMap::Center(1, 11);
    map.Spawns = {SiteMap::Center(3, 10), SiteMap::Center(4, 10), SiteMap::Center(3, 11), SiteMap::Center(4, 11)};
    for (int flight = 0; flight < plan.Flights; ++flight)
    {
        const int x0 = StairPlan::LaneX(flight);
        for (int z = StairPlan::RunZ0; z <= StairPlan::RunZ1; ++z)
            for (int x = x0; x < x0 + StairPlan::LaneWidth; ++x)
            {
                Set(map, x, z, Tile::Floor);
                plan.FlightOf[map.Index(x, z)] = flight;
            }
        AddLanding(map, flight + 1, x0, x0 + 4, StairPlan::RunsNorth(flight));
    }
    map.AnomalyStart = plan.Landings.back().Center;
    // 40 flights give landing 30; from 53 flights on it is 51. It is set before AddHoles, which
    // spares this landing.
    plan.GougeLanding = plan.Flights > 52 ? 51 : static_cast<int>(0.75f * static_cast<float>(plan.Flights));

    // Landings 5, 14, 23 and so on, short of the last one.
    if (spec.Stage > 1)
        for (int index = 5; index < plan.Flights; index += 9)
        {
            const StairLanding& landing = plan.Landings[index];
            for (int z = landing.Z0; z <= landing.Z1; ++z)
                for (int x = landing.X0; x <= landing.X1; ++x)
                    plan.Sticky[map.Index(x, z)] = true;
        }
    AddHoles(map, rng);
    StairSpots(map, rng);
    return map;
}

}
