/*
 * Sets how many zombies should be alive for the phase, cycle and players, and lets one more come
 * while fewer are. DesiredAlive only computes; ShouldSpawn checks against its number and remembers
 * the last yes.
 */
#include "games/survival/logic/creatures/SpawnDirector.h"

#include <algorithm>
#include <cmath>

namespace Zuvo::Games::Survival::Logic
{

int SpawnDirector::DesiredAlive(const ClockReading& now, int players) const
{
    constexpr float FullAfter = 30.0f;    ///< seconds of the night
    const int p = std::max(1, players);
    const int horde = _config.NightZombieCount(p, now.Cycle);
    switch (now.Phase)
    {
        case DayPhase::Day:
            return now.Cycle >= 2 ? std::min(_config.MaxZombiesAlive, p * _config.DayWanderersPerPlayer) : 0;
        case DayPhase::Dusk:
            return horde >= 1 ? p / 2 + 1 : 0;
        case DayPhase::Night:
            // Grows over the night's first 30 seconds: a horde of 7 after 10 seconds gives 2.33,
            // rounded up to 3. At least 1 even at second 0.
            return horde >= 1 ? std::max(1, static_cast<int>(std::ceil(std::min(1.0f, now.PhaseElapsed / FullAfter) *
                                                                       static_cast<float>(horde))))
                              : 0;
        default:
            return 0;
    }
}

bool SpawnDirector::ShouldSpawn(double missionTime, const ClockReading& now, int alive, int players)
{
    if (alive >= DesiredAlive(now, players) || alive >= _config.MaxZombiesAlive ||
        missionTime - _lastSpawn < _config.SpawnIntervalSeconds)
        return false;
    _lastSpawn = missionTime;
    return true;
}

}
