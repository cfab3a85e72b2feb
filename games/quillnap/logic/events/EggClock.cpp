/*
 * Folds elapsed room time into one repeating cycle, from which the phase, the light and the
 * countdowns are all derived.
 */
#include "games/quillnap/logic/events/EggClock.h"

#include <cmath>

namespace Zuvo::Games::Quillnap::Logic::EggClock
{

namespace
{
// Dusk starts at 285, night at 300 and dawn at 435 seconds; each bound belongs to the phase it
// starts.
constexpr double DuskAt = DaySeconds - DuskSeconds, NightAt = DaySeconds, DawnAt = CycleSeconds - DawnSeconds;
}

double Into(double elapsed) { return std::isfinite(elapsed) && elapsed > 0.0 ? std::fmod(elapsed, CycleSeconds) : 0.0; }

int Cycle(double elapsed)
{
    return std::isfinite(elapsed) && elapsed > 0.0 ? static_cast<int>(std::floor(elapsed / CycleSeconds)) : 0;
}

EggPhase Phase(double elapsed)
{
    const double t = Into(elapsed);
    return t < DuskAt ? EggPhase::Day : t < NightAt ? EggPhase::Dusk : t < DawnAt ? EggPhase::Night : EggPhase::Dawn;
}

bool IsNight(double elapsed) { return Into(elapsed) >= NightAt; }

float Daylight(double elapsed)
{
    const double t = Into(elapsed);
    switch (Phase(elapsed))
    {
        case EggPhase::Day: return 1.0f;
        case EggPhase::Dusk: return static_cast<float>((NightAt - t) / DuskSeconds);
        case EggPhase::Night: return 0.0f;
        case EggPhase::Dawn: break;
    }
    return static_cast<float>((t - DawnAt) / DawnSeconds);
}

// Lit after 292.5 seconds, halfway through dusk, and until 442.5, halfway through dawn.
bool LanternsLit(double elapsed) { return Daylight(elapsed) < 0.5f; }
double UntilNight(double elapsed) { return IsNight(elapsed) ? 0.0 : NightAt - Into(elapsed); }
// Exactly at morning this is the full 450, not 0.
double UntilDay(double elapsed) { return CycleSeconds - Into(elapsed); }

}
