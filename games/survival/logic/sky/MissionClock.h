#pragma once

#include "games/survival/logic/mission/SurvivalConfig.h"
#include "games/survival/logic/sky/DayPhase.h"

namespace Zuvo::Games::Survival::Logic
{

/// The mission's time, and what it means: server, phones and bots read the same phase from the same seconds.
class MissionClock
{
public:
    explicit MissionClock(const SurvivalConfig& config, double elapsed = 0.0)
        : Elapsed(elapsed > 0 ? elapsed : 0.0), _config(config)
    {
    }

    double Elapsed;    ///< seconds since the mission began

    void Advance(double seconds) { Elapsed += seconds > 0 ? seconds : 0.0; }
    ClockReading Read() const { return Read(_config, Elapsed); }

    static ClockReading Read(const SurvivalConfig& config, double elapsed);
    /// When a phase of a cycle begins. Throws for the briefing and the end, which belong to none.
    static double PhaseStart(const SurvivalConfig& config, int cycle, DayPhase phase);
    /// 0 by day, 1 at night.
    static float Darkness(const ClockReading& now, const SurvivalConfig& config);

private:
    const SurvivalConfig& _config;
};

}
