/*
 * Finds the biome for a z, the stall of a kind, the nests of a biome and a guardian's place on its
 * round. The static lookups search lists that the caller passes in.
 */
#include "games/quillnap/logic/map/BiomeRoad.h"

#include <algorithm>
#include <stdexcept>

namespace Zuvo::Games::Quillnap::Logic
{

int BiomeRoad::BiomeAt(std::span<const BiomeSpec> biomes, float z)
{
    for (const BiomeSpec& biome : biomes)
        if (z >= biome.Near && z <= biome.Far)
            return biome.Index;
    return -1;
}

int BiomeRoad::ReachedAt(std::span<const BiomeSpec> biomes, float z)
{
    // The loop runs on, so the last match wins and the biomes must be listed by rising `Near`.
    int reached = -1;
    for (const BiomeSpec& biome : biomes)
        if (z >= biome.Near)
            reached = biome.Index;
    return reached;
}

const Stall& BiomeRoad::StallOf(std::span<const Stall> stalls, StallKind kind)
{
    for (const Stall& stall : stalls)
        if (stall.Kind == kind)
            return stall;
    throw std::out_of_range("kind");
}

std::span<const Nest> BiomeRoad::NestsOf(int biome) const
{
    // Binary search, which needs `Nests` sorted by biome. With nests of biomes 0, 0, 1, 1, 3,
    // biome 1 gets positions 2 and 3, and biome 2 an empty span.
    const auto begins = [this](int b) {
        return std::partition_point(Nests.begin(), Nests.end(), [b](const Nest& nest) { return nest.Biome < b; });
    };
    return {begins(biome), begins(biome + 1)};
}

Vec3 BiomeRoad::PatrolPoint(const Vec3& home, float angle)
{
    return {home.x + static_cast<float>(std::cos(double(angle))) * PatrolRadius, 0.0f,
            home.z + static_cast<float>(std::sin(double(angle))) * PatrolRadius};
}

}
