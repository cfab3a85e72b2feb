#pragma once

#include <cstdint>

namespace Zuvo::Games::Quillnap::Logic
{

enum class EggPhase : uint8_t { Day, Dusk, Night, Dawn };

/// A room's day: 450 seconds from morning to morning. Takes elapsed room time; what is negative or not a number counts as the
/// morning.
namespace EggClock
{
inline constexpr double DaySeconds = 300, NightSeconds = 150;    ///< dusk ends the day, dawn ends the night
inline constexpr double DuskSeconds = 15, DawnSeconds = 15;
inline constexpr double CycleSeconds = DaySeconds + NightSeconds;

/// Seconds since morning.
double Into(double elapsed);
int Cycle(double elapsed);
EggPhase Phase(double elapsed);
/// Dawn belongs to the night.
bool IsNight(double elapsed);
/// 1 by day, 0 by night, between them at dusk and dawn.
float Daylight(double elapsed);
bool LanternsLit(double elapsed);
double UntilNight(double elapsed);
double UntilDay(double elapsed);
}

}
