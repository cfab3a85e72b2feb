#pragma once

#include <algorithm>

#include "games/survival/logic/sky/WeatherPlan.h"

/// Warmth: what a survivor gains or loses where it stands.
namespace Zuvo::Games::Survival::Logic::Cold
{

inline constexpr float Max = 100.0f;           ///< Full warmth.
inline constexpr float FreezeDamage = 1.5f;    ///< Health a second without any.
inline constexpr float FrozenPace = 0.8f;      ///< Speed without any.
inline constexpr float NearFire = 4.0f;        ///< Metres that count as near.

// Lost a second
inline constexpr float SnowDay = 0.9f, SnowNight = 1.8f;    ///< In deep snow.
inline constexpr float SnowWeather = 0.7f, BlizzardWeather = 1.5f;
// Gained a second
inline constexpr float WarmNearFire = 14.0f, WarmInLight = 8.0f, WarmIndoors = 6.0f, WarmOpen = 2.0f;

struct Exposure
{
    float SnowDepth = 0;    ///< 0 to 1
    bool Night = false;
    bool InLight = false;     ///< of the fire
    bool NearFire = false;    ///< while it burns
    bool Indoors = false;
    WeatherKind Weather = WeatherKind::Clear;
    bool Coat = false;
};

/// Warmth a second.
constexpr float Rate(const Exposure& e)
{
    if (e.NearFire)
        return WarmNearFire;
    if (e.InLight)
        return WarmInLight;
    if (e.Indoors)
        return WarmIndoors;
    float loss = (e.Night ? SnowNight : SnowDay) * std::clamp(e.SnowDepth, 0.0f, 1.0f);
    if (e.Weather == WeatherKind::Blizzard)
        loss = std::max(loss, BlizzardWeather);
    if (e.Weather == WeatherKind::Snow)
        loss = std::max(loss, SnowWeather);
    if (loss <= 0)
        return WarmOpen;
    return e.Coat ? loss * -0.5f : -loss;
}

}
