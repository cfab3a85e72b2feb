// The nitro race: whoever is mounted at the gate calls it, others join, then it goes through ten rings. A racer is judged by
// the whole way of a step, so that nobody is too fast for a ring, and several who finish in one step come in fairly.

#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

// Runs one nitro race at a time through the stages Joining, Running and Over. StartRace opens the
// joining, StepRace drives the rest by the clock, and BeginRace keeps only those who stand at the
// start. In each running step JudgeRacer moves every racer on through the rings and notes
// crossings of the line in _crossings; FinishInOrder then hands out places. Racers who drop out
// stay in Race.Racers, marked Out, so pointers into the list hold for the whole step.
bool EggSim::CanFinishRace(const SimPlayer& p) const { return RaceRules::CanFinish(Layout, p.Farm.Speed, p.MountFactor()); }

/// What calling and joining have in common.
ActionResult EggSim::MayRace(const SimPlayer& p) const
{
    if (p.Loading)
        return FarmLoading;
    if (p.Carrying())
        return HandsFull;
    if (!p.Riding())
        return NotMounted;
    if (!RaceRules::AtGate(p.Position, ReachSlack))
        return NotHere;
    return CanFinishRace(p) ? Ok : TooSlow;
}

void EggSim::EnterRace(SimPlayer& p)
{
    Race.Racers.push_back({.UserId = p.UserId, .Person = p.IsPerson});
    // A boost can't be carried into the race. EndBoost tells whether there was one, which adds 1
    // or 0.
    Totals.BoostsEndedByRace += EndBoost(p);
}

ActionResult EggSim::StartRace(SimPlayer& p)
{
    if (const ActionResult result = MayRace(p); result != Ok)
        return result;
    if (Race.Active())
        return RaceOn;
    if (Now < Race.NextAllowedAt)
        return RaceCooldown;
    // Nothing in Race has been touched up to here, so a refused call leaves it as it was.
    Race.Reset();
    Race.StarterUserId = p.UserId;
    Race.Stage = RaceStage::Joining;
    ++Race.Number;
    Race.CalledAt = Now;
    Race.StartsAt = Now + RaceRules::JoinSeconds;
    // Counted from the start, not from the call. With 20 seconds to join and 120 to race, a race
    // called at 100 would start at 120 and end by 240.
    Race.EndsBy = Race.StartsAt + RaceRules::MaxSeconds;
    EnterRace(p);
    ++Totals.Races;
    Emit(SimEventKind::RaceCalled,
         {.UserId = p.UserId, .Level = Race.Number, .Amount = Race.StartsAt, .Point = RaceRules::Gate()});
    return Ok;
}

ActionResult EggSim::JoinRace(SimPlayer& p)
{
    if (!Race.Joining())
        return NotJoining;
    // Asking again is fine for someone who is in. Who has dropped out can't come back into the
    // same race.
    if (const Racer* racer = Race.Of(p.UserId))
        return racer->Running() ? Ok : NotJoining;
    if (const ActionResult result = MayRace(p); result != Ok)
        return result;
    // Counts those who dropped out as well, since they stay in the list.
    if (static_cast<int>(Race.Racers.size()) >= RaceRules::MaxRacers)
        return Full;
    EnterRace(p);
    Emit(SimEventKind::RaceJoined, {.UserId = p.UserId, .Level = static_cast<int>(Race.Racers.size())});
    return Ok;
}

void EggSim::RacerOut(Racer& racer, RaceOut why)
{
    racer.Out = true;
    racer.OutWhy = why;
    ++Totals.RaceOuts;
    Emit(SimEventKind::RaceLeft, {.UserId = racer.UserId, .Level = static_cast<int>(why)});
}

/// The player of a racer that is still in it. Who left or reloads the farm drops out here.
SimPlayer* EggSim::StillRacing(Racer& racer)
{
    if (!racer.Running())
        return nullptr;
    SimPlayer* p = Find(racer.UserId);
    if (!p || p->Away)
        RacerOut(racer, RaceOut::Left);
    else if (p->Loading)
        RacerOut(racer, RaceOut::FarmLoading);
    else
        return p;
    return nullptr;
}

