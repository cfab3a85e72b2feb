#pragma once

#include <cstdint>
#include <string_view>

#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// What can become of a pet as it hatches, or later by an essence.
enum class Mutation : uint8_t
{
    None, Gold, Diamond, Rainbow, Bloom, SpiritBloom, Mecha, Fractured, Luminous, Scrambled, Skeletal, Enchanted, Spectral,
    Zombified,
};

namespace Mutations
{

struct Row
{
    double Income;
    std::string_view En, Fa;
};

inline constexpr int Count = 14;
inline constexpr Row Table[Count] = {
    {1, "", ""},
    {2, "Gold", "طلایی"},
    {5, "Diamond", "الماسی"},
    {12, "Rainbow", "رنگین‌کمانی"},
    {3, "Bloom", "شکوفه"},
    {8, "Spirit Bloom", "روح‌شکوفه"},
    {6, "Mecha", "آهنین"},
    {7, "Fractured", "شکسته"},
    {10, "Luminous", "درخشان"},
    {9, "Scrambled", "هم‌زده"},
    {5, "Skeletal", "اسکلتی"},
    {15, "Enchanted", "جادویی"},
    {13, "Spectral", "شبح‌گون"},
    {11, "Zombified", "زامبی‌شده"},
};

/// Income factor; 1 for a value outside the table.
constexpr double Income(Mutation mutation)
{
    const int i = static_cast<int>(mutation);
    return i < Count ? Table[i].Income : 1.0;
}
constexpr bool Better(Mutation a, Mutation b) { return Income(a) > Income(b); }
constexpr std::string_view En(Mutation mutation)
{
    const int i = static_cast<int>(mutation);
    return i < Count ? Table[i].En : std::string_view();
}
constexpr std::string_view Fa(Mutation mutation)
{
    const int i = static_cast<int>(mutation);
    return i < Count ? Table[i].Fa : std::string_view();
}

inline constexpr double RainbowChance = 0.0025, DiamondChance = 0.012, GoldChance = 0.06;
inline constexpr double NightFactor = 1.5;
inline constexpr double MonsterMechaChance = 0.4;
inline constexpr double SakuraSpiritBloomChance = 0.02, SakuraBloomChance = 0.12;
inline constexpr double BlossomBloomChance = 0.03;
inline constexpr double ExtinctSkeletalChance = 0.08, SpectralChance = 0.06, ZombifiedChance = 0.2;
inline constexpr double LuckFactor = 2.0;    ///< while a player's luck booster runs

/// Bad luck does not exist: below 1 and not a number count as 1.
constexpr double Luck(double luck) { return luck >= 1.0 ? luck : 1.0; }

/// Where an egg hatches and comes from, as far as it changes the odds.
struct Origin
{
    bool Monster = false;    ///< out of a frog's chest
    bool Sakura = false;     ///< in the sakura incubator
    bool Blossom = false;    ///< laid in the blossom garden
};

// From draws in 0..1
Mutation FromRoll(double u, bool night, double luck = 1.0);
Mutation SpecialFromRolls(double u, double v, double w, const Origin& origin, double luck = 1.0);

/// What an egg becomes when its owner holds a potion or a serum. They are used only where they pay.
struct HatchChoice
{
    Logic::Mutation Mutation;
    bool UsesPotion = false, UsesSerum = false;

    bool operator==(const HatchChoice&) const = default;
};
HatchChoice AtHatch(Mutation rolled, bool luminous, bool potionHeld, bool serumHeld = false);

}

}
