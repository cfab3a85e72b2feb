/*
 * Keeps who rides what: RidingId is the mount's pet id and 0 means on foot. Players get up and
 * down by request, while other features throw them off through Unseat, which can also lock
 * mounting for a while. Each change stamps RideChangedAt and sends an event.
 */
#include "games/quillnap/logic/room/features/RideFeature.h"

#include "games/quillnap/logic/economy/MountRules.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

ActionResult RideFeature::Mount(SimPlayer& p, bool up, int petId) { return up ? MountUp(p, petId) : Dismount(p); }

ActionResult RideFeature::MountUp(SimPlayer& p, int petId)
{
    if (p.OnTrain())
        return OnTrain;
    if (p.Loading)
        return FarmLoading;
    const auto& mounts = p.Farm.Mounts;
    // Id 0 falls back to the first mount, and a farm without mounts gives null, which ends in
    // NoMount.
    const PetRecord* mount = petId >= 1 ? p.Farm.Mount(petId) : mounts.empty() ? nullptr : &mounts.front();
    const Species* species = mount ? mount->Species() : nullptr;
    if (!species)
        return NoMount;
    if (Room.Now < p.MountReadyAt)
        return MountCooldown;
    if (p.Stunned(Room.Now))
        return Stunned;
    if (Room.Rift.InArena(p))
        return InArena;
    // The same mount again is fine and sends nothing. Another mount is swapped in directly, with
    // no Dismounted event for the old one.
    if (p.RidingId == mount->Id)
        return Ok;
    p.RidingId = mount->Id;
    p.RidingSpecies = species->Index;
    p.RidingRarity = species->Rarity;
    p.RideChangedAt = Room.Now;
    ++Room.Totals.MountRides;
    Room.Emit<SimEventKind::Mounted>(p.UserId, {.Animal = p.RidingSpecies, .Id = p.RidingId, .Worth = p.RidingRarity});
    return Ok;
}

ActionResult RideFeature::Dismount(SimPlayer& p)
{
    if (!p.Riding())
        return Ok;
    Room.Emit<SimEventKind::Dismounted>(p.UserId, {.Animal = p.RidingSpecies, .Id = p.RidingId});
    p.RidingId = 0;
    p.RideChangedAt = Room.Now;
    return Ok;
}

/// With a lockout, the rider walks for a moment.
void RideFeature::Unseat(SimPlayer& p, UnseatCause cause, bool lockout)
{
    if (!p.Riding())
        return;
    // The id is cleared but kept for the event below.
    const int mount = std::exchange(p.RidingId, 0);
    p.RideChangedAt = Room.Now;
    // The later time wins, so a new lockout cannot shorten a longer one.
    if (lockout)
        p.MountReadyAt = std::max(p.MountReadyAt, Room.Now + MountRules::UnseatSeconds);
    ++Room.Totals.Unseats;
    Room.Emit<SimEventKind::Unseated>(p.UserId, {.Animal = p.RidingSpecies, .Why = cause, .Id = mount});
}

void RideFeature::Tick()
{
    if (!Room.Rift.Open())
        return;
    // Unseat ignores those on foot, so this can run each tick without repeating events. The circle
    // is exact here, while MountUp refuses by InArena, which adds ReachSlack.
    for (SimPlayer& p : Room.Players)
        if (Room.Rift.Arena.Contains(p.Position, 0.0f))
            Unseat(p, UnseatCause::Arena, true);
}

}