void EggSim::StepRace()
{
    switch (Race.Stage)
    {
    case RaceStage::None: break;
    case RaceStage::Joining:
        // Called for its effect alone: whoever leaves or loads while others join is out at once,
        // not only at the start.
        for (Racer& racer : Race.Racers)
            StillRacing(racer);
        if (Now >= Race.StartsAt)
            BeginRace();
        break;
    case RaceStage::Running: RunRace(); break;
    case RaceStage::Over:
        if (Now >= Race.OverAt + RaceRules::ResultsSeconds)
            Race.Reset();
        break;
    }
}

void EggSim::BeginRace()
{
    int started = 0;
    for (Racer& racer : Race.Racers)
    {
        SimPlayer* p = StillRacing(racer);
        if (!p)
            continue;
        // Joining happens at the gate, but what counts is where the racer stands when the race
        // begins.
        if (!InReach(p->Position, Layout.RaceStart, RaceRules::StartReach))
        {
            RacerOut(racer, RaceOut::NotAtStart);
            continue;
        }
        racer.NextRing = 0;
        // Forgets the pad of an earlier race, so that the first one touched counts as new.
        p->LastPad = -1;
        ++started;
        // Counted here and not on joining, so people who never started are left out.
        Race.PeopleRaced += racer.Person;
    }
    // Goes straight to Over, so the cooldown applies to a race that nobody started too.
    if (started == 0)
        return EndRace();
    Race.Stage = RaceStage::Running;
    Emit(SimEventKind::RaceStarted, {.Level = started, .Amount = Race.EndsBy, .Point = Layout.RaceStart});
}

void EggSim::RunRace()
{
    // The entries point into Race.Racers and are good for one step only.
    _crossings.clear();
    for (Racer& racer : Race.Racers)
        if (SimPlayer* p = StillRacing(racer))
            JudgeRacer(*p, racer);
    // Places are given after everyone has been judged; otherwise the order of joining would decide
    // between racers who arrive in the same step.
    FinishInOrder();
    // Checked after the finishes, so whoever crosses the line in the very last step still gets a
    // place.
    if (std::ranges::none_of(Race.Racers, &Racer::Running) || Now >= Race.EndsBy)
        EndRace();
}

/// One step of a racer: pads on the way, then rings, each in its turn.
void EggSim::JudgeRacer(SimPlayer& p, Racer& racer)
{
    const Trail::Entry* before = p.Trail.Past(1);
    // Without a previous position, or after a jump beyond SweepMax, only the point where the racer
    // now stands is judged.
    const bool swept = before && Flat::DistanceXZ(before->Position, p.Position) <= RaceRules::SweepMax;
    const Vec3 from = swept ? before->Position : p.Position;
    TakePads(p, from);

    // A fast racer can take several rings in one step. The first one missed ends the search, so no
    // ring can be left out.
    while (racer.NextRing < RaceRules::RingCount)
    {
        const Vec3& ring = Layout.RaceRings[racer.NextRing];
        if (SegmentDistance(from, p.Position, ring) > RaceRules::RingRadius)
            return;
        // NextRing is not moved on here. A bot that has to wait for people is therefore still at
        // the last ring in the next step and is judged again.
        if (racer.NextRing == RaceRules::RingCount - 1)
        {
            const float fraction = swept ? RaceRules::CrossingFraction(from, p.Position, ring, RaceRules::RingRadius) : 1.0f;
            const double began = swept ? before->At : Now;
            // The moment of crossing lies within the step: from 10.0 to 10.2 with a fraction of
            // 0.25 it is 10.05.
            _crossings.push_back({&racer, fraction, began + (Now - began) * fraction});
            return;
        }
        Emit(SimEventKind::RaceRing, {.UserId = p.UserId, .Level = racer.NextRing, .Point = ring});
        ++racer.NextRing;
    }
}

