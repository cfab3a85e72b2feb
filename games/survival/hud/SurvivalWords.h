#pragma once

#include "games/survival/controls/Surroundings.h"
#include "games/survival/hud/EnumNames.h"
#include "games/survival/logic/items/Peddler.h"
#include "platform/ui/session/HudWords.h"

namespace Zuvo::Games::Survival
{

using Platform::Logic::TextKey;

class SurvivalWords : public Platform::HudWords
{
public:
    using HudWords::HudWords;

    std::string Item(ItemId item) const;
    /// "3 Wood".
    std::string Counted(int count, ItemId item) const;
    std::string Cost(const ItemCost& cost) const;
    std::string Offer(const TradeOffer& offer) const;
    std::string Scout(int index) const;
    /// Whoever has left is someone.
    std::string NameOf(const SurvivalRunner& session, int survivorId) const;
    /// What there is to do with it, for a player of that class, and how to begin.
    std::string Prompt(const Interaction& thing, ClassKit kit) const;
    /// Without how to begin.
    std::string Deed(const Interaction& thing, ClassKit kit) const;
    std::string Pelts(const MissionNetState& mission) const;
};

}
