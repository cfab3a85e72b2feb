/*
 * Copies a race into a fixed record of up to `Slots` racers and gives those who run or have
 * finished a standing. `Of` fills the stage, number and racers first, because `Rank` reads them
 * from the record. Finishers are ordered by place; runners start from the order in `before` and
 * change only when one is clearly ahead. The queries after that work on the record alone, apart
 * from `RingAt`, which asks the map.
 */
#include "games/quillnap/session/wire/RaceNet.h"

#include <limits>
#include <vector>

#include "games/quillnap/logic/room/SimPlayer.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap
{

using namespace Logic;

RacerNet RacerNet::Of(const Logic::Racer& racer, uint64_t agent)
{
    RacerNet net;
    net.Agent = agent;
    net.NextRing = static_cast<uint8_t>(std::clamp(racer.NextRing, 0, RaceRules::RingCount));
    net.Place = Wire::Fit<uint8_t>(racer.Place);
    // Shifted by one so that 0 can mean still racing: reason 2 is stored as 3, and `OutWhy` takes
    // the one off again.
    net.Out = racer.Out ? static_cast<uint8_t>(1 + static_cast<int>(racer.OutWhy)) : 0;
    net.Person = racer.Person;
    net.Seconds = static_cast<float>(std::max(0.0, racer.Seconds));
    net.Samples = Wire::Fit<uint16_t>(racer.Samples);
    net.Tokens = Wire::Fit<uint8_t>(racer.Tokens);
    return net;
}

RaceNet RaceNet::Of(const NitroRace& race, const Wire::AgentOf& agentOf, const Wire::PlayerOf& playerOf, const RaceNet& before)
{
    RaceNet net;
    net.Stage = static_cast<uint8_t>(race.Stage);
    net.Number = Wire::Fit<uint16_t>(race.Number);
    net.NextAllowedAt = race.NextAllowedAt;
    if (!race.Active())
        return net;

    net.Finishers = Wire::Fit<uint8_t>(race.Finishers);
    net.Starter = agentOf(race.StarterUserId);
    net.CalledAt = race.CalledAt;
    net.StartsAt = race.StartsAt;
    net.EndsBy = race.EndsBy;
    net.OverAt = net.Over() ? race.OverAt : 0.0;
    // Racers past the last slot are left out. Slots keep the race's order, so an index means the
    // same racer in both lists, which `RankRunners` needs.
    net.Count = static_cast<uint8_t>(std::min<size_t>(race.Racers.size(), Slots));
    for (int i = 0; i < net.Count; ++i)
        net.Racers[i] = RacerNet::Of(race.Racers[i], agentOf(race.Racers[i].UserId));
    net.Rank(race, playerOf, before);
    return net;
}

void RaceNet::Rank(const NitroRace& race, const Wire::PlayerOf& playerOf, const RaceNet& before)
{
    if (Running() || Over())
        RankFinishers();
    if (Running())
        RankRunners(race, playerOf, before);
}

void RaceNet::RankFinishers()
{
    const auto ranked = [](const RacerNet& racer) { return racer.Finished() && !racer.IsOut(); };
    for (int j = 0; j < Count; ++j)
    {
        if (!ranked(Racers[j]))
            continue;
        int ahead = 0;
        // Equal places fall back on slot order, so no two share a standing: places 1, 2, 2 become
        // 1, 2, 3.
        for (int l = 0; l < Count; ++l)
            ahead += ranked(Racers[l]) && (Racers[l].Place < Racers[j].Place || (Racers[l].Place == Racers[j].Place && l < j));
        Racers[j].Standing = static_cast<uint8_t>(1 + ahead);
    }
}

void RaceNet::RankRunners(const NitroRace& race, const Wire::PlayerOf& playerOf, const RaceNet& before)
{
    struct Runner
    {
        int Index, Ring;
        float Left;    ///< metres to that ring
        int Was;       ///< standing that clients know
    };
    constexpr int Unknown = std::numeric_limits<int>::max();
    const bool sameRace = before.Active() && before.Number == Number;
    const auto& rings = ValleyLayout::Current().RaceRings;

    std::vector<Runner> runners;
    for (int i = 0; i < Count; ++i)
    {
        if (!Racers[i].Running())
            continue;
        // `NextRing` may equal `RingCount`, one past the last index. A player who can't be found
        // keeps the largest distance and so passes nobody bound for the same ring.
        Runner runner{i, std::min<int>(Racers[i].NextRing, RaceRules::RingCount - 1), std::numeric_limits<float>::max(), Unknown};
        if (const SimPlayer* player = playerOf(race.Racers[i].UserId))
            runner.Left = Platform::Logic::Flat::DistanceXZ(player->Position, rings[runner.Ring]);
        const RacerNet was = before.Racer(i);
        if (sameRace && was.Agent == Racers[i].Agent && was.Running() && was.Standing != 0)
            runner.Was = was.Standing;
        runners.push_back(runner);
    }
    // Racers without a known standing come last, in slot order.
    std::ranges::stable_sort(runners, {}, &Runner::Was);

    // Only neighbours change places, so that two side by side don't swap all the time: being a little nearer isn't an order that
    // a sort could use.
    const auto passes = [](const Runner& a, const Runner& b) {
        // With a margin of 1 m, 10.0 m against 10.5 m changes nothing, but 9.0 m against 10.5 m
        // passes. A further ring needs no margin.
        return a.Ring != b.Ring ? a.Ring > b.Ring : a.Left + StandingMargin < b.Left;
    };
    // Ends, because each swap moves up a racer who is ahead by ring or distance, so a pair never
    // swaps back.
    for (bool swapped = true; swapped;)
    {
        swapped = false;
        for (size_t k = 1; k < runners.size(); ++k)
            if (passes(runners[k], runners[k - 1]))
            {
                std::swap(runners[k], runners[k - 1]);
                swapped = true;
            }
    }

    // Empty slots have place 0 and don't count. With two finishers the first runner stands third.
    int standing = static_cast<int>(std::ranges::count_if(Racers, [](const RacerNet& r) { return r.Finished() && !r.IsOut(); }));
    for (const Runner& runner : runners)
        Racers[runner.Index].Standing = static_cast<uint8_t>(++standing);
}

double RaceNet::SecondsLeft(double serverTime) const
{
    return Joining() ? Wire::SecondsUntil(StartsAt, serverTime) : Running() ? Wire::SecondsUntil(EndsBy, serverTime) : 0.0;
}

int RaceNet::IndexOf(uint64_t agent) const
{
    // Agent 0 marks players who have left, so it must match nobody.
    for (int i = 0; agent != 0 && i < Count; ++i)
        if (Racer(i).Agent == agent)
            return i;
    return -1;
}

int RaceNet::NextRingOf(uint64_t agent) const
{
    return Running() && InIt(agent) ? std::min<int>(Racer(IndexOf(agent)).NextRing, RaceRules::RingCount - 1) : -1;
}

RacerNet RaceNet::InPlace(int place) const
{
    for (int i = 0; i < Count; ++i)
        if (Racer(i).Place == place)
            return Racer(i);
    return {};
}

int RaceNet::StillRunning() const
{
    int running = 0;
    // Counts those waiting for the start as well, since a racer counts as running until finished
    // or out.
    for (int i = 0; i < Count; ++i)
        running += Racer(i).Running();
    return running;
}

Vec3 RaceNet::RingAt(int ring) { return ValleyLayout::Current().RaceRings[std::clamp(ring, 0, RaceRules::RingCount - 1)]; }

}
