/*
 * Converts between points in the unrolled stairwell and a depth counted in flights: the tile under
 * a point names its flight or landing, `Along` adds the part already descended, and `PointAt` goes
 * the other way.
 */
#include "games/scp/logic/site/StairPlan.h"

#include "games/scp/logic/site/SiteMap.h"

namespace Zuvo::Games::Scp::Logic
{

float StairPlan::Along(int flight, const Vec3& p)
{
    // Odd flights descend southwards and measure from the other end: z = 12.75 is 0.25 on flight 0
    // but 0.75 on flight 1.
    const float run = RunsNorth(flight) ? p.z - static_cast<float>(RunZ0) : static_cast<float>(NorthZ0) - p.z;
    return Clamp01(run / Run);
}

float StairPlan::Depth(const SiteMap& map, const Vec3& p) const
{
    const int tile = map.TileIndexAt(p);
    if (tile < 0)
        return 0.0f;
    if (const int flight = FlightOf[tile]; flight >= 0)
        return static_cast<float>(flight) + Along(flight, p);
    // Landing n has depth n, like the head of flight n; tiles off both count as the top.
    return static_cast<float>(std::max(0, LandingOf[tile]));
}

float StairPlan::HeightAt(const SiteMap& map, const Vec3& p) const
{
    return -Rise * Depth(map, p);
}

int StairPlan::LandingAt(const SiteMap& map, const Vec3& p) const
{
    const int tile = map.TileIndexAt(p);
    return tile < 0 ? -1 : LandingOf[tile];
}

Vec3 StairPlan::PointAt(float depth) const
{
    const float at = std::clamp(depth, 0.0f, static_cast<float>(Flights));
    const int flight = static_cast<int>(at);
    const float down = at - static_cast<float>(flight);
    // Snaps to a landing near either end: 2.05 gives landing 2, 2.95 landing 3. The deepest point
    // has no flight below it, so `Landings` needs one entry more than there are flights.
    if (flight == Flights || down < 0.12f)
        return Landings[flight].Center;
    if (down > 0.88f)
        return Landings[flight + 1].Center;
    const float z = RunsNorth(flight) ? static_cast<float>(RunZ0) + Run * down : static_cast<float>(NorthZ0) - Run * down;
    return {static_cast<float>(LaneX(flight) + 1), -Rise * at, z};
}

}
