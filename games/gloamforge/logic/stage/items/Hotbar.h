#pragma once

#include <algorithm>
#include <array>
#include <span>

#include "games/gloamforge/logic/stage/items/Items.h"

/// Which items the bar at the bottom of the screen shows: what can be placed, thrown or eaten, in a fixed order.
namespace Zuvo::Games::Gloamforge::Logic::Hotbar
{

inline constexpr int MaxSlots = 9;
inline constexpr std::array Order{
    Item::Torch, Item::JackOLantern, Item::GlowCluster, Item::LightRod, Item::WatcherEye, Item::Tnt, Item::Bed,
    Item::CraftingTable, Item::Furnace, Item::Dirt, Item::Stone, Item::Planks, Item::Log, Item::Wool, Item::CarvedPumpkin,
    Item::Pumpkin, Item::SoulSand, Item::Obsidian, Item::PurpleBrick, Item::CookedMeat, Item::Bread, Item::Apple,
    Item::EchoFruit, Item::RawMeat, Item::RottenFlesh,
};

constexpr bool Eats(Item i) { return Items::IsFood(i); }
constexpr bool Throws(Item i) { return i == Item::WatcherEye; }

bool HasFood(const IItemCounts auto& counts)
{
    return std::any_of(Order.begin(), Order.end(), [&](Item i) { return Eats(i) && counts.Count(i) > 0; });
}

/// Fills the slots and says how many are taken. A player who has food always sees some of it.
int Visible(const IItemCounts auto& counts, std::span<Item> into)
{
    const int slots = std::min(MaxSlots, static_cast<int>(into.size()));
    const int forOthers = slots - (HasFood(counts) ? 1 : 0);
    int shown = 0, others = 0;
    for (Item i : Order)
    {
        if (shown == slots)
            break;
        if (counts.Count(i) <= 0 || (!Eats(i) && others == forOthers))
            continue;
        others += Eats(i) ? 0 : 1;
        into[shown++] = i;
    }
    std::fill(into.begin() + shown, into.end(), Item::None);
    return shown;
}

}
