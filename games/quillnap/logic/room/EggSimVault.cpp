// The way to the blaster: two lost parts in the valley, three parts of drones, and the vault at the lake that they open. With
// the blaster, three crates can be shot open for one more pet.

#include "games/quillnap/logic/events/ChompyRules.h"
#include "games/quillnap/logic/events/VaultRules.h"
#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

// Gives each player the lost parts they came near on their way. What is found is kept in the
// player's own farm, so one player's find takes nothing from another.
void EggSim::PickUpLostParts()
{
    for (SimPlayer& p : Players)
    {
        FarmState& farm = p.Farm;
        if (p.Away || p.Loading || !farm.NeedsVaultParts() || farm.LostParts == VaultRules::AllLostParts)
            continue;
        // The way since the last position is tested, not just its end, so a fast player does not
        // run past a part between two steps.
        const Vec3 from = SweptFrom(p, SweepFor(p, CrystalSweepMax));
        for (int part = 0; part < VaultRules::LostPartCount; ++part)
        {
            const Vec3& spot = Layout.LostPartSpots[part];
            if (VaultRules::HasLostPart(farm.LostParts, part) ||
                SegmentDistance(from, p.Position, spot) > VaultRules::LostPartReach)
                continue;
            // One bit for each part: with part 0 found, LostParts is 1, and part 1 adds 2 to make
            // 3. The event's Amount carries these bits, not a count.
            farm.LostParts |= 1 << part;
            p.Dirty = true;
            ++Totals.LostPartsFound;
            Emit(SimEventKind::LostPart, {.UserId = p.UserId,
                                          .Biome = VaultRules::LostPartBiomes[part],
                                          .Level = part,
                                          .Amount = static_cast<double>(farm.LostParts),
                                          .Point = spot});
        }
    }
}

ActionResult EggSim::OpenVault(SimPlayer& p)
{
    if (p.Stunned(Now))
        return Stunned;
    if (!InReach(p.Position, Layout.VaultSpot, VaultRules::Reach))
        return TooFar;
    if (p.Loading)
        return FarmLoading;
    if (p.Farm.Blaster)
        return Max;
    if (!VaultRules::CanOpen(p.Farm))
        return NoParts;
    p.Farm.Blaster = true;
    // Only drone parts are used up; the bits of the lost parts stay set. CanOpen has to be asked
    // first, before anything is taken.
    p.Farm.Items.DroneParts -= VaultRules::DronePartsNeeded;
    p.Dirty = true;
    ++Totals.VaultsOpened;
    Emit(SimEventKind::VaultOpened,
         {.UserId = p.UserId, .Plot = p.Plot, .Biome = VaultRules::VaultBiome, .Point = Layout.VaultSpot});
    return Ok;
}

// A negative crate or one already opened changes nothing, so a repeated hit is neither counted nor
// told twice.
void EggSim::OpenCrate(SimPlayer& p, int crate)
{
    FarmState& farm = p.Farm;
    if (crate < 0 || ChompyRules::Opened(farm.Chompy, crate))
        return;
    // Crate 2 sets the bit 4, so crates 0, 1 and 2 together make 7.
    farm.Chompy |= 1 << crate;
    p.Dirty = true;
    ++Totals.CratesOpened;
    Emit(SimEventKind::CrateOpened, {.UserId = p.UserId,
                                     .Biome = ChompyRules::CrateBiomes[crate],
                                     .Level = crate,
                                     .Amount = static_cast<double>(ChompyRules::OpenedCount(farm.Chompy)),
                                     .Point = Layout.CrateSpots[crate]});
    if (!farm.ChompyOwed())
        return;
    // A negative slot means that no incubator is free. Then nothing is placed and the event below
    // only tells of the egg, without a slot.
    if (const int slot = FreeSlot(p); slot >= 0)
        return PlaceChompy(p, slot);
    const Species& species = SpeciesCatalog::Chompy;
    Emit(SimEventKind::ChompyEgg, {.UserId = p.UserId, .Species = species.Index, .Rarity = species.Rarity, .Plot = p.Plot});
}

}
