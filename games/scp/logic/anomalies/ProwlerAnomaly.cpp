/*
 * Drives a hunter through a maze as a state machine, one step of the match at a time. Unless it is
 * smashing or away, a step first seizes a player in reach, then looks for one, then listens, and
 * lets State pick the movement. A sighting leads to a roar and a charge, and a lost trail to a
 * spell of listening before it roams again. A seizure sends it away until it reappears elsewhere.
 * The timed states share _until, so whatever enters one of them has to set it anew.
 */
#include "games/scp/logic/anomalies/ProwlerAnomaly.h"

#include <algorithm>
#include <limits>

#include "games/scp/logic/anomalies/Senses.h"

// Every door is a wall to it: those of the maze lead out.
namespace Zuvo::Games::Scp::Logic
{

void ProwlerAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
        return;
    if (State == Smashing)
    {
        if (m.Time < _until)
            return;
        m.SmashBulbs(_cell, this);
        State = Roaming;
    }
    if (State == Away)
    {
        if (m.Time >= _until)
            Reappear(m);
        return;
    }
    if (SitePlayer* p = FirstInReach(m, Position, TakeReach))
    {
        Seize(m, *p);
        GoAway(m);
        return;
    }
    if (State == Roaring)
    {
        Face(_prey->Position, 300.0f * dt);
        if (m.Time < _until)
            return;
        // The memory of the chase starts now and not at the sighting, or the roar would use up
        // part of it.
        _seenAt = m.Time;
        State = Charging;
    }

    SitePlayer* seen = See(m);
    if (State == Charging)
    {
        Charge(m, seen, dt);
        return;
    }
    if (seen != nullptr)
    {
        Roar(m, *seen);
        return;
    }
    if (const Noise* noise = Hear(m, Above(1.2f), {.Open = 1.0f, .Muffled = ThroughWalls}, NoDoors))
    {
        _goal = noise->At;
        State = Stalking;
    }
    switch (State)
    {
    case Stalking: Stalk(m, dt); return;
    case Listening:
        Yaw += 40.0f * dt;
        if (m.Time < _until)
            return;
        State = Roaming;
        _goal.reset();
        return;
    default: Roam(m, dt);
    }
}

/// All round while it charges.
SitePlayer* ProwlerAnomaly::See(SiteMatch& m) const
{
    const Vec3 eye = Above(1.5f);
    return Nearest(m, Position, [&](const SitePlayer& p, float away) {
        const bool inView =
            away <= CloseSense || State == Charging || SiteMatch::InCone(eye, Yaw, p.Position, SightRange, SightHalfAngle);
        return away <= SightRange && m.CanTake(p) && inView && m.Map.ClearLine(eye, p.Eye(), NoDoors) &&
               MadeOut(m, p, away, CloseSense);
    });
}

void ProwlerAnomaly::Roar(SiteMatch& m, SitePlayer& p)
{
    _prey = &p;
    _lastSeen = p.Position;
    State = Roaring;
    _until = m.Time + RoarSeconds(m.Spec);
    Face(p.Position, Around);
    ForgetRoute();
    m.MakeNoise(Position, 20.0f);
    Tell(m, Event::Roared, p);
}

void ProwlerAnomaly::Charge(SiteMatch& m, SitePlayer* seen, float dt)
{
    if (seen != nullptr)
    {
        if (seen != _prey)
            Tell(m, Event::PreyChanged, *seen);
        _prey = seen;
        _lastSeen = seen->Position;
        _seenAt = m.Time;
    }
    // Walk may turn it, so the old Yaw is kept to measure this step's turn. The tests before Walk
    // end the charge without moving: nobody seen for too long, or nobody in view at the last seen
    // place.
    const float yaw = Yaw;
    const float speed = m.Time < _slowUntil ? CornerSpeed : ChargeSpeed(m.Spec);
    if (m.Time - _seenAt > ChaseMemory(m.Spec) || (seen == nullptr && DistanceXZ(_lastSeen, Position) < 0.8f) ||
        Walk(m, _lastSeen, speed * dt, NoDoors, 0.6f) < 0.0f)
        Listen(m);
    else
        Corner(m, std::abs(DeltaAngle(yaw, Yaw)));
}

