#pragma once

#include <algorithm>
#include <array>

#include "games/gloamforge/logic/stage/items/Items.h"

/// Which of their tools, swords and armour players use: always the best one they carry.
namespace Zuvo::Games::Gloamforge::Logic::Tools
{

// By tier, from the bare hand to diamond.
inline constexpr std::array<float, 5> SwordDamage{34.0f, 40.0f, 50.0f, 62.0f, 78.0f};
inline constexpr std::array<float, 5> PickaxeDamage{34.0f, 36.0f, 42.0f, 48.0f, 55.0f};
/// The share of a blow that gets through: without armour, leather, iron, diamond.
inline constexpr std::array<float, 4> ArmorLetThrough{1.0f, 0.85f, 0.65f, 0.5f};

template <size_t N>
Item BestOf(const std::array<Item, N>& bestFirst, const IItemCounts auto& counts)
{
    const auto best = std::find_if(bestFirst.begin(), bestFirst.end(), [&](Item i) { return counts.Count(i) > 0; });
    return best == bestFirst.end() ? Item::None : *best;
}

ToolTier Pickaxe(const IItemCounts auto& counts) { return Items::PickaxeTier(BestOf(Items::Pickaxes, counts)); }
ToolTier Sword(const IItemCounts auto& counts) { return Items::SwordTier(BestOf(Items::Swords, counts)); }
int Armor(const IItemCounts auto& counts) { return Items::ArmorTier(BestOf(Items::Armors, counts)); }

/// Whichever hits harder.
constexpr float StrikeDamage(ToolTier sword, ToolTier pickaxe)
{
    return std::max(SwordDamage[static_cast<size_t>(sword)], PickaxeDamage[static_cast<size_t>(pickaxe)]);
}
float StrikeDamage(const IItemCounts auto& counts) { return StrikeDamage(Sword(counts), Pickaxe(counts)); }

constexpr float ArmorScale(int armor) { return ArmorLetThrough[std::clamp(armor, 0, 3)]; }

}
