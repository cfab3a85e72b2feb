/*
 * Looks up one of the camp's store counts by item, reading the fields that `ShowStore` fills on
 * the server; an item that gets a field there needs a case here.
 */
#include "games/survival/session/SurvivalNetState.h"

namespace Zuvo::Games::Survival
{

int MissionNetState::StockOf(ItemId item) const
{
    switch (item)
    {
    case ItemId::Wood: return Wood;
    case ItemId::Scrap: return Scrap;
    case ItemId::Cloth: return Cloth;
    case ItemId::Food: return Food;
    case ItemId::FuelCan: return FuelCans;
    case ItemId::Coal: return Coal;
    case ItemId::BunnyPelt: return BunnyPelts;
    case ItemId::WolfPelt: return WolfPelts;
    case ItemId::AlphaPelt: return AlphaPelts;
    case ItemId::BearPelt: return BearPelts;
    default: return 0;
    }
}

}
