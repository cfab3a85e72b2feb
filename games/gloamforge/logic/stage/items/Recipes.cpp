/*
 * Checks everything before it touches the inventory, so a refused craft leaves the counts as they
 * were.
 */
#include "games/gloamforge/logic/stage/items/Recipes.h"

namespace Zuvo::Games::Gloamforge::Logic::Recipes
{

bool Craft(Inventory& items, Recipe r)
{
    if (StationOf(r) == Station::Furnace || !CanCraft(items, r))
        return false;
    for (const ItemCount& cost : Cost(r))
        items.Take(cost.Item, cost.Count);
    items.Add(Result(r));
    return true;
}

}
