/*
 * Drives a car through the village as a state machine, on rural maps and only after the breach. It
 * comes in by an exit, cruises until it notices somebody, follows them, and then charges on the
 * road or idles at the house they went to. From there it cruises again or leaves, by an exit or
 * into the lake, and stays away for a while. _until and _since are shared between states, so each
 * state sets the one it needs on entry.
 */
#include "games/scp/logic/anomalies/VolgaAnomaly.h"

#include <algorithm>
#include <limits>

#include "games/scp/logic/site/GridSteps.h"

// What the car is up to. Whom it sees and takes is in VolgaPrey.cpp, how it drives in RoadCar.cpp.
namespace Zuvo::Games::Scp::Logic
{

void VolgaAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Map.Rural() || !m.Clock.Breached)
        return;
    // Must come before ShowDoor, which rewrites Param each step and would wipe the DarkBit set for
    // sinking.
    if (State == Sinking)
    {
        Sink(m, dt);
        return;
    }
    ShowDoor(m);
    if ((Param & DoorBit) == 0)
        for (SitePlayer& p : m.Players)
            Fade(p, dt);
    switch (State)
    {
    case Cruising: Cruise(m, dt); return;
    case Following: Follow(m, dt); return;
    case Charging: Charge(m, dt); return;
    case Idling: Idle(m, dt); return;
    case Leaving: Leave(m, dt); return;
    default: break;
    }
    // Only before the first coming is there no time set; later Vanish sets it.
    if (_until <= 0.0f)
        _until = m.Time + FirstComing;
    if (m.Time >= _until)
        Reappear(m);
}

void VolgaAnomaly::ShowDoor(SiteMatch& m)
{
    const bool silent = SilentInDark(m.Spec) && m.Clock.Blackout && (State == Cruising || State == Following);
    const bool open = Lures(m.Spec) && State == Idling && _arrived;
    Param = static_cast<uint8_t>((silent ? SilentBit : 0) | (open ? DoorBit : 0));
    // Param is refreshed every step, but the event goes out only when the door changes.
    if (open == _doorOpen)
        return;
    _doorOpen = open;
    Tell(m, Event::VolgaDoor, open ? 1 : 0);
}

/// By the way into the village that is nearest to its prey but out of everybody's sight.
void VolgaAnomaly::Reappear(SiteMatch& m)
{
    const VillagePlan& plan = *m.Map.Village;
    const SitePlayer* target = nullptr;
    for (const SitePlayer& p : m.Players)
        if (Prey(m, p))
            target = &p;

    // Two choices are kept: exit is the best one at least 22 m from every living player, and quiet
    // is the one farthest from them, used when none is that far.
    int exit = -1, quiet = -1;
    float highest = std::numeric_limits<float>::lowest(), quietest = -1.0f;
    for (int candidate : plan.Exits)
    {
        const Vec3 edge = plan.Edge(candidate);
        float away = std::numeric_limits<float>::max();
        for (const SitePlayer& p : m.Players)
            if (p.Alive())
                away = std::min(away, DistanceXZ(p.Position, edge));
        if (away > quietest)
        {
            quiet = candidate;
            quietest = away;
        }
        // Negated so that nearer is better: 30 m from the target gives -30 and beats -50. Without
        // a target the loneliest way in wins.
        const float score = target != nullptr ? -DistanceXZ(target->Position, edge) : away;
        if (away >= 22.0f && score > highest)
        {
            exit = candidate;
            highest = score;
        }
    }
    if (exit < 0)
        exit = quiet;
    // Still away with its time up, so it tries again next step.
    if (exit < 0)
        return;

    Position = plan.Edge(exit);
    // Outward points away from the village, so the opposite has the car facing in.
    Yaw = _car.Heading = VillagePlan::Yaw(Opposite(plan.Outward(exit)));
    // Goes before PlanTo because it clears the car's route.
    Resume(m);
    _car.Speed = 0.6f * CruiseSpeed(m.Spec);
    if (target != nullptr)
        if (const int cell = plan.Nearest(target->Position).Cell; cell >= 0)
            _car.PlanTo(plan, cell);
    Tell(m, Event::VolgaBack);
}

/// Back to cruising.
void VolgaAnomaly::Resume(const SiteMatch& m)
{
    State = Cruising;
    // The cruise limit counts from here, so every return to cruising gets the full time.
    _since = m.Time;
    _blockedFor = 0.0f;
    _prey = nullptr;
    _house = nullptr;
    _car.Clear();
}

void VolgaAnomaly::Cruise(SiteMatch& m, float dt)
{
    if (SitePlayer* p = Notice(m))
    {
        StartFollowing(m, *p);
        return;
    }
    if (m.Time - _since > CruiseLimit(m.Spec))
    {
        StartLeaving(m);
        return;
    }
    if (!_car.Driving())
        PickCruise(m);
    const bool blocked = Blocked(m, dt);
    if (_blockedFor > BlockedSeconds)
    {
        // Starts the wait anew, or the car would turn round on every step that follows.
        _blockedFor = 0.0f;
        _car.TurnAway(*m.Map.Village);
    }
    _car.Drive(blocked ? 0.0f : CruiseSpeed(m.Spec), Accel, dt);
}

