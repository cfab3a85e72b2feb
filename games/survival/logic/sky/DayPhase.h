#pragma once

#include <cstdint>
#include <string>

namespace Zuvo::Games::Survival::Logic
{

/// Travels. The briefing comes once, then each cycle has a day, a dusk, a night and a dawn.
enum class DayPhase : uint8_t { Briefing, Day, Dusk, Night, Dawn, Finished };

/// What the mission's clock shows.
struct ClockReading
{
    int Cycle = 0;
    DayPhase Phase = DayPhase::Briefing;
    float PhaseElapsed = 0;      ///< seconds
    float PhaseRemaining = 0;    ///< seconds

    constexpr bool IsDark() const { return Phase == DayPhase::Night; }
    /// For logs.
    std::string ToString() const;
};

}
