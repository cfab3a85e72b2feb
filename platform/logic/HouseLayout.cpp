#include "platform/logic/HouseLayout.h"

#include <algorithm>

namespace Zuvo::Platform::Logic
{

namespace
{

const DecorShape* Find(const HouseRules& rules, const std::string& id)
{
    const auto found = rules.Items.find(id);
    return found == rules.Items.end() ? nullptr : &found->second;
}

}

std::pair<int, int> HouseLayout::Footprint(const DecorShape& shape, int rot)
{
    return (rot & 1) == 0 ? std::pair(shape.W, shape.D) : std::pair(shape.D, shape.W);
}

std::optional<LayoutFault> HouseLayout::Check(const HouseRules& rules, const std::vector<Placement>& items,
                                              const std::set<std::string>& owned)
{
    if (items.size() > static_cast<size_t>(std::max(rules.MaxItems, 0)))
        return LayoutFault{TooManyItems, -1};

    const std::set<std::pair<int, int>> entrance(rules.Entrance.begin(), rules.Entrance.end());
    std::set<std::pair<int, int>> taken[2];
    std::map<std::string, int> counts;
    for (int i = 0; i < static_cast<int>(items.size()); ++i)
    {
        const Placement& item = items[static_cast<size_t>(i)];
        const DecorShape* shape = Find(rules, item.Item);
        if (!shape)
            return LayoutFault{UnknownItem, i};
        if (shape->StoreItem && !owned.contains(*shape->StoreItem))
            return LayoutFault{NotOwned, i};
        if (item.Rot < 0 || item.Rot > 3)
            return LayoutFault{BadValue, i};
        if (++counts[shape->Id] > shape->MaxCount)
            return LayoutFault{ItemLimit, i};
        const auto [w, d] = Footprint(*shape, item.Rot);
        if (item.X < 0 || item.Z < 0 || item.X > rules.Width - w || item.Z > rules.Depth - d)
            return LayoutFault{OutOfBounds, i};
        for (int z = item.Z; z < item.Z + d; ++z)
            for (int x = item.X; x < item.X + w; ++x)
            {
                if (!taken[static_cast<int>(shape->Layer)].emplace(x, z).second)
                    return LayoutFault{Overlap, i};
                if (shape->Layer == HouseLayer::Object && entrance.contains({x, z}))
                    return LayoutFault{BlocksEntrance, i};
            }
    }
    return std::nullopt;
}

int HouseLayout::ItemAt(const HouseRules& rules, const std::vector<Placement>& items, int x, int z)
{
    int found = -1;
    for (int i = 0; i < static_cast<int>(items.size()); ++i)
    {
        const Placement& item = items[static_cast<size_t>(i)];
        const DecorShape* shape = Find(rules, item.Item);
        if (!shape)
            continue;
        const auto [w, d] = Footprint(*shape, item.Rot);
        const bool covers = x >= item.X && x - item.X < w && z >= item.Z && z - item.Z < d;
        if (covers && (found < 0 || shape->Layer == HouseLayer::Object))
            found = i;
    }
    return found;
}

int HouseLayout::CountOf(const std::vector<Placement>& items, std::string_view id)
{
    return static_cast<int>(std::count_if(items.begin(), items.end(), [id](const Placement& item) { return item.Item == id; }));
}

}
