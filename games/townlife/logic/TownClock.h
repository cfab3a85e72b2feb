#pragma once

#include <cmath>
#include <cstdint>

#include <boost/describe/enum.hpp>

namespace Zuvo::Games::TownLife::Logic
{

enum class DayPart : uint8_t
{
    Day,
    Dusk,
    Night,
    Dawn
};
BOOST_DESCRIBE_ENUM(DayPart, Day, Dusk, Night, Dawn)

/// The town's days, by the seconds since its session began. They begin in the morning.
namespace TownClock
{

inline constexpr double Cycle = 600.0;
inline constexpr double DayEnd = 330.0;
inline constexpr double DuskEnd = 390.0;
inline constexpr double NightEnd = 550.0;

inline double TimeOfDay(double elapsed) { return elapsed - std::floor(elapsed / Cycle) * Cycle; }

inline DayPart PartAt(double elapsed)
{
    const double t = TimeOfDay(elapsed);
    return t < DayEnd ? DayPart::Day : t < DuskEnd ? DayPart::Dusk : t < NightEnd ? DayPart::Night : DayPart::Dawn;
}

/// 0 by day, 1 by night.
inline double Darkness(double elapsed)
{
    const double t = TimeOfDay(elapsed);
    switch (PartAt(elapsed))
    {
    case DayPart::Day: return 0.0;
    case DayPart::Dusk: return (t - DayEnd) / (DuskEnd - DayEnd);
    case DayPart::Night: return 1.0;
    case DayPart::Dawn: break;
    }
    return 1.0 - (t - NightEnd) / (Cycle - NightEnd);
}

}

}