/// Rather near some player, else anywhere.
void VolgaAnomaly::PickCruise(SiteMatch& m)
{
    const VillagePlan& plan = *m.Map.Village;
    const int here = _car.Cell(plan);
    const std::vector<int> steps = plan.Steps(here);
    // Leaves out the cell the car is in, which would be no drive at all, and cells that no road
    // leads to.
    const auto reachable = [&](int cell) { return cell != here && plan.Drivable(cell) && steps[cell] != NoWay; };
    if (m.Rng().Chance(0.6f))
    {
        std::vector<int> cells;
        for (const SitePlayer& p : m.Players)
        {
            const VillagePlan::RoadPoint road = plan.Nearest(p.Position);
            // A cell is added once for each player near it, so a road with three players is three
            // times as likely as a road with one.
            if (p.Alive() && !InTruck(m, p) && m.Time >= _sparedUntil[p] && road.Distance < 25.0f && reachable(road.Cell))
                cells.push_back(road.Cell);
        }
        if (!cells.empty())
        {
            _car.PlanTo(plan, cells[m.Rng().Range(0, static_cast<int>(cells.size()))]);
            return;
        }
    }
    for (int i = 0; i < 20; ++i)
    {
        const int cell = m.Rng().Range(0, plan.Count());
        // The first 15 draws refuse cells less than two steps away; the last five accept them, so
        // that a short road still gives a route. If all 20 fail, Cruise asks again while the car
        // has no route.
        if (!reachable(cell) || (steps[cell] < 2 && i < 15))
            continue;
        _car.PlanTo(plan, cell);
        return;
    }
}

void VolgaAnomaly::StartFollowing(SiteMatch& m, SitePlayer& p)
{
    State = Following;
    _prey = &p;
    // Negative means the prey is on the road; otherwise it holds the time when the prey was first
    // found off it.
    _offSince = -1.0f;
    _closeFor = 0.0f;
    Tell(m, Event::VolgaFollows, p);
}

void VolgaAnomaly::Follow(SiteMatch& m, float dt)
{
    const VillagePlan& plan = *m.Map.Village;
    if (!Huntable(m, *_prey))
    {
        // Must precede Resume, which forgets _prey.
        Spare(m);
        Resume(m);
        return;
    }
    // Following allows 2 m beside the road but a charge only 0.6 m, so a prey on the verge is
    // trailed and not rammed.
    if (m.Map.OnRoad(_prey->Position, 2.0f))
    {
        _offSince = -1.0f;
        _car.Aim(plan, plan.Nearest(_prey->Position), true);
        const float left = _car.PathLeft();
        // Slows down as the gap closes: 5 m beyond FollowGap asks for a speed of 6, at most
        // FollowCatch, and at the gap or nearer the car stops.
        _car.Drive(InWay(m, _prey) ? 0.0f : std::clamp((left - FollowGap) * 1.2f, 0.0f, FollowCatch), Accel, dt);
        // Time spent close adds up over the whole pursuit; falling back for a moment does not
        // reset it.
        if (left <= FollowGap + 3.0f)
            _closeFor += dt;
        if (_closeFor >= FollowSeconds(m.Spec) && m.Map.OnRoad(_prey->Position, 0.6f))
            StartCharging(m);
        return;
    }

    const VillageHouse* indoors = plan.HouseIn(_prey->Position);
    // The house the prey is inside goes before the plot it stands on.
    if (const VillageHouse* house = indoors != nullptr ? indoors : plan.PlotOf(_prey->Position))
    {
        StartIdling(m, *house);
        return;
    }
    if (_offSince < 0.0f)
        _offSince = m.Time;
    // Off the road and at no house, the prey is waited for; stepping back onto the road resets the
    // wait.
    if (m.Time - _offSince <= WatchSeconds)
    {
        _car.Drive(0.0f, Accel, dt);
        return;
    }
    Spare(m);
    Resume(m);
}

void VolgaAnomaly::StartCharging(SiteMatch& m)
{
    State = Charging;
    // From here on _since times the charge, which ChargeMax limits.
    _since = m.Time;
    m.MakeNoise(Position, 25.0f);
    Tell(m, Event::VolgaCharges, *_prey);
}

void VolgaAnomaly::Charge(SiteMatch& m, float dt)
{
    // Tested before and after driving, so that both a player who walked into the car and one
    // reached by this step's move are caught.
    if (Hit(m))
        return;
    // Aims anew only while the prey is on the road. Once it jumps aside the car holds its last
    // course, which is how a charge is dodged.
    if (m.CanTake(_prey) && !InTruck(m, *_prey) && m.Map.OnRoad(_prey->Position, 0.6f))
        _car.Aim(*m.Map.Village, m.Map.Village->Nearest(_prey->Position), false);
    const bool goesOn = _car.Drive(ChargeSpeed(m.Spec), ChargeAccel, dt);
    if (Hit(m) || (goesOn && m.Time - _since <= ChargeMax))
        return;
    Spare(m);
    if (m.Rng().Chance(LeaveAfterMiss))
        StartLeaving(m);
    else
        Resume(m);
}

