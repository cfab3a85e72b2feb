#pragma once

#include "games/survival/session/SurvivalRunner.h"
#include "platform/logic/Predictions.h"

namespace Zuvo::Games::Survival
{

class SurvivalClient;

/// What the player has just picked up: it vanishes and sounds at once, and comes back when the server says no.
class PickUps
{
public:
    ~PickUps() { ShowAll(); }

    bool Has(int groundId) const { return _taken.Has(groundId); }
    /// Items on their way into the sack.
    int Coming() const;
    void Add(const GroundNetState& item, const SurvivalClient* views);

    /// The server has answered the oldest. Its id, or none when it was about nothing here.
    std::optional<int> Answer(bool ok);
    /// Each frame: forgets what is gone, and shows again what was never taken.
    void Update(const NetList<GroundNetState>& ground);
    void ShowAll();

    /// What the player has last dropped, to make room for something else.
    ItemId PutDown = ItemId::None;

private:
    struct Taken
    {
        Ref<Object> Shown;
        ItemId Item;
    };
    using Ledger = Platform::Logic::Predictions<Taken>;

    static void Show(const std::vector<Ledger::Entry>& entries);

    Ledger _taken;
};

}
