#pragma once

#include "games/survival/controls/Surroundings.h"
#include "games/survival/hud/EnumNames.h"
#include "games/survival/logic/items/Peddler.h"
#include "platform/core/Loc.h"

namespace Zuvo::Games::Survival
{

using Platform::Logic::TextKey;

/// How the HUD speaks: the player's language, in shorter texts on phones.
class SurvivalWords
{
public:
    SurvivalWords(const Platform::Loc& loc, bool touch) : L(loc), Touch(touch) {}

    const Platform::Loc& L;
    const bool Touch;

    std::string T(std::string_view key) const { return L.T(key); }
    std::string T(std::string_view key, std::initializer_list<FormatValue> values) const { return L.T(key, values); }
    std::string N(int64_t number) const { return L.Number(number); }
    /// On phones the key of the short text where there is one, unless the full one is wanted.
    std::string Brief(std::string_view key, bool full = false) const;
    /// Two parts of one line; either may be empty.
    std::string Join(std::string first, std::string_view second) const;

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
