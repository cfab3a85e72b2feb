/*
 * Spends samples, eggs and boosters at the laboratory, the experiment shop and at home. Offer
 * trades three eggs for one new lab egg, Buy pays samples for items or eggs, and UseBooster turns
 * a held booster into running time. Each makes its checks before it takes anything, so a refusal
 * costs the player nothing. Eggs are created through Room.Incubators, which keeps the pity counter
 * and the egg records. The hour of the last Experiment001 sale is held here, so its stock is
 * shared by the whole room.
 */
#include "games/quillnap/logic/room/features/LabFeature.h"

#include "games/quillnap/logic/economy/EggRolls.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

ActionResult LabFeature::Offer(SimPlayer& p, int slotA, int slotB, int slotC)
{
    const int slots[] = {slotA, slotB, slotC};
    if (!ValleyLayout::AtStall(p.Position, StallKind::Laboratory, ReachSlack))
        return NotHere;
    if (p.Loading)
        return FarmLoading;
    // Without this, one egg could be named three times and count as three.
    if (slotA == slotB || slotA == slotC || slotB == slotC)
        return SameEgg;
    // All three slots are checked before the first egg is removed, so a bad third slot cannot cost
    // the other two.
    for (const int slot : slots)
    {
        if (slot < 0 || slot >= PlotSpec::IncubatorSpots)
            return Unknown;
        if (!p.Farm.EggIn(slot) || Room.Plots[p.Plot].Taken[slot])
            return Empty;
    }

    // Starts with the first egg and is narrowed by Poorer over all three. Each biome has to be
    // read before its egg is erased.
    int biome = p.Farm.EggIn(slotA)->B;
    for (const int slot : slots)
    {
        biome = FarmFeature::Poorer(biome, p.Farm.EggIn(slot)->B);
        std::erase_if(p.Farm.Eggs, [&](const EggRecord& egg) { return egg.Slot == slot; });
    }
    // Looked up after the eggs are gone, so their slots can be used. The lowest free slot wins,
    // which need not be one of the three.
    const int slot = Room.Incubators.FreeSlot(p);
    const IncubatorFeature::LabEgg egg = Room.Incubators.MakeLabEgg(p, slot, biome);
    ++Room.Totals.LabOffers;
    Room.Emit<SimEventKind::LabOffered>(p.UserId, {.Egg = {egg.Species.Index, 0, egg.ByPity}, .At = {p.Plot, slot}, .Pity = p.Farm.LabPity});
    if (egg.Topped)
        Room.Incubators.TellPityTop(p);
    return Ok;
}

ActionResult LabFeature::Buy(SimPlayer& p, ExperimentItem item)
{
    FarmItems& items = p.Farm.Items;
    const double price = ExperimentShop::Price(item);
    // An item without a finite price is not for sale. This comes before the item is used as an
    // index below.
    if (!std::isfinite(price))
        return Unknown;
    if (!ValleyLayout::AtStall(p.Position, StallKind::ExperimentShop, ReachSlack))
        return NotHere;
    if (p.Loading)
        return FarmLoading;
    if (items.Samples < price)
    {
        Room.Emit<SimEventKind::NotEnoughSamples>(p.UserId, {.Ware = item, .Cost = price});
        return NoSamples;
    }

    int egg = -1;
    if (item <= ExperimentItem::ScrambledSerum)
    {
        // The order must match the first values of ExperimentItem, up to ScrambledSerum, because
        // the item itself is the index.
        constexpr int FarmItems::*Counters[] = {&FarmItems::SpeedBoosts, &FarmItems::LuckBoosts, &FarmItems::Serums};
        if (!TakeOne(items.*Counters[static_cast<int>(item)]))
            return Max;
    }
    else
    {
        const bool single = item == ExperimentItem::Experiment001;
        if (single && !Experiment001InStock())
            return SoldOut;
        if (single && Room.GivesWay(p))
            return NotAllowed;
        const int slot = Room.Incubators.FreeSlot(p);
        if (slot < 0)
            return NoIncubator;
        // The extinct species is drawn only after a slot is found, so a refused purchase does not
        // move the random stream.
        const Species& species = item == ExperimentItem::Experiment013 ? SpeciesCatalog::Chompy
                                 : single                              ? SpeciesCatalog::Prototype
                                                                       : EggRolls::ExtinctEgg(_rng);
        const EggKind kind = item == ExperimentItem::ExtinctionEgg ? EggKind::Extinct : EggKind::Experiment;
        Room.Incubators.Make(p, slot, species, kind, IncubatorFeature::FarthestBiome(p.Farm));
        egg = species.Index;
        if (single)
            _soldHour = ExperimentShop::StockHour(Room.UtcNow);
    }
    // Paid last, after every check that can refuse the purchase.
    items.Samples -= static_cast<int>(price);
    p.Dirty = true;
    ++Room.Totals.ExperimentBuys;
    Room.Emit<SimEventKind::ExperimentBought>(p.UserId, {.Egg = egg, .Ware = item, .SamplesLeft = items.Samples});
    if (item == ExperimentItem::Experiment001)
        Room.Emit<SimEventKind::StockSoldOut>(p.UserId, {.Ware = item, .UntilRestock = ExperimentShop::UntilRestock(Room.UtcNow)});
    return Ok;
}

ActionResult LabFeature::UseBooster(SimPlayer& p, BoosterKind kind)
{
    if (static_cast<int>(kind) >= Boosters::KindCount)
        return Unknown;
    if (!p.AtHome())
        return NotHere;
    if (p.Loading)
        return FarmLoading;
    const bool speed = kind == BoosterKind::Speed;
    int& held = speed ? p.Farm.Items.SpeedBoosts : p.Farm.Items.LuckBoosts;
    double& left = speed ? p.SpeedBoostLeft : p.LuckBoostLeft;
    if (held < 1)
        return NoItem;
    --held;
    // Time adds up: with 40 left, the new value is 40 more than Boosters::Seconds. A value below
    // zero counts as zero and takes nothing from the new booster.
    left = std::max(0.0, left) + Boosters::Seconds;
    ++Room.Totals.BoostersUsed;
    p.Dirty = true;
    Room.Emit<SimEventKind::BoosterOn>(p.UserId, {.Kind = kind, .Left = left, .Boosters = held});
    return Ok;
}

// The hour starts at the lowest possible value, so the item is in stock until the first sale.
bool LabFeature::Experiment001InStock() const { return ExperimentShop::StockHour(Room.UtcNow) != _soldHour; }

}
