#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <initializer_list>

namespace Zuvo::Games::Survival::Logic
{

/// Everything a survivor can carry, drop, trade, store or burn. The values travel and are saved: new items go to the end.
enum class ItemId : uint8_t
{
    None, Wood, Scrap, Cloth, Food, FuelCan, Bandage, RadioPartAntenna, RadioPartBattery, RadioPartTuner, Lantern, Trap, Coal,
    GoodSack, BigSack, Bolts, SheetMetal, OldFan, OldPhone, Tire, OldHeater, RustyMotor, OldFridge, GoodAxe, StrongAxe, RawMeat,
    CookedMeat, BunnyPelt, WolfPelt, AlphaPelt, BearPelt, FurCoat, OldKey, Medkit, Kite, Harmonica, ToyBoat, StarChart, Bow,
    Crossbow, Arrows, OldRod, GoodRod, RawFish, CookedFish, BigFish, CookedBigFish, CarrotSeeds, PumpkinSeeds, Carrot, Pumpkin,
    WateringCan,
};

/// An amount of one item: in a slot, as a price, as loot.
struct ItemStack
{
    ItemId Item = ItemId::None;
    int Count = 0;

    constexpr bool IsEmpty() const { return Item == ItemId::None || Count < 1; }
    bool operator==(const ItemStack&) const = default;
};

/// A price: each item once, in the order in which panels show it and discounts walk it.
class ItemCost
{
public:
    constexpr ItemCost() = default;
    constexpr ItemCost(std::initializer_list<ItemStack> stacks)
    {
        for (const ItemStack& stack : stacks)
            _stacks.at(_count++) = stack;
    }

    constexpr size_t size() const { return _count; }
    constexpr ItemStack* begin() { return _stacks.data(); }
    constexpr ItemStack* end() { return begin() + _count; }
    constexpr const ItemStack* begin() const { return _stacks.data(); }
    constexpr const ItemStack* end() const { return begin() + _count; }

private:
    std::array<ItemStack, 3> _stacks{};
    size_t _count = 0;
};

}
