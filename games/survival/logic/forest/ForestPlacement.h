#pragma once

#include <optional>
#include <span>

#include "games/survival/logic/forest/ForestLayout.h"
#include "games/survival/logic/forest/ShrinePlan.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Survival::Logic
{

using Platform::Logic::SimRandom;

/// How the seeded plans place things. Phones build the forest from the seed alone: what a plan draws, and in which order, is
/// part of the map. So a search draws all its candidates, whichever it takes.
namespace ForestLayout
{

inline constexpr float DenClearing = 6;    ///< metres

/// A point around the origin, or an offset: an angle, then a distance.
Vec3 Ring(SimRandom& rng, float min, float max);
inline Vec3 Offset(SimRandom& rng, float min, float max) { return Ring(rng, min, max); }

/// Whether something of this radius would stand in a landmark or a building.
bool NearLandmark(const Vec3& p, float r);
bool NearDen(const Vec3& p, std::span<const Vec3> dens, float margin);

struct Placed
{
    Vec3 Place;
    bool Fits;    ///< Otherwise the last candidate.
};
template <typename Draw, typename Fit>
Placed FirstFitting(int candidates, Draw draw, Fit fits)
{
    Placed placed{Zero, false};
    for (int i = 0; i < candidates; ++i)
    {
        const Vec3 candidate = draw();
        if (!placed.Fits)
            placed = {candidate, fits(candidate)};
    }
    return placed;
}

/// What to keep clear of besides landmarks and buildings.
struct KeepClear
{
    std::span<const Vec3> Dens = {};
    const ShrineSpec* Shrine = nullptr;
    std::optional<Vec3> AwayFrom = {};
    float AwayBy = 0;
};
/// A point of the ring that keeps its margin, out of twelve.
Vec3 Clear(SimRandom& rng, float min, float max, float margin, const KeepClear& others = {});

}

}
