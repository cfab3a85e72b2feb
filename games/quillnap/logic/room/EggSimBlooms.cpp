// The great bloom's crystals, and the butterflies: caught with the forest's net, traded at its shrine for essences that
// enchant a pet.

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/EggClock.h"
#include "games/quillnap/logic/events/ForestQuests.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

/// Blooms begin at their own time, however late the step, and so end at it.
void EggSim::StepBloom()
{
    const auto endIfOver = [&] {
        if (BloomUntil > 0.0 && Now >= BloomUntil)
            EndBloom();
    };
    endIfOver();
    for (; Now >= NextBloomAt; NextBloomAt += GreatBloom::EverySeconds)
    {
        StartBloom(NextBloomAt);
        endIfOver();
    }
}

void EggSim::StartBloom(double at)
{
    Crystals.clear();
    BloomUntil = 0.0;
    if (Players.empty())
        return;
    Crystals = GreatBloom::Place(Layout, _bloomRng, BestOpen());
    BloomUntil = at + GreatBloom::LastsSeconds;
    const int placed = static_cast<int>(Crystals.size());
    ++Totals.Blooms;
    Totals.CrystalsPlaced += placed;
    Emit(SimEventKind::BloomStarted, {.Level = placed, .Amount = BloomUntil});
}

int EggSim::CrystalsLeft() const { return static_cast<int>(std::ranges::count(Crystals, false, &Crystal::Taken)); }

void EggSim::EndBloom()
{
    Emit(SimEventKind::BloomEnded, {.Level = CrystalsLeft()});
    Crystals.clear();
    BloomUntil = 0.0;
}

void EggSim::PickUpCrystals()
{
    if (Crystals.empty() || !BloomOn())
        return;
    for (SimPlayer& p : Players)
    {
        if (p.Away || p.Loading)
            continue;
        const Vec3 from = SweptFrom(p, SweepFor(p, CrystalSweepMax));
        for (Crystal& crystal : Crystals)
        {
            if (crystal.Taken || SegmentDistance(from, p.Position, crystal.Position) > GreatBloom::PickupReach)
                continue;
            crystal.Taken = true;
            FarmRules::Add(p.Farm.Items.Crystals, 1);
            p.Dirty = true;
            ++Totals.CrystalsTaken;
            Emit(SimEventKind::CrystalTaken, {.UserId = p.UserId,
                                              .Biome = crystal.Biome,
                                              .Level = crystal.Index,
                                              .Amount = static_cast<double>(p.Farm.Items.Crystals)});
        }
    }
}

void EggSim::StepButterflies()
{
    const auto endIfOver = [&] {
        if (ButterfliesUntil > 0.0 && Now >= ButterfliesUntil)
            EndButterflies();
    };
    endIfOver();
    for (; Now >= NextButterfliesAt; NextButterfliesAt += ButterflyBloom::EverySeconds)
    {
        // Fifteen seconds before a morning: which one.
        const double morning = NextButterfliesAt - RoomStart + EggClock::DawnSeconds;
        StartButterflies(NextButterfliesAt, RoundToInt(morning / EggClock::CycleSeconds));
        endIfOver();
    }
}

void EggSim::StartButterflies(double at, int dawn)
{
    Butterflies.clear();
    ButterfliesUntil = 0.0;
    PoolBotButterflies = 0;
    if (Players.empty())
        return;
    Butterflies = ButterflyBloom::Place(Layout, _butterflyRng, BestOpen());
    ButterfliesFrom = at;
    ButterfliesUntil = at + ButterflyBloom::LastsSeconds;
    const int placed = static_cast<int>(Butterflies.size());
    ++Totals.ButterflyBlooms;
    Totals.ButterfliesPlaced += placed;
    Emit(SimEventKind::ButterfliesStarted, {.Level = placed, .Item = dawn, .Amount = ButterfliesUntil});
}

int EggSim::ButterfliesLeft() const { return static_cast<int>(std::ranges::count(Butterflies, false, &Butterfly::Caught)); }

void EggSim::EndButterflies()
{
    Emit(SimEventKind::ButterfliesEnded, {.Level = ButterfliesLeft()});
    Butterflies.clear();
    ButterfliesUntil = 0.0;
}

