/*
 * Draws random places in a ring around the camp and tests them against landmarks, buildings, dens,
 * the shrine and one more place to stay away from. Clear ties these together for its callers.
 */
#include "games/survival/logic/forest/ForestPlacement.h"

#include <algorithm>

namespace Zuvo::Games::Survival::Logic
{

Vec3 ForestLayout::Ring(SimRandom& rng, float min, float max)
{
    // Drawn before the distance in its own statement, which fixes the order of the two draws.
    const float angle = rng.Range(0.0f, 6.2831855f);
    return Polar::OnCircle(angle, rng.Range(min, max));
}

bool ForestLayout::NearLandmark(const Vec3& p, float r)
{
    static constexpr struct
    {
        Vec3 Place;
        float Clearance;
    } Landmarks[] = {
        {CampCenter, 12}, {RadioTower, 0},   {AbandonedCamp, 0}, {OldTruck, 0}, {RangerCamp, 0},
        {RangerTower, 0}, {AbandonedBus, 0}, {Graveyard, 6},     {Lake, 8},     {CoalPit, 5},
    };
    return std::any_of(std::begin(Landmarks), std::end(Landmarks),
                       [&](const auto& it) { return DistanceXZ(p, it.Place) < r + it.Clearance; }) ||
           std::any_of(Buildings().begin(), Buildings().end(), [&](const BuildingSpec& building) {
               // A circle stands in for the building: a barn of 11 by 8 m keeps 6.6 m plus r
               // clear.
               return DistanceXZ(p, building.Center) < 0.6f * std::max(building.Width, building.Depth) + r;
           });
}

bool ForestLayout::NearDen(const Vec3& p, std::span<const Vec3> dens, float margin)
{
    return std::any_of(dens.begin(), dens.end(), [&](const Vec3& den) { return DistanceXZ(p, den) < margin + DenClearing; });
}

Vec3 ForestLayout::Clear(SimRandom& rng, float min, float max, float margin, const KeepClear& others)
{
    const auto ring = [&] { return Ring(rng, min, max); };
    // Shrine and AwayFrom count only when set; AwayBy is taken as it is, without the margin.
    const auto fits = [&](const Vec3& p) {
        return !NearLandmark(p, margin) && !NearDen(p, others.Dens, margin) &&
               !(others.Shrine && ShrinePlan::Near(*others.Shrine, p, margin)) &&
               !(others.AwayFrom && DistanceXZ(p, *others.AwayFrom) < others.AwayBy);
    };
    return FirstFitting(12, ring, fits).Place;
}

}
