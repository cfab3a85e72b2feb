/*
 * Works out what a survivor pays for an offer. The offer's cost is copied and the discount comes
 * off the copy, so the table of offers stays as it is.
 */
#include "games/survival/logic/items/Peddler.h"

#include "games/survival/logic/items/ItemRules.h"
#include "games/survival/logic/survivors/ClassPerks.h"

namespace Zuvo::Games::Survival::Logic
{

ItemCost Peddler::CostFor(const TradeOffer& offer, ClassKit kit)
{
    ItemCost cost = offer.Cost;
    int discount = ClassPerks::PeddlerDiscount(kit);
    // Each pelt stack gives up at most one and keeps its last: with a discount of 1, two wolf and
    // two bunny pelts become one and two.
    for (ItemStack& stack : cost)
        if (discount > 0 && ItemRules::IsPelt(stack.Item) && stack.Count > 1)
        {
            --stack.Count;
            --discount;
        }
    return cost;
}

}