/// The one that the player aimed at, else the nearest.
Butterfly* EggSim::ButterflyFor(const SimPlayer& p, int hint)
{
    Butterfly* nearest = nullptr;
    const auto distance = [&](const Butterfly& b) { return Flat::DistanceXZ(p.Position, ButterflyAt(b)); };
    for (Butterfly& b : Butterflies)
    {
        if (b.Caught || distance(b) > ButterflyBloom::CatchReach + ReachSlack)
            continue;
        if (b.Index == hint)
            return &b;
        if (!nearest || distance(b) < distance(*nearest))
            nearest = &b;
    }
    return nearest;
}

ActionResult EggSim::CatchButterfly(SimPlayer& p, int hint)
{
    if (!ButterfliesOn())
        return NoBloom;
    if (p.Loading)
        return FarmLoading;
    if (!p.Farm.Net)
        return NoNet;
    if (p.Carrying())
        return HandsFull;
    if (p.Stunned(Now))
        return Stunned;
    if (GivesWay(p) && PoolBotButterflies >= ButterflyBloom::PoolBotBudget)
        return LeftForPeople;
    Butterfly* butterfly = ButterflyFor(p, hint);
    if (!butterfly)
        return TooFar;
    butterfly->Caught = true;
    butterfly->CaughtBy = p.UserId;
    FarmRules::Add(p.Farm.Items.Butterflies, 1);
    p.Dirty = true;
    PoolBotButterflies += p.IsBot;
    ++Totals.ButterfliesCaught;
    Emit(SimEventKind::ButterflyCaught, {.UserId = p.UserId,
                                         .Biome = butterfly->Biome,
                                         .Level = butterfly->Index,
                                         .Amount = static_cast<double>(p.Farm.Items.Butterflies),
                                         .Point = ButterflyAt(*butterfly)});
    return Ok;
}

ActionResult EggSim::ShrineTrade(SimPlayer& p)
{
    FarmItems& items = p.Farm.Items;
    if (!InReach(p.Position, ValleyLayout::EnchantShrineSpot, EnchantRules::ShrineReach))
        return TooFar;
    if (p.Loading)
        return FarmLoading;
    if (!EnchantRules::ShrineOpen(p.Farm))
        return ShrineShut;
    if (items.Butterflies < EnchantRules::ButterfliesPerEssence)
        return NoButterflies;
    if (!TakeOne(items.Essences))
        return Max;
    items.Butterflies -= EnchantRules::ButterfliesPerEssence;
    p.Dirty = true;
    ++Totals.EssencesMade;
    Emit(SimEventKind::EssenceMade, {.UserId = p.UserId,
                                     .Plot = p.Plot,
                                     .Biome = ValleyLayout::ForestBiome,
                                     .Level = items.Essences,
                                     .Amount = static_cast<double>(items.Butterflies),
                                     .Point = ValleyLayout::EnchantShrineSpot});
    return Ok;
}

ActionResult EggSim::UseEssence(SimPlayer& p, int petId)
{
    if (!AtHome(p))
        return NotHere;
    if (p.Loading)
        return FarmLoading;
    if (p.Farm.Items.Essences < 1)
        return NoEssence;
    PetRecord* pet = p.Farm.Pet(petId);
    if (!pet)
        return Unknown;
    if (!EnchantRules::Changes(*pet))
        return AlreadyEnchanted;
    const int former = std::exchange(pet->M, static_cast<int>(EnchantRules::Enchanted));
    --p.Farm.Items.Essences;
    p.Recount();
    p.Dirty = true;
    ++Totals.PetsEnchanted;
    const Species* species = pet->Species();
    Emit(SimEventKind::PetEnchanted, {.UserId = p.UserId,
                                      .Species = species ? species->Index : -1,
                                      .Rarity = species ? species->Rarity : Rarity::Common,
                                      .Plot = p.Plot,
                                      .PetId = petId,
                                      .Mutation = EnchantRules::Enchanted,
                                      .Level = p.Farm.Items.Essences,
                                      .Item = former});
    return Ok;
}

bool EggSim::DebugButterfliesNow()
{
    if (!Started || ButterfliesOn() || Players.empty())
        return false;
    StartButterflies(Now, -1);
    return ButterfliesOn();
}

}
