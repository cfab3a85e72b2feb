// Candy, the dimension's money: pumpkins to collect, tickets and eggs to buy. And the five memories of the lost dog.

#include "games/quillnap/logic/economy/EggRolls.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

// Handles the dimension's candy, and the memories that earn the Echo egg. StepPumpkins opens and
// ends collections by the clock; PickUpPumpkins marks what players pass as taken and pays through
// GiveCandy. There is one collection at a time, in Pumpkins, PumpkinsUntil and PoolBotPumpkins,
// which StartPumpkins resets. The two shops check place, loading, price and room, and take candy
// only when nothing can refuse any more. An Echo egg without room stays due, and PlaceDueEggs
// tries again.
void EggSim::GiveCandy(SimPlayer& p, int amount, CandySource source, int species, const Vec3& point, int biome)
{
    if (amount <= 0)
        return;
    Totals.CandyGiven += amount;
    FarmRules::Add(p.Farm.Items.Candy, amount);
    p.Dirty = true;
    // Candy that has nothing to do with an egg comes with species -1, as for pumpkins, and the
    // event then says -1 as well.
    const Species* egg = SpeciesCatalog::At(species);
    Emit(SimEventKind::CandyEarned, {.UserId = p.UserId,
                                     .Species = egg ? egg->Index : -1,
                                     .Biome = biome,
                                     .Level = p.Farm.Items.Candy,
                                     .Item = static_cast<int>(source),
                                     .Amount = static_cast<double>(amount),
                                     .Point = point});
}

void EggSim::StepPumpkins()
{
    const auto endIfOver = [&] {
        if (PumpkinsUntil > 0.0 && Now >= PumpkinsUntil)
            EndPumpkins();
    };
    // Must come before the loop: StartPumpkins clears the old collection silently, and only
    // EndPumpkins tells how many were left.
    endIfOver();
    // Makes up for rounds missed in a long step. If rounds came every 50 seconds and lasted 20,
    // with the next due at 100 and Now at 210, those of 100 and 150 would start and end at once,
    // that of 200 would stay open until 220, and the next would be due at 250.
    for (; Now >= NextPumpkinsAt; NextPumpkinsAt += PumpkinCollection::EverySeconds)
    {
        // Started at its planned time, not at Now, so a late step doesn't push back the end of the
        // round.
        StartPumpkins(NextPumpkinsAt, ++_pumpkinRound);
        endIfOver();
    }
}

void EggSim::StartPumpkins(double at, int number)
{
    // Cleared before the look at the players, so an empty room has no collection. The round number
    // is used up all the same.
    Pumpkins.clear();
    PumpkinsUntil = 0.0;
    PoolBotPumpkins = 0;
    if (Players.empty())
        return;
    Pumpkins = PumpkinCollection::Place(Dimension, _pumpkinRng, DimensionOpenFor());
    PumpkinsUntil = at + PumpkinCollection::LastsSeconds;
    const int placed = static_cast<int>(Pumpkins.size());
    ++Totals.PumpkinCollections;
    Totals.PumpkinsPlaced += placed;
    Emit(SimEventKind::PumpkinsStarted, {.Level = placed, .Item = number, .Amount = PumpkinsUntil});
}

int EggSim::PumpkinsLeft() const { return static_cast<int>(std::ranges::count(Pumpkins, false, &Pumpkin::Taken)); }

int EggSim::PumpkinsOf(std::string_view userId) const
{
    // An empty id would match pumpkins whose TakenBy is still empty.
    return userId.empty() ? 0 : static_cast<int>(std::ranges::count(Pumpkins, userId, &Pumpkin::TakenBy));
}

void EggSim::EndPumpkins()
{
    // Told before clearing, because the number left is counted from the list.
    Emit(SimEventKind::PumpkinsEnded, {.Level = PumpkinsLeft()});
    Pumpkins.clear();
    PumpkinsUntil = 0.0;
}

void EggSim::PickUpPumpkins()
{
    if (Pumpkins.empty() || !PumpkinsOn())
        return;
    // When two players pass the same pumpkin in one step, the one earlier in the list gets it.
    for (SimPlayer& p : Players)
    {
        if (p.Loading || !RoamsDimension(p))
            continue;
        const Vec3 from = SweptFrom(p, FastSweepMax);
        for (Pumpkin& pumpkin : Pumpkins)
        {
            if (pumpkin.Taken || SegmentDistance(from, p.Position, pumpkin.Position) > PumpkinCollection::PickupReach)
                continue;
            // One budget for the whole collection, shared by all bots. The break ends the search
            // of this player only; the others go on.
            if (GivesWay(p) && PoolBotPumpkins >= PumpkinCollection::PoolBotBudget)
                break;
            pumpkin.Taken = true;
            // Set before the event below, whose Item counts this pumpkin too.
            pumpkin.TakenBy = p.UserId;
            PoolBotPumpkins += p.IsBot;
            ++Totals.PumpkinsTaken;
            GiveCandy(p, PumpkinCollection::Candy, CandySource::Pumpkin, -1, pumpkin.Position, pumpkin.Biome);
            Emit(SimEventKind::PumpkinTaken, {.UserId = p.UserId,
                                              .Biome = pumpkin.Biome,
                                              .Level = pumpkin.Index,
                                              .Item = PumpkinsOf(p.UserId),
                                              .Amount = static_cast<double>(p.Farm.Items.Candy),
                                              .Point = pumpkin.Position});
        }
    }
}

