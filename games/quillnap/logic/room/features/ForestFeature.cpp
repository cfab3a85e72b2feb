/*
 * Leads players along a chain of wisp spots until the forest opens for their farm, and handles the
 * lute and the tree. StepWisps and PickUpLute go over all players in the room, while PlayLute and
 * BloomTree act for one. A wisp's progress lives in the player's WispShown, WispStage and
 * WispSince; what is won for good goes into the farm, and Dirty is set with it.
 */
#include "games/quillnap/logic/room/features/ForestFeature.h"

#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/events/ForestLute.h"
#include "games/quillnap/logic/events/ForestQuests.h"
#include "games/quillnap/logic/events/VaultRules.h"
#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

void ForestFeature::StepWisps()
{
    for (SimPlayer& p : Room.Players)
        if (!p.Away && !p.Loading && WispTrail::Shows(p.Farm))
            FollowWisp(p);
        else
        {
            // Clearing both makes the next showing begin again at stage 0 with a new WispSeen.
            p.WispShown = false;
            p.WispStage = 0;
        }
}

// Every change of stage goes through here, so WispSince restarts each time and the wait for the
// way back is counted from the latest move.
template <SimEventKind News>
void ForestFeature::MoveWisp(SimPlayer& p, int stage, int& total)
{
    p.WispStage = stage;
    p.WispSince = Room.Now;
    ++total;
    Room.Emit<News>(p.UserId, {.Stage = stage, .At = WispTrail::BiomeOf(stage), .Spot = WispTrail::SpotOf(Layout, stage)});
}

void ForestFeature::FollowWisp(SimPlayer& p)
{
    if (!std::exchange(p.WispShown, true))
        MoveWisp<SimEventKind::WispSeen>(p, 0, Room.Totals.WispSightings);

    const Vec3& spot = WispTrail::SpotOf(Layout, p.WispStage);
    const Vec3 from = SweptFrom(p, SweepFor(p, WispTrail::SweepMax));
    // Measured against the stretch covered since `from`, not just the present position, so a fast
    // player who runs through the spot between two steps still reaches it.
    if (SegmentDistance(from, p.Position, spot) <= WispTrail::Reach)
    {
        if (p.WispStage < WispTrail::LastSpot)
            return MoveWisp<SimEventKind::WispMoved>(p, p.WispStage + 1, Room.Totals.WispMoves);
        p.Farm.Forest = true;
        p.Dirty = true;
        p.WispShown = false;
        p.WispStage = 0;
        ++Room.Totals.ForestsOpened;
        return Room.Emit<SimEventKind::ForestOpened>(p.UserId, {.At = ValleyLayout::ForestBiome, .Farm = p.Plot, .Spot = spot});
    }
    // At stage 0 there is no earlier spot to fall back to, and the index below would be -1.
    if (p.WispStage < 1)
        return;
    // It waits while the player stands where it last was.
    if (Flat::DistanceXZ(p.Position, WispTrail::SpotOf(Layout, p.WispStage - 1)) <= WispTrail::Reach)
        p.WispSince = Room.Now;
    else if (Room.Now - p.WispSince >= WispTrail::BackSeconds)
        MoveWisp<SimEventKind::WispBack>(p, p.WispStage - 1, Room.Totals.WispBacks);
}

void ForestFeature::PickUpLute()
{
    for (SimPlayer& p : Room.Players)
    {
        // The check along z is a cheap first sieve: who is farther off than the longest sweep plus
        // the reach can't have touched the lute, so the segment test is spared.
        if (p.Away || p.Loading || p.Farm.Lute || Room.GivesWay(p) ||
            std::abs(p.Position.z - Layout.LuteSpot.z) > FastSweepMax + ForestLute::PickupReach)
            continue;
        if (SegmentDistance(SweptFrom(p, FastSweepMax), p.Position, Layout.LuteSpot) > ForestLute::PickupReach)
            continue;
        p.Farm.Lute = true;
        p.Dirty = true;
        ++Room.Totals.LutesFound;
        Room.Emit<SimEventKind::LuteFound>(p.UserId, {.Spot = Layout.LuteSpot});
    }
}

ActionResult ForestFeature::PlayLute(SimPlayer& p)
{
    if (p.Loading)
        return FarmLoading;
    if (!p.Farm.Lute)
        return NoLute;
    if (p.Stunned(Room.Now))
        return Stunned;
    if (Room.Now < p.LuteReadyAt)
        return LuteCooldown;
    // The cooldown starts even when no guardian is near enough to be lulled.
    p.LuteReadyAt = Room.Now + ForestLute::CooldownSeconds;
    const double until = Room.Now + ForestLute::SleepSeconds;
    int lulled = 0;
    for (GuardianBrain& guardian : Room.Guardians)
        if (Flat::DistanceXZ(guardian.Position, p.Position) <= ForestLute::LullRadius)
        {
            guardian.Lull(until);
            ++lulled;
        }
    ++Room.Totals.LutesPlayed;
    Room.Totals.GuardiansLulled += lulled;
    Room.Emit<SimEventKind::LutePlayed>(p.UserId, {.Lulled = lulled, .Left = until - Room.Now, .Spot = p.Position});
    return Ok;
}

void ForestFeature::BloomTree(SimPlayer& p)
{
    if (!EnchantedTree::Ready(p.Farm) || !InReach(p.Position, ValleyLayout::TreeSpot, EnchantedTree::Reach))
        return;
    // Until now Tree was a count that HandFeature::Deposit raised egg by egg; the bloom replaces
    // it and brings the net.
    p.Farm.Tree = EnchantedTree::Bloomed;
    p.Farm.Net = true;
    p.Dirty = true;
    ++Room.Totals.TreesBloomed;
    Room.Emit<SimEventKind::TreeBloomed>(p.UserId, {.Farm = p.Plot, .Spot = ValleyLayout::TreeSpot});
}

}
