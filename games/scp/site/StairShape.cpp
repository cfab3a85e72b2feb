/*
 * Works out floor heights and flight ends of a stairwell from its plan, keeping no state.
 * TileHeights needs a map that has stairs.
 */
#include "games/scp/site/StairShape.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;

std::pair<float, float> StairShape::TileHeights(const SiteMap& map, int x, int z)
{
    const StairPlan& stairs = *map.Stairs;
    const size_t tile = static_cast<size_t>(map.Index(x, z));
    if (stairs.FlightOf[tile] < 0)
    {
        const int landing = stairs.LandingOf[tile];
        const float y = landing < 0 ? 0.0f : stairs.Landings[static_cast<size_t>(landing)].Y;
        return {y, y};
    }
    // Samples just inside both edges, so that neither falls on the next tile.
    const float middle = static_cast<float>(x) + 0.5f, south = static_cast<float>(z);
    // Flights climb either way, hence minmax; the braced list makes it return values, not
    // references to temporaries.
    return std::minmax({map.HeightAt({middle, 0.0f, south + 0.01f}), map.HeightAt({middle, 0.0f, south + 0.99f})});
}

std::pair<Vec3, Vec3> StairShape::FlightEnds(int flight)
{
    constexpr float South = StairPlan::RunZ0, North = StairPlan::RunZ1 + 1;
    const float x = static_cast<float>(StairPlan::LaneX(flight) + 1);
    const bool runsNorth = StairPlan::RunsNorth(flight);
    // Landing numbers grow downwards along a flight: its own is at the top, the next at the foot.
    return {{x, StairPlan::LandingY(flight), runsNorth ? South : North}, {x, StairPlan::LandingY(flight + 1), runsNorth ? North : South}};
}

}
