/*
 * Keeps the chosen item apart from the slot it sits in: `Refresh` looks its slot up anew, and
 * `Step` goes through `Select`, which sets both.
 */
#include "games/gloamforge/controls/HotbarChoice.h"

#include <algorithm>

namespace Zuvo::Games::Gloamforge
{

void HotbarChoice::Refresh(const PackNet& pack)
{
    _count = Logic::Hotbar::Visible(pack, _visible);
    if (_chosen == Logic::Item::None)
        _chosen = VisibleAt(0);
    const auto end = _visible.begin() + _count, found = std::find(_visible.begin(), end, _chosen);
    _slot = found == end ? -1 : static_cast<int>(found - _visible.begin());
}

void HotbarChoice::Select(int slot)
{
    if (_count == 0)
        return;
    _slot = std::clamp(slot, 0, _count - 1);
    _chosen = VisibleAt(_slot);
}

void HotbarChoice::Step(int step)
{
    if (step == 0 || _count == 0)
        return;
    if (_slot < 0)
        return Select(step > 0 ? 0 : _count - 1);
    // Wraps both ways, as a negative remainder gets the count added: of 5 slots, −1 from slot 0
    // gives −1, then 4.
    Select(((_slot + step) % _count + _count) % _count);
}

}
