/*
 * Leads a player to the blaster and on to the crates. Progress is kept in the player's own farm:
 * Tick sets a bit in `LostParts` for a part passed over, Open trades drone parts for the blaster
 * once MayOpen finds no reason against it, and OpenCrate sets a bit in `Chompy` until the egg is
 * owed. Tick and MayOpen both turn away a farm that is still loading.
 */
#include "games/quillnap/logic/room/features/VaultFeature.h"

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/ChompyRules.h"
#include "games/quillnap/logic/events/VaultRules.h"
#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

void VaultFeature::Tick()
{
    for (SimPlayer& p : Room.Players)
    {
        FarmState& farm = p.Farm;
        if (p.Away || p.Loading || !farm.NeedsVaultParts() || farm.LostParts == VaultRules::AllLostParts)
            continue;
        const Vec3 from = SweptFrom(p, SweepFor(p, CrystalSweepMax));
        for (int part = 0; part < VaultRules::LostPartCount; ++part)
        {
            const Vec3& spot = Layout.LostPartSpots[part];
            if (VaultRules::HasLostPart(farm.LostParts, part) ||
                SegmentDistance(from, p.Position, spot) > VaultRules::LostPartReach)
                continue;
            // One bit for each part: finding part 1 with part 0 already marked gives 1 | 2 = 3.
            // The mask belongs to one farm, so the part stays there for the other players.
            farm.LostParts |= 1 << part;
            p.Dirty = true;
            ++Room.Totals.LostPartsFound;
            Room.Emit<SimEventKind::LostPart>(p.UserId, {.Part = part, .Found = farm.LostParts, .Spot = spot});
        }
    }
}

ActionResult VaultFeature::MayOpen(const SimPlayer& p, double now, bool fromAfar) const
{
    if (p.Stunned(now))
        return Stunned;
    if (!fromAfar && !InReach(p.Position, Layout.VaultSpot, VaultRules::Reach))
        return TooFar;
    if (p.Loading)
        return FarmLoading;
    // Comes before the parts, so an owner who has spent them hears Max and not NoParts.
    if (p.Farm.Blaster)
        return Max;
    return VaultRules::CanOpen(p.Farm) ? Ok : NoParts;
}

ActionResult VaultFeature::Open(SimPlayer& p)
{
    if (const ActionResult refused = MayOpen(p, Room.Now, false); refused != Ok)
        return refused;
    p.Farm.Blaster = true;
    // Only drone parts are spent; the bits of the lost parts stay set.
    p.Farm.Items.DroneParts -= VaultRules::DronePartsNeeded;
    p.Dirty = true;
    ++Room.Totals.VaultsOpened;
    Room.Emit<SimEventKind::VaultOpened>(p.UserId, {.Spot = Layout.VaultSpot});
    return Ok;
}

void VaultFeature::OpenCrate(SimPlayer& p, int crate)
{
    FarmState& farm = p.Farm;
    // The sign is tested first, because shifting by a negative number is undefined. A crate that
    // is already open is neither counted nor announced again.
    if (crate < 0 || ChompyRules::Opened(farm.Chompy, crate))
        return;
    farm.Chompy |= 1 << crate;
    p.Dirty = true;
    ++Room.Totals.CratesOpened;
    Room.Emit<SimEventKind::CrateOpened>(p.UserId,
                                         {.Crate = crate, .Opened = ChompyRules::OpenedCount(farm.Chompy), .Spot = Layout.CrateSpots[crate]});
    if (!farm.ChompyOwed())
        return;
    // With a free slot the egg goes straight in. Without one, only the event below is sent and no
    // egg is placed.
    if (const int slot = Room.Incubators.FreeSlot(p); slot >= 0)
        return Room.Incubators.PlaceChompy(p, slot);
    Room.Emit<SimEventKind::ChompyEgg>(p.UserId, {.Egg = SpeciesCatalog::Chompy.Index});
}

}
