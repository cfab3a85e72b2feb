#pragma once

#include <array>

#include "games/gloamforge/hud/CraftMoment.h"
#include "games/gloamforge/hud/panels/ItemPictures.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Games::Gloamforge
{

/// What can be placed, thrown or eaten, at the bottom of the screen, with the name of what is in hand. A press chooses.
class HotbarRow
{
public:
    HotbarRow(Element& bottom, ItemPictures& pictures, bool touch, std::function<void(int)> choose);

    /// Each frame.
    void Refresh(const CraftMoment& m);

private:
    struct Slot
    {
        Ref<Element> Box, Picture;
        Ref<Label> Count;
        Logic::Item Item = Logic::Item::None;
        int Shown = -1;
    };

    ItemPictures& _pictures;
    Ref<Element> _row;
    Ref<Label> _name;
    std::array<Slot, Logic::Hotbar::MaxSlots> _slots;
    std::optional<int> _chosen;
};

}