void EggSim::PickUpMemories()
{
    for (SimPlayer& p : Players)
    {
        // One bit for each memory, and EggBit once the egg is given. As a reference it changes the
        // farm directly.
        int& echo = p.Farm.Echo;
        if (p.Away || p.Loading || p.OnTrain() || p.Held(Now) || GivesWay(p) ||
            EchoRules::Count(echo) == EchoRules::MemoryCount)
            continue;
        const Vec3 from = SweptFrom(p, FastSweepMax);
        for (int memory = 0; memory < EchoRules::MemoryCount; ++memory)
        {
            const Vec3& spot = Dimension.MemorySpots[memory];
            if (EchoRules::Has(echo, memory) || Spaces::Of(spot) != p.Space() ||
                SegmentDistance(from, p.Position, spot) > EchoRules::PickupReach)
                continue;
            // With memories 0 and 2 found, echo is 5; finding memory 1 makes it 5 | 2 = 7.
            echo |= 1 << memory;
            p.Dirty = true;
            ++Totals.MemoriesFound;
            Emit(SimEventKind::MemoryFound, {.UserId = p.UserId,
                                             .Plot = p.Plot,
                                             .Level = memory,
                                             .Item = EchoRules::Count(echo),
                                             .Amount = static_cast<double>(echo),
                                             .Point = spot});
        }
        // Gives the egg in the same step as the last memory. From the next step on this player is
        // skipped above, so a later try comes from PlaceDueEggs.
        GiveEchoEgg(p);
    }
}

/// Once for each farm that has all memories. Without any room it stays due.
void EggSim::GiveEchoEgg(SimPlayer& p)
{
    if (p.Loading || !EchoRules::EggDue(p.Farm.Echo))
        return;
    const Species& species = SpeciesCatalog::Echo;
    const std::optional<int> slot = GiveSpecies(p, species);
    if (!slot)
        return;
    // Set only when GiveSpecies has found a place; set any earlier, a farm without room would lose
    // its egg.
    p.Farm.Echo |= EchoRules::EggBit;
    ++Totals.EchoEggs;
    // A slot below zero means that the egg is owed, and Level then tells how many are.
    Emit(SimEventKind::EchoEgg, {.UserId = p.UserId,
                                 .Species = species.Index,
                                 .Rarity = species.Rarity,
                                 .Plot = p.Plot,
                                 .Slot = *slot,
                                 .Level = *slot >= 0 ? 0 : p.Farm.OwedCount(),
                                 .Point = DimensionLayout::EchoSpot});
}

/// Takes a price in candy, or tells the player what is missing. `item` is what the event calls it.
bool EggSim::HasCandy(const SimPlayer& p, int price, int item)
{
    // Only compares. The callers take the candy themselves, after their last check.
    if (p.Farm.Items.Candy >= price)
        return true;
    Emit(SimEventKind::NotEnoughCandy, {.UserId = p.UserId, .Item = item, .Amount = static_cast<double>(price)});
    return false;
}

ActionResult EggSim::BuyTicket(SimPlayer& p)
{
    FarmItems& items = p.Farm.Items;
    if (!DimensionLayout::AtStall(p.Position, StallKind::TicketBooth, ReachSlack))
        return NotHere;
    if (p.Loading)
        return FarmLoading;
    if (!HasCandy(p, TrainRules::TicketPrice, 0))
        return NoCandy;
    // Changes the number of tickets itself, so it has to stay behind the price check. When it
    // refuses, no candy has been taken yet.
    if (!TakeOne(items.Tickets))
        return Max;
    items.Candy -= TrainRules::TicketPrice;
    p.Dirty = true;
    ++Totals.TicketsSold;
    Emit(SimEventKind::TicketBought, {.UserId = p.UserId,
                                      .Level = items.Tickets,
                                      .Item = items.Candy,
                                      .Amount = static_cast<double>(TrainRules::TicketPrice)});
    return Ok;
}

ActionResult EggSim::PumpkinBuy(SimPlayer& p)
{
    FarmItems& items = p.Farm.Items;
    if (!DimensionLayout::AtStall(p.Position, StallKind::GiantPumpkin, ReachSlack))
        return NotHere;
    if (p.Loading)
        return FarmLoading;
    if (!HasCandy(p, GiantPumpkin::Price, 1))
        return NoCandy;
    // Looked up before the roll, so a refused purchase draws nothing from _giantRng and the next
    // egg stays the same.
    const int slot = FreeSlot(p);
    if (slot < 0)
        return NoIncubator;
    const Species& species = EggRolls::PumpkinEgg(_giantRng);
    MakeEgg(p, slot, species, EggKind::Pumpkin, FarthestBiome(p.Farm));
    items.Candy -= GiantPumpkin::Price;
    ++Totals.PumpkinEggs;
    Emit(SimEventKind::PumpkinEggBought, {.UserId = p.UserId,
                                          .Species = species.Index,
                                          .Rarity = species.Rarity,
                                          .Plot = p.Plot,
                                          .Slot = slot,
                                          .Amount = static_cast<double>(items.Candy),
                                          .Point = GiantPumpkin::Position()});
    return Ok;
}

// Adds a collection beside the timetable: NextPumpkinsAt and the round counter stay as they are,
// and the event carries the number -1. Refused while a collection is on.
bool EggSim::DebugPumpkinsNow()
{
    if (!Started || PumpkinsOn() || Players.empty())
        return false;
    StartPumpkins(Now, -1);
    return PumpkinsOn();
}

}
