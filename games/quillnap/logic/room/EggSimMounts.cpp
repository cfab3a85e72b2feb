// Riding, falling off, and the short sprint that everybody has on foot or in the saddle.

#include "games/quillnap/logic/economy/BoostRules.h"
#include "games/quillnap/logic/economy/MountRules.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/RiftRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

// Puts players into and out of the saddle and starts or cuts short their sprints. A ride lives in
// RidingId, RidingSpecies and RidingRarity; getting off, by Dismount or by Unseat, clears RidingId
// alone. RideEvent reads these fields, so both ways off build their event before clearing. Boost
// asks BoostRefusal for a verdict and a start time, and derives the end of the sprint and of the
// rest after it from that start.
ActionResult EggSim::Mount(SimPlayer& p, bool up, int petId)
{
    return up ? MountUp(p, petId) : Dismount(p);
}

ActionResult EggSim::MountUp(SimPlayer& p, int petId)
{
    if (p.OnTrain())
        return OnTrain;
    if (p.Loading)
        return FarmLoading;
    const auto& mounts = p.Farm.Mounts;
    // A petId below 1 names no particular pet, so the first mount of the farm is taken, or none if
    // the farm has no mounts.
    const PetRecord* mount = petId >= 1 ? p.Farm.Mount(petId) : mounts.empty() ? nullptr : &mounts.front();
    const Species* species = mount ? mount->Species() : nullptr;
    if (!species)
        return NoMount;
    if (Now < p.MountReadyAt)
        return MountCooldown;
    if (p.Stunned(Now))
        return Stunned;
    if (InRiftArena(p))
        return InArena;
    // Already on this very mount: nothing is counted or emitted. Changing from one mount to
    // another passes on and emits Mounted without a Dismounted before it.
    if (p.RidingId == mount->Id)
        return Ok;
    p.RidingId = mount->Id;
    p.RidingSpecies = species->Index;
    p.RidingRarity = species->Rarity;
    p.RideChangedAt = Now;
    ++Totals.MountRides;
    Emit(SimEventKind::Mounted, RideEvent(p));
    return Ok;
}

ActionResult EggSim::Dismount(SimPlayer& p)
{
    if (!p.Riding())
        return Ok;
    Emit(SimEventKind::Dismounted, RideEvent(p));
    p.RidingId = 0;
    p.RideChangedAt = Now;
    return Ok;
}

/// With a lockout, the rider walks for a moment.
void EggSim::Unseat(SimPlayer& p, UnseatCause cause, bool lockout)
{
    if (!p.Riding())
        return;
    SimEvent event = RideEvent(p);
    p.RidingId = 0;
    p.RideChangedAt = Now;
    // The later of the two times holds, so a new fall can't shorten a longer lockout.
    if (lockout)
        p.MountReadyAt = std::max(p.MountReadyAt, Now + MountRules::UnseatSeconds);
    ++Totals.Unseats;
    event.Level = static_cast<int>(cause);
    event.Amount = p.MountReadyAt;
    Emit(SimEventKind::Unseated, event);
}

SimEvent EggSim::RideEvent(const SimPlayer& p)
{
    return {.UserId = p.UserId, .Species = p.RidingSpecies, .Rarity = p.RidingRarity, .PetId = p.RidingId};
}

void EggSim::UnseatInArena()
{
    if (!Rift.Open())
        return;
    // Players on foot are skipped inside Unseat, so only riders are counted and locked out.
    for (SimPlayer& p : Players)
        if (Rift.Arena.Contains(p.Position, 0.0f))
            Unseat(p, UnseatCause::Arena, true);
}

EggSim::BoostAnswer EggSim::BoostRefusal(const SimPlayer& p, double requestTime, double now) const
{
    if (!Started)
        return {Unknown};
    if (p.Away)
        return {Busy};
    if (p.Loading)
        return {FarmLoading};
    // The server's clock runs on between two steps, but not far.
    const double reference = std::isnan(now) ? Now : std::clamp(now, Now, Now + BoostLead);
    // The reference lies between Now and Now + BoostLead; a NaN clock gives Now itself. Stun,
    // train hold and rest are then checked against the start, not against Now.
    const double start = BoostRules::StartFor(requestTime, reference);
    if (!p.Invulnerable && BoostRules::StillHeld(p.StunnedUntil, start))
        return {Stunned};
    if (p.OnTrain() || BoostRules::StillHeld(p.HoldUntil, start))
        return {OnTrain};
    if (Race.InIt(p.UserId) || p.Nitro(Now))
        return {Racing};
    if (p.Carrying())
        return {HandsFull};
    if (!BoostRules::MayStart(p.BoostReadyAt, start))
        return {BoostResting};
    return {Ok, start};
}

ActionResult EggSim::Boost(SimPlayer& p, double requestTime, double now)
{
    const auto [result, start] = BoostRefusal(p, requestTime, now);
    if (result != Ok)
    {
        ++Totals.BoostsRefused;
        // The comparison adds 1 or 0, so this total is a share of BoostsRefused.
        Totals.BoostsRefusedResting += result == BoostResting;
        return result;
    }
    ++Totals.Boosts;
    // Both times follow from the start that was granted, not from Now, and the rest begins only
    // when the sprint is over.
    p.BoostUntil = start + BoostRules::Seconds;
    p.BoostReadyAt = p.BoostUntil + BoostRules::RestSeconds;
    return Ok;
}

/// An egg, a race or the train ends a boost before its time. Whether there was one.
bool EggSim::EndBoost(SimPlayer& p)
{
    if (!p.Boosting(Now))
        return false;
    // The rest is counted from the cut. A boost stopped with 2 seconds left is ready again 2
    // seconds sooner than if it had run out.
    p.BoostUntil = Now;
    p.BoostReadyAt = Now + BoostRules::RestSeconds;
    return true;
}

}
