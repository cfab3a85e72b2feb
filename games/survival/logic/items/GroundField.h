#pragma once

#include <functional>
#include <span>
#include <vector>

#include "base/Math.h"
#include "games/survival/logic/items/ItemId.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Survival::Logic
{

using Platform::Logic::SimRandom;

struct GroundItem
{
    int Id = 0;
    ItemId Item = ItemId::None;
    Vec3 Position = Zero;
};

/// What lies loose in the forest, oldest first. When there is too much, the oldest log rots.
class GroundField
{
public:
    static constexpr int MaxItems = 400;
    static constexpr int MaxId = 30000;
    static constexpr float ScatterMin = 1.3f, ScatterMax = 2.2f;    ///< Metres around what was felled or picked apart.
    static constexpr float SpillMin = 0.9f, SpillMax = 1.6f;        ///< Metres before an opened chest.
    static constexpr double SpillFan = 140.0;                       ///< Degrees, centred on the way that the chest faces.

    GroundField() { _items.reserve(MaxItems + 1); }

    /// Moves a point to where survivors can reach it.
    std::function<Vec3(const Vec3&)> Clamp;
    /// Rises with every change, so that the server knows when to tell its players.
    int Version = 0;

    const std::vector<GroundItem>& All() const { return _items; }
    int Count() const { return static_cast<int>(_items.size()); }
    int CountOf(ItemId item) const;
    const GroundItem* Get(int id) const;
    /// The nearest of a kind, or of all for `None`; of two as near, the later one.
    const GroundItem* Nearest(const Vec3& from, float within, ItemId item = ItemId::None) const;

    GroundItem Add(ItemId item, const Vec3& position, bool clamp);
    bool Remove(int id);
    /// In a ring around a point.
    void Scatter(const Vec3& center, ItemId item, int count, SimRandom& rng, float min = ScatterMin, float max = ScatterMax);
    /// In a fan before something that faces `yaw`.
    void Spill(const Vec3& center, float yaw, std::span<const ItemStack> loot, SimRandom& rng);

private:
    void RotOldest();
    void NextId() { _nextId = _nextId >= MaxId ? 1 : _nextId + 1; }

    std::vector<GroundItem> _items;
    int _nextId = 1;
};

}
