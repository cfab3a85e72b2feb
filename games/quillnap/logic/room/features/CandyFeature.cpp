#include "games/quillnap/logic/room/features/CandyFeature.h"

#include "games/quillnap/logic/economy/EggRolls.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

void CandyFeature::Give(SimPlayer& p, int amount, CandySource source, int species, const Vec3& point, int biome)
{
    if (amount <= 0)
        return;
    Room.Totals.CandyGiven += amount;
    FarmRules::Add(p.Farm.Items.Candy, amount);
    p.Dirty = true;
    const Species* egg = SpeciesCatalog::At(species);
    Emit(SimEventKind::CandyEarned, {.UserId = p.UserId,
                                     .Species = egg ? egg->Index : -1,
                                     .Biome = biome,
                                     .Level = p.Farm.Items.Candy,
                                     .Item = static_cast<int>(source),
                                     .Amount = static_cast<double>(amount),
                                     .Point = point});
}

/// Takes a price in candy, or tells the player what is missing. `item` is what the event calls it.
bool CandyFeature::Has(const SimPlayer& p, int price, int item)
{
    if (p.Farm.Items.Candy >= price)
        return true;
    Emit(SimEventKind::NotEnoughCandy, {.UserId = p.UserId, .Item = item, .Amount = static_cast<double>(price)});
    return false;
}

ActionResult CandyFeature::BuyTicket(SimPlayer& p)
{
    FarmItems& items = p.Farm.Items;
    if (!DimensionLayout::AtStall(p.Position, StallKind::TicketBooth, ReachSlack))
        return NotHere;
    if (p.Loading)
        return FarmLoading;
    if (!Has(p, TrainRules::TicketPrice, 0))
        return NoCandy;
    if (!TakeOne(items.Tickets))
        return Max;
    items.Candy -= TrainRules::TicketPrice;
    p.Dirty = true;
    ++Room.Totals.TicketsSold;
    Emit(SimEventKind::TicketBought, {.UserId = p.UserId,
                                      .Level = items.Tickets,
                                      .Item = items.Candy,
                                      .Amount = static_cast<double>(TrainRules::TicketPrice)});
    return Ok;
}

ActionResult CandyFeature::BuyEgg(SimPlayer& p)
{
    FarmItems& items = p.Farm.Items;
    if (!DimensionLayout::AtStall(p.Position, StallKind::GiantPumpkin, ReachSlack))
        return NotHere;
    if (p.Loading)
        return FarmLoading;
    if (!Has(p, GiantPumpkin::Price, 1))
        return NoCandy;
    const int slot = Room.Incubators.FreeSlot(p);
    if (slot < 0)
        return NoIncubator;
    const Species& species = EggRolls::PumpkinEgg(_rng);
    Room.Incubators.Make(p, slot, species, EggKind::Pumpkin, IncubatorFeature::FarthestBiome(p.Farm));
    items.Candy -= GiantPumpkin::Price;
    ++Room.Totals.PumpkinEggs;
    Emit(SimEventKind::PumpkinEggBought, {.UserId = p.UserId,
                                          .Species = species.Index,
                                          .Rarity = species.Rarity,
                                          .Plot = p.Plot,
                                          .Slot = slot,
                                          .Amount = static_cast<double>(items.Candy),
                                          .Point = GiantPumpkin::Position()});
    return Ok;
}

}
