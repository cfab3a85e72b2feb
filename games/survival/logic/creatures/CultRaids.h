#pragma once

#include <algorithm>

#include "games/survival/logic/forest/ForestLayout.h"
#include "games/survival/logic/mission/DifficultyRules.h"

/// Some nights the cultists come to the camp.
namespace Zuvo::Games::Survival::Logic::CultRaids
{

inline constexpr int FirstCampNight = 3;
inline constexpr int MissionNight = 4;    ///< of a rescue
inline constexpr int MaxSize = 6;
inline constexpr float StartAfter = 20;    ///< seconds into the night
inline constexpr float MinSpawnRadius = ForestLayout::S(44), MaxSpawnRadius = 105;

constexpr bool IsRaidNight(int night, bool camp, Difficulty difficulty)
{
    return camp ? night >= FirstCampNight && night % DifficultyRules::RaidEvery(difficulty) == 0 : night == MissionNight;
}
constexpr int Size(int night, Difficulty difficulty)
{
    return std::min(MaxSize, night / 8 + 2) + DifficultyRules::RaidExtra(difficulty);
}
constexpr int Casters(int size) { return size / 3; }
/// Just beyond the fog wall.
constexpr float SpawnRadius(float wall) { return std::max(MinSpawnRadius, std::min(MaxSpawnRadius, wall + 4)); }

}
