#pragma once

#include "games/survival/hud/SurvivalWords.h"
#include "games/survival/session/SurvivorAgent.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Games::Survival
{

/// What the player carries, at the lower edge: a press uses it, a long press drops it.
class BagRow
{
public:
    static constexpr double DropPress = 0.5;    ///< Seconds.
    static constexpr int MostShown = 10;        ///< Stacks of the sack.

    BagRow(Element& parent, const SurvivalWords& say);

    void Refresh(const SurvivorAgent* me);

    static bool IsUsable(ItemId item);

private:
    std::shared_ptr<Element> MakeSlot(const InventorySlotNet& slot, bool isBelt);
    void Released(ItemId item);

    const SurvivalWords& _say;
    Element& _row;
    std::vector<InventorySlotNet> _shown;
    int _size = -1;
    ItemId _pressed = ItemId::None;
    double _pressedAt = 0;
};

}
