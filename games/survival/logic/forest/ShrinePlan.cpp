/*
 * Finds the shrine's place and posts its guards. The dens come first: the shrine gives way to
 * them, and the nodes that ForestLayout::Nodes draws through Clear then give way to both.
 */
#include "games/survival/logic/forest/ShrinePlan.h"

#include "games/survival/logic/forest/ForestPlacement.h"
#include "games/survival/logic/forest/ScoutPlan.h"

namespace Zuvo::Games::Survival::Logic
{

ShrineSpec ShrinePlan::For(uint64_t seed)
{
    constexpr float Inner = ForestLayout::S(85.5f), Outer = ForestLayout::S(88);
    SimRandom rng(seed ^ 0x5481E);
    const auto dens = ForestLayout::DenCenters(seed);
    const auto ring = [&] { return ForestLayout::Ring(rng, Inner, Outer); };
    const auto fits = [&](const Vec3& p) {
        return !ForestLayout::NearLandmark(p, Clearing) && !ForestLayout::NearDen(p, dens, Clearing);
    };
    // `Fits` isn't asked: when none of the 20 candidates is free the last one is taken, so each
    // seed has a shrine.
    const Vec3 center = ForestLayout::FirstFitting(20, ring, fits).Place;

    const float yaw = ForestLayout::FacingCamp(center);
    const Vec3 forward = Polar::Heading(yaw);
    return {center, yaw, center + forward * 8.0f, center - forward * 2.0f};
}

std::array<ShrinePlan::Guard, 4> ShrinePlan::Guards(const ShrineSpec& shrine)
{
    return {{
        {CultKind::Brute, Local(shrine, -2.2f, 5)},
        {CultKind::Brute, Local(shrine, 2.2f, 5)},
        {CultKind::Brute, Local(shrine, 3, -1)},
        {CultKind::Caster, Local(shrine, -3, -5.2f)},
    }};
}

}