// Adds up the turns of this step and the two before. Turns of 25, 20 and 20 degrees make 65, over
// CornerTurn, and at T 0 slow the charge from 6.2 to 2.1 for 0.55 s. While it is slow, turns are
// still noted but can't prolong the slowness.
void ProwlerAnomaly::Corner(const SiteMatch& m, float turned)
{
    if (turned + _turn1 + _turn2 < CornerTurn || m.Time < _slowUntil)
    {
        _turn2 = _turn1;
        _turn1 = turned;
        return;
    }
    _turn1 = _turn2 = 0.0f;
    _slowUntil = m.Time + CornerSeconds(m.Spec);
}

/// To where it heard something.
void ProwlerAnomaly::Stalk(SiteMatch& m, float dt)
{
    if (Walk(m, *_goal, StalkSpeed(m.Spec) * dt, NoDoors, 0.4f) < 0.0f || DistanceXZ(*_goal, Position) < 1.0f)
        Listen(m);
}

void ProwlerAnomaly::Listen(const SiteMatch& m)
{
    State = Listening;
    _until = m.Time + ListenSeconds;
    _prey = nullptr;
    _goal.reset();
    ForgetRoute();
}

void ProwlerAnomaly::Roam(SiteMatch& m, float dt)
{
    if (SmashesHere(m))
    {
        // The goal and the route are kept, so it can walk on to the same place after the smash.
        State = Smashing;
        _until = m.Time + SmashSeconds;
        return;
    }
    if (!_goal)
    {
        _goal = SomewhereElse(m, Position);
        ForgetRoute();
    }
    if (Walk(m, *_goal, RoamSpeed * dt, NoDoors, 0.3f) < 0.0f || DistanceXZ(*_goal, Position) < 1.0f)
        _goal.reset();
}

/// Asked once for each cell that it enters. The lamps at the way out are safe.
bool ProwlerAnomaly::SmashesHere(SiteMatch& m)
{
    const SiteCell* cell = m.Map.CellAt(Position);
    if (cell == nullptr || cell->Index == _cell)
        return false;
    // Stored before the roll, so that a failed chance isn't rolled again in the next step.
    _cell = cell->Index;
    return !cell->Dark && !m.Clock.Blackout && _cell != m.EntranceCell() && m.Rng().Chance(SmashChance(m.Spec));
}

/// A node of the maze at some distance, away from its ways out.
Vec3 ProwlerAnomaly::SomewhereElse(SiteMatch& m, const Vec3& from)
{
    const MazePlan& maze = *m.Map.Maze;
    for (int i = 0; i < 12; ++i)
    {
        const int node = m.Rng().Range(0, maze.Count());
        if (DistanceXZ(maze.Center(node), from) >= 12.0f && !maze.EntranceAt(node))
            return maze.Center(node);
    }
    return maze.Center(m.Rng().Range(0, maze.Count()));
}

void ProwlerAnomaly::GoAway(const SiteMatch& m)
{
    // Listen drops prey, goal and route, but also sets State and _until, so both are set again
    // after it.
    Listen(m);
    State = Away;
    _until = m.Time + AwaySeconds(m.Spec);
}

/// Far from everybody and from the way out.
void ProwlerAnomaly::Reappear(SiteMatch& m)
{
    const MazePlan& maze = *m.Map.Maze;
    float farthest = -1.0f;
    for (int i = 0; i < 16; ++i)
    {
        const int node = m.Rng().Range(0, maze.Count());
        if (maze.EntranceAt(node))
            continue;
        const Vec3 at = maze.Center(node);
        // A place scores its distance to the nearest of the panel and the living players: 9 m and
        // 14 m score 9, and lose to 12 m and 11 m, which score 11.
        float away = m.EntranceCell() >= 0 ? DistanceXZ(m.Map.Panel, at) : std::numeric_limits<float>::max();
        for (const SitePlayer& p : m.Players)
            if (p.Alive())
                away = std::min(away, DistanceXZ(p.Position, at));
        if (away <= farthest)
            continue;
        farthest = away;
        Position = at;
    }
    State = Roaming;
    // Makes the cell it appears in count as newly entered.
    _cell = -1;
    Yaw = m.Rng().Range(0.0f, 360.0f);
    ForgetRoute();
}

}
