/*
 * Moves eggs between nests, hands and incubators. An egg in hand is a CarriedEgg that knows
 * whether it came from a nest or from a farm's slot, and that decides where it may go. While a
 * farm egg is out, its record stays with the owner and the slot is marked Taken; only a thief's
 * Deposit removes the record, and every other end gives the slot back through ReturnToSlot. Grab
 * and TakeEgg ask MayGrab and MayTakeEgg first and change nothing on a refusal.
 */
#include "games/quillnap/logic/room/features/HandFeature.h"

#include "games/quillnap/logic/economy/EggRolls.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/ForestQuests.h"
#include "games/quillnap/logic/events/GiantPumpkin.h"
#include "games/quillnap/logic/map/Gates.h"
#include "games/quillnap/logic/map/Plots.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

/// Nobody sprints with an egg.
void HandFeature::Take(SimPlayer& p, CarriedEgg egg)
{
    // Overwrites whatever is in hand, so the callers make sure beforehand that the hands are
    // empty.
    p.Carry = std::move(egg);
    Room.Totals.BoostsEndedByEgg += Room.Boosts.End(p);
}

// The player must be carrying something, as Carry is read unchecked. An own egg goes back to its
// slot, one that can't change farms flies home, and the rest needs a free incubator.
void HandFeature::Deposit(SimPlayer& p)
{
    const CarriedEgg egg = *p.Carry;
    // Null for a nest egg, and also when the robbed player is no longer in the room.
    SimPlayer* owner = egg.FromNest() ? nullptr : Room.Find(egg.Owner);
    if (owner == &p)
    {
        p.Carry.reset();
        ReturnToSlot(p, egg);
        Room.Emit<SimEventKind::Deposited>(p.UserId, {.Egg = egg.Species, .At = {p.Plot, egg.FromSlot()}});
        return;
    }
    // MayTakeEgg asked the same at the theft, but either farm may have changed on the way home.
    if (!egg.FromNest() && (!EggSim::Tradable(owner) || !EggSim::Tradable(&p)))
        return HomeAgain<SimEventKind::FlewHome>(p);

    const int slot = Room.Incubators.FreeSlot(p);
    const Species* species = SpeciesCatalog::At(egg.Species);
    if (slot < 0 || !species)
    {
        // The egg stays in hand, so this can be reached again and again; the flag keeps the
        // message from being repeated.
        if (!std::exchange(p.FullTold, true))
            Room.Emit<SimEventKind::IncubatorsFull>(p.UserId, {.Egg = egg.Species});
        return;
    }

    p.Carry.reset();
    // A nest egg starts its full incubation, while a stolen one goes on where it stopped: taken
    // with 40 seconds left, it needs 40 seconds in the new slot.
    const double seconds = egg.FromNest() ? Economy::IncubationSeconds(p.Farm, slot, egg.Kind, egg.Rarity)
                                          : std::max(0.0, static_cast<double>(egg.Remaining));
    p.Farm.Eggs.push_back({.Slot = slot,
                           .S = std::string(species->Id),
                           .B = egg.Biome,
                           .Ready = Room.Incubators.ReadyAt(seconds),
                           .K = static_cast<int>(egg.Kind),
                           .Inf = egg.Infested,
                           .Lum = egg.Luminous});
    p.Dirty = true;
    // Set here only for an egg stolen from someone else. Its record leaves the old farm as the new
    // one holds it, so the egg never counts twice, and the old slot is free again.
    if (owner)
    {
        std::erase_if(owner->Farm.Eggs, [&](const EggRecord& record) { return record.Slot == egg.FromSlot(); });
        Room.Plots[owner->Plot].Taken[egg.FromSlot()] = false;
        ++owner->Farm.Stats.Lost;
        owner->Dirty = true;
        ++p.Farm.Stats.Stolen;
        ++Room.Totals.Thefts;
        Room.Emit<SimEventKind::Stolen>(p.UserId, owner->UserId, {.Egg = egg.Species, .At = {p.Plot, slot}});
    }
    ++Room.Totals.Deposits;
    Room.Emit<SimEventKind::Deposited>(p.UserId, {.Egg = egg.Species, .At = {p.Plot, slot}});

    if (EnchantedTree::Counts(egg, p.Farm))
    {
        ++p.Farm.Tree;
        ++Room.Totals.TreeEggs;
        Room.Emit<SimEventKind::TreeEgg>(p.UserId, {.Egg = egg.Species, .Eggs = p.Farm.Tree, .At = {p.Plot, slot}});
    }
    if (CandyRules::Pays(egg))
        Room.Candy.Give(p, CandyRules::PerEgg(egg.Biome), CandySource::Egg, egg.Biome);
}

