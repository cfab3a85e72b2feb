/*
 * Works out from fog, darkness and light how far a zombie sees a survivor, and whether a noise
 * reaches it.
 */
#pragma once

#include <algorithm>

#include "games/survival/logic/creatures/Steering.h"
#include "games/survival/logic/mission/SurvivalConfig.h"

namespace Zuvo::Games::Survival::Logic::ZombieSenses
{

/// Metres. Fog hides survivors, darkness as well, unless they carry light or stand in it.
inline float SightRange(const SurvivalConfig& config, float fogDensity, float darkness, bool targetHasLitLantern,
                        bool targetInCampLight)
{
    const float fog = Clamp01(fogDensity);
    // With a sight of 20 m, full fog leaves 8 m, and darkness without a light 6.4 m. The floor of
    // 4 m is applied last.
    float range = config.ZombieSightRange * (1 - 0.6f * fog);
    if (darkness > 0.5f && (targetHasLitLantern || targetInCampLight))
        range += config.ZombieLanternSightBonus * (1 - 0.5f * fog);
    else if (darkness > 0.5f)
        range *= 0.8f;
    return std::max(4.0f, range);
}

inline bool Hears(const Vec3& listener, const Vec3& noise, float noiseRadius)
{
    return DistanceXZ(listener, noise) <= noiseRadius;
}

}
