/*
 * Converts seconds since the mission began into a cycle and phase, and back again. The static
 * functions depend only on their arguments, so equal inputs give equal readings. Read peels off
 * the phases in the order day, dusk, night, dawn, and PhaseStart adds up the same lengths from the
 * other end, so a new phase or another order has to go into both.
 */
#include "games/survival/logic/sky/MissionClock.h"

#include <boost/describe/enum.hpp>
#include <boost/describe/enum_to_string.hpp>
#include <fmt/format.h>

#include <cmath>
#include <stdexcept>

namespace Zuvo::Games::Survival::Logic
{

BOOST_DESCRIBE_ENUM(DayPhase, Briefing, Day, Dusk, Night, Dawn, Finished)

std::string ClockReading::ToString() const
{
    return fmt::format("cycle {} {} +{:.1f}s (-{:.1f}s)", Cycle, boost::describe::enum_to_string(Phase, "?"), PhaseElapsed,
                       PhaseRemaining);
}

ClockReading MissionClock::Read(const SurvivalConfig& config, double elapsed)
{
    // The briefing carries the number of the cycle before the first: with FirstCycle 1 it reads as
    // cycle 0.
    if (elapsed < config.BriefingSeconds)
        return {config.FirstCycle - 1, DayPhase::Briefing, static_cast<float>(elapsed),
                static_cast<float>(config.BriefingSeconds - elapsed)};

    const double inCycles = elapsed - config.BriefingSeconds;
    const double cycles = std::floor(inCycles / config.CycleSeconds());
    // Compared as doubles before the cast to int, so a huge elapsed time ends here instead of
    // overflowing. With FirstCycle 1 and Cycles 5, five whole cycles give 1 + 5 = 6, which is past
    // 5.
    if (config.FirstCycle + cycles > config.Cycles)
        return {config.Cycles, DayPhase::Finished, 0, 0};

    const int cycle = config.FirstCycle + static_cast<int>(cycles);
    auto left = static_cast<float>(inCycles - cycles * config.CycleSeconds());
    const struct
    {
        DayPhase Phase;
        float Seconds;
    } phases[] = {
        {DayPhase::Day, config.DaySeconds}, {DayPhase::Dusk, config.DuskSeconds}, {DayPhase::Night, config.NightSeconds}};
    for (const auto& [phase, seconds] : phases)
    {
        if (left < seconds)
            return {cycle, phase, left, seconds - left};
        left -= seconds;
    }
    // Dawn takes whatever the other phases leave, so a rounding error in the subtractions can't
    // end the walk without a phase.
    return {cycle, DayPhase::Dawn, left, config.DawnSeconds - left};
}

double MissionClock::PhaseStart(const SurvivalConfig& config, int cycle, DayPhase phase)
{
    double start = config.BriefingSeconds + static_cast<double>(cycle - config.FirstCycle) * config.CycleSeconds();
    // Each case adds the phase before it and falls through to the earlier ones: Dawn adds night,
    // dusk and day, while Day adds nothing.
    switch (phase)
    {
        case DayPhase::Dawn:
            start += config.NightSeconds;
            [[fallthrough]];
        case DayPhase::Night:
            start += config.DuskSeconds;
            [[fallthrough]];
        case DayPhase::Dusk:
            start += config.DaySeconds;
            [[fallthrough]];
        case DayPhase::Day:
            return start;
        default:
            throw std::out_of_range("phase");
    }
}

float MissionClock::Darkness(const ClockReading& now, const SurvivalConfig& config)
{
    switch (now.Phase)
    {
        case DayPhase::Dusk:
            // A dusk without length counts as fully dark, which also avoids dividing by zero.
            return config.DuskSeconds > 0 ? now.PhaseElapsed / config.DuskSeconds : 1.0f;
        case DayPhase::Night:
            return 1.0f;
        case DayPhase::Dawn:
            return config.DawnSeconds > 0 ? 1.0f - now.PhaseElapsed / config.DawnSeconds : 0.0f;
        default:
            return 0.0f;
    }
}

}
