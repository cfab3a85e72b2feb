/*
 * Derives the weather from the stage's seed and a night's number, so the same stage and clock give
 * the same sky without any stored state. SkyOn rolls for the night and DayStorm separately for the
 * day before it. The functions ending in Now, and DayDark, choose between the two by the part of
 * the day.
 */
#include "games/gloamforge/logic/stage/sky/CraftWeather.h"

#include "games/gloamforge/logic/stage/shared/CellHash.h"

namespace Zuvo::Games::Gloamforge::Logic::CraftWeather
{

namespace
{

// Separate salts keep a day's roll apart from that of its night.
constexpr uint64_t NightSalt = 0x9159015A3070DD17u, DaySalt = 0x152FECD8F70E5939u;

/// The night whose day it is, or whose day now dawns.
int DayOf(const ClockReading& now)
{
    // The clock still counts dawn to the night just over, but a stormy day already starts there:
    // the dawn after night 2 asks about night 3.
    return now.Part == DayPart::Dawn ? now.Night + 1 : now.Night;
}

bool StormyDayNow(const StageSpec& spec, const ClockReading& now)
{
    return now.Part != DayPart::Night && now.Part != DayPart::Over && DayStorm(spec, DayOf(now));
}

}

float Roll(uint64_t seed, uint64_t salt, int n)
{
    return CellHash::Share(CellHash::MixTwice(seed ^ salt ^ static_cast<uint32_t>(n) * 0x9E3779B97F4A7C15u));
}

Sky SkyFor(int stage, float roll)
{
    const float storm = stage >= StormsFrom ? StormChance : 0.0f;
    // One roll covers both: from stage 20 on, below 0.15 is storm and below 0.4 rain; earlier,
    // below 0.25 is rain.
    return roll < storm ? Sky::Storm : roll < storm + RainChance ? Sky::Rain : Sky::Clear;
}

Sky SkyOn(const StageSpec& spec, int night)
{
    if (night < 1 || night > spec.Nights || spec.Realm != Realm::Overworld)
        return Sky::Clear;
    return SkyFor(spec.Stage, Roll(spec.Seed, NightSalt, night));
}

bool DayStorm(const StageSpec& spec, int night)
{
    return spec.Realm == Realm::Overworld && night >= 2 && night <= spec.Nights && spec.Stage >= StormDaysFrom &&
           Roll(spec.Seed, DaySalt, night) < StormDayChance;
}

float FogOn(const StageSpec& spec, int night)
{
    const Sky sky = SkyOn(spec, night);
    return std::min(MostFog, spec.FogOn(night) + (sky == Sky::Storm ? StormFog : sky == Sky::Rain ? RainFog : 0.0f));
}

float FogNow(const StageSpec& spec, const ClockReading& now)
{
    // Dawn has none either, although SkyNow may still show the night's rain.
    return now.Part == DayPart::Dusk || now.Part == DayPart::Night ? FogOn(spec, now.Night) : 0.0f;
}

float DayDark(const StageSpec& spec, const ClockReading& now)
{
    // Only raises the darkness: 0.3 early in dusk becomes 0.7, while 0.9 stays.
    return StormyDayNow(spec, now) ? std::max(now.Darkness, StormDayDarkness) : now.Darkness;
}

Sky SkyNow(const StageSpec& spec, const ClockReading& now)
{
    if (StormyDayNow(spec, now))
        return Sky::Storm;
    // Dusk and dawn share their night's sky unless a stormy day covers them.
    return now.Part == DayPart::Day ? Sky::Clear : SkyOn(spec, now.Night);
}

bool LightningNow(const StageSpec& spec, const ClockReading& now)
{
    return now.Part == DayPart::Night && SkyOn(spec, now.Night) == Sky::Storm;
}

}
