#pragma once

#include <array>
#include <span>
#include <string_view>
#include <vector>

#include "games/quillnap/logic/map/BiomeRoad.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The dimension: a plaza with a train station, three haunted biomes along a road, and the hollow far to the east. Built from
/// the valley's map id, the same on every machine.
struct DimensionLayout : BiomeRoad
{
    static constexpr int FirstBiome = 10, LastBiome = 12, BiomeCount = 3;
    static constexpr float RoadX = 2150.0f;
    static constexpr float MinX = 2000.0f, MaxX = 2300.0f, MinZ = 10.0f, MaxZ = 700.0f;
    static constexpr float BoundMinX = 2005.0f, BoundMaxX = 2295.0f, BoundMinZ = 15.0f, BoundMaxZ = 695.0f;
    static constexpr float PlazaMinX = 2090.0f, PlazaMaxX = 2210.0f;
    static constexpr float StationMinX = 2215.0f, StationMaxX = 2265.0f, StationMinZ = 30.0f, StationMaxZ = 50.0f;
    static constexpr float HollowMinX = 2580.0f, HollowMaxX = 2640.0f, HollowMinZ = 15.0f, HollowMaxZ = 75.0f;
    static constexpr float HollowBoundMinX = 2582.0f, HollowBoundMaxX = 2638.0f, HollowBoundMinZ = 17.0f,
                           HollowBoundMaxZ = 73.0f;
    static constexpr float DimensionShift = 1400.0f;    ///< x from where its models are drawn to where it lies on the map

    static const std::array<BiomeSpec, BiomeCount> Biomes;
    static const std::array<Stall, 4> Stalls;
    static const Vec3 ManorSpot;
    static const Vec3 EchoSpot;    ///< where the lost dog waits

    static const DimensionLayout& Current();
    /// The dimension of a valley. It stays valid: rooms keep a reference.
    static const DimensionLayout& For(std::string_view mapId);
    static DimensionLayout Build(std::string_view mapId);

    static constexpr bool IsDimensionBiome(int biome) { return biome >= FirstBiome && biome <= LastBiome; }
    /// Throws `std::out_of_range` for a biome of the valley.
    static const BiomeSpec& Spec(int biome);
    static int BiomeAt(float z) { return BiomeRoad::BiomeAt(Biomes, z); }
    static int ReachedAt(float z) { return BiomeRoad::ReachedAt(Biomes, z); }
    static bool InPlaza(const Vec3& p);
    static bool OnRoad(const Vec3& p);
    static bool OnHollow(const Vec3& p);
    static const Stall& StallOf(StallKind kind) { return BiomeRoad::StallOf(Stalls, kind); }
    static bool AtStall(const Vec3& p, StallKind kind, float slack);
    static std::span<const PropShare> PropTable(int biome);
    static std::vector<PropKind> PropKindsOf(int biome);

    std::array<Vec3, BiomeCount> GuardianHomes{};
    std::array<Vec3, 5> MemorySpots{};    ///< the first lies in the valley's plaza, the last in the hollow

    /// Whether a body of this radius would touch something.
    bool InBlocker(const Vec3& p, float body) const { return Grid.AnyNear(p, body); }
    bool ClearWay(const Vec3& a, const Vec3& b, float margin) const { return Grid.ClearWay(a, b, margin); }
    const Vec3& HomeOf(int biome) const { return GuardianHomes.at(biome - FirstBiome); }
    Vec3 PatrolPoint(int biome, float angle) const { return BiomeRoad::PatrolPoint(HomeOf(biome), angle); }
};

}
