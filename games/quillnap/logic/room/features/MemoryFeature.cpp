/*
 * Lets players find memories by moving past them and gives a farm its egg once the set is
 * complete. Tick checks the path of a player's last step against the spots and sets bits in the
 * farm's Echo; GiveEgg then reads that same field and adds its own bit, so finds and payout share
 * one integer.
 */
#include "games/quillnap/logic/room/features/MemoryFeature.h"

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

void MemoryFeature::Tick()
{
    for (SimPlayer& p : Room.Players)
    {
        int& echo = p.Farm.Echo;
        if (p.Away || p.Loading || p.OnTrain() || p.Held(Room.Now) || Room.GivesWay(p) ||
            EchoRules::Count(echo) == EchoRules::MemoryCount)
            continue;
        const Vec3 from = SweptFrom(p, FastSweepMax);
        for (int memory = 0; memory < EchoRules::MemoryCount; ++memory)
        {
            const Vec3& spot = Room.Dimension.MemorySpots[memory];
            if (EchoRules::Has(echo, memory) || Spaces::Of(spot) != p.Space() ||
                SegmentDistance(from, p.Position, spot) > EchoRules::PickupReach)
                continue;
            // One bit for each memory: with memories 0 and 2 found echo is 5, and memory 3 adds 8
            // to make 13.
            echo |= 1 << memory;
            p.Dirty = true;
            ++Room.Totals.MemoriesFound;
            Room.Emit<SimEventKind::MemoryFound>(p.UserId, {.Memory = memory, .Found = echo, .Memories = EchoRules::Count(echo)});
        }
        GiveEgg(p);
    }
}

/// Once for each farm that has all memories. Without any room it stays due.
void MemoryFeature::GiveEgg(SimPlayer& p)
{
    if (p.Loading || !EchoRules::EggDue(p.Farm.Echo))
        return;
    const Species& species = SpeciesCatalog::Echo;
    const std::optional<int> slot = Room.Incubators.Give(p, species);
    if (!slot)
        return;
    // Set only after Give returned a slot, so a failed attempt leaves the egg due.
    p.Farm.Echo |= EchoRules::EggBit;
    ++Room.Totals.EchoEggs;
    // A negative slot still counts as given; the event then carries the owed count.
    Room.Emit<SimEventKind::EchoEgg>(p.UserId, {.Egg = species.Index, .At = {p.Plot, *slot}, .More = *slot >= 0 ? 0 : p.Farm.OwedCount()});
}

}
