#pragma once

#include <span>
#include <vector>

#include "games/survival/logic/forest/ScoutPlan.h"

namespace Zuvo::Games::Survival::Logic
{

struct AnimalSpawn
{
    AnimalKind Kind = AnimalKind::None;
    Vec3 Home = Zero;
    int Guards = -1;            ///< scout before whose den it stands, or -1
    bool CarriesKey = false;    ///< of that den
};

/// Every animal of a map.
namespace FaunaPlan
{

inline constexpr float PacksApart = 40;    ///< metres between the two wolf packs of a ring

std::vector<AnimalSpawn> For(uint64_t seed, std::span<const ScoutDen> dens);

}

}
