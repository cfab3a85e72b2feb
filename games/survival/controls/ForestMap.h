#pragma once

#include <map>
#include <vector>

#include "games/survival/logic/forest/PondPlan.h"
#include "games/survival/logic/forest/ScoutPlan.h"
#include "games/survival/logic/forest/ShrinePlan.h"

namespace Zuvo::Games::Survival
{

/// Where things are on a map, as its seed says.
struct ForestMap
{
    explicit ForestMap(uint64_t seed);
    /// Made once for each map; it stays until another one is asked for.
    static const ForestMap& Of(uint64_t seed);

    const uint64_t Seed;
    std::map<int, Vec3> Nodes;    ///< Trees, piles and chests by their id.
    std::vector<Logic::PondSpec> Ponds;
    std::array<Logic::ScoutDen, Logic::ScoutPlan::Count> Dens;
    Logic::ShrineSpec Shrine;
};

}
