/*
 * Holds the items, prices and timings of the boss shop, the rift altar, the experiment shop and
 * the boosters. Each shop's item enum doubles as the index into its Items table, so enumerators
 * and rows must keep the same order. Boosters take their names from the experiment shop's rows.
 */
#pragma once

#include <cstdint>
#include <limits>
#include <string_view>

#include "games/quillnap/logic/economy/Species.h"

namespace Zuvo::Games::Quillnap::Logic
{

// A declaration is enough for the reference in Offerable and keeps the farm's header out of this
// one.
struct PetRecord;

/// What is sold for anything but money.
struct ShopItem
{
    // In the currency of the list that holds the item: rift tokens or samples.
    double Price;
    std::string_view Id, En, Fa;
};

enum class BossItem : uint8_t { FracturedPotion, RiftEgg, IncomeCharm, JamTraps, LuminousEgg };

/// For rift tokens.
namespace BossShop
{
inline constexpr int ItemCount = 5;
inline constexpr ShopItem Items[ItemCount] = {
    {40, "potion", "Fractured Potion", "معجون شکست"},
    {120, "riftegg", "Rift Egg", "تخم شکاف"},
    {25, "charm", "Income Charm", "طلسم درآمد"},
    {8, "traps", "Three Jam Traps", "سه تلهٔ مربا"},
    {60, "luminous", "Luminous Egg", "تخم درخشان"},
};
inline constexpr int TrapsPerBuy = 3;
inline constexpr double CharmSeconds = 600, CharmFactor = 2;    ///< of income

constexpr double Price(BossItem item)
{
    const int i = static_cast<int>(item);
    // A value past the table costs infinity, which no finite balance can reach.
    return i < ItemCount ? Items[i].Price : std::numeric_limits<double>::infinity();
}
}

/// Takes three pets and gives a rift egg.
namespace RiftAltar
{
inline constexpr int PetsOffered = 3;
// The lowest rarity accepted, itself included.
inline constexpr Rarity MinRarity = Rarity::Rare;

bool Offerable(const PetRecord& pet);
}

enum class ExperimentItem : uint8_t { SpeedBooster, LuckBooster, ScrambledSerum, Experiment013, Experiment001, ExtinctionEgg };

/// For samples.
namespace ExperimentShop
{
inline constexpr int ItemCount = 6;
inline constexpr ShopItem Items[ItemCount] = {
    {40, "speed", "Speed Booster", "تقویت سرعت"},
    {60, "luck", "Luck Booster", "تقویت شانس"},
    {120, "serum", "Scrambled Serum", "سرم هم‌زده"},
    {900, "exp013", "Experiment 013", "آزمایش ۰۱۳"},
    {6500, "exp001", "Experiment 001", "آزمایش ۰۰۱"},
    {1500, "extinct", "Extinction Egg", "تخم منقرض‌ها"},
};
// Windows begin at multiples of this in UTC seconds, not when a room opens.
inline constexpr double StockSeconds = 3600;    ///< one Experiment 001 a room and hour
// By slot of the extinct species; they sum to 100, so the last one has 4 in 100.
inline constexpr double ExtinctWeights[] = {30, 25, 18, 14, 9, 4};

constexpr double Price(ExperimentItem item)
{
    const int i = static_cast<int>(item);
    return i < ItemCount ? Items[i].Price : std::numeric_limits<double>::infinity();
}
int64_t StockHour(double utc);
double UntilRestock(double utc);
int ExtinctSlotFor(double u);
double ExtinctChance(int slot);
}

// The values must match the first two of ExperimentItem, since En and Fa use them as rows there. A
// kind put in front of Luck would shift it onto the serum's name.
enum class BoosterKind : uint8_t { Speed, Luck };

namespace Boosters
{
inline constexpr int KindCount = 2;
inline constexpr double Seconds = 600;    ///< each; they add up
inline constexpr double SpeedFactor = 2, LuckFactor = 2;

// A booster is named as the shop names it.
constexpr std::string_view En(BoosterKind kind) { return ExperimentShop::Items[static_cast<int>(kind)].En; }
constexpr std::string_view Fa(BoosterKind kind) { return ExperimentShop::Items[static_cast<int>(kind)].Fa; }
}

}
