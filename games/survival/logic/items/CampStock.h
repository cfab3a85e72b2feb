#pragma once

#include <map>
#include <span>

#include "games/survival/logic/items/ItemId.h"

namespace Zuvo::Games::Survival::Logic
{

using ItemCounts = std::map<ItemId, int>;

/// The store that the whole camp builds and burns from.
class CampStock
{
public:
    static constexpr float HungryForMeal = 0.6f;    ///< Share of a full stomach below which whoever brings things also eats ...
    static constexpr float MealHunger = 40;         ///< ... and the fullness that this meal gives.

    int Get(ItemId item) const;
    /// Throws for what the camp doesn't store.
    void Add(ItemId item, int count);
    bool Has(std::span<const ItemStack> cost) const;
    /// All of it, or nothing and false.
    bool TrySpend(std::span<const ItemStack> cost);

    const ItemCounts& Snapshot() const { return _counts; }
    /// What the camp doesn't store is dropped.
    void Restore(const ItemCounts& counts);

private:
    ItemCounts _counts;
};

}
