#include "games/survival/logic/items/CampStock.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "games/survival/logic/items/ItemRules.h"

namespace Zuvo::Games::Survival::Logic
{

int CampStock::Get(ItemId item) const
{
    const auto found = _counts.find(item);
    return found == _counts.end() ? 0 : found->second;
}

void CampStock::Add(ItemId item, int count)
{
    if (count < 1)
        return;
    if (!ItemRules::IsCampMaterial(item))
        throw std::invalid_argument(fmt::format("{} cannot be stored at camp", ItemRules::NameOf(item)));
    _counts[item] += count;
}

bool CampStock::Has(std::span<const ItemStack> cost) const
{
    return std::all_of(cost.begin(), cost.end(), [&](const ItemStack& stack) { return Get(stack.Item) >= stack.Count; });
}

bool CampStock::TrySpend(std::span<const ItemStack> cost)
{
    if (!Has(cost))
        return false;
    for (const ItemStack& stack : cost)
        _counts[stack.Item] -= stack.Count;
    return true;
}

void CampStock::Restore(const ItemCounts& counts)
{
    _counts.clear();
    for (const auto& [item, count] : counts)
        if (count > 0 && ItemRules::IsCampMaterial(item))
            _counts[item] = count;
}

}
