#pragma once

#include <limits>

#include "games/survival/logic/mission/SurvivalConfig.h"

namespace Zuvo::Games::Survival::Logic
{

/// When the next zombie comes: a few by day, and at night more and more for half a minute.
class SpawnDirector
{
public:
    explicit SpawnDirector(const SurvivalConfig& config) : _config(config) {}

    int DesiredAlive(const ClockReading& now, int players) const;
    /// Yes means that the caller spawns one: the next yes takes its time.
    bool ShouldSpawn(double missionTime, const ClockReading& now, int alive, int players);

private:
    const SurvivalConfig& _config;
    double _lastSpawn = -std::numeric_limits<double>::infinity();
};

}
