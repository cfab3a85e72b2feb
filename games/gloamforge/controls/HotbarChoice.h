#pragma once

#include <array>

#include "games/gloamforge/logic/stage/items/Hotbar.h"
#include "games/gloamforge/session/CraftNet.h"

namespace Zuvo::Games::Gloamforge
{

/// Which item is in hand. The choice follows its item when the bar changes, and is remembered while there is none of it.
class HotbarChoice
{
public:
    void Refresh(const PackNet& pack);
    void Select(int slot);
    void Step(int step);

    int Slot() const { return _slot; }                    ///< −1 when the chosen item isn't there.
    Logic::Item Chosen() const { return _chosen; }
    /// What the hand can use: none while there is none of the chosen item.
    Logic::Item InHand() const { return _slot >= 0 ? _chosen : Logic::Item::None; }
    int VisibleCount() const { return _count; }
    Logic::Item VisibleAt(int slot) const { return slot >= 0 && slot < _count ? _visible[static_cast<size_t>(slot)] : Logic::Item::None; }

private:
    std::array<Logic::Item, Logic::Hotbar::MaxSlots> _visible{};
    int _count = 0;
    int _slot = -1;
    Logic::Item _chosen = Logic::Item::None;
};

}
