#pragma once

#include <functional>

#include "games/quillnap/logic/map/ValleyLayout.h"
#include "platform/logic/SimRandom.h"

/// Where events may put something down: crystals, stars, butterflies, pumpkins.
namespace Zuvo::Games::Quillnap::Logic
{

/// The part of a biome that candidates are drawn from: a stretch on both sides of its road.
struct SpotArea
{
    int MinOffsetCm, MaxOffsetCm;    ///< from the road's middle
    float Inset;                     ///< metres kept from the biome's near and far edge
};

/// For what lies about in the valley.
inline constexpr SpotArea ValleySpots{1000, 15700, 2.0f};

struct SpotDraw
{
    Vec3 Position;    ///< the first candidate that fits, else the last one
    bool Fits;
};

/// Eight candidates. All are drawn whatever fits, so that the next thing lands at the same place on every machine.
SpotDraw DrawSpot(Platform::Logic::SimRandom& rng, const BiomeSpec& biome, const SpotArea& area,
                  const std::function<bool(const Vec3&)>& fits);

/// Off the road, and not in the way of whoever comes through the biome's gate.
bool OffRoadAndGate(const BiomeSpec& biome, const Vec3& p, float roadClearance);

/// Whether every one of the things placed so far lies at least this far away on the ground.
template <typename Things, typename Place>
bool KeepsApart(const Vec3& p, const Things& things, Place place, float metres)
{
    for (const auto& thing : things)
    {
        const Vec3 way = std::invoke(place, thing) - p;
        if (std::sqrt(way.x * way.x + way.z * way.z) < metres)
            return false;
    }
    return true;
}

namespace ForestSpots
{
inline constexpr float FeatureClearance = 6.0f;

/// Whether a point of a valley biome is free ground: off the road, gates, water, lava, arenas, nests and everything solid.
bool Open(const ValleyLayout& layout, int biome, const Vec3& p, float roadClearance, float nestClearance);
/// By the enchanted tree, its shrine, the mushroom ring, the lute or the brook.
bool NearFeature(const ValleyLayout& layout, const Vec3& p, float margin);
}

}
