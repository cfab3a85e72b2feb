/*
 * Plans four dens, one in each ring, with a door, a guard and a keepsake. DenCenters hands the
 * bare centres to ShrinePlan::For and ForestLayout::Nodes, so this plan must not ask either of
 * them for anything: the calls would go round in a circle.
 */
#include "games/survival/logic/forest/ScoutPlan.h"

#include "games/survival/logic/forest/ForestPlacement.h"

namespace Zuvo::Games::Survival::Logic
{

std::array<ScoutDen, ScoutPlan::Count> ScoutPlan::For(uint64_t seed)
{
    using ForestLayout::S;
    static constexpr struct
    {
        AnimalKind Guard;
        float Min, Max;
    } Rings[Count] = {
        {AnimalKind::None, S(44), S(51)},
        {AnimalKind::Wolf, S(62), S(79)},
        {AnimalKind::Alpha, S(88), S(96)},
        {AnimalKind::Bear, S(103), S(112)},
    };

    SimRandom rng(seed ^ 0x5C0075);
    std::array<ScoutDen, Count> dens;
    for (int i = 0; i < Count; ++i)
    {
        const auto& [guard, min, max] = Rings[i];
        const Vec3 center = ForestLayout::Clear(rng, min, max, 14);
        const float yaw = ForestLayout::FacingCamp(center);
        const float aside = rng.Range(-5.0f, 5.0f);
        // The door lies 1.7 m from the centre, toward the camp. The keepsake lies at 56% of the
        // way from the origin, up to 5 m aside: for a den 100 m out, at 56 m.
        dens[i] = {.Scout = i,
                   .Center = center,
                   .Yaw = yaw,
                   .Door = center + Polar::Turned(yaw, 0, DenSize * 0.5f),
                   .Guard = guard,
                   .Locked = guard != AnimalKind::None,
                   .Keepsake = center * 0.56f + Polar::Turned(yaw, aside, 0),
                   .KeepsakeItem = Keepsakes[i]};
    }
    return dens;
}

std::array<Vec3, ScoutPlan::Count> ForestLayout::DenCenters(uint64_t seed)
{
    std::array<Vec3, ScoutPlan::Count> centers;
    for (const ScoutDen& den : ScoutPlan::For(seed))
        centers[den.Scout] = den.Center;
    return centers;
}

}
