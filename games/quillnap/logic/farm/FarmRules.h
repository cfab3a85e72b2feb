#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "games/quillnap/logic/economy/MountRules.h"
#include "games/quillnap/logic/farm/FarmState.h"

/// What a saved farm must look like: its versions, the keys of each, and the limits of every value. A farm that breaks them
/// is neither played nor saved. Checks answer the key of the first part that fails, and nothing for a sound farm.
namespace Zuvo::Games::Quillnap::Logic::FarmRules
{

inline constexpr int FirstVersion = 1;
inline constexpr int Version = 6;

inline constexpr double MaxMoney = 1e18;
inline constexpr double MaxSpeed = 1e18;
inline constexpr int MinIncubators = Economy::StartIncubators;
using Economy::BasePen, Economy::MaxIncubators, Economy::MaxLock, Economy::MaxTraps, Economy::MaxRebirths, MountRules::MaxMounts;
inline constexpr int MaxBestBiome = 63;
inline constexpr int MaxBiome = 63;
inline constexpr int MaxMutation = 63;
inline constexpr double MinSize = 0.5, MaxSize = 2.0;
inline constexpr int MaxStar = 3;
inline constexpr int MaxPets = 80;
inline constexpr int MaxIndex = 512;
inline constexpr int MaxPetId = 1'000'000'000;
inline constexpr int MaxItems = 1'000'000;
inline constexpr int MaxDroneParts = 3;
inline constexpr int MaxMastery = 1'000'000;
inline constexpr int MaxLostParts = 3;
inline constexpr int MaxChompy = 15;
inline constexpr int MaxLabPity = 25;
inline constexpr int MaxMechPoints = 1'000'000;
inline constexpr int MaxOwed = 8;
inline constexpr int MaxTree = 4;
inline constexpr int MaxEcho = 63;
inline constexpr int64_t MaxStat = 1'000'000'000'000;
inline constexpr int SpeciesMaxLength = 32;

// Limits that grew with the game
constexpr int MaxTreadmillOf(int version) { return version < 3 ? 10 : 12; }
constexpr int TrailsMaskOf(int version) { return version < 3 ? 1023 : 4095; }
constexpr int MaxPenOf(int version) { return version < 3 ? 12 : 13; }
constexpr int MaxEggKindOf(int version)
{
    constexpr int Max[] = {1, 1, 1, 2, 5, 6, 7};
    return version > Version ? Max[Version] : Max[version < 0 ? 0 : version];
}

constexpr bool Known(int version) { return version >= FirstVersion && version <= Version; }

/// A key of a save and the version that brought it.
struct Key
{
    std::string_view Name;
    int Since = FirstVersion;
};

/// An item counter: its key, its place in a farm and its limit.
struct ItemKey : Key
{
    int FarmItems::*Counter;
    int Max = MaxItems;
};

struct StatKey : Key
{
    int64_t FarmStats::*Counter;
};

inline constexpr Key TopKeys[] = {
    {"v"},          {"money"},        {"speed"},      {"treadmill"},     {"trails"},    {"pen"},
    {"incubators"}, {"lock"},         {"traps"},      {"rebirths"},      {"bestBiome"}, {"nextPetId"},
    {"pets"},       {"eggs"},         {"index"},      {"items", 2},      {"sakura", 2}, {"mastery", 3},
    {"lostParts", 4}, {"blaster", 4}, {"chompy", 4},  {"labPity", 4},    {"mechPoints", 4}, {"owed", 4},
    {"forest", 5},  {"tree", 5},      {"net", 5},     {"lute", 5},       {"mushrooms", 5},  {"mounts", 5},
    {"echo", 6},    {"stats"},
};

/// The keys of a pet and of a mount.
inline constexpr Key PetKeys[] = {{"id"}, {"s"}, {"b"}, {"m"}, {"z"}, {"st"}, {"eq"}};

inline constexpr Key EggKeys[] = {{"slot"}, {"s"}, {"b"}, {"ready"}, {"k", 2}, {"inf", 2}, {"lum", 3}};

inline constexpr ItemKey ItemKeys[] = {
    {{"crystals", 2}, &FarmItems::Crystals},
    {{"parasites", 2}, &FarmItems::Parasites},
    {{"chests", 2}, &FarmItems::Chests},
    {{"tokens", 3}, &FarmItems::Tokens},
    {{"potions", 3}, &FarmItems::Potions},
    {{"charms", 3}, &FarmItems::Charms},
    {{"luminous", 3}, &FarmItems::Luminous},
    {{"riftEggs", 3}, &FarmItems::RiftEggs},
    {{"samples", 4}, &FarmItems::Samples},
    {{"droneParts", 4}, &FarmItems::DroneParts, MaxDroneParts},
    {{"speedBoosts", 4}, &FarmItems::SpeedBoosts},
    {{"luckBoosts", 4}, &FarmItems::LuckBoosts},
    {{"serums", 4}, &FarmItems::Serums},
    {{"labTickets", 4}, &FarmItems::LabTickets},
    {{"butterflies", 5}, &FarmItems::Butterflies},
    {{"essences", 5}, &FarmItems::Essences},
    {{"stars", 5}, &FarmItems::Stars},
    {{"candy", 6}, &FarmItems::Candy},
    {{"tickets", 6}, &FarmItems::Tickets},
};

inline constexpr StatKey StatsKeys[] = {
    {{"hatched"}, &FarmStats::Hatched}, {{"stolen"}, &FarmStats::Stolen},     {{"lost"}, &FarmStats::Lost},
    {{"caught"}, &FarmStats::Caught},   {{"snatched"}, &FarmStats::Snatched},
};

/// The key names found in a save, in their order. A part that the save lacks stays empty and is not looked at.
struct KeysFound
{
    using List = std::vector<std::string_view>;

    List Top;
    std::vector<List> Pets;
    std::vector<List> Eggs;
    std::optional<List> Stats;
    std::optional<List> Items;
    std::vector<List> Mounts;
};

// What a player earns beyond a limit is lost.
inline void Add(int& item, int amount) { item = std::min(item + amount, MaxItems); }
inline void Add(double& money, double amount) { money = std::min(money + amount, MaxMoney); }

inline constexpr int NotWhole = std::numeric_limits<int>::min();
inline constexpr int64_t NotWholeLong = std::numeric_limits<int64_t>::min();

/// The whole number that x is, else `NotWhole`, which fails every limit.
int Whole(double x);
int64_t WholeLong(double x);

/// The version whose keys to expect for the value under "v": a save without a usable one is read as the newest.
int VersionOfKeys(double v);

/// "keys" unless each object has exactly the keys of that version: none unknown, none missing, none twice.
std::string_view CheckKeys(int version, const KeysFound& found);

/// Lower-case letters around one dot. Whether the species exists is another matter: a newer version may know it.
bool IsSpeciesId(std::string_view s);

/// Against the limits of the farm's own version, so before `Upgrade`.
std::string_view Validate(const FarmState& farm);

/// Brings a sound older farm to the current version. What that version lacked starts at nothing.
void Upgrade(FarmState& farm);

}
