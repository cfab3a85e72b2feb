#pragma once

#include <array>
#include <concepts>
#include <iterator>

#include "games/gloamforge/logic/rules/Item.h"

namespace Zuvo::Games::Gloamforge::Logic
{

struct ItemCount
{
    Logic::Item Item = Logic::Item::None;
    int Count = 0;

    friend constexpr bool operator==(const ItemCount&, const ItemCount&) = default;
};

/// Whatever knows how many of an item somebody has: a player's inventory on the server, its copy on a phone. Rules that are
/// written over it answer both alike.
template <typename T>
concept IItemCounts = requires(const T& counts, Item item) {
    { counts.Count(item) } -> std::convertible_to<int>;
};

/// What is true of every item of a kind. Players carry a count of each: no slots, no stacks, no wear.
namespace Items
{

struct Rules
{
    Item Kind;
    int Cap = 64;         ///< Nobody carries more than this.
    int Food = 0;         ///< Food points; 0 can't be eaten.
    float Fuel = 0.0f;    ///< How many things a furnace makes with one.
    ToolTier Pickaxe = ToolTier::Hand;
    ToolTier Sword = ToolTier::Hand;
    int Armor = 0;
};

namespace Table
{

using enum Item;

constexpr Rules Burns(Item i, float fuel, int cap = 64) { return {.Kind = i, .Cap = cap, .Fuel = fuel}; }
constexpr Rules Feeds(Item i, int food) { return {.Kind = i, .Cap = 16, .Food = food}; }
constexpr Rules Digs(Item i, ToolTier tier) { return {.Kind = i, .Cap = 1, .Pickaxe = tier}; }
constexpr Rules Strikes(Item i, ToolTier tier) { return {.Kind = i, .Cap = 1, .Sword = tier}; }
constexpr Rules Covers(Item i, int armor) { return {.Kind = i, .Cap = 1, .Armor = armor}; }

inline constexpr Rules All[] = {
    {None, 0},
    {Dirt},
    {Stone},
    Burns(Log, 1.5f),
    Burns(Planks, 1.5f),
    Burns(Coal, 8.0f, 32),
    {Crystal, 16},
    {Torch, 32},
    Digs(StonePickaxe, ToolTier::Stone),
    Burns(Stick, 0.5f),
    Digs(WoodPickaxe, ToolTier::Wood),
    Digs(IronPickaxe, ToolTier::Iron),
    Digs(DiamondPickaxe, ToolTier::Diamond),
    Strikes(WoodSword, ToolTier::Wood),
    Strikes(StoneSword, ToolTier::Stone),
    Strikes(IronSword, ToolTier::Iron),
    Strikes(DiamondSword, ToolTier::Diamond),
    {IronOre},
    {IronIngot},
    {Diamond, 16},
    {CraftingTable, 4},
    {Furnace, 4},
    Feeds(RawMeat, 3),
    Feeds(CookedMeat, 8),
    Feeds(Apple, 4),
    Feeds(RottenFlesh, 2),
    {Wool},
    {Leather},
    {Feather},
    {Bed, 4},
    Covers(LeatherArmor, 1),
    Covers(IronArmor, 2),
    Covers(DiamondArmor, 3),
    {Powder},
    {Bone},
    {Arrow},
    {String},
    {Bow, 1},
    {Pumpkin, 16},
    {CarvedPumpkin, 4},
    {JackOLantern, 16},
    {Tnt, 16},
    Feeds(Bread, 5),
    {SoulSand},
    {GlowCluster},
    {Obsidian},
    Burns(FlameRod, 12.0f),
    {PurpleBrick},
    {LightRod},
    Feeds(EchoFruit, 4),
    {WatcherEye, 16},
};

}

inline constexpr int Kinds = static_cast<int>(std::size(Table::All));
static_assert([] {
    for (int i = 0; i < Kinds; ++i)
        if (static_cast<int>(Table::All[i].Kind) != i)
            return false;
    return true;
}());

/// Numbers beyond the last item answer like `None`.
constexpr const Rules& Of(Item i) { return Table::All[static_cast<int>(i) < Kinds ? static_cast<int>(i) : 0]; }

constexpr int Cap(Item i) { return Of(i).Cap; }
constexpr bool IsFood(Item i) { return Of(i).Food > 0; }
constexpr int FoodValue(Item i) { return Of(i).Food; }
constexpr float FuelUnits(Item i) { return Of(i).Fuel; }
constexpr ToolTier PickaxeTier(Item i) { return Of(i).Pickaxe; }
constexpr ToolTier SwordTier(Item i) { return Of(i).Sword; }
constexpr int ArmorTier(Item i) { return Of(i).Armor; }
constexpr bool IsGear(Item i)
{
    return PickaxeTier(i) != ToolTier::Hand || SwordTier(i) != ToolTier::Hand || ArmorTier(i) != 0;
}

/// What a furnace burns first.
inline constexpr std::array FuelOrder{Item::Stick, Item::Planks, Item::Log, Item::FlameRod, Item::Coal};

// Best first.
inline constexpr std::array Pickaxes{Item::DiamondPickaxe, Item::IronPickaxe, Item::StonePickaxe, Item::WoodPickaxe};
inline constexpr std::array Swords{Item::DiamondSword, Item::IronSword, Item::StoneSword, Item::WoodSword};
inline constexpr std::array Armors{Item::DiamondArmor, Item::IronArmor, Item::LeatherArmor};

}

}
