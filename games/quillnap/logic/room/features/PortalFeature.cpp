/*
 * Moves players through the portals and keeps count of who is in the dimension. Tick tests the
 * path of the last step, so a fast player cannot run through a portal between two ticks, and hands
 * a touch to Pass, which refuses it or moves the body. Count and OpenFor only read the players.
 */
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
    // PortalReadyAt keeps a player who has just come out from being sent straight back.
    for (SimPlayer& p : Room.Players)
        if (!p.Away && !p.OnTrain() && !p.Held(Room.Now) && Room.Now >= p.PortalReadyAt &&
            PortalRules::Touches(SweptFrom(p, PortalRules::SweepMax), p.Position, p.Space()))
            Pass(p);
}

/// Into the dimension only with empty hands and out of a race; back with whatever a player carries.
void PortalFeature::Pass(SimPlayer& p)
{
    // Read before the move, since the exit, the yaw and the event all depend on the side the
    // player leaves.
    const EggSpace from = p.Space();
    const bool racing = Room.Race.InIt(p.UserId);
    if (from == EggSpace::Main && (p.Carrying() || racing))
    {
        // A refusal does not set PortalReadyAt, so a player standing in the portal gets here again
        // and again; this limits how often it is told and counted.
        if (Room.Now - p.PortalToldAt < PortalRules::RefuseEvery)
            return;
        p.PortalToldAt = Room.Now;
        ++Room.Totals.PortalRefusals;
        const ActionResult why = p.Carrying() ? ActionResult::HandsFull : ActionResult::Racing;
        return Room.Emit<SimEventKind::PortalRefused>(p.UserId, {.Why = why, .Portal = PortalRules::MainPortal()});
    }

    const Vec3 exit = PortalRules::ExitOf(from);
    Room.MoveBody(p, exit, PortalRules::ExitYawOf(from), PortalRules::HoldSeconds);
    p.PortalReadyAt = Room.Now + PortalRules::RearmSeconds;
    // -1 stands for empty hands. PortalIn needs neither value, because carriers were refused
    // above.
    const int egg = p.Carry ? p.Carry->Species : -1, eggFrom = p.Carry ? p.Carry->Biome : -1;
    switch (from)
    {
    case EggSpace::Main:
        ++Room.Totals.PortalsIn;
        Room.Emit<SimEventKind::PortalIn>(p.UserId, {.Exit = exit});
        break;
    case EggSpace::Dimension:
        ++Room.Totals.PortalsHome;
        Room.Emit<SimEventKind::PortalHome>(p.UserId, {.Egg = egg, .From = eggFrom, .Exit = exit});
        break;
    case EggSpace::Hollow:
        ++Room.Totals.PortalsStation;
        Room.Emit<SimEventKind::PortalStation>(p.UserId, {.Egg = egg, .From = eggFrom, .Exit = exit});
        break;
    }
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
        // Bot elsewhere 1, bot in the dimension 2, person elsewhere 3, person there 4. A higher
        // rank replaces the result even with a nearer biome; equal ranks keep the farthest. With
        // no loaded player FirstBiome remains.
        const int rank = 1 + there + 2 * p.IsPerson;
        if (rank < bestRank)
            continue;
        best = rank > bestRank ? p.DimensionOpenTo() : std::max(best, p.DimensionOpenTo());
        bestRank = rank;
    }
    return best;
}

}