/// Whether the victim is within reach, or was a moment ago: the thief saw it there.
bool HandFeature::ReachedLately(const Vec3& from, const SimPlayer& victim, int nearFarmOf, double extraLag) const
{
    // Both conditions must hold for the same place, and the space is compared each time because an
    // older position may lie in another space. A negative nearFarmOf leaves out the farm.
    const auto reached = [&](const Vec3& at) {
        return Spaces::Of(at) == Spaces::Of(from) && InReach(from, at, HandRules::SnatchReach) &&
               (nearFarmOf < 0 || Plots::NearFarm(at, nearFarmOf));
    };
    if (reached(victim.Position))
        return true;
    for (int i = 0; const Trail::Entry* entry = victim.Trail.Past(i); ++i)
    {
        // Ending at the first entry that is too old relies on Past going back in time. If
        // LagWindow were 0.3 and extraLag 0.2, an entry 0.45 seconds old would count and one 0.6
        // seconds old would not.
        if (Room.Now - entry->At > HandRules::LagWindow + extraLag)
            return false;
        if (reached(entry->Position))
            return true;
    }
    return false;
}

// All refusals come before the first change, so a failed try leaves both players as they were.
// Only the victim's past positions are considered; the thief is judged by where it stands now.
ActionResult HandFeature::Snatch(SimPlayer& thief, SimPlayer& victim, double extraLag)
{
    if (&thief == &victim)
        return Self;
    if (thief.OnTrain() || victim.OnTrain() || thief.Held(Room.Now))
        return OnTrain;
    if (!victim.Carrying())
        return NotCarrying;
    if (thief.Space() != victim.Space())
        return TooFar;
    if (thief.Carrying())
        return Busy;
    if (thief.Stunned(Room.Now))
        return Stunned;
    if (Room.Now < thief.SnatchBlockedUntil)
        return Cooldown;
    if (Room.Now < victim.SnatchImmuneUntil)
        return Immune;
    // A wait of 2 seconds counts as 0.5, and a negative one as 0, so a request can't reach back
    // further than SnatchWaitMax allows.
    const double lag = extraLag > 0.0 ? std::min(extraLag, SnatchWaitMax) : 0.0;    // 0 for NaN
    if (!ReachedLately(thief.Position, victim, -1, lag))
        return TooFar;
    if (thief.IsBot && victim.IsPerson)
        return NotAllowed;

    const CarriedEgg egg = *victim.Carry;
    if (egg.FromNest())
    {
        if (Room.Race.InIt(thief.UserId))
            return Racing;
        Take(thief, egg);
        // The new carrier is immune for a while and the loser is blocked for a while further down,
        // so the egg doesn't flip back and forth between two players.
        thief.SnatchImmuneUntil = Room.Now + HandRules::SnatchImmuneSeconds;
        thief.Dirty = true;
        Room.Emit<SimEventKind::Snatched>(thief.UserId, victim.UserId, {.Egg = egg.Species, .From = egg.Biome});
    }
    else
    {
        if (egg.Owner != thief.UserId)
            return NotOwner;
        // Reach alone isn't enough here: the victim must have been near the owner's farm at that
        // same moment.
        if (!ReachedLately(thief.Position, victim, thief.Plot, lag))
            return NotHere;
        // The egg goes straight into its slot, so the owner's hands stay empty.
        ReturnToSlot(thief, egg);
        Room.Emit<SimEventKind::Returned>(thief.UserId, victim.UserId, {.Egg = egg.Species, .At = {thief.Plot, egg.FromSlot()}});
    }
    // Cleared only now, because the refusals in both branches must leave the egg with the victim.
    victim.Carry.reset();
    victim.SnatchBlockedUntil = Room.Now + HandRules::SnatchBlockSeconds;
    ++thief.Farm.Stats.Snatched;
    ++Room.Totals.Snatches;
    return Ok;
}