void VolgaAnomaly::StartIdling(SiteMatch& m, const VillageHouse& house)
{
    State = Idling;
    _house = &house;
    _arrived = false;
    // A deadline for getting there; Idle sets the real waiting time on arrival.
    _until = m.Time + IdleSeconds(m.Spec) + 6.0f;
    _car.PlanTo(*m.Map.Village, house.Road, house.Driveway, true);
    TellAt(m, house.Driveway, Event::VolgaIdles, house.Id);
}

void VolgaAnomaly::Idle(SiteMatch& m, float dt)
{
    if (!_arrived)
    {
        // Either the end of the drive or the deadline counts as arrival, so a car that is held up
        // cannot stay on its way for good.
        if (_car.Drive(CruiseSpeed(m.Spec), Accel, dt) && m.Time < _until)
            return;
        _arrived = true;
        _until = m.Time + IdleSeconds(m.Spec);
    }
    _car.Speed = 0.0f;
    _car.TurnTo(_house->DrivewayYaw, dt);
    if (Lures(m.Spec) && Lure(m, dt))
        return;

    // Anyone huntable who comes onto the road close by is charged, not only the player it followed
    // here.
    const auto strays = std::ranges::find_if(m.Players, [&](const SitePlayer& p) {
        return DistanceXZ(p.Position, Position) <= IdleStrike && m.Map.OnRoad(p.Position, 0.6f) && Huntable(m, p);
    });
    if (strays != m.Players.end())
    {
        _prey = &*strays;
        // Points the car at the stray at once, since it has been facing the driveway.
        _car.Heading = HeadingOf(_prey->Position - Position);
        StartCharging(m);
        return;
    }
    if (m.Time < _until)
        return;
    Spare(m);
    if (m.Rng().Chance(LeaveAfterIdle))
    {
        StartLeaving(m);
        return;
    }
    Resume(m);
    // Comes after Resume, which would clear the new course.
    _car.TurnAway(*m.Map.Village);
}

/// By the shortest way out, or into the lake, that runs nobody over.
void VolgaAnomaly::StartLeaving(SiteMatch& m)
{
    const VillagePlan& plan = *m.Map.Village;
    const int here = _car.Cell(plan);
    State = Leaving;
    _prey = nullptr;
    _house = nullptr;
    _blockedFor = 0.0f;

    int best = -1;
    size_t lowest = std::numeric_limits<size_t>::max();
    const auto consider = [&](int cell, bool lake) {
        const auto route = plan.Route(here, cell);
        // A route that crosses somebody costs 100 more: 8 cells make 108 and lose to a clear route
        // of 40. Without a route the cost equals the lowest so far and is turned down.
        const size_t cost = route ? route->size() + (Crosses(m, *route) ? 100 : 0) : lowest;
        if (cost >= lowest)
            return;
        best = cell;
        lowest = cost;
        _toLake = lake;
    };
    for (int exit : plan.Exits)
        consider(exit, false);
    if (plan.Lake >= 0)
        consider(plan.LakeShore, true);

    // With no way out at all it disappears where it stands.
    if (best < 0)
        Vanish(m, false);
    else if (_toLake)
        _car.PlanTo(plan, best);
    else
        _car.PlanTo(plan, best, plan.Edge(best));
}

void VolgaAnomaly::Leave(SiteMatch& m, float dt)
{
    const bool blocked = Blocked(m, dt);
    if (_blockedFor > BlockedSeconds)
    {
        // Plans again from the present cell, since a way that was clear may have somebody on it
        // now.
        StartLeaving(m);
        return;
    }
    // A car that stands still because it is blocked has not arrived, hence the second test.
    if (_car.Drive(blocked ? 0.0f : CruiseSpeed(m.Spec), Accel, dt) || blocked)
        return;
    if (!_toLake)
    {
        Vanish(m, false);
        return;
    }
    State = Sinking;
    // Sinking ends by time alone, whether or not the middle of the lake is reached.
    _until = m.Time + SinkSeconds;
    _sinkTo = m.Map.Village->Center(m.Map.Village->Lake);
    Yaw = _car.Heading = HeadingOf(_sinkTo - Position);
    Param = DarkBit;
}

void VolgaAnomaly::Sink(SiteMatch& m, float dt)
{
    Position = MoveTowards(Position, _sinkTo, SinkSpeed * dt);
    if (m.Time >= _until)
        Vanish(m, true);
}

void VolgaAnomaly::Vanish(SiteMatch& m, bool sunk)
{
    Tell(m, Event::VolgaGone, sunk ? 1 : 0);
    State = Away;
    Param = 0;
    // Counts the absence; when it is over, Tick brings the car back through Reappear.
    _until = m.Time + GoneSeconds(m.Spec);
    _prey = nullptr;
    _house = nullptr;
    // Cleared directly, so ShowDoor finds no change next step and sends no door event for a car
    // that is gone.
    _doorOpen = false;
    _car.Speed = 0.0f;
    _car.Clear();
}

}
