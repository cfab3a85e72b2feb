#pragma once

#include <vector>

#include "base/Math.h"

namespace Zuvo::Games::Scp::Logic
{

struct SiteMap;

struct StairLanding
{
    int Index = 0;
    int X0 = 0, X1 = 0, Z0 = 0, Z1 = 0;    ///< tiles, both ends included
    float Y = 0.0f;
    Vec3 Center{};
    int OuterZ = 0;    ///< its tile row farther from the flights
};

/// An endless stairwell, unrolled along x: flights side by side, each 2.34 m lower than the last, joined by landings that
/// lie in turn north and south of them. Landing n is the head of flight n. Depth counts flights from the top.
struct StairPlan
{
    static constexpr int Steps = 13;    ///< of a flight
    static constexpr float Rise = 2.34f, Run = 3.0f;
    static constexpr int FirstLane = 5, LaneWidth = 2, Stride = 3;
    // Tile rows, from south to north.
    static constexpr int SouthWall = 9, SouthZ0 = 10, SouthZ1 = 11, RunZ0 = 12, RunZ1 = 14;
    static constexpr int NorthZ0 = 15, NorthZ1 = 16, NorthWall = 17;

    int Flights = 0;
    std::vector<int> FlightOf;     ///< by tile, -1 off the flights
    std::vector<int> LandingOf;    ///< by tile, -1 off the landings
    std::vector<bool> Hole;        ///< by tile: the landing's floor is gone
    std::vector<bool> Sticky;      ///< by tile: players walk slower here
    std::vector<StairLanding> Landings;
    int GougeLanding = -1;    ///< its outer wall is torn; it has no holes

    static constexpr int LaneX(int flight) { return Stride * flight + FirstLane; }
    static constexpr bool RunsNorth(int flight) { return flight % 2 == 0; }
    static constexpr float LandingY(int landing) { return -Rise * static_cast<float>(landing); }
    /// How far down a flight the point lies, 0..1.
    static float Along(int flight, const Vec3& p);

    float HeightAt(const SiteMap& map, const Vec3& p) const;
    float Depth(const SiteMap& map, const Vec3& p) const;
    /// -1 off the landings.
    int LandingAt(const SiteMap& map, const Vec3& p) const;
    Vec3 PointAt(float depth) const;
};

}