void EggSim::TakePads(SimPlayer& p, const Vec3& from)
{
    for (int pad = 0; pad < RaceRules::PadCount; ++pad)
    {
        if (SegmentDistance(from, p.Position, Layout.RacePads[pad]) > RaceRules::PadRadius)
            continue;
        // Has to be worked out before NitroUntil is moved on. Staying on a pad keeps the nitro
        // fresh without another event; a different pad, or the same one after the nitro ran out,
        // counts as new.
        const bool again = p.Nitro(Now) && pad == p.LastPad;
        p.NitroUntil = Now + RaceRules::NitroSeconds;
        if (again)
            continue;
        p.LastPad = pad;
        ++Totals.Nitros;
        Emit(SimEventKind::Nitro, {.UserId = p.UserId, .Level = pad, .Amount = p.NitroUntil, .Point = Layout.RacePads[pad]});
    }
}

/// The earlier on the line the better the place. Bots wait there until every person is done; they are judged again next step.
void EggSim::FinishInOrder()
{
    // Equal fractions fall back on the address, which within one list means that the earlier entry
    // goes first.
    std::sort(_crossings.begin(), _crossings.end(), [](const FinishCrossing& a, const FinishCrossing& b) {
        return a.Fraction != b.Fraction ? a.Fraction < b.Fraction : a.Racer < b.Racer;
    });
    // Say a bot crosses at 0.2 and the last person at 0.6. The first pass skips the bot and
    // finishes the person; now no person is running, and the second pass brings in the bot behind
    // them. Those already placed are no longer running and are passed over.
    for (int pass = 0; pass < 2; ++pass)  // bots that wait for people come in behind them
        for (const FinishCrossing& crossing : _crossings)
        {
            SimPlayer* p = crossing.Racer->Running() ? Find(crossing.Racer->UserId) : nullptr;
            if (p && (!p->IsBot || Race.PeopleRunning() < 1))
                Finish(*p, *crossing.Racer, crossing.At);
        }
    _crossings.clear();
}

void EggSim::Finish(SimPlayer& p, Racer& racer, double crossedAt)
{
    const bool podium = Race.PodiumPays();
    racer.Seconds = std::max(0.0, crossedAt - Race.StartsAt);
    // In a step from 30.0 to 30.2 seconds, that bot crossed at 30.04 and the person at 30.12. The
    // bot comes second and is given 30.12 as well.
    for (const Racer& other : Race.Racers)
        if (other.Finished())
            racer.Seconds = std::max(racer.Seconds, other.Seconds);  // a place never has a better time than the one before
    racer.NextRing = RaceRules::RingCount;
    racer.Place = ++Race.Finishers;
    racer.Samples = RaceRules::SamplesFor(racer.Place, podium);
    racer.Tokens = RaceRules::TokensFor(racer.Place, podium);
    FarmRules::Add(p.Farm.Items.Samples, racer.Samples);
    FarmRules::Add(p.Farm.Items.Tokens, racer.Tokens);
    p.Dirty = true;
    ++Totals.RaceFinishes;
    const Vec3& line = Layout.RaceRings.back();
    // JudgeRacer sends no event for the last ring, because a crossing there may still have to
    // wait; it follows here, once the finish is certain.
    Emit(SimEventKind::RaceRing, {.UserId = p.UserId, .Level = RaceRules::RingCount - 1, .Point = line});
    Emit(SimEventKind::RaceFinished, {.UserId = p.UserId,
                                      .Level = racer.Place,
                                      .Item = racer.Tokens,
                                      .Amount = static_cast<double>(racer.Samples),
                                      .First = podium,
                                      .Seconds = racer.Seconds,
                                      .Point = line});
}

void EggSim::EndRace()
{
    // Running out of time is marked directly and not through RacerOut, so it sends no RaceLeft and
    // doesn't count in RaceOuts.
    for (Racer& racer : Race.Racers)
        if (racer.Running())
        {
            racer.Out = true;
            racer.OutWhy = RaceOut::TimeUp;
        }
    Race.Stage = RaceStage::Over;
    Race.OverAt = Now;
    // The cooldown runs from the end of the race, however long it took.
    Race.NextAllowedAt = Now + RaceRules::CooldownSeconds;
    Emit(SimEventKind::RaceOver, {.Level = Race.Finishers,
                                  .Item = static_cast<int>(Race.Racers.size()),
                                  .Amount = Race.NextAllowedAt,
                                  .Point = Layout.RaceStart});
}

}
