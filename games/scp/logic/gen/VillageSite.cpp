/*
 * Builds the village by running the planning and drawing steps in their order. The plan of roads
 * and plots is made first, then tiles are laid from the ground up, with later steps writing over
 * earlier ones. Distances, lamps and item spots follow once the tiles are final. One seeded
 * generator runs through the steps, so their order also decides the result.
 */
#include "games/scp/logic/gen/VillageSteps.h"

namespace Zuvo::Games::Scp::Logic::SiteGen
{

namespace
{

/// Trees along the edge, thick enough to hide where the map ends.
void EdgeTrees(SiteMap& map, SimRandom& rng)
{
    const VillagePlan& plan = *map.Village;
    for (int z = 1; z <= map.D - 2; ++z)
        for (int x = 1; x <= map.W - 2; ++x)
        {
            const bool edge = x == 1 || z == 1 || x == map.W - 2 || z == map.D - 2;
            // Roads stay open, and the truck's plot stays clear for its spawn points.
            if (!edge || map.Road[map.Index(x, z)] || plan.Plots[plan.Index(x / N, z / N)] == PlotKind::Truck)
                continue;
            if (rng.Chance(0.55f))
                PlantTree(map, x, z);
        }
}

void DressPlots(SiteMap& map, SimRandom& rng)
{
    for (int cell = 0; cell < map.Village->Count(); ++cell)
        switch (map.Village->Plots[cell])
        {
        case PlotKind::House:
        case PlotKind::Barn: Building(map, cell); break;
        case PlotKind::Field: Field(map, cell, rng); break;
        case PlotKind::Woods: Copse(map, cell, rng); break;
        case PlotKind::Lake: Lake(map, cell); break;
        case PlotKind::Road:
        case PlotKind::Truck: break;
        }
}

/// How far each cell lies from the truck, and where a light burns.
void DescribeCells(SiteMap& map, SimRandom& rng)
{
    const VillagePlan& plan = *map.Village;
    const SiteCell& start = map.Cells[plan.Start];
    for (SiteCell& cell : map.Cells)
    {
        // Counted in cells along x and z, not along the roads; VillageSpots ranks fuse spots by
        // it.
        cell.Distance = std::abs(cell.X - start.X) + std::abs(cell.Z - start.Z);
        if (cell.Index == plan.Start)
            continue;
        const PlotKind plot = plan.Plots[cell.Index];
        if (plot == PlotKind::House || plot == PlotKind::Barn)
            cell.Kind = RoomKind::Room;
        // Roads are dark by chance. Elsewhere only a house with its lights on is bright, so barns,
        // fields, woods and the lake are dark.
        if (plan.IsRoad(cell.Index))
            cell.Dark = rng.Chance(map.Spec.DarkCells);
        else
            cell.Dark = plot != PlotKind::House || !plan.Houses[plan.HouseAt[cell.Index]].Lit;
    }
}

}

SiteMap BuildVillage(const SiteSpec& spec)
{
    SiteMap map = NewSite(spec, true);
    SimRandom rng(spec.Seed);
    VillagePlan& plan = map.Village.emplace(spec.CellsX, spec.CellsZ);
    map.Road.assign(map.Tiles.size(), false);
    // The start is the west end of the main road, and VillagePlots reads it.
    plan.Start = plan.Index(0, VillageRoads(plan, rng));
    VillagePlots(plan, rng, spec);

    // This covers the whole map, so it has to come before the roads, which then cut through the
    // border of trees where they leave it.
    for (int z = 0; z < map.D; ++z)
        for (int x = 0; x < map.W; ++x)
            if (x == 0 || z == 0 || x == map.W - 1 || z == map.D - 1)
                PlantTree(map, x, z);
            else
                SetGround(map, x, z, Tile::Floor, Ground::Grass);
    for (int cell = 0; cell < plan.Count(); ++cell)
        if (plan.IsRoad(cell))
            RoadTiles(map, cell);
    // Trees come before the plots, so that Building can clear them from its paths.
    EdgeTrees(map, rng);
    DressPlots(map, rng);
    Truck(map);

    map.SpawnCell = map.ExitCell = plan.Start;
    map.Cells[plan.Start].Kind = RoomKind::Exit;
    DescribeCells(map, rng);
    VillageLamps(map);
    VillageSpots(map, rng);

    const auto farther = [&](int a, int b) { return map.Cells[a].Distance < map.Cells[b].Distance; };
    const auto farthest = std::ranges::max_element(plan.Exits, farther);
    // Without exits, the middle of the last cell serves instead.
    map.AnomalyStart = farthest == plan.Exits.end() ? plan.Center(plan.Count() - 1) : plan.Edge(*farthest);
    return map;
}

}
