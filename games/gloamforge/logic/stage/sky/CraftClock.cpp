/*
 * Finds the time of day by subtracting the length of one part after another from the seconds run,
 * night by night, until the rest fits into a part. DuskOf goes the other way and must add up the
 * same lengths, so a change to the order or lengths in Read has to be made there too.
 */
#include "games/gloamforge/logic/stage/sky/CraftClock.h"

#include "base/Math.h"

namespace Zuvo::Games::Gloamforge::Logic::CraftClock
{

ClockReading Read(const StageSpec& spec, float elapsed)
{
    float left = std::max(0.0f, elapsed);
    for (int night = 1; night <= spec.Nights; ++night)
    {
        const struct
        {
            DayPart Part;
            float Length, DarkFrom, DarkTo;
        } parts[] = {
            {DayPart::Day, night == 1 ? spec.FirstDaySeconds : spec.DaySeconds, 0.0f, 0.0f},
            {DayPart::Dusk, spec.DuskSeconds, 0.0f, 1.0f},
            {DayPart::Night, spec.NightSeconds, 1.0f, 1.0f},
            {DayPart::Dawn, night == spec.Nights ? 0.0f : spec.DawnSeconds, 1.0f, 0.0f},
        };
        for (const auto& part : parts)
        {
            // The strict comparison skips parts without length, such as the last dawn, and so also
            // keeps the division from a zero.
            if (left < part.Length)
                return {part.Part, night, left, part.Length, SmoothStep(part.DarkFrom, part.DarkTo, left / part.Length)};
            left -= part.Length;
        }
    }
    return {DayPart::Over, spec.Nights, left, 0.0f, 1.0f};
}

float DuskOf(const StageSpec& spec, int night)
{
    const float day = spec.DuskSeconds + spec.NightSeconds + spec.DawnSeconds + spec.DaySeconds;
    // Night 1 begins after the first day alone; each later one adds a full round from dusk to
    // dusk.
    return spec.FirstDaySeconds + static_cast<float>(std::max(0, night - 1)) * day;
}

}
