/*
 * Holds what can be made, from what and where, and answers questions about it. Cost, Result,
 * StationOf and Seconds all go through Of, which turns a recipe's number into its row, or into
 * Unknown when there is none, so a stray byte never reads past the table. CanCraft builds on them
 * and changes nothing; Craft is the one that alters an inventory.
 */
#pragma once

#include <array>
#include <span>

#include "games/gloamforge/logic/stage/items/Inventory.h"

namespace Zuvo::Games::Gloamforge::Logic
{

enum class Station : uint8_t { Hand, Table, Furnace };

/// The numbers travel and follow no order.
enum class Recipe : uint8_t
{
    // The number is also the row in Table::All. Add new recipes at the end, because one put in the
    // middle renumbers all that follow.
    Planks, Torches, StonePickaxe, Sticks, CraftingTable, WoodPickaxe, IronPickaxe, DiamondPickaxe, WoodSword, StoneSword,
    IronSword, DiamondSword, Furnace, Bed, LeatherArmor, IronArmor, DiamondArmor, SmeltIron, CookMeat, Charcoal,
    Tnt, Bow, Arrows, CarvedPumpkin, JackOLantern,
};

namespace Recipes
{

// One row of the table. Costs are filled from the front and end at the first count of 0, so
// anything after a gap would be ignored.
struct Rules
{
    Recipe Kind;
    Logic::Station Station;
    ItemCount Result;
    std::array<ItemCount, 3> Costs;
    float Seconds = 0.0f;    ///< in a furnace, for each
};

namespace Table
{

using enum Station;
// Rows stand in the order of the enum, not in the order the screen shows.
inline constexpr Rules All[] = {
    {Recipe::Planks, Hand, {Item::Planks, 4}, {{{Item::Log, 1}}}},
    {Recipe::Torches, Hand, {Item::Torch, 4}, {{{Item::Coal, 1}, {Item::Stick, 1}}}},
    {Recipe::StonePickaxe, Table, {Item::StonePickaxe, 1}, {{{Item::Stone, 3}, {Item::Stick, 2}}}},
    {Recipe::Sticks, Hand, {Item::Stick, 4}, {{{Item::Planks, 2}}}},
    {Recipe::CraftingTable, Hand, {Item::CraftingTable, 1}, {{{Item::Planks, 4}}}},
    {Recipe::WoodPickaxe, Table, {Item::WoodPickaxe, 1}, {{{Item::Planks, 3}, {Item::Stick, 2}}}},
    {Recipe::IronPickaxe, Table, {Item::IronPickaxe, 1}, {{{Item::IronIngot, 3}, {Item::Stick, 2}}}},
    {Recipe::DiamondPickaxe, Table, {Item::DiamondPickaxe, 1}, {{{Item::Diamond, 3}, {Item::Stick, 2}}}},
    {Recipe::WoodSword, Table, {Item::WoodSword, 1}, {{{Item::Planks, 2}, {Item::Stick, 1}}}},
    {Recipe::StoneSword, Table, {Item::StoneSword, 1}, {{{Item::Stone, 2}, {Item::Stick, 1}}}},
    {Recipe::IronSword, Table, {Item::IronSword, 1}, {{{Item::IronIngot, 2}, {Item::Stick, 1}}}},
    {Recipe::DiamondSword, Table, {Item::DiamondSword, 1}, {{{Item::Diamond, 2}, {Item::Stick, 1}}}},
    {Recipe::Furnace, Table, {Item::Furnace, 1}, {{{Item::Stone, 8}}}},
    {Recipe::Bed, Table, {Item::Bed, 1}, {{{Item::Wool, 3}, {Item::Planks, 3}}}},
    {Recipe::LeatherArmor, Table, {Item::LeatherArmor, 1}, {{{Item::Leather, 4}}}},
    {Recipe::IronArmor, Table, {Item::IronArmor, 1}, {{{Item::IronIngot, 5}}}},
    {Recipe::DiamondArmor, Table, {Item::DiamondArmor, 1}, {{{Item::Diamond, 5}}}},
    {Recipe::SmeltIron, Furnace, {Item::IronIngot, 1}, {{{Item::IronOre, 1}}}, 2.0f},
    {Recipe::CookMeat, Furnace, {Item::CookedMeat, 1}, {{{Item::RawMeat, 1}}}, 2.0f},
    {Recipe::Charcoal, Furnace, {Item::Coal, 1}, {{{Item::Log, 1}}}, 2.5f},
    {Recipe::Tnt, Table, {Item::Tnt, 1}, {{{Item::Powder, 4}, {Item::Dirt, 1}}}},
    {Recipe::Bow, Table, {Item::Bow, 1}, {{{Item::Stick, 3}, {Item::String, 3}}}},
    {Recipe::Arrows, Table, {Item::Arrow, 4}, {{{Item::Stick, 1}, {Item::Feather, 1}, {Item::Stone, 1}}}},
    {Recipe::CarvedPumpkin, Hand, {Item::CarvedPumpkin, 1}, {{{Item::Pumpkin, 1}}}},
    {Recipe::JackOLantern, Hand, {Item::JackOLantern, 1}, {{{Item::CarvedPumpkin, 1}, {Item::Torch, 1}}}},
};

}

// Also the size of the screen's list below. A recipe added here but not there still compiles: the
// list's last entry is then zero, which is Planks.
inline constexpr int Count = static_cast<int>(std::size(Table::All));
// Of uses the recipe's number as an index, so a row out of place must stop the build.
static_assert([] {
    for (int i = 0; i < Count; ++i)
        if (static_cast<int>(Table::All[i].Kind) != i)
            return false;
    return true;
}());

/// As the screen lists them.
inline constexpr std::array<Recipe, Count> All{
    Recipe::Planks, Recipe::Sticks, Recipe::CraftingTable, Recipe::Torches, Recipe::CarvedPumpkin, Recipe::JackOLantern,
    Recipe::WoodPickaxe, Recipe::StonePickaxe, Recipe::IronPickaxe, Recipe::DiamondPickaxe, Recipe::WoodSword,
    Recipe::StoneSword, Recipe::IronSword, Recipe::DiamondSword, Recipe::Furnace, Recipe::Bed, Recipe::LeatherArmor,
    Recipe::IronArmor, Recipe::DiamondArmor, Recipe::Bow, Recipe::Arrows, Recipe::Tnt, Recipe::SmeltIron, Recipe::CookMeat,
    Recipe::Charcoal,
};

inline constexpr float StationReach = 4.0f;    ///< Metres from the feet to the middle of a table or furnace at hand.
// In the same units as an item's Fuel: at 1 for each, a coal with 8 lasts for eight items.
inline constexpr float FuelPerItem = 1.0f;

/// Requests carry any byte. An unknown one needs a table, costs nothing and makes nothing.
inline constexpr Rules Unknown{Recipe{255}, Station::Table, {}, {}};

// Goes by the rows in the table, so an enum value without a row counts as unknown too.
constexpr bool IsKnown(Recipe r) { return static_cast<int>(r) < Count; }
constexpr const Rules& Of(Recipe r) { return IsKnown(r) ? Table::All[static_cast<int>(r)] : Unknown; }

constexpr std::span<const ItemCount> Cost(Recipe r)
{
    // Must stay a reference: the span returned points into the table, and a copy would be gone by
    // then.
    const auto& costs = Of(r).Costs;
    size_t kinds = 0;
    // A bed lists 3 wool and 3 planks, and its third entry has count 0, so the span covers two.
    // Unknown gives an empty one.
    while (kinds < costs.size() && costs[kinds].Count > 0)
        ++kinds;
    return {costs.data(), kinds};
}
constexpr ItemCount Result(Recipe r) { return Of(r).Result; }
constexpr Station StationOf(Recipe r) { return Of(r).Station; }
constexpr float Seconds(Recipe r) { return Of(r).Seconds; }

/// Whether all of the cost is held and the result would find room. Where the player stands is not asked here.
bool CanCraft(const IItemCounts auto& counts, Recipe r)
{
    const ItemCount result = Result(r);
    // The room is measured before the cost is taken, which is exact because no recipe uses up what
    // it makes. Torches come in fours with a cap of 32: with 28 held they can be made, with 29
    // not. IsKnown has to be asked as well, since Unknown costs nothing and would otherwise pass.
    if (!IsKnown(r) || Items::Cap(result.Item) < counts.Count(result.Item) + result.Count)
        return false;
    // Each cost is checked on its own. That holds as long as no recipe lists the same item twice.
    for (const ItemCount& cost : Cost(r))
        if (counts.Count(cost.Item) < cost.Count)
            return false;
    return true;
}

/// Takes the cost and adds the result. What needs a furnace takes time and is refused here.
bool Craft(Inventory& items, Recipe r);

}

}
