/*
 * Works out the numbers that depend on more than one setting: how many zombies a night brings, how
 * far one sees in fog, and when fog is due. A camp's zombie count comes from SurvivalCamp instead
 * of the formula here.
 */
#include "games/survival/logic/mission/SurvivalConfig.h"

#include <algorithm>

#include "base/Math.h"
#include "games/survival/logic/camp/SurvivalCamp.h"

namespace Zuvo::Games::Survival::Logic
{

int SurvivalConfig::NightZombieCount(int players, int cycle) const
{
    if (Camp)
        return SurvivalCamp::ZombieCount(*this, players, cycle);
    // With the default values, three players in cycle 2 get 3 + 4 + 1 = 8; the cap is 14.
    return std::min(NightZombiesBase + std::max(0, players - 1) * NightZombiesPerExtraPlayer +
                        std::max(0, cycle - 1) * NightZombiesPerCycle,
                    MaxZombiesAlive);
}

float SurvivalConfig::Visibility(float fogDensity) const { return Lerp(ClearVisibility, MinVisibility, fogDensity); }

std::vector<FogWindow> SurvivalConfig::DefaultFogSchedule(float daySeconds)
{
    // The day window fills the last 25 seconds before dusk, from 110 in a day of 135; a shorter
    // day than 25 starts it at 0.
    return {
        {3, DayPhase::Night, 15, 40, FogLevel::Light},
        {4, DayPhase::Day, std::max(0.0f, daySeconds - 25), 25, FogLevel::Light},
        {4, DayPhase::Night, 10, 45, FogLevel::Heavy},
    };
}

}
