#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>

namespace Zuvo::Games::Survival::Logic
{

/// Travels.
enum class WeatherKind : uint8_t { Clear, Rain, Storm, Snow, Blizzard };

/// The weather of each day and each night, and what it does.
namespace WeatherPlan
{

struct Effects
{
    bool Wet;    ///< waters the farm
    bool Cold;
    float ExtraBurn;     ///< of a small fire
    float Visibility;    ///< factor of how far one sees
    float WindPace;      ///< factor of how fast one walks outside
};
inline constexpr Effects Table[] = {
    {false, false, 0, 1, 1},              // Clear
    {true, false, 0.35f, 0.85f, 1},       // Rain
    {true, false, 0.5f, 0.75f, 1},        // Storm
    {false, true, 0.35f, 0.8f, 1},        // Snow
    {false, true, 0.6f, 0.55f, 0.88f},    // Blizzard
};
constexpr const Effects& Of(WeatherKind w)
{
    return Table[static_cast<size_t>(w) < std::size(Table) ? static_cast<size_t>(w) : 0];
}

// Camp: the first night that may bring a weather, and how often it then comes.
inline constexpr int RainFrom = 5, StormFrom = 10, SnowFrom = 15, BlizzardFrom = 20;
inline constexpr float RainChance = 0.22f, StormChance = 0.1f, SnowChance = 0.12f, BlizzardChance = 0.06f;

/// A rescue has its fixed weather; a camp's depends on the seed.
WeatherKind For(uint64_t seed, int cycle, bool night, bool camp);

constexpr bool IsWet(WeatherKind w) { return Of(w).Wet; }
constexpr bool IsCold(WeatherKind w) { return Of(w).Cold; }
constexpr float VisibilityFactor(WeatherKind w) { return Of(w).Visibility; }
constexpr float WindPace(WeatherKind w) { return Of(w).WindPace; }
/// How much faster the fire burns. The larger it is, the less it minds.
constexpr float BurnFactor(WeatherKind w, int fireLevel)
{
    const int level = fireLevel < 1 ? 1 : fireLevel > 6 ? 6 : fireLevel;
    return 1.0f + Of(w).ExtraBurn * (1.0f - 0.1f * static_cast<float>(level - 1));
}

}

}
