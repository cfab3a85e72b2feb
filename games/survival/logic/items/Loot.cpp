#include "games/survival/logic/items/Loot.h"

#include <algorithm>

#include "games/survival/logic/items/ItemRules.h"
#include "games/survival/logic/items/Ranged.h"

namespace Zuvo::Games::Survival::Logic
{

namespace
{

using enum ItemId;

constexpr ItemId AnyJunk = None;
constexpr ItemId JunkByValue[] = {Bolts, SheetMetal, OldFan, OldPhone, Tire, OldHeater, RustyMotor, OldFridge};

// item, least, most, weight
constexpr Loot::Entry Wooden[] = {
    {Coal, 1, 2, 25},    {AnyJunk, 1, 1, 18},  {Bandage, 1, 1, 15},    {FuelCan, 1, 1, 15},
    {Food, 1, 1, 15},    {GoodSack, 1, 1, 12}, {GoodAxe, 1, 1, 12},    {Cloth, 1, 1, 10},
    {RawMeat, 1, 2, 10}, {Arrows, 2, 4, 9},    {CarrotSeeds, 1, 2, 8}, {OldRod, 1, 1, 5},
};
constexpr Loot::Entry Iron[] = {
    {Coal, 2, 3, 20}, {AnyJunk, 1, 1, 15}, {FuelCan, 1, 2, 15},     {Bandage, 1, 2, 12}, {Lantern, 1, 1, 10},
    {Trap, 1, 1, 10}, {GoodAxe, 1, 1, 10}, {Food, 1, 2, 10},        {GoodSack, 1, 1, 8}, {BigSack, 1, 1, 5},
    {Bow, 1, 1, 7},   {Arrows, 4, 6, 10},  {PumpkinSeeds, 1, 2, 6}, {GoodRod, 1, 1, 4},  {WateringCan, 1, 1, 5},
};
constexpr Loot::Entry Gold[] = {
    {BigSack, 1, 1, 25}, {Coal, 3, 4, 15},   {FuelCan, 2, 2, 15},     {StrongAxe, 1, 1, 12},
    {Lantern, 1, 1, 10}, {Trap, 2, 2, 10},   {Bandage, 2, 2, 10},     {AnyJunk, 2, 2, 10},
    {Crossbow, 1, 1, 9}, {Arrows, 6, 8, 10}, {PumpkinSeeds, 2, 2, 5},
};
constexpr Loot::Entry Shrine[] = {
    {StrongAxe, 1, 1, 15}, {BigSack, 1, 1, 15}, {Medkit, 1, 2, 15}, {FurCoat, 1, 1, 8},   {Coal, 3, 5, 15},
    {FuelCan, 2, 3, 12},   {Lantern, 1, 1, 10}, {OldKey, 1, 1, 5},  {Crossbow, 1, 1, 10}, {Arrows, 8, 10, 8},
};
constexpr Loot::Entry Frost[] = {
    {FurCoat, 1, 1, 12}, {Crossbow, 1, 1, 9}, {Arrows, 6, 9, 10}, {BigSack, 1, 1, 8},      {Medkit, 1, 2, 12},
    {Coal, 3, 4, 15},    {FuelCan, 2, 2, 10}, {GoodRod, 1, 1, 6}, {PumpkinSeeds, 2, 2, 5},
};

struct Tier
{
    std::span<const Loot::Entry> Table;
    int Draws;
};
constexpr Tier Tiers[] = {{Wooden, 2}, {Iron, 3}, {Gold, 4}, {Shrine, 5}, {Frost, 4}};

constexpr const Tier& Of(ChestTier tier)
{
    return Tiers[static_cast<size_t>(tier) < std::size(Tiers) ? static_cast<size_t>(tier) : 0];
}

bool Has(std::span<const ItemStack> list, ItemId item)
{
    return std::any_of(list.begin(), list.end(), [&](const ItemStack& stack) { return stack.Item == item; });
}

ItemStack Draw(std::span<const Loot::Entry> table, SimRandom& rng, std::span<const ItemStack> already)
{
    const float which = rng.NextFloat(), howMany = rng.NextFloat(), whichJunk = rng.NextFloat();

    float total = 0.0f;
    for (const Loot::Entry& entry : table)
        total += entry.Weight;
    float left = which * total;
    const auto drawn = std::find_if(table.begin(), table.end() - 1, [&](const Loot::Entry& entry) {
        if (entry.Weight > left)
            return true;
        left -= entry.Weight;
        return false;
    });

    const int spread = drawn->Max - drawn->Min;
    ItemStack stack{drawn->Item, drawn->Min + std::min(spread, static_cast<int>(howMany * static_cast<float>(spread + 1)))};
    if (stack.Item == AnyJunk)
        stack.Item = JunkByValue[std::min(7, static_cast<int>(whichJunk * whichJunk * 8.0f))];
    if (Loot::Unique(stack.Item))
        stack = {Has(already, stack.Item) ? Bandage : stack.Item, 1};
    return stack;
}

void Add(std::vector<ItemStack>& list, const ItemStack& stack)
{
    const auto same = std::find_if(list.begin(), list.end(), [&](const ItemStack& it) { return it.Item == stack.Item; });
    if (same == list.end())
        list.push_back(stack);
    else
        same->Count += stack.Count;
}

}

int Loot::Draws(ChestTier tier) { return Of(tier).Draws; }

std::span<const Loot::Entry> Loot::TableOf(ChestTier tier) { return Of(tier).Table; }

bool Loot::Unique(ItemId item)
{
    return ItemRules::IsSack(item) || ItemRules::IsAxe(item) || Ranged::IsWeapon(item) || ItemRules::IsRod(item) ||
           item == WateringCan;
}

void Loot::Roll(ChestTier tier, SimRandom& rng, std::vector<ItemStack>& into)
{
    into.clear();
    for (int i = 0; i < Draws(tier); ++i)
        Add(into, Draw(TableOf(tier), rng, into));
}

ItemStack Loot::One(ChestTier tier, SimRandom& rng, std::span<const ItemStack> already)
{
    return Draw(TableOf(tier), rng, already);
}

}
