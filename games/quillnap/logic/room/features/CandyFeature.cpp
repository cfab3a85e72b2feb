/*
 * Credits candy to players and sells train tickets and pumpkin eggs for it. Both purchases check
 * in the same order: the right stall, a loaded farm, the price, and then room for the goods. `Has`
 * only compares the price and announces a shortage; each purchase deducts the candy itself, after
 * the goods are secured, so a refusal costs nothing.
 */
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

void CandyFeature::Give(SimPlayer& p, int amount, CandySource source, int biome)
{
    // A zero or negative amount is dropped without an event, so candy cannot be taken away through
    // here.
    if (amount <= 0)
        return;
    Room.Totals.CandyGiven += amount;
    FarmRules::Add(p.Farm.Items.Candy, amount);
    p.Dirty = true;
    // `Has` is the total after the gain and `Won` the gain alone; source and biome share one
    // number.
    Room.Emit<SimEventKind::CandyEarned>(p.UserId, {.Has = p.Farm.Items.Candy, .Won = amount, .From = RoomEvent::PackCandy(source, biome)});
}

/// Takes a price in candy, or tells the player what is missing. `item` is what the event calls it.
bool CandyFeature::Has(const SimPlayer& p, int price, int item)
{
    if (p.Farm.Items.Candy >= price)
        return true;
    Room.Emit<SimEventKind::NotEnoughCandy>(p.UserId, {.Ware = item, .Cost = price});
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
    // Success here already adds the ticket, so the price is deducted below. With a full stock the
    // player keeps the candy.
    if (!TakeOne(items.Tickets))
        return Max;
    items.Candy -= TrainRules::TicketPrice;
    p.Dirty = true;
    ++Room.Totals.TicketsSold;
    Room.Emit<SimEventKind::TicketBought>(p.UserId, {.Tickets = items.Tickets, .Cost = TrainRules::TicketPrice, .CandyLeft = items.Candy});
    return Ok;
}

ActionResult CandyFeature::BuyEgg(SimPlayer& p)
{
    FarmItems& items = p.Farm.Items;
    if (!DimensionLayout::AtStall(p.Position, StallKind::GiantPumpkin, ReachSlack))
        return NotHere;
    if (p.Loading)
        return FarmLoading;
    // The 1 names the egg in the shortage event, as 0 names the ticket.
    if (!Has(p, GiantPumpkin::Price, 1))
        return NoCandy;
    // The slot is looked up before the roll, so a refusal draws nothing from `_rng`.
    const int slot = Room.Incubators.FreeSlot(p);
    if (slot < 0)
        return NoIncubator;
    const Species& species = EggRolls::PumpkinEgg(_rng);
    Room.Incubators.Make(p, slot, species, EggKind::Pumpkin, IncubatorFeature::FarthestBiome(p.Farm));
    items.Candy -= GiantPumpkin::Price;
    ++Room.Totals.PumpkinEggs;
    Room.Emit<SimEventKind::PumpkinEggBought>(p.UserId, {.Egg = species.Index, .At = {p.Plot, slot}, .CandyLeft = items.Candy});
    return Ok;
}

}
