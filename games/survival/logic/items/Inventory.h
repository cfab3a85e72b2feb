#pragma once

#include <array>
#include <span>
#include <vector>

#include "games/survival/logic/items/ItemId.h"

namespace Zuvo::Games::Survival::Logic
{

/// What one survivor has: tools in the four slots of the belt, everything else in the sack. The sack counts items, not stacks.
class Inventory
{
public:
    static constexpr int StartSack = 5;
    static constexpr int MaxSack = 27;
    static constexpr int BeltSlots = 4;

    /// The bonus is what the survivor's class adds to any sack.
    explicit Inventory(int sackCapacity = StartSack, int sackBonus = 0);

    int SackCapacity;
    int SackBonus;

    int BaseSack() const { return SackCapacity - SackBonus; }
    int SackUsed() const;
    int SackFree() const { return SackCapacity - SackUsed(); }
    const std::array<ItemStack, BeltSlots>& Belt() const { return _belt; }
    const std::vector<ItemStack>& Sack() const { return _sack; }

    /// False when the sack is as large already.
    bool UpgradeSack(int capacity);

    int Count(ItemId item) const;
    int SpaceFor(ItemId item) const;
    /// All of them, or none and false.
    bool TryAdd(ItemId item, int count);
    bool TryRemove(ItemId item, int count);
    /// Grade of the best axe on the belt.
    int AxeGrade() const;

    /// The belt's four slots, then the sack's stacks.
    std::vector<ItemStack> Snapshot() const;
    /// From a snapshot. What stands in the wrong place or doesn't fit is dropped.
    void Restore(std::span<const ItemStack> slots, int sackCapacity);
    void Clear();

private:
    std::array<ItemStack, BeltSlots> _belt{};
    std::vector<ItemStack> _sack;
};

}
