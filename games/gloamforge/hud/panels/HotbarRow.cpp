/*
 * Shows the hotbar's slots and the name of what is in hand, and reports presses by slot number.
 * The constructor builds every slot up front, hidden; Refresh then compares the hotbar with what
 * each slot last showed and touches just the differences, which keeps a call on each frame cheap.
 * Choosing goes out through the callback, and the highlight follows when the hotbar itself reports
 * the new slot.
 */
#include "games/gloamforge/hud/panels/HotbarRow.h"

#include "platform/ui/TouchControls.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

HotbarRow::HotbarRow(Element& bottom, ItemPictures& pictures, bool touch, std::function<void(int)> choose) : _pictures(pictures)
{
    _name = bottom.Add(Ui::Label("", "hud-col__pin"));
    _name->SetPickable(false);
    Element& row = bottom.Add(Ui::Column("row"));    // the first slot is the left one in every language, as the keys are
    _row = row;
    row.SetPickable(false);
    row.Style().JustifyContent(Justify::Center).MaxWidth(Percent(100));
    for (int i = 0; i < Logic::Hotbar::MaxSlots; ++i)
    {
        Slot& slot = _slots[static_cast<size_t>(i)];
        Element& box = row.Add(Ui::Column("slot", TouchControls::ControlClass));
        slot.Box = box;
        box.Style().MinWidth(50).FlexShrink(1);
        // Slots are numbered from 0 here, while the key label below shows i + 1.
        box.On(UiEventKind::PointerDown, [choose, i](UiEvent&) { choose(i); });
        slot.Picture = box.Add(Ui::Column());
        slot.Picture->SetPickable(false);
        slot.Picture->Style().Width(44).Height(44);
        slot.Count = box.Add(Ui::Label("", "slot__count"));
        slot.Count->SetPickable(false);
        if (!touch)
        {
            Label& key = box.Add(Ui::Label(std::to_string(i + 1), "small", "muted"));
            key.SetPickable(false);
            key.Style().Position(Placement::Absolute).Left(5).Top(0).Margin(0).FontSize(14);
        }
        // Matches the slots' starting Item::None. Refresh toggles a box only when its item
        // changes, so a slot that stays empty would otherwise remain visible.
        Ui::Toggle(box, false);
    }
}

void HotbarRow::Refresh(const CraftMoment& m)
{
    if (!m.Hands)
        return;
    const HotbarChoice& hotbar = m.Hands->Hotbar();
    for (size_t i = 0; i < _slots.size(); ++i)
    {
        Slot& slot = _slots[i];
        const Item item = hotbar.VisibleAt(static_cast<int>(i));
        if (std::exchange(slot.Item, item) != item)
        {
            // Forces the count to be written again, even if the new item has the same count as the
            // old one.
            slot.Shown = -1;
            Ui::Toggle(*slot.Box, item != Item::None);
            if (item != Item::None)
            {
                slot.Picture->SetImage(_pictures.Of(item));
                slot.Box->Tooltip = m.Say.NameOf(item);
            }
            // The name has to be renewed even when the chosen slot's number hasn't changed, for
            // its item may have.
            _chosen.reset();
        }
        if (const int count = m.Pack.Count(item); item != Item::None && std::exchange(slot.Shown, count) != count)
            slot.Count->SetText(m.Say.N(count));
    }
    if (_chosen == hotbar.Slot())
        return;
    _chosen = hotbar.Slot();
    for (size_t i = 0; i < _slots.size(); ++i)
        _slots[i].Box->ToggleClass("slot--belt", static_cast<int>(i) == *_chosen);
    const Item inHand = hotbar.InHand();
    Ui::SetLine(*_name, inHand == Item::None ? "" : m.Say.NameOf(inHand));
}

}
