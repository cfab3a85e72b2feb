#include "games/survival/hud/BagRow.h"

#include "engine/world/World.h"
#include "games/survival/hud/ItemPictures.h"
#include "games/survival/hud/Warnings.h"
#include "games/survival/hud/controls/Bag.h"
#include "games/survival/logic/items/Ranged.h"

namespace Zuvo::Games::Survival
{

BagRow::BagRow(Element& parent, const SurvivalWords& say) : _say(say), _row(parent.Add(Ui::Row("wrap")))
{
    _row.SetPickable(false);
    _row.Style().JustifyContent(Justify::Center);
}

void BagRow::Refresh(const SurvivorAgent* me)
{
    Ui::Toggle(_row, me != nullptr);
    if (!me || (_size == me->SackSize && std::ranges::equal(_shown, me->Inventory)))
        return;
    _size = me->SackSize;
    _shown.assign(me->Inventory.begin(), me->Inventory.end());
    _row.Clear();
    int stacks = 0;
    for (size_t i = 0; i < _shown.size(); ++i)
    {
        const bool isBelt = i < Logic::Inventory::BeltSlots, isEmpty = _shown[i].Count == 0 || _shown[i].Item == ItemId::None;
        if (isBelt || (!isEmpty && ++stacks <= MostShown))
            _row.Add(MakeSlot(isEmpty ? InventorySlotNet() : _shown[i], isBelt));
    }
    const int used = Bag(*me).Used();
    Label& usage = _row.Add(Ui::Label(_say.T("survival.bag.usage", {_say.N(used), _say.N(_size)}), "badge", used >= _size ? "badge--danger" : ""));
    usage.SetPickable(false);
}

std::shared_ptr<Element> BagRow::MakeSlot(const InventorySlotNet& slot, bool isBelt)
{
    auto made = Ui::Column("slot", "slot--small", isBelt ? "slot--belt" : "slot--sack", slot.Count == 0 ? "slot--empty" : "");
    if (slot.Count == 0)
        return made;
    made->Tooltip = _say.Item(slot.Item);
    made->Add(ItemPictures::Make(slot.Item));
    if (slot.Count > 1)
        made->Add(Ui::Label(_say.N(slot.Count), "slot__count")).SetPickable(false);
    made->On(UiEventKind::PointerDown, [this, item = slot.Item](UiEvent&)
    {
        _pressed = item;
        _pressedAt = Clock::Real();
    });
    made->On(UiEventKind::PointerUp, [this, item = slot.Item](UiEvent&) { Released(item); });
    made->On(UiEventKind::PointerLeave, [this](UiEvent&) { _pressed = ItemId::None; });
    return made;
}

bool BagRow::IsUsable(ItemId item)
{
    return ItemRules::IsFood(item) || item == ItemId::Bandage || item == ItemId::Lantern || item == ItemId::Trap || item == ItemId::Medkit ||
           Ranged::IsWeapon(item) || item == ItemId::Arrows;
}

void BagRow::Released(ItemId item)
{
    SurvivorAgent* me = SurvivorAgent::Local();
    if (std::exchange(_pressed, ItemId::None) != item || !me)
        return;
    if (ItemRules::IsRadioPart(item))
        Tell(_say.T("survival.bag.part_stays"));
    else if (Clock::Real() - _pressedAt >= DropPress)
        me->DropItemRpc(item);
    else if (IsUsable(item))
        me->UseItemRpc(item);
    else
        Tell(_say.T("survival.bag.hold_to_drop"));
}

}
