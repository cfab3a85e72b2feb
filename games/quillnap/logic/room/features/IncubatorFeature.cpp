/*
 * Puts eggs into incubators and keeps account of those a farm is still owed. Make is the one place
 * here that writes an egg record; the other methods choose the species, kind and biome, then count
 * and announce the result. PlaceDue hands out waiting eggs in a fixed order while slots are free.
 * Give places an egg at once or notes it as owed. Callers find a slot with FreeSlot first and pass
 * it on.
 */
#include "games/quillnap/logic/room/features/IncubatorFeature.h"

#include "games/quillnap/logic/economy/Banners.h"
#include "games/quillnap/logic/economy/Gifts.h"
#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/ChompyRules.h"
#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/events/ForestQuests.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/map/Plots.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

// A slot is free only if the plot does not mark it as taken and the farm has no egg there. The
// search stops at the number of incubators the farm owns, or at the size of Taken if that is
// smaller.
int IncubatorFeature::FreeSlot(const SimPlayer& p) const
{
    const auto& taken = Room.Plots[p.Plot].Taken;
    for (int slot = 0; slot < std::min<int>(p.Farm.Incubators, taken.size()); ++slot)
        if (!taken[slot] && !p.Farm.EggIn(slot))
            return slot;
    return -1;
}

int64_t IncubatorFeature::ReadyAt(double seconds) const
{
    // Rounded up, so an egg is not ready early: 100.2 plus 30 seconds gives 131. A negative
    // duration counts as zero.
    return static_cast<int64_t>(std::ceil(Room.UtcNow + std::max(0.0, seconds)));
}

int IncubatorFeature::FarthestBiome(const FarmState& farm) { return std::clamp(farm.BestBiome, 0, FarmRules::MaxBiome); }

// Does not check the slot. It must come from FreeSlot and be 0 or more, or the farm would hold two
// eggs in one slot or one in no slot.
void IncubatorFeature::Make(SimPlayer& p, int slot, const Species& species, EggKind kind, int biome)
{
    const double seconds = Economy::IncubationSeconds(p.Farm, slot, kind, species.Rarity);
    p.Farm.Eggs.push_back({.Slot = slot,
                           .S = std::string(species.Id),
                           .B = std::clamp(biome, 0, FarmRules::MaxBiome),
                           .Ready = ReadyAt(seconds),
                           .K = static_cast<int>(kind)});
    p.Dirty = true;
}

const Species& IncubatorFeature::MakeRiftEgg(SimPlayer& p, int slot, int biome)
{
    const Species& species = EggRolls::RiftEgg(_riftRng, RiftBanners::InForce(Room.UtcNow));
    Make(p, slot, species, EggKind::Rift, biome);
    ++Room.Totals.RiftEggsMade;
    return species;
}

/// The banner's rarest species comes for certain once the farm's counter is full.
IncubatorFeature::LabEgg IncubatorFeature::MakeLabEgg(SimPlayer& p, int slot, int biome)
{
    // The counter from before the roll is kept, because both flags depend on it. If PityTop were
    // 10, an egg that moves the counter from 9 to 10 would be Topped, and the next one, rolled at
    // 10, would be ByPity.
    const int pity = p.Farm.LabPity;
    const Species& species = EggRolls::LabEgg(_labRng, LabBanners::InForce(Room.UtcNow), pity);
    p.Farm.LabPity = LabRules::PityAfter(pity, SpeciesCatalog::LabBannerSlotOf(&species));
    Make(p, slot, species, EggKind::Lab, biome);
    ++Room.Totals.LabEggsMade;
    return {species, pity >= LabRules::PityTop, pity < LabRules::PityTop && p.Farm.LabPity >= LabRules::PityTop};
}

void IncubatorFeature::TellPityTop(const SimPlayer& p)
{
    ++Room.Totals.PityTops;
    Room.Emit<SimEventKind::PityTop>(p.UserId, {.InForce = LabBanners::InForce(Room.UtcNow), .Pity = p.Farm.LabPity});
}

void IncubatorFeature::PlaceChompy(SimPlayer& p, int slot)
{
    const Species& species = SpeciesCatalog::Chompy;
    Make(p, slot, species, EggKind::Experiment, FarthestBiome(p.Farm));
    p.Farm.Chompy |= ChompyRules::EggBit;
    ++Room.Totals.ChompyEggs;
    Room.Emit<SimEventKind::ChompyEgg>(p.UserId, {.Egg = SpeciesCatalog::Chompy.Index, .At = {p.Plot, slot}});
}

