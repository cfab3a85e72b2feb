/*
 * Runs a mounted race from the call to the results. Start opens the joining stage, Begin checks
 * who stands at the start, Run judges the racers in each tick, and End begins the cooldown before
 * Tick finally resets. Judge only collects crossings of the last ring, and FinishInOrder turns
 * them into places afterwards, so the order of the racer list does not decide who wins. StillIn
 * guards the steps against players who have gone.
 */
#include "games/quillnap/logic/room/features/RaceFeature.h"

#include "games/quillnap/logic/farm/FarmRules.h"
#include "games/quillnap/logic/map/Cm.h"
#include "games/quillnap/logic/room/EggSim.h"

namespace Zuvo::Games::Quillnap::Logic
{

using enum ActionResult;

bool RaceFeature::CanFinish(const SimPlayer& p) const { return RaceRules::CanFinish(Layout, p.Farm.Speed, p.MountFactor()); }

/// What calling and joining have in common.
ActionResult RaceFeature::MayEnter(const SimPlayer& p) const
{
    // The first failed check is the one the player hears about. Speed comes last, as it is worked
    // out with the mount the player must be riding by then.
    if (p.Loading)
        return FarmLoading;
    if (p.Carrying())
        return HandsFull;
    if (!p.Riding())
        return NotMounted;
    if (!RaceRules::AtGate(p.Position, ReachSlack))
        return NotHere;
    return CanFinish(p) ? Ok : TooSlow;
}

void RaceFeature::Enter(SimPlayer& p)
{
    Racers.push_back({.UserId = p.UserId, .Person = p.IsPerson});
    Room.Totals.BoostsEndedByRace += Room.Boosts.End(p);
}

ActionResult RaceFeature::Start(SimPlayer& p)
{
    // These checks come before any change, so a refused call leaves the race as it was.
    if (const ActionResult result = MayEnter(p); result != Ok)
        return result;
    if (Active())
        return RaceOn;
    if (Room.Now < NextAllowedAt)
        return RaceCooldown;
    Reset();
    StarterUserId = p.UserId;
    Stage = RaceStage::Joining;
    ++Number;
    CalledAt = Room.Now;
    StartsAt = Room.Now + RaceRules::JoinSeconds;
    // Fixed at the call, and counted from the planned start, not from the tick in which Begin
    // runs.
    EndsBy = StartsAt + RaceRules::MaxSeconds;
    Enter(p);
    ++Room.Totals.Races;
    Room.Emit<SimEventKind::RaceCalled>(p.UserId, {.Race = Number, .UntilStart = StartsAt - Room.Now, .Gate = RaceRules::Gate()});
    return Ok;
}

ActionResult RaceFeature::Join(SimPlayer& p)
{
    if (!Joining())
        return NotJoining;
    // Joining twice is harmless and adds no second entry, but whoever has dropped out cannot come
    // back into this race.
    if (const Racer* racer = Of(p.UserId))
        return racer->Running() ? Ok : NotJoining;
    if (const ActionResult result = MayEnter(p); result != Ok)
        return result;
    if (static_cast<int>(Racers.size()) >= RaceRules::MaxRacers)
        return Full;
    Enter(p);
    Room.Emit<SimEventKind::RaceJoined>(p.UserId, {.Racers = Racers.size()});
    return Ok;
}

void RaceFeature::Drop(Racer& racer, RaceOut why)
{
    racer.Out = true;
    racer.OutWhy = why;
    ++Room.Totals.RaceOuts;
    Room.Emit<SimEventKind::RaceLeft>(racer.UserId, {.Why = why});
}

/// The player of a racer that is still in it. Anyone who left or reloads the farm drops out here.
SimPlayer* RaceFeature::StillIn(Racer& racer)
{
    if (!racer.Running())
        return nullptr;
    SimPlayer* p = Room.Find(racer.UserId);
    if (!p || p->Away)
        Drop(racer, RaceOut::Left);
    else if (p->Loading)
        Drop(racer, RaceOut::FarmLoading);
    else
        return p;
    return nullptr;
}

void RaceFeature::Tick()
{
    switch (Stage)
    {
    case RaceStage::None: break;
    case RaceStage::Joining:
        // Called for its side effect: it drops those who left or are reloading their farm.
        for (Racer& racer : Racers)
            StillIn(racer);
        if (Room.Now >= StartsAt)
            Begin();
        break;
    case RaceStage::Running: Run(); break;
    case RaceStage::Over:
        if (Room.Now >= OverAt + RaceRules::ResultsSeconds)
            Reset();
        break;
    }
}

void RaceFeature::Begin()
{
    int started = 0;
    for (Racer& racer : Racers)
    {
        SimPlayer* p = StillIn(racer);
        if (!p)
            continue;
        // Being at the gate when joining is not enough; the racer must be near the start line when
        // the time comes.
        if (!InReach(p->Position, Layout.RaceStart, RaceRules::StartReach))
        {
            Drop(racer, RaceOut::NotAtStart);
            continue;
        }
        racer.NextRing = 0;
        // Forgets pads used before the race, so the first one on the track counts as new.
        p->LastPad = -1;
        ++started;
        PeopleRaced += racer.Person;
    }
    // A race nobody starts still goes through End, with its results stage and cooldown.
    if (started == 0)
        return End();
    Stage = RaceStage::Running;
    Room.Emit<SimEventKind::RaceStarted>({.Racers = started, .Left = EndsBy - Room.Now, .Start = Layout.RaceStart});
}

void RaceFeature::Run()
{
    // The entries point into Racers, so the list must not change until FinishInOrder has used
    // them.
    _crossings.clear();
    for (Racer& racer : Racers)
        if (SimPlayer* p = StillIn(racer))
            Judge(*p, racer);
    FinishInOrder();
    // Checked after the finishers, so a crossing in the last tick still gets its place before End
    // marks the rest as out of time.
    if (std::ranges::none_of(Racers, &Racer::Running) || Room.Now >= EndsBy)
        End();
}

/// One step of a racer: pads on the way, then rings, each in its turn.
void RaceFeature::Judge(SimPlayer& p, Racer& racer)
{
    const Trail::Entry* before = p.Trail.Past(1);
    // A longer jump, such as a teleport, is not treated as a path: from becomes the current
    // position, and the rings in between do not count.
    const bool swept = before && Flat::DistanceXZ(before->Position, p.Position) <= RaceRules::SweepMax;
    const Vec3 from = swept ? before->Position : p.Position;
    TakePads(p, from);

    // One step may pass several rings, but the first one missed stops the loop, so none can be
    // skipped.
    while (racer.NextRing < RaceRules::RingCount)
    {
        const Vec3& ring = Layout.RaceRings[racer.NextRing];
        if (SegmentDistance(from, p.Position, ring) > RaceRules::RingRadius)
            return;
        // NextRing is not raised here. A bot that has to wait stays at this ring and is judged
        // again, and Finish sends the ring event once the place is certain.
        if (racer.NextRing == RaceRules::RingCount - 1)
        {
            const float fraction = swept ? RaceRules::CrossingFraction(from, p.Position, ring, RaceRules::RingRadius) : 1.0f;
            const double began = swept ? before->At : Room.Now;
            // The time within the tick: a step from 10.0 s to 10.2 s with fraction 0.5 crosses at
            // 10.1 s.
            _crossings.push_back({&racer, fraction, began + (Room.Now - began) * fraction});
            return;
        }
        Room.Emit<SimEventKind::RaceRing>(p.UserId, {.Ring = racer.NextRing, .Spot = ring});
        ++racer.NextRing;
    }
}

void RaceFeature::TakePads(SimPlayer& p, const Vec3& from)
{
    for (int pad = 0; pad < RaceRules::PadCount; ++pad)
    {
        if (SegmentDistance(from, p.Position, Layout.RacePads[pad]) > RaceRules::PadRadius)
            continue;
        // Read before NitroUntil is renewed, or a nitro that had run out would look as if it were
        // still going. Staying on a pad extends the nitro without another event or count.
        const bool again = p.Nitro(Room.Now) && pad == p.LastPad;
        p.NitroUntil = Room.Now + RaceRules::NitroSeconds;
        if (again)
            continue;
        p.LastPad = pad;
        ++Room.Totals.Nitros;
        Room.Emit<SimEventKind::Nitro>(p.UserId, {.Pad = pad, .Spot = Layout.RacePads[pad]});
    }
}

/// The earlier on the line the better the place. Bots wait there until every person is done; they are judged again next step.
void RaceFeature::FinishInOrder()
{
    std::sort(_crossings.begin(), _crossings.end(), [](const FinishCrossing& a, const FinishCrossing& b) {
        // Equal fractions are ordered by the racers' addresses, so the sort does not leave them to
        // chance.
        return a.Fraction != b.Fraction ? a.Fraction < b.Fraction : a.Racer < b.Racer;
    });
    // With a bot at 0.3 and the last person at 0.6, the first pass skips the bot and places the
    // person, and the second places the bot behind.
    for (int pass = 0; pass < 2; ++pass)    // bots that wait for people come in behind them
        for (const FinishCrossing& crossing : _crossings)
        {
            SimPlayer* p = crossing.Racer->Running() ? Room.Find(crossing.Racer->UserId) : nullptr;
            if (p && (!p->IsBot || PeopleRunning() < 1))
                Finish(*p, *crossing.Racer, crossing.At);
        }
    _crossings.clear();
}

void RaceFeature::Finish(SimPlayer& p, Racer& racer, double crossedAt)
{
    const bool podium = PodiumPays();
    // Measured from the planned start; a crossing before it would give 0.
    racer.Seconds = std::max(0.0, crossedAt - StartsAt);
    // Places and times can disagree, for instance when a bot had to wait. If the one before has
    // 41.3 s and this one 41.1 s, both get 41.3 s.
    for (const Racer& other : Racers)
        if (other.Finished())
            racer.Seconds = std::max(racer.Seconds, other.Seconds);    // a place never has a better time than the one before
    racer.NextRing = RaceRules::RingCount;
    // Finishers is raised first, so places start at 1, and the rewards below depend on the new
    // place.
    racer.Place = ++Finishers;
    racer.Samples = RaceRules::SamplesFor(racer.Place, podium);
    racer.Tokens = RaceRules::TokensFor(racer.Place, podium);
    FarmRules::Add(p.Farm.Items.Samples, racer.Samples);
    FarmRules::Add(p.Farm.Items.Tokens, racer.Tokens);
    p.Dirty = true;
    ++Room.Totals.RaceFinishes;
    Room.Emit<SimEventKind::RaceRing>(p.UserId, {.Ring = RaceRules::RingCount - 1, .Spot = Layout.RaceRings.back()});
    Room.Emit<SimEventKind::RaceFinished>(p.UserId, {.Reached = racer.Place, .Samples = racer.Samples, .Won = racer.Tokens});
    // Must directly follow the RaceFinished event, as it fills in the last entry of the list.
    Room.Events.back().Took = racer.Seconds;
}

void RaceFeature::End()
{
    for (Racer& racer : Racers)
        if (racer.Running())
        {
            // Set directly and not through Drop, so running out of time sends no RaceLeft and does
            // not add to RaceOuts.
            racer.Out = true;
            racer.OutWhy = RaceOut::TimeUp;
        }
    Stage = RaceStage::Over;
    OverAt = Room.Now;
    NextAllowedAt = Room.Now + RaceRules::CooldownSeconds;
    Room.Emit<SimEventKind::RaceOver>({.Finishers = Finishers, .Racers = Racers.size(), .UntilNext = NextAllowedAt - Room.Now});
}

}
