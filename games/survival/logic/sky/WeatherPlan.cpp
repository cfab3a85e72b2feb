/*
 * Picks the weather of one day or night from its arguments alone: a fixed script for a rescue, a
 * single seeded draw for a camp.
 */
#include "games/survival/logic/sky/WeatherPlan.h"

#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Survival::Logic
{

WeatherKind WeatherPlan::For(uint64_t seed, int cycle, bool night, bool camp)
{
    if (!camp)
        return cycle == 3 ? WeatherKind::Rain : cycle == 5 && night ? WeatherKind::Storm : WeatherKind::Clear;

    Platform::Logic::SimRandom rng(seed ^ (night ? 0xC0FFEE : 0xBEEF) ^ static_cast<uint32_t>(cycle) * 0x9E3779B97F4A7C15u);
    const float roll = rng.NextFloat();
    const struct
    {
        WeatherKind Kind;
        bool Possible;
        float Chance;
    } kinds[] = {
        {WeatherKind::Blizzard, cycle >= BlizzardFrom && night, BlizzardChance},
        {WeatherKind::Snow, cycle >= SnowFrom, SnowChance},
        {WeatherKind::Storm, cycle >= StormFrom, StormChance},
        {WeatherKind::Rain, cycle >= RainFrom, RainChance},
    };
    // Only possible kinds add their chance, so each keeps its own share of the roll. In night 20,
    // a roll of 0.1 is past the blizzard's 0.06 and falls to snow, which reaches up to 0.18.
    float below = 0.0f;
    for (const auto& [kind, possible, chance] : kinds)
        if (possible && roll < (below += chance))
            return kind;
    return WeatherKind::Clear;
}

}
