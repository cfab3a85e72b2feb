#pragma once

#include "games/gloamforge/logic/stage/sky/CraftClock.h"

/// The sky over an overworld stage. It follows from the stage's seed, so nobody has to be told of it.
namespace Zuvo::Games::Gloamforge::Logic::CraftWeather
{

enum class Sky : uint8_t { Clear, Rain, Storm };

inline constexpr int StormsFrom = 20, StormDaysFrom = 25;    ///< stages
inline constexpr float RainChance = 0.25f, StormChance = 0.15f, StormDayChance = 0.1f;
inline constexpr float RainFog = 0.1f, StormFog = 0.15f, MostFog = 1.0f;
inline constexpr float StormDayDarkness = 0.7f;

// Lightning, on storm nights: seconds, metres, health.
inline constexpr float LightningEveryMin = 8.0f, LightningEveryMax = 20.0f;
inline constexpr float LightningNear = 2.0f, LightningFar = 12.0f;    ///< from the player it is meant for
inline constexpr float LightningOnThem = 0.2f;                        ///< the chance that it strikes them instead
inline constexpr float LightningReach = 1.5f, LightningDamage = 15.0f;

Sky SkyOn(const StageSpec& spec, int night);
Sky SkyFor(int stage, float roll);
/// Whether the day before a night is stormy.
bool DayStorm(const StageSpec& spec, int night);
/// 0 up to 1, the same for the same seed, salt and number.
float Roll(uint64_t seed, uint64_t salt, int n);

/// The fog of a night with that of its sky.
float FogOn(const StageSpec& spec, int night);
/// The fog that creatures and players look through now: none by day.
float FogNow(const StageSpec& spec, const ClockReading& now);
/// A stormy day is never bright.
float DayDark(const StageSpec& spec, const ClockReading& now);
Sky SkyNow(const StageSpec& spec, const ClockReading& now);
bool LightningNow(const StageSpec& spec, const ClockReading& now);

}
