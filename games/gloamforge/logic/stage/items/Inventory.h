#pragma once

#include <algorithm>
#include <array>
#include <span>

#include "games/gloamforge/logic/stage/items/Tools.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// What one player carries, as the server counts it. Nothing ever goes above its cap.
class Inventory
{
public:
    int Count(Item i) const { return IsKind(i) ? _counts[static_cast<int>(i)] : 0; }
    bool Has(Item i, int count = 1) const { return Count(i) >= count; }
    bool Fits(Item i, int count) const { return Items::Cap(i) >= Count(i) + count; }

    /// How many found room. The rest is not added.
    int Add(Item i, int count)
    {
        if (!IsKind(i) || count < 1)
            return 0;
        const int added = std::min(std::max(0, Items::Cap(i) - Count(i)), count);
        _counts[static_cast<int>(i)] += added;
        return added;
    }
    int Add(const ItemCount& items) { return Add(items.Item, items.Count); }

    /// All of them or, when there are fewer, none.
    bool Take(Item i, int count = 1)
    {
        if (count <= 0)
            return true;
        if (!Has(i, count))
            return false;
        _counts[static_cast<int>(i)] -= count;
        return true;
    }

    void Clear() { _counts.fill(0); }

    /// For the phone's copy: one byte a kind, 255 for more.
    void CopyTo(std::span<uint8_t> into) const
    {
        for (size_t i = 0; i < std::min(into.size(), _counts.size()); ++i)
            into[i] = static_cast<uint8_t>(std::min(255, _counts[i]));
    }

private:
    static bool IsKind(Item i) { return i != Item::None && static_cast<int>(i) < Items::Kinds; }

    std::array<int, Items::Kinds> _counts{};
};

}
