#pragma once

#include <algorithm>

#include "base/Math.h"
#include "games/survival/logic/items/ItemId.h"
#include "games/survival/logic/sky/DayPhase.h"
#include "games/survival/logic/survivors/Classes.h"

namespace Zuvo::Games::Survival::Logic
{

struct TradeOffer
{
    int Id;
    ItemId Output;
    int Count;
    ItemCost Cost;           ///< out of the camp's store
    bool ToStore = false;    ///< Goods for the camp instead of the buyer.
};

/// Comes by on every second day and takes pelts.
namespace Peddler
{

inline constexpr Vec3 Spot{-4.0f, 0.0f, -15.5f};
inline constexpr Vec3 DropSpot{-1.9f, 0.0f, -14.6f};    ///< where goods lie that the buyer can't carry

inline constexpr auto Offers = [] {
    using enum ItemId;
    return std::to_array<TradeOffer>({
        {1, GoodSack, 1, {{BunnyPelt, 3}}},
        {2, BigSack, 1, {{WolfPelt, 2}, {BunnyPelt, 2}}},
        {3, GoodAxe, 1, {{BunnyPelt, 2}, {WolfPelt, 1}}},
        {4, StrongAxe, 1, {{AlphaPelt, 1}, {WolfPelt, 2}}},
        {5, Lantern, 1, {{BunnyPelt, 2}}},
        {6, Medkit, 1, {{BunnyPelt, 2}}},
        {7, Coal, 6, {{WolfPelt, 1}}, true},
        {8, FuelCan, 2, {{WolfPelt, 1}}, true},
        {9, FurCoat, 1, {{BearPelt, 1}, {WolfPelt, 2}}},
        {10, OldKey, 1, {{WolfPelt, 4}}},
        {11, Bow, 1, {{BunnyPelt, 2}, {WolfPelt, 1}}},
        {12, Arrows, 12, {{BunnyPelt, 1}}},
        {13, OldRod, 1, {{BunnyPelt, 1}}},
        {14, CarrotSeeds, 3, {{BunnyPelt, 1}}},
        {15, PumpkinSeeds, 2, {{WolfPelt, 1}}},
        {16, WateringCan, 1, {{BunnyPelt, 2}}},
    });
}();

constexpr const TradeOffer* Get(int id)
{
    const auto found = std::find_if(Offers.begin(), Offers.end(), [&](const TradeOffer& offer) { return offer.Id == id; });
    return found == Offers.end() ? nullptr : &*found;
}

/// What a survivor of that class pays.
ItemCost CostFor(const TradeOffer& offer, ClassKit kit);

constexpr bool IsHere(const ClockReading& now) { return now.Phase == DayPhase::Day && now.Cycle >= 2 && now.Cycle % 2 == 0; }

}

}
