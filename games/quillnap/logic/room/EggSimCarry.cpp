// Eggs in players' hands: brought home, snatched on the way, stolen out of farms, and sent back. The rules keep it fair: bots
// never rob people, a farm that can't be saved can't be robbed, and only its owner takes a stolen egg back.

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/ForestQuests.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/map/Plots.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

/// Nobody sprints with an egg.
void EggSim::TakeInHand(SimPlayer& p, CarriedEgg egg)
{
    p.Carry = std::move(egg);
    Totals.BoostsEndedByEgg += EndBoost(p);
}

int EggSim::FreeSlot(const SimPlayer& p) const
{
    const auto& taken = Plots[p.Plot].Taken;
    for (int slot = 0; slot < std::min<int>(p.Farm.Incubators, taken.size()); ++slot)
        if (!taken[slot] && !p.Farm.EggIn(slot))
            return slot;
    return -1;
}

void EggSim::Deposit(SimPlayer& p)
{
    const CarriedEgg egg = *p.Carry;
    SimEvent event{.UserId = p.UserId, .Species = egg.Species, .Rarity = egg.Rarity, .Plot = p.Plot};

    SimPlayer* owner = egg.FromNest() ? nullptr : Find(egg.Owner);
    if (owner == &p)
    {
        p.Carry.reset();
        ReturnToSlot(p, egg);
        event.Slot = egg.FromSlot();
        return Emit(SimEventKind::Deposited, event);
    }
    if (!egg.FromNest() && (!Tradable(owner) || !Tradable(&p)))
        return HomeAgain(p, SimEventKind::FlewHome);

    const int slot = FreeSlot(p);
    const Species* species = SpeciesCatalog::At(egg.Species);
    if (slot < 0 || !species)
    {
        if (!std::exchange(p.FullTold, true))
            Emit(SimEventKind::IncubatorsFull, event);
        return;
    }

    p.Carry.reset();
    event.Slot = slot;
    const double seconds = egg.FromNest() ? Economy::IncubationSeconds(egg.Kind, egg.Rarity, p.Farm.IsSakuraSlot(slot))
                                          : std::max(0.0, static_cast<double>(egg.Remaining));
    p.Farm.Eggs.push_back({.Slot = slot,
                           .S = std::string(species->Id),
                           .B = egg.Biome,
                           .Ready = ReadyAt(seconds),
                           .K = static_cast<int>(egg.Kind),
                           .Inf = egg.Infested,
                           .Lum = egg.Luminous});
    p.Dirty = true;
    if (owner)
    {
        std::erase_if(owner->Farm.Eggs, [&](const EggRecord& record) { return record.Slot == egg.FromSlot(); });
        Plots[owner->Plot].Taken[egg.FromSlot()] = false;
        ++owner->Farm.Stats.Lost;
        owner->Dirty = true;
        ++p.Farm.Stats.Stolen;
        ++Totals.Thefts;
        SimEvent stolen = event;
        stolen.OtherUserId = owner->UserId;
        Emit(SimEventKind::Stolen, stolen);
    }
    ++Totals.Deposits;
    Emit(SimEventKind::Deposited, event);

    if (EnchantedTree::Counts(egg, p.Farm))
    {
        event.Biome = ValleyLayout::ForestBiome;
        event.Level = ++p.Farm.Tree;
        ++Totals.TreeEggs;
        Emit(SimEventKind::TreeEgg, event);
    }
    if (CandyRules::Pays(egg))
        GiveCandy(p, CandyRules::PerEgg(egg.Biome), CandySource::Egg, egg.Species, Zero, egg.Biome);
}

/// Whether the victim is within reach, or was a moment ago: the thief saw it there.
bool EggSim::ReachedLately(const Vec3& from, const SimPlayer& victim, int nearFarmOf, double extraLag) const
{
    const auto reached = [&](const Vec3& at) {
        return Spaces::Of(at) == Spaces::Of(from) && InReach(from, at, SnatchReach) &&
               (nearFarmOf < 0 || Plots::NearFarm(at, nearFarmOf));
    };
    if (reached(victim.Position))
        return true;
    for (int i = 0; const Trail::Entry* entry = victim.Trail.Past(i); ++i)
    {
        if (Now - entry->At > LagWindow + extraLag)
            return false;
        if (reached(entry->Position))
            return true;
    }
    return false;
}

