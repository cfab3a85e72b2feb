#pragma once

#include <utility>
#include <vector>

#include "platform/logic/MapScale.h"

/// Where things stand on the square on which players meet between games: a round plaza with a hearth, benches, a ring of
/// gates, lamps at its rim, trees beyond and a fence. Server and clients compute the same places. Points are (x, z) around
/// the hearth in metres, angles degrees from +x towards +z.
namespace Zuvo::Platform::Logic::PlazaLayout
{

inline constexpr int FirstPlazaRadius = 18;    ///< Before the maps were enlarged.
inline constexpr int FirstBoundaryRadius = 32;
inline const float PlazaRadius = MapScale::M(FirstPlazaRadius);
inline const float PortalRadius = MapScale::M(13.5f);
inline const float BoundaryRadius = MapScale::M(FirstBoundaryRadius);
inline constexpr int Gates = 6;
inline constexpr int Benches = 6;
inline constexpr float SeatRadius = 5.5f;
inline constexpr float BenchRadius = 5.9f;
inline constexpr float HearthRadius = 1.8f;
inline const float SpawnRadius = MapScale::M(9);
inline constexpr float SpawnRingStep = 1.2f;
inline constexpr int SpawnSpots = 32;
inline constexpr int FenceSegments = 42;
inline constexpr float FenceWidth = 8.5f;
inline const int Lamps = MapScale::Cells(8);
inline const float LampRadius = PlazaRadius - 1.2f;
inline constexpr int Trees = 138;
inline const float TreesFrom = PlazaRadius + 3;
inline const float TreesTo = BoundaryRadius + 1;
inline constexpr float TreeRadius = 0.4f;    ///< Radius of a trunk.
inline constexpr float FogDensity = static_cast<float>(0.022 / MapScale::Linear);
inline const float WanderMin = MapScale::M(2);
inline const float WanderMax = MapScale::M(10);

using Point = std::pair<float, float>;

struct Tree
{
    float X, Z, Scale;
};

Point OnRing(double degrees, float radius);
constexpr float GateAngle(int gate) { return static_cast<float>(gate * 48 - 30); }
inline Point Gate(int gate) { return OnRing(GateAngle(gate), PortalRadius); }
inline Point Bench(int bench) { return OnRing(bench * 60, BenchRadius); }
/// Any number is a spot: they repeat after SpawnSpots.
Point Spawn(int index);
constexpr float FenceAngle(int segment) { return static_cast<float>(segment) * 360.0f / FenceSegments; }
inline float LampAngle(int lamp) { return (static_cast<float>(lamp) + 0.5f) * 360.0f / static_cast<float>(Lamps); }
inline Point Lamp(int lamp) { return OnRing(LampAngle(lamp), LampRadius); }
std::vector<Tree> TreeSpots();

}
