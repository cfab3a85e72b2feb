#pragma once

#include <algorithm>

#include "games/gloamforge/logic/rules/StageSpec.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// `Over` follows the last night: there is no dawn after it.
enum class DayPart : uint8_t { Day, Dusk, Night, Dawn, Over };

/// What time it is on a stage. The day before a night, its dusk and the dawn after it all carry the night's number.
struct ClockReading
{
    DayPart Part = DayPart::Day;
    int Night = 0;
    float PartElapsed = 0.0f;
    float PartLength = 0.0f;
    float Darkness = 0.0f;    ///< 0 by day, 1 at night

    float Remaining() const { return std::max(0.0f, PartLength - PartElapsed); }
    bool IsDark() const { return Part == DayPart::Night || (Part == DayPart::Dusk && Darkness > 0.6f); }
};

/// Turns the seconds that a stage has run into its time of day. Server and phones read the same clock.
namespace CraftClock
{

ClockReading Read(const StageSpec& spec, float elapsed);
/// When a night's dusk begins.
float DuskOf(const StageSpec& spec, int night);

}

}
