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
    static constexpr int NumberKeys = 10;       ///< On a keyboard: 1 to 9, then 0.
    static constexpr int MostShown = 10;        ///< Stacks of the sack.

    BagRow(Element& parent, const SurvivalWords& say);

    void Refresh(const SurvivorAgent* me);
    /// Uses what lies behind the number keys, as a click on it does.
    void ReadKeys(const Platform::ZuvoInput& input);

    /// What the row shows: the belt, then the sack's first stacks.
    static std::vector<InventorySlotNet> Slots(const SurvivorAgent& me);

    static bool IsUsable(ItemId item);

private:
    std::shared_ptr<Element> MakeSlot(const InventorySlotNet& slot, size_t place);
    void Released(ItemId item);
    void Use(ItemId item) const;
    std::string PurposeOf(ItemId item) const;

    const SurvivalWords& _say;
    Element& _row;
    std::vector<InventorySlotNet> _shown;
    int _size = -1;
    ItemId _pressed = ItemId::None;
    double _pressedAt = 0;
};

}