ActionResult EggSim::Snatch(SimPlayer& thief, SimPlayer& victim, double extraLag)
{
    if (&thief == &victim)
        return Self;
    if (thief.OnTrain() || victim.OnTrain() || thief.Held(Now))
        return OnTrain;
    if (!victim.Carrying())
        return NotCarrying;
    if (thief.Space() != victim.Space())
        return TooFar;
    if (thief.Carrying())
        return Busy;
    if (thief.Stunned(Now))
        return Stunned;
    if (Now < thief.SnatchBlockedUntil)
        return Cooldown;
    if (Now < victim.SnatchImmuneUntil)
        return Immune;
    const double lag = extraLag > 0.0 ? std::min(extraLag, SnatchWaitMax) : 0.0;  // 0 for NaN
    if (!ReachedLately(thief.Position, victim, -1, lag))
        return TooFar;
    if (thief.IsBot && victim.IsPerson)
        return NotAllowed;

    const CarriedEgg egg = *victim.Carry;
    SimEvent event{.UserId = thief.UserId, .OtherUserId = victim.UserId, .Species = egg.Species, .Rarity = egg.Rarity};
    if (egg.FromNest())
    {
        if (Race.InIt(thief.UserId))
            return Racing;
        TakeInHand(thief, egg);
        thief.SnatchImmuneUntil = Now + SnatchImmuneSeconds;
        thief.Dirty = true;
        event.Biome = egg.Biome;
        Emit(SimEventKind::Snatched, event);
    }
    else
    {
        if (egg.Owner != thief.UserId)
            return NotOwner;
        if (!ReachedLately(thief.Position, victim, thief.Plot, lag))
            return NotHere;
        ReturnToSlot(thief, egg);
        event.Plot = thief.Plot;
        event.Slot = egg.FromSlot();
        Emit(SimEventKind::Returned, event);
    }
    victim.Carry.reset();
    victim.SnatchBlockedUntil = Now + SnatchBlockSeconds;
    ++thief.Farm.Stats.Snatched;
    ++Totals.Snatches;
    return Ok;
}

ActionResult EggSim::TakeEgg(SimPlayer& thief, int plot, int slot)
{
    if (plot < 0 || plot >= static_cast<int>(Plots.size()) || slot < 0 || slot >= PlotSpec::IncubatorSpots)
        return Unknown;
    PlotState& farm = Plots[plot];
    if (!farm.Owner)
        return Empty;
    const SimPlayer& owner = *farm.Owner;
    if (&owner == &thief)
        return Self;
    if (thief.Carrying())
        return Busy;
    if (thief.Stunned(Now))
        return Stunned;
    if (farm.IsLocked(Now))
        return Locked;
    if (ValleyLayout::PlotAt(thief.Position) != plot)
        return NotHere;
    const EggRecord* egg = owner.Farm.EggIn(slot);
    if (!egg || farm.Taken[slot])
        return Empty;
    if (!InReach(thief.Position, farm.Spec->Incubators[slot], TheftReach))
        return TooFar;
    if (thief.IsBot && owner.IsPerson)
        return NotAllowed;
    if (!Tradable(&thief) || !Tradable(&owner))
        return Unsaved;
    if (Race.InIt(thief.UserId))
        return Racing;
    const Species* species = SpeciesCatalog::ById(egg->S);
    if (!species)
        return Unknown;

    TakeInHand(thief, {.Species = species->Index,
                       .Rarity = species->Rarity,
                       .Biome = egg->B,
                       .From = CarriedEgg::FarmFrom(plot, slot),
                       .Remaining = static_cast<float>(std::max(0.0, static_cast<double>(egg->Ready) - UtcNow)),
                       .Owner = owner.UserId,
                       .TakenAt = Now,
                       .Kind = egg->Kind(),
                       .Infested = egg->Inf,
                       .Luminous = egg->Lum});
    farm.Taken[slot] = true;
    Emit(SimEventKind::FarmAlarm, {.UserId = thief.UserId,
                                   .OtherUserId = owner.UserId,
                                   .Species = species->Index,
                                   .Rarity = species->Rarity,
                                   .Plot = plot,
                                   .Slot = slot});
    return Ok;
}

void EggSim::FlyHomeOverdue()
{
    for (SimPlayer& p : Players)
        if (p.Carry && !p.Carry->FromNest() && Now - p.Carry->TakenAt >= FarmCarrySeconds)
            HomeAgain(p, SimEventKind::FlewHome);
}

/// A stolen egg leaves the carrier's hands. Where its farm has left the room, that is all.
void EggSim::HomeAgain(SimPlayer& carrier, SimEventKind kind)
{
    const CarriedEgg egg = *std::exchange(carrier.Carry, std::nullopt);
    SimPlayer* owner = Find(egg.Owner);
    if (!owner)
        return;
    ReturnToSlot(*owner, egg);
    if (owner == &carrier)
        return;
    Totals.FlownHome += kind == SimEventKind::FlewHome;
    Emit(kind, {.UserId = owner->UserId,
                .OtherUserId = carrier.UserId,
                .Species = egg.Species,
                .Rarity = egg.Rarity,
                .Plot = owner->Plot,
                .Slot = egg.FromSlot()});
}

void EggSim::ReturnToSlot(SimPlayer& owner, const CarriedEgg& egg)
{
    const int slot = egg.FromSlot();
    if (slot < 0)
        return;
    Plots[owner.Plot].Taken[slot] = false;
    if (EggRecord* record = owner.Farm.EggIn(slot))
        record->Ready = ReadyAt(egg.Remaining);
    owner.Dirty = true;
}

void EggSim::DropCarry(SimPlayer& p)
{
    if (!p.Carrying())
        return;
    if (p.Carry->FromNest())
        ReturnToNest(*std::exchange(p.Carry, std::nullopt));
    else
        HomeAgain(p, SimEventKind::Returned);
}

}