ActionResult HandFeature::MayTakeEgg(const SimPlayer& thief, int plot, int slot, double now, bool fromAfar) const
{
    // Comes first because plot and slot are used as indexes further down.
    if (plot < 0 || plot >= static_cast<int>(Room.Plots.size()) || slot < 0 || slot >= PlotSpec::IncubatorSpots)
        return Unknown;
    const PlotState& farm = Room.Plots[plot];
    if (!farm.Owner)
        return Empty;
    const SimPlayer& owner = *farm.Owner;
    if (&owner == &thief)
        return Self;
    if (thief.Carrying())
        return Busy;
    if (thief.Stunned(now))
        return Stunned;
    if (farm.IsLocked(now))
        return Locked;
    if (!fromAfar && ValleyLayout::PlotAt(thief.Position) != plot)
        return NotHere;
    const EggRecord* egg = owner.Farm.EggIn(slot);
    // Both are needed: the record stays while the egg is being carried, and only Taken tells that
    // the slot is really empty.
    if (!egg || farm.Taken[slot])
        return Empty;
    if (!fromAfar && !InReach(thief.Position, farm.Spec->Incubators[slot], HandRules::TheftReach))
        return TooFar;
    if (thief.IsBot && owner.IsPerson)
        return NotAllowed;
    if (!EggSim::Tradable(&thief) || !EggSim::Tradable(&owner))
        return Unsaved;
    if (Room.Race.InIt(thief.UserId))
        return Racing;
    // TakeEgg uses the species without a check of its own and relies on this one.
    return SpeciesCatalog::ById(egg->S) ? Ok : Unknown;
}

ActionResult HandFeature::TakeEgg(SimPlayer& thief, int plot, int slot)
{
    if (const ActionResult refused = MayTakeEgg(thief, plot, slot, Room.Now, false); refused != Ok)
        return refused;
    PlotState& farm = Room.Plots[plot];
    const SimPlayer& owner = *farm.Owner;
    const EggRecord* egg = owner.Farm.EggIn(slot);
    const Species* species = SpeciesCatalog::ById(egg->S);
    // Remaining freezes the time left, so the egg doesn't ripen in the thief's hands. Plot and
    // slot are packed into From, which is how FromSlot finds the way back later.
    Take(thief, {.Species = species->Index,
                 .Rarity = species->Rarity,
                 .Biome = egg->B,
                 .From = CarriedEgg::FarmFrom(plot, slot),
                 .Remaining = static_cast<float>(std::max(0.0, static_cast<double>(egg->Ready) - Room.UtcNow)),
                 .Owner = owner.UserId,
                 .TakenAt = Room.Now,
                 .Kind = egg->Kind(),
                 .Infested = egg->Inf,
                 .Luminous = egg->Lum});
    farm.Taken[slot] = true;
    Room.Emit<SimEventKind::FarmAlarm>(thief.UserId, owner.UserId, {.Egg = species->Index, .At = {plot, slot}});
    return Ok;
}

void HandFeature::Tick()
{
    // Nest eggs have no time limit, and Grab sets no TakenAt for them.
    for (SimPlayer& p : Room.Players)
        if (p.Carry && !p.Carry->FromNest() && Room.Now - p.Carry->TakenAt >= HandRules::FarmCarrySeconds)
            HomeAgain<SimEventKind::FlewHome>(p);
}

