/*
 * Runs a recurring event in which crystals lie on the map and go to players who pass close by.
 * `StartClock` sets the first due time, `Tick` ends and starts blooms by the room's clock, and
 * `PickUp` gives crystals out only while a bloom is on. `Crystals` and `Until` are reset together,
 * so an `Until` of 0 goes with an empty list.
 */
#include "games/quillnap/logic/room/features/BloomFeature.h"

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Blooms begin at their own time, however late the step, and so end at it.
void BloomFeature::Tick()
{
    const auto endIfOver = [&] {
        if (Until > 0.0 && Room.Now >= Until)
            End();
    };
    // The old bloom has to end before the loop: `Start` wipes the crystals and `Until`, and
    // `BloomEnded` would never be sent for it.
    endIfOver();
    for (; Room.Now >= NextAt; NextAt += GreatBloom::EverySeconds)
    {
        Start(NextAt);
        // One late step may pass several due times, so a bloom that is already over ends here
        // before the next begins.
        endIfOver();
    }
}

void BloomFeature::Start(double at)
{
    Crystals.clear();
    Until = 0.0;
    if (Room.Players.empty())
        return;
    Crystals = GreatBloom::Place(Layout, _rng, Room.BestOpen());
    Until = at + GreatBloom::LastsSeconds;
    const int placed = static_cast<int>(Crystals.size());
    ++Room.Totals.Blooms;
    Room.Totals.CrystalsPlaced += placed;
    Room.Emit<SimEventKind::BloomStarted>({.Crystals = placed, .Left = Until - Room.Now});
}

int BloomFeature::Left() const { return static_cast<int>(std::ranges::count(Crystals, false, &Crystal::Taken)); }

void BloomFeature::End()
{
    Room.Emit<SimEventKind::BloomEnded>({.CrystalsLeft = Left()});
    Crystals.clear();
    Until = 0.0;
}

void BloomFeature::PickUp()
{
    if (Crystals.empty() || !On())
        return;
    for (SimPlayer& p : Room.Players)
    {
        if (p.Away || p.Loading)
            continue;
        // The whole stretch from an earlier position is tested, not just the present point.
        const Vec3 from = SweptFrom(p, SweepFor(p, CrystalSweepMax));
        for (Crystal& crystal : Crystals)
        {
            if (crystal.Taken || SegmentDistance(from, p.Position, crystal.Position) > GreatBloom::PickupReach)
                continue;
            // If two players reach a crystal in the same step, the one earlier in the room's list
            // gets it.
            crystal.Taken = true;
            FarmRules::Add(p.Farm.Items.Crystals, 1);
            p.Dirty = true;
            ++Room.Totals.CrystalsTaken;
            Room.Emit<SimEventKind::CrystalTaken>(p.UserId, {.Crystal = crystal.Index, .Crystals = p.Farm.Items.Crystals, .At = crystal.Biome});
        }
    }
}

bool BloomFeature::On() const { return Until > 0.0 && Room.Now < Until; }

}
