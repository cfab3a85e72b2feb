#include "games/survival/logic/items/GroundField.h"

#include <algorithm>
#include <stdexcept>

#include "platform/logic/Flat.h"

namespace Zuvo::Games::Survival::Logic
{

using Platform::Logic::Flat::DistanceXZ;

int GroundField::CountOf(ItemId item) const
{
    return static_cast<int>(std::count_if(_items.begin(), _items.end(), [&](const GroundItem& it) { return it.Item == item; }));
}

const GroundItem* GroundField::Get(int id) const
{
    const auto found = std::find_if(_items.begin(), _items.end(), [&](const GroundItem& it) { return it.Id == id; });
    return found == _items.end() ? nullptr : &*found;
}

const GroundItem* GroundField::Nearest(const Vec3& from, float within, ItemId item) const
{
    const GroundItem* best = nullptr;
    for (const GroundItem& it : _items)
    {
        if (item != ItemId::None && it.Item != item)
            continue;
        const float distance = DistanceXZ(from, it.Position);
        if (distance <= within)
        {
            within = distance;
            best = &it;
        }
    }
    return best;
}

GroundItem GroundField::Add(ItemId item, const Vec3& position, bool clamp)
{
    if (item == ItemId::None)
        throw std::invalid_argument("Nothing to put down (item)");
    while (Get(_nextId))
        NextId();
    const GroundItem added{_nextId, item, clamp && Clamp ? Clamp(position) : position};
    NextId();
    _items.push_back(added);
    if (Count() > MaxItems)
        RotOldest();
    ++Version;
    return added;
}

void GroundField::RotOldest()
{
    const auto log = std::find_if(_items.begin(), _items.end(), [](const GroundItem& it) { return it.Item == ItemId::Wood; });
    _items.erase(log == _items.end() ? _items.begin() : log);
}

bool GroundField::Remove(int id)
{
    const GroundItem* item = Get(id);
    if (!item)
        return false;
    _items.erase(_items.begin() + (item - _items.data()));
    ++Version;
    return true;
}

void GroundField::Scatter(const Vec3& center, ItemId item, int count, SimRandom& rng, float min, float max)
{
    constexpr float FullTurn = 6.2831855f;
    if (count < 1)
        return;
    const float first = rng.Range(0.0f, FullTurn);
    for (int i = 0; i < count; ++i)
    {
        const float jitter = rng.Range(-0.4f, 0.4f);
        const float radius = rng.Range(min, max);
        const double angle = first + static_cast<float>(i) * FullTurn / static_cast<float>(count) + jitter;
        Add(item,
            center + Vec3(radius * static_cast<float>(std::cos(angle)), 0.0f, radius * static_cast<float>(std::sin(angle))),
            true);
    }
}

void GroundField::Spill(const Vec3& center, float yaw, std::span<const ItemStack> loot, SimRandom& rng)
{
    constexpr double Radians = std::numbers::pi / 180.0;
    int all = 0;
    for (const ItemStack& stack : loot)
        all += std::max(0, stack.Count);

    int number = 0;
    for (const ItemStack& stack : loot)
        for (int i = 0; i < stack.Count; ++i, ++number)
        {
            const double share = all == 1 ? 0.5 : static_cast<double>(number) / (all - 1);
            const float jitter = rng.Range(-0.08f, 0.08f);
            const float radius = rng.Range(SpillMin, SpillMax);
            const double angle = (yaw + (share - 0.5) * SpillFan) * Radians + jitter;
            Add(stack.Item,
                center + Vec3(radius * static_cast<float>(std::sin(angle)), 0.0f, radius * static_cast<float>(std::cos(angle))),
                true);
        }
}

}