/// The first owed gift that this version knows; the others can never hatch.
void IncubatorFeature::PlaceOwed(SimPlayer& p, int slot)
{
    auto& owed = p.Farm.Owed;
    const Species* species = nullptr;
    // Takes ids from the front until one is known. With an unknown id, a known one and a third,
    // the first two are removed, the second is placed and the third waits. Each removal marks the
    // farm dirty, even if nothing can be placed.
    while (!species && !owed.empty())
    {
        species = SpeciesCatalog::ById(owed.front());
        owed.erase(owed.begin());
        p.Dirty = true;
    }
    if (!species)
        return;
    Make(p, slot, *species, Gifts::KindOf(species), FarthestBiome(p.Farm));
    ++Room.Totals.OwedPlaced;
    Room.Emit<SimEventKind::OwedGiftPlaced>(p.UserId, {.Egg = species->Index, .At = {p.Plot, slot}, .More = p.Farm.OwedCount()});
}

/// Into a free incubator or among the owed eggs; answers the slot or what `Gifts` says instead. With no room anywhere the
/// caller decides.
std::optional<int> IncubatorFeature::Give(SimPlayer& p, const Species& species)
{
    if (const int slot = FreeSlot(p); slot >= 0)
    {
        Make(p, slot, species, Gifts::KindOf(&species), FarthestBiome(p.Farm));
        return slot;
    }
    // On this path nothing has been changed, so the caller is free to refuse or to offer something
    // else.
    if (!Gifts::CanOwe(p.Farm))
        return std::nullopt;
    p.Farm.Owed.emplace_back(species.Id);
    p.Dirty = true;
    ++Room.Totals.GiftsOwed;
    return Gifts::OwedSlot;
}

void IncubatorFeature::PlaceLabEgg(SimPlayer& p, int slot)
{
    const int biome = FarthestBiome(p.Farm);
    const LabEgg egg = MakeLabEgg(p, slot, biome);
    Room.Emit<SimEventKind::LabEggGiven>(p.UserId,
                                         {.Egg = {egg.Species.Index, false, egg.ByPity}, .At = {p.Plot, slot}, .More = p.Farm.Items.LabTickets});
    if (egg.Topped)
        TellPityTop(p);
}

/// Eggs won while the incubators were full. Each waits for a free one.
void IncubatorFeature::PlaceDue(SimPlayer& p)
{
    // The order below is the priority: with one free slot, a rift egg takes it and a lab ticket
    // stays for a later call. FreeSlot is asked again before each step, because the step before
    // may have filled the slot.
    FarmState& farm = p.Farm;
    const bool due = farm.Items.RiftEggs > 0 || farm.ChompyOwed() || !farm.Owed.empty() || EchoRules::EggDue(farm.Echo) ||
                     farm.Items.LabTickets > 0;
    if (!due)
        return;

    if (const int slot = FreeSlot(p); slot >= 0 && farm.Items.RiftEggs > 0)
    {
        // Taken off before the egg is placed, so that More in the event shows how many are still
        // waiting. Lab tickets work the same way.
        --farm.Items.RiftEggs;
        PlaceRiftEgg(p, slot);
    }
    if (const int slot = FreeSlot(p); slot >= 0 && farm.ChompyOwed())
        PlaceChompy(p, slot);
    // Owed eggs go on until the slots or the list run out. The loop ends because each PlaceOwed
    // removes at least one entry, even when it places none.
    for (int slot; !farm.Owed.empty() && (slot = FreeSlot(p)) >= 0;)
        PlaceOwed(p, slot);
    Room.Memories.GiveEgg(p);
    if (const int slot = FreeSlot(p); slot >= 0 && farm.Items.LabTickets > 0)
    {
        --farm.Items.LabTickets;
        PlaceLabEgg(p, slot);
    }
}

void IncubatorFeature::PlaceRiftEgg(SimPlayer& p, int slot)
{
    const Species& species = MakeRiftEgg(p, slot, FarthestBiome(p.Farm));
    ++Room.Totals.MasteryGifts;
    Room.Emit<SimEventKind::RiftEggGiven>(p.UserId, {.Egg = species.Index, .At = {p.Plot, slot}, .More = p.Farm.Items.RiftEggs});
}

}
