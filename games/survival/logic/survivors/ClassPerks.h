/*
 * Holds class bonuses as constants that are called with a kit and answer with a plain number or
 * flag. A kit of the perk's class gets the entry for its level; any other kit, the empty one
 * included, gets Otherwise. That fallback is 1 for factors and 0 or false for the rest, so a
 * caller can apply a perk without checking the class first. Bonuses that also depend on a draw or
 * on an item's value are functions at the end.
 */
#pragma once

#include "games/survival/logic/survivors/Classes.h"

namespace Zuvo::Games::Survival::Logic
{

/// What one class does better, level by level, and what is true of everybody else. Asked like a function.
template <typename T>
struct Perk
{
    ClassId Class;
    T Levels[Classes::MaxLevel];
    T Otherwise;

    // Level 1 sits at index 0. The index stays in range because Is asks for at least level 1 and
    // ClassKit's constructor caps the level at 3; that cap is a literal, so a larger MaxLevel
    // needs it changed too.
    constexpr T operator()(ClassKit kit) const { return kit.Is(Class, 1) ? Levels[kit.Level - 1] : Otherwise; }
};

namespace ClassPerks
{

inline constexpr Perk<float> HungerFactor{ClassId::Camper, {0.85f, 0.85f, 0.85f}, 1};
// An entry equal to Otherwise means that the level doesn't bring the perk yet: here healing
// doubles at level 3 only.
inline constexpr Perk<float> FireHealFactor{ClassId::Camper, {1, 1, 2}, 1};
inline constexpr Perk<float> ChopTimeFactor{ClassId::Lumberjack, {1, 0.75f, 0.75f}, 1};
inline constexpr Perk<int> SackBonus{ClassId::Scavenger, {2, 2, 2}, 0};
inline constexpr Perk<float> ChestTimeFactor{ClassId::Scavenger, {0.7f, 0.7f, 0.7f}, 1};
inline constexpr Perk<float> ExtraChestChance{ClassId::Scavenger, {0, 0.25f, 0.25f}, 0};
inline constexpr Perk<float> ReviveFactor{ClassId::Medic, {2, 2, 2}, 1};
inline constexpr Perk<float> HealFactor{ClassId::Medic, {1, 1.5f, 1.5f}, 1};
inline constexpr Perk<int> ExtraMeat{ClassId::Hunter, {1, 1, 1}, 0};
inline constexpr Perk<float> ExtraPeltChance{ClassId::Hunter, {0.25f, 0.25f, 0.25f}, 0};
inline constexpr Perk<float> AnimalDamageFactor{ClassId::Hunter, {1, 1.3f, 1.3f}, 1};
inline constexpr Perk<int> PeddlerDiscount{ClassId::Hunter, {0, 0, 1}, 0};    ///< pelts off a price
inline constexpr Perk<int> BarricadeWoodSaved{ClassId::Builder, {1, 1, 1}, 0};
inline constexpr Perk<float> RepairFactor{ClassId::Builder, {1.5f, 2, 2}, 1};
inline constexpr Perk<float> TrapDamageFactor{ClassId::Builder, {1, 1.5f, 1.5f}, 1};
inline constexpr Perk<float> BiteWaitFactor{ClassId::Fisher, {0.7f, 0.7f, 0.7f}, 1};
inline constexpr Perk<float> BiteWindowFactor{ClassId::Fisher, {1, 1.5f, 1.5f}, 1};
inline constexpr Perk<float> SecondFishChance{ClassId::Fisher, {0, 0, 0.25f}, 0};
inline constexpr Perk<float> ArrowKeepChance{ClassId::Ranger, {0.1f, 0.15f, 0.2f}, 0};
inline constexpr Perk<float> RangedDamageFactor{ClassId::Ranger, {1, 1, 1.25f}, 1};
inline constexpr Perk<float> WateredGrowthFactor{ClassId::Farmer, {1.3f, 1.3f, 1.3f}, 1};
inline constexpr Perk<float> ExtraCropChance{ClassId::Farmer, {0, 0.25f, 0.25f}, 0};
inline constexpr Perk<bool> WateredPumpkin{ClassId::Farmer, {false, false, true}, false};

inline constexpr float MedicReviveHealth = 60.0f;    ///< of anybody a medic lifts

/// Extra logs of a felled tree, from two draws of 0 to 1.
constexpr int BonusLogs(ClassKit kit, double roll, double count)
{
    // Level 3 is tested first because such a kit would pass the level 1 test as well. A roll of
    // 0.3 with a count of 0.7 gives 2 logs here; at level 1 or 2 the same roll gives none, and
    // count plays no part.
    if (kit.Is(ClassId::Lumberjack, 3))
        return roll >= 0.35 ? 0 : count < 0.5 ? 1 : 2;
    return kit.Is(ClassId::Lumberjack, 1) && roll < 0.2 ? 1 : 0;
}

/// Extra scrap of one piece of junk.
constexpr int GrinderBonus(ClassKit kit, int scrapValue) { return kit.Is(ClassId::Scavenger, 3) && scrapValue >= 2 ? 1 : 0; }

}

}
