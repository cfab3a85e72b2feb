/*
 * Answers questions about a village laid out as a grid of square cells: the ground at a tile, the
 * house or plot at a point, and the ways along the roads. Roads are links stored per cell, and a
 * step leads to a neighbor if the link is set and the neighbor is drivable. `Steps` spreads
 * distances over that network, `Route` walks down them, and `Nearest` treats the roads as line
 * segments. A new plan is all grass, without links or houses.
 */
#include "games/scp/logic/site/VillagePlan.h"

#include <algorithm>

#include "games/scp/logic/site/GridSteps.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp::Logic
{

VillagePlan::VillagePlan(int cellsX, int cellsZ)
    : CellsX(cellsX), CellsZ(cellsZ), Roads(cellsX * cellsZ, Links::None), Plots(cellsX * cellsZ, PlotKind::Road),
      HouseAt(cellsX * cellsZ, -1), Grounds(cellsX * cellsZ * N * N, Ground::Grass)
{
}

Ground VillagePlan::GroundAt(int x, int z) const
{
    const int width = N * CellsX;
    // Everything outside the map counts as trees, so asking beyond the edge is allowed.
    return x < 0 || z < 0 || x >= width || z >= N * CellsZ ? Ground::Tree : Grounds[x + z * width];
}

int VillagePlan::CellAt(const Vec3& p) const
{
    // A bare cast would round -0.5 up to 0 and put a point just off the map into its first cell.
    return Cell(static_cast<int>(std::floor(p.x / N)), static_cast<int>(std::floor(p.z / N)));
}

int VillagePlan::Neighbor(int cell, Links side) const
{
    // A side moves along one axis, so its two steps differ; equal ones, such as 0 and 0, name no
    // neighbor.
    return StepX(side) == StepZ(side) ? -1 : Cell(cell % CellsX + StepX(side), cell / CellsX + StepZ(side));
}

Vec3 VillagePlan::Center(int cell) const
{
    return {static_cast<float>(N * (cell % CellsX)) + 4.5f, 0.0f, static_cast<float>(N * (cell / CellsX)) + 4.5f};
}

Vec3 VillagePlan::Step(Links side)
{
    switch (side)
    {
    case Links::North: return {0.0f, 0.0f, 1.0f};
    case Links::East: return {1.0f, 0.0f, 0.0f};
    case Links::South: return {0.0f, 0.0f, -1.0f};
    default: return {-1.0f, 0.0f, 0.0f};
    }
}

float VillagePlan::Yaw(Links side)
{
    switch (side)
    {
    case Links::North: return 0.0f;
    case Links::East: return 90.0f;
    case Links::South: return 180.0f;
    default: return 270.0f;
    }
}

Links VillagePlan::Outward(int cell) const
{
    // A road that leaves the map marks an exit; with several, the first in the order of `Sides`
    // counts.
    for (Links side : Sides)
        if (Has(Roads[cell], side) && Neighbor(cell, side) < 0)
            return side;
    return Links::None;
}

Vec3 VillagePlan::Edge(int exit) const
{
    const Links side = Outward(exit);
    // Stops 0.2 short of the 4.5 at which `Nearest` ends a road arm. A cell without a way out is
    // treated as if it led east.
    return Center(exit) + Step(side == Links::None ? Links::East : side) * 4.3f;
}

std::vector<int> VillagePlan::Steps(int from) const
{
    return GridSteps(Count(), Drivable(from) ? from : -1, [this](int cell, Links side) {
        const int next = Has(Roads[cell], side) ? Neighbor(cell, side) : -1;
        return Drivable(next) ? next : -1;
    });
}

std::optional<std::vector<int>> VillagePlan::Route(int from, int to) const
{
    if (!Drivable(from) || !Drivable(to))
        return std::nullopt;
    // Searched from the goal, so the numbers tell how far it still is: a start at 3 goes on to 2,
    // 1 and 0.
    const std::vector<int> steps = Steps(to);
    if (steps[from] == NoWay)
        return std::nullopt;

    std::vector<int> route{from};
    while (route.back() != to)
    {
        const int cell = route.back();
        int next = -1;
        for (Links side : Sides)
            if (const int beside = Has(Roads[cell], side) ? Neighbor(cell, side) : -1;
                beside >= 0 && steps[beside] == steps[cell] - 1)
                next = beside;
        // The search followed links outwards from the goal; where a link is not set in the other
        // direction too, no next cell may be found.
        if (next < 0)
            return std::nullopt;
        route.push_back(next);
    }
    return route;
}

VillagePlan::RoadPoint VillagePlan::Nearest(const Vec3& p) const
{
    RoadPoint best{.Point = p};
    const auto offer = [&](const Vec3& point, int cell) {
        if (const float distance = Platform::Logic::Flat::DistanceXZ(point, p); distance < best.Distance)
            best = {point, cell, distance};
    };
    for (int cell = 0; cell < Count(); ++cell)
    {
        if (!Drivable(cell))
            continue;
        const Vec3 center = Center(cell);
        for (Links side : Sides)
            if (Has(Roads[cell], side))
                offer(Closest(center, center + Step(side) * 4.5f, p), cell);
        // Lets a drivable cell without any links be found as well.
        offer(center, cell);
    }
    return best;
}

Vec3 VillagePlan::Closest(const Vec3& a, const Vec3& b, const Vec3& p)
{
    const float x = b.x - a.x, z = b.z - a.z;
    const float length2 = x * x + z * z;
    // The ends coincide, and the division below would have no meaningful result.
    if (length2 < 0.000001f)
        return a;
    const float t = Clamp01(((p.x - a.x) * x + (p.z - a.z) * z) / length2);
    return {a.x + x * t, 0.0f, a.z + z * t};
}

const VillageHouse* VillagePlan::HouseIn(const Vec3& p) const
{
    const auto house = std::ranges::find_if(Houses, [&](const VillageHouse& h) { return h.Inside(p); });
    return house == Houses.end() ? nullptr : &*house;
}

const VillageHouse* VillagePlan::PlotOf(const Vec3& p) const
{
    const int cell = CellAt(p);
    // Goes by the whole cell, whereas `HouseIn` asks the houses themselves.
    return cell < 0 || HouseAt[cell] < 0 ? nullptr : &Houses[HouseAt[cell]];
}

}
