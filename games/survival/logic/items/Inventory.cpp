#include "games/survival/logic/items/Inventory.h"

#include <algorithm>
#include <stdexcept>

#include "games/survival/logic/items/ItemRules.h"

namespace Zuvo::Games::Survival::Logic
{

Inventory::Inventory(int sackCapacity, int sackBonus) : SackCapacity(sackCapacity + sackBonus), SackBonus(sackBonus)
{
    if (sackCapacity < 1 || sackBonus < 0 || SackCapacity > MaxSack)
        throw std::out_of_range("sackCapacity");
    _sack.reserve(MaxSack);
}

int Inventory::SackUsed() const
{
    int used = 0;
    for (const ItemStack& stack : _sack)
        used += stack.Count;
    return used;
}

bool Inventory::UpgradeSack(int capacity)
{
    const int target = std::min(MaxSack, capacity + SackBonus);
    if (target <= SackCapacity)
        return false;
    SackCapacity = target;
    return true;
}

int Inventory::Count(ItemId item) const
{
    int count = 0;
    const auto add = [&](const ItemStack& stack) { count += stack.Item == item ? stack.Count : 0; };
    if (ItemRules::IsTool(item))
        std::for_each(_belt.begin(), _belt.end(), add);
    else
        std::for_each(_sack.begin(), _sack.end(), add);
    return count;
}

int Inventory::SpaceFor(ItemId item) const
{
    const int most = ItemRules::MaxStack(item);
    if (most == 0 || ItemRules::IsSack(item))
        return 0;
    if (!ItemRules::IsTool(item))
        return SackFree();
    int space = 0;
    for (const ItemStack& slot : _belt)
        space += slot.IsEmpty() ? most : slot.Item == item ? std::max(0, most - slot.Count) : 0;
    return space;
}

bool Inventory::TryAdd(ItemId item, int count)
{
    if (count < 1 || SpaceFor(item) < count)
        return false;
    if (!ItemRules::IsTool(item))
    {
        const auto held = std::find_if(_sack.begin(), _sack.end(), [&](const ItemStack& stack) { return stack.Item == item; });
        if (held != _sack.end())
            held->Count += count;
        else
            _sack.push_back({item, count});
        return true;
    }

    const int most = ItemRules::MaxStack(item);
    for (ItemStack& slot : _belt)
        if (slot.Item == item && slot.Count < most)
        {
            const int more = std::min(count, most - slot.Count);
            slot.Count += more;
            count -= more;
        }
    for (ItemStack& slot : _belt)
        if (slot.IsEmpty() && count > 0)
        {
            slot = {item, std::min(count, most)};
            count -= slot.Count;
        }
    return true;
}

bool Inventory::TryRemove(ItemId item, int count)
{
    if (count < 1 || Count(item) < count)
        return false;
    if (!ItemRules::IsTool(item))
    {
        const auto held = std::find_if(_sack.begin(), _sack.end(), [&](const ItemStack& stack) { return stack.Item == item; });
        held->Count -= count;
        if (held->Count < 1)
            _sack.erase(held);
        return true;
    }

    for (auto slot = _belt.rbegin(); slot != _belt.rend() && count > 0; ++slot)
        if (slot->Item == item)
        {
            const int less = std::min(count, slot->Count);
            count -= less;
            slot->Count -= less;
            if (slot->Count < 1)
                *slot = {};
        }
    return true;
}

int Inventory::AxeGrade() const
{
    int grade = 0;
    for (const ItemStack& slot : _belt)
        if (!slot.IsEmpty())
            grade = std::max(grade, ItemRules::AxeGrade(slot.Item));
    return grade;
}

std::vector<ItemStack> Inventory::Snapshot() const
{
    std::vector<ItemStack> slots(_belt.begin(), _belt.end());
    slots.insert(slots.end(), _sack.begin(), _sack.end());
    return slots;
}

void Inventory::Restore(std::span<const ItemStack> slots, int sackCapacity)
{
    Clear();
    SackCapacity = std::clamp(sackCapacity, StartSack, MaxSack);
    for (size_t i = 0; i < slots.size(); ++i)
    {
        const ItemStack& stack = slots[i];
        const bool onBelt = i < BeltSlots;
        if (stack.IsEmpty() || ItemRules::IsTool(stack.Item) != onBelt)
            continue;
        if (onBelt)
            _belt[i] = {stack.Item, std::min(stack.Count, ItemRules::MaxStack(stack.Item))};
        else
            TryAdd(stack.Item, std::min(stack.Count, SackFree()));
    }
}

void Inventory::Clear()
{
    _belt = {};
    _sack.clear();
}

}
