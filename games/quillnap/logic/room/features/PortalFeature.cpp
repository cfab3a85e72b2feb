#include "games/quillnap/logic/room/features/PortalFeature.h"

#include "games/quillnap/logic/events/EggClock.h"
#include "games/quillnap/logic/map/PortalRules.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

void PortalFeature::Count()
{
    PeopleBeyond = PlayersBeyond = 0;
    for (const SimPlayer& p : Room.Players)
        if (!p.Away && p.Space() == EggSpace::Dimension)
        {
            ++PlayersBeyond;
            PeopleBeyond += p.IsPerson;
        }
}

void PortalFeature::Tick()
{
    for (SimPlayer& p : Room.Players)
        if (!p.Away && !p.OnTrain() && !p.Held(Room.Now) && Room.Now >= p.PortalReadyAt &&
            PortalRules::Touches(SweptFrom(p, PortalRules::SweepMax), p.Position, p.Space()))
            Pass(p);
}

/// Into the dimension only with empty hands and out of a race; back with whatever a player carries.
void PortalFeature::Pass(SimPlayer& p)
{
    const EggSpace from = p.Space();
    const bool racing = Room.Race.InIt(p.UserId);
    if (from == EggSpace::Main && (p.Carrying() || racing))
    {
        if (Room.Now - p.PortalToldAt < PortalRules::RefuseEvery)
            return;
        p.PortalToldAt = Room.Now;
        ++Room.Totals.PortalRefusals;
        const ActionResult why = p.Carrying() ? ActionResult::HandsFull : ActionResult::Racing;
        return Emit(SimEventKind::PortalRefused,
                    {.UserId = p.UserId, .Level = static_cast<int>(why), .Point = PortalRules::MainPortal()});
    }

    struct Way
    {
        SimEventKind Kind;
        int RoomTotals::*Total;
    };
    static constexpr Way Ways[] = {
        {SimEventKind::PortalIn, &RoomTotals::PortalsIn},
        {SimEventKind::PortalHome, &RoomTotals::PortalsHome},
        {SimEventKind::PortalStation, &RoomTotals::PortalsStation},
    };
    const Way& way = Ways[static_cast<int>(from)];
    Room.MoveBody(p, PortalRules::ExitOf(from), PortalRules::ExitYawOf(from), PortalRules::HoldSeconds);
    p.PortalReadyAt = Room.Now + PortalRules::RearmSeconds;
    ++(Room.Totals.*way.Total);
    SimEvent event{.UserId = p.UserId, .Amount = p.HoldUntil, .First = p.Carrying(), .Point = PortalRules::ExitOf(from)};
    if (p.Carry)
    {
        event.Species = p.Carry->Species;
        event.Rarity = p.Carry->Rarity;
        event.Biome = p.Carry->Biome;
    }
    Emit(way.Kind, event);
}

/// The farthest biome to fill with pumpkins and heads: by the people who are there, else by all people, else by the bots.
int PortalFeature::OpenFor() const
{
    int best = DimensionLayout::FirstBiome, bestRank = 0;
    for (const SimPlayer& p : Room.Players)
    {
        if (p.Loading)
            continue;
        const bool there = !p.Away && p.Space() == EggSpace::Dimension;
        const int rank = 1 + there + 2 * p.IsPerson;
        if (rank < bestRank)
            continue;
        best = rank > bestRank ? p.DimensionOpenTo() : std::max(best, p.DimensionOpenTo());
        bestRank = rank;
    }
    return best;
}

}
