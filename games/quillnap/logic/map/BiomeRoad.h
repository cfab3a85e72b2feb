#pragma once

#include <span>
#include <string>
#include <vector>

#include "games/quillnap/logic/map/BlockerGrid.h"
#include "games/quillnap/logic/map/MapRecords.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// What valley and dimension have in common: a plaza at the south end of a road, then biome after biome. Never changes once built.
struct BiomeRoad
{
    static constexpr float RoadHalfWidth = 7.0f;
    static constexpr float PlazaMinZ = 20.0f, PlazaMaxZ = 70.0f;
    static constexpr float SafeLineZ = 80.0f;
    static constexpr float GuardianMinZ = 85.0f;    ///< no guardian comes farther south
    static constexpr float GateArchWidth = 40.0f;
    static constexpr int NestsPerBiome = 8;
    static constexpr int PropsPerBiome = 140;
    static constexpr float PatrolRadius = 22.0f;

    static bool InSafeZone(const Vec3& p) { return p.z < SafeLineZ; }
    /// A point of the circle that a guardian walks around its home. Angle in radians.
    static Vec3 PatrolPoint(const Vec3& home, float angle);

    std::string Id;
    std::vector<Nest> Nests;    ///< biome after biome
    std::vector<Prop> Props;
    BlockerGrid Grid;

    const std::vector<Blocker>& Blockers() const { return Grid.Blockers(); }
    void BlockersNear(const Vec3& p, float range, std::vector<Blocker>& into) const { Grid.Near(p, range, into); }
    std::span<const Nest> NestsOf(int biome) const;

protected:
    /// The biome at this z, or -1 before the first, between two and past the last.
    static int BiomeAt(std::span<const BiomeSpec> biomes, float z);
    /// The last biome that begins before this z, or -1: a gate still belongs to the biome before it.
    static int ReachedAt(std::span<const BiomeSpec> biomes, float z);
    /// Throws `std::out_of_range` for a stall of another map.
    static const Stall& StallOf(std::span<const Stall> stalls, StallKind kind);
};

}
