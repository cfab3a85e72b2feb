#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "games/mystery/logic/StationPlan.h"

/// The five stations that matches are played on.
namespace Zuvo::Games::Mystery::Logic::StationPlans
{

inline constexpr std::string_view PolarId = "mystery.polar-station";
inline constexpr std::string_view DeepSeaId = "mystery.deep-sea-lab";
inline constexpr std::string_view OrbitalId = "mystery.orbital-outpost";
inline constexpr std::string_view DesertId = "mystery.desert-observatory";
inline constexpr std::string_view MountainId = "mystery.mountain-relay";

/// The polar station first. A plan's place here gives its music.
const std::vector<StationPlan>& All();
/// None for an unknown id.
const StationPlan* ById(std::string_view mapId);

/// The sound id of its music; empty for a station without any.
std::string SongOf(const StationPlan& plan);

}