/// A stolen egg leaves the carrier's hands. Where its farm has left the room, that is all.
template <SimEventKind News>
void HandFeature::HomeAgain(SimPlayer& carrier)
{
    // Works for farm eggs only, as it goes by Owner and slot; both callers rule out nest eggs. The
    // hand is emptied before anything else happens.
    const CarriedEgg egg = *std::exchange(carrier.Carry, std::nullopt);
    SimPlayer* owner = Room.Find(egg.Owner);
    if (!owner)
        return;
    ReturnToSlot(*owner, egg);
    if (owner == &carrier)
        return;
    // The comparison adds 1 for FlewHome and 0 for Returned, so eggs that were dropped aren't
    // counted as flown.
    Room.Totals.FlownHome += News == SimEventKind::FlewHome;
    Room.Emit<News>(owner->UserId, carrier.UserId, {.Egg = egg.Species, .At = {owner->Plot, egg.FromSlot()}});
}

// Ready is set anew from the time left at the theft: with 40 seconds left and 30 spent in
// someone's hands, the egg is ready 40 seconds after its return.
void HandFeature::ReturnToSlot(SimPlayer& owner, const CarriedEgg& egg)
{
    const int slot = egg.FromSlot();
    if (slot < 0)
        return;
    Room.Plots[owner.Plot].Taken[slot] = false;
    if (EggRecord* record = owner.Farm.EggIn(slot))
        record->Ready = Room.Incubators.ReadyAt(egg.Remaining);
    owner.Dirty = true;
}

// A nest egg goes back to the nests, a farm egg to its owner; with empty hands nothing happens.
void HandFeature::Drop(SimPlayer& p)
{
    if (!p.Carrying())
        return;
    if (p.Carry->FromNest())
        Room.Nesting.TakeBack(*std::exchange(p.Carry, std::nullopt));
    else
        HomeAgain<SimEventKind::Returned>(p);
}

ActionResult HandFeature::MayGrab(const SimPlayer& p, int index, double now, bool fromAfar) const
{
    if (index < 0 || index >= static_cast<int>(Room.Nests.size()))
        return Unknown;
    const NestState& nest = Room.Nests[index];
    const int biome = nest.Biome();
    if (p.Carrying())
        return Busy;
    if (p.Stunned(now))
        return Stunned;
    if (!nest.HasEgg())
        return Empty;
    // The dimension has gates of its own that ask only for speed, while those of the valley also
    // look at whether the forest is open.
    if (DimensionLayout::IsDimensionBiome(biome) ? !DimensionGates::IsOpen(biome, p.Farm.Speed)
                                                 : !Gates::IsOpen(biome, p.Farm.Speed, p.Farm.Forest))
        return Gate;
    if (p.OnTrain())
        return OnTrain;
    if (!fromAfar && !InReach(p.Position, nest.Nest.Position, HandRules::GrabReach))
        return TooFar;
    // Players who give way leave everything rarer than Epic, but may take the rest.
    if (Room.GivesWay(p) && nest.Rarity > Rarity::Epic)
        return LeftForPeople;
    return Room.Race.InIt(p.UserId) ? Racing : Ok;
}

ActionResult HandFeature::Grab(SimPlayer& p, int index)
{
    if (const ActionResult refused = MayGrab(p, index, Room.Now, false); refused != Ok)
        return refused;
    NestState& nest = Room.Nests[index];
    const int biome = nest.Biome();
    // Copied out before Rob, which changes the nest.
    Take(p, {.Species = nest.Species,
             .Rarity = nest.Rarity,
             .Biome = biome,
             .From = index,
             .Rare = nest.Rare,
             .Kind = EggKind::Nest,
             .Infested = nest.Infested});
    Room.Nesting.Rob(nest);
    ++Room.Totals.Grabs;
    Room.Emit<SimEventKind::Grabbed>(p.UserId, {.Egg = p.Carry->Species, .From = index});
    // Wake tells whether this grab roused the guardian, so the alert isn't sent for each egg.
    if (Room.Guardians[biome].Wake(p.UserId, Room.Now))
        Room.Emit<SimEventKind::Alerted>(p.UserId, {.Guardian = biome});
    return Ok;
}

}
