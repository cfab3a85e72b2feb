#pragma once

#include "games/survival/session/SurvivorAgent.h"

namespace Zuvo::Games::Survival
{

/// What a survivor carries, as its client knows it: four slots of the belt, then the sack.
class Bag
{
public:
    explicit Bag(const SurvivorAgent& of) : _of(of) {}

    /// Items in the sack.
    int Used() const;
    int Size() const { return _of.SackSize; }
    /// `coming`: items that are on their way into the sack.
    bool HasRoomFor(ItemId item, int coming = 0) const;

    bool Carries(ItemId item) const
    {
        return Carries([item](ItemId other) { return other == item; });
    }
    template <typename Is>
    bool Carries(const Is& is) const
    {
        return std::ranges::any_of(_of.Inventory, [&](const InventorySlotNet& slot) { return slot.Count > 0 && is(slot.Item); });
    }
    int Count(ItemId item) const
    {
        int count = 0;
        for (const InventorySlotNet& slot : _of.Inventory)
            count += slot.Item == item ? slot.Count : 0;
        return count;
    }

private:
    const SurvivorAgent& _of;
};

}
