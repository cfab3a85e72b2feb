#pragma once

#include <span>
#include <string_view>

#include "games/survival/logic/camp/Campfire.h"
#include "games/survival/logic/creatures/ZombieStrength.h"
#include "platform/logic/MapIds.h"

namespace Zuvo::Games::Survival::Logic
{

struct CampSave;

enum class CampNightKind : uint8_t { Calm, LightFog, HeavyFog, Gust, Horde };

/// A camp that a group comes back to, up to night 99: what its nights bring, and what its save may hold.
namespace SurvivalCamp
{

inline constexpr std::string_view MapPrefix = Platform::Logic::MapIds::Camp;
inline constexpr int MaxNights = 99;
inline constexpr int MaxLevel = Campfire::MaxLevel;
inline constexpr int Sockets = 8;
inline constexpr int StockCap = 999;    ///< of each material
inline constexpr int MaxKits = 16;
inline constexpr int MaxEpoch = 19;
inline constexpr int MaxLooted = 128, MaxTaken = 128;
inline constexpr int MaxScoutNights = 396;
inline constexpr float CampDaySeconds = 220, CampNightSeconds = 90;
inline constexpr float FastDaySeconds = 40;
inline constexpr float MinActivePerNight = 20;    ///< Seconds of play, or the night doesn't count for a player.

struct StockItem
{
    ItemId Item;
    std::string_view Key;    ///< in the save
};
inline constexpr StockItem StockItems[] = {
    {ItemId::Wood, "wood"},           {ItemId::Scrap, "scrap"},       {ItemId::Cloth, "cloth"},
    {ItemId::Food, "food"},           {ItemId::FuelCan, "fuel"},      {ItemId::Coal, "coal"},
    {ItemId::BunnyPelt, "bunnypelt"}, {ItemId::WolfPelt, "wolfpelt"}, {ItemId::AlphaPelt, "alphapelt"},
    {ItemId::BearPelt, "bearpelt"},
};

constexpr bool IsCampMap(std::string_view mapId) { return mapId.starts_with(MapPrefix); }
CampSave NewCamp();
/// The mission for the evening after the saved one. `fast`: days of under a minute, for tests.
SurvivalConfig Config(const CampSave* save, bool fast = false);
inline const FireLevelSpec& Level(int level) { return Campfire::Spec(level); }
/// What follows from the fire's level. Whoever sees it change calls this, phones as well.
void ApplyLevel(SurvivalConfig& config, int level);

CampNightKind KindOf(int night);
int ZombieCount(const SurvivalConfig& config, int players, int night);
ZombieStrength Strength(int night);
std::vector<FogWindow> FogSchedule(const SurvivalConfig& config, int from, int to);
std::vector<OutageEvent> Gusts(const SurvivalConfig& config, int from, int to);

constexpr int Bits(int mask)
{
    int bits = 0;
    for (; mask > 0; mask >>= 1)
        bits += mask & 1;
    return bits;
}
/// At most `max` ids from `min` to `top`, none twice.
bool UniqueIds(std::span<const int> ids, int max, int min, int top);
/// The first part of a save that can't be right, or nothing.
std::string_view Validate(const CampSave* save);

}

}
