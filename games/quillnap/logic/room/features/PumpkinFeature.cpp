/*
 * Lays out pumpkins on a fixed schedule, lets players collect them by moving past, and clears them
 * when time is up. Tick drives Start and End, while PickUp does the collecting and works only
 * while On. Until above 0 marks a collection that has not been ended yet.
 */
#include "games/quillnap/logic/room/features/PumpkinFeature.h"

#include "games/quillnap/logic/economy/SpeciesCatalog.h"
#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

void PumpkinFeature::Tick()
{
    const auto endIfOver = [&] {
        if (Until > 0.0 && Room.Now >= Until)
            End();
    };
    endIfOver();
    // After a long gap, overdue collections are started and ended one by one. With ninety seconds
    // every ten minutes, one due at 600 s and handled at 700 s has Until 690 and ends at once.
    for (; Room.Now >= NextAt; NextAt += PumpkinCollection::EverySeconds)
    {
        Start(NextAt, ++_round);
        endIfOver();
    }
}

void PumpkinFeature::Start(double at, int number)
{
    All.clear();
    Until = 0.0;
    _takenByBots = 0;
    // An empty room skips its turn: Until stays 0, though Tick has already used up the number.
    if (Room.Players.empty())
        return;
    All = PumpkinCollection::Place(Room.Dimension, _rng, Room.Portals.OpenFor());
    Until = at + PumpkinCollection::LastsSeconds;
    const int placed = static_cast<int>(All.size());
    ++Room.Totals.PumpkinCollections;
    Room.Totals.PumpkinsPlaced += placed;
    Room.Emit<SimEventKind::PumpkinsStarted>({.Pumpkins = placed, .Left = Until - Room.Now, .Collection = number});
}

int PumpkinFeature::Left() const { return static_cast<int>(std::ranges::count(All, false, &Pumpkin::Taken)); }

int PumpkinFeature::TakenCount(std::string_view userId) const
{
    // An empty id gives 0 instead of matching pumpkins whose TakenBy is empty.
    return userId.empty() ? 0 : static_cast<int>(std::ranges::count(All, userId, &Pumpkin::TakenBy));
}

void PumpkinFeature::End()
{
    // Before the clear, or the event would report none left.
    Room.Emit<SimEventKind::PumpkinsEnded>({.PumpkinsLeft = Left()});
    All.clear();
    Until = 0.0;
}

void PumpkinFeature::PickUp()
{
    if (All.empty() || !On())
        return;
    for (SimPlayer& p : Room.Players)
    {
        if (p.Loading || !Room.Heads.RoamsDimension(p))
            continue;
        const Vec3 from = SweptFrom(p, FastSweepMax);
        for (Pumpkin& pumpkin : All)
        {
            if (pumpkin.Taken || SegmentDistance(from, p.Position, pumpkin.Position) > PumpkinCollection::PickupReach)
                continue;
            // Once the bots' budget is used up, a player who gives way takes nothing more; the
            // others go on.
            if (Room.GivesWay(p) && _takenByBots >= PumpkinCollection::PoolBotBudget)
                break;
            pumpkin.Taken = true;
            pumpkin.TakenBy = p.UserId;
            _takenByBots += p.IsBot;
            ++Room.Totals.PumpkinsTaken;
            Room.Candy.Give(p, PumpkinCollection::Candy, CandySource::Pumpkin, pumpkin.Biome);
            // TakenBy is already set, so the count includes this pumpkin, and CandyNow includes
            // the candy just given.
            Room.Emit<SimEventKind::PumpkinTaken>(p.UserId, {.Which = RoomEvent::PackPumpkin(pumpkin.Index, TakenCount(p.UserId)),
                                                             .CandyNow = p.Farm.Items.Candy,
                                                             .Spot = pumpkin.Position});
        }
    }
}

bool PumpkinFeature::DebugNow()
{
    if (!Room.Started || On() || Room.Players.empty())
        return false;
    // Leaves NextAt alone, so the regular schedule goes on; -1 marks a collection outside the
    // numbering.
    Start(Room.Now, -1);
    return On();
}

bool PumpkinFeature::On() const { return Until > 0.0 && Room.Now < Until; }

}
