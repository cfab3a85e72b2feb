/*
 * Runs one of two behaviours and clears its plans whenever night begins or ends. By day it turns
 * to a player close by or wanders. By night a player it saw hiding comes first, then sight, then
 * sound. Sight and sound both feed _lastSeen and _lastSeenAt, by which Follow steers until the
 * trail goes cold.
 */
#include "games/scp/logic/anomalies/StaffAnomaly.h"

#include <algorithm>

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void StaffAnomaly::Tick(SiteMatch& m, float dt)
{
    const bool night = IsNight(m);
    if (night != _wasNight)
        NightFalls(m, night);
    if (night)
        Night(m, dt);
    else
        Day(m, dt);
}

void StaffAnomaly::NightFalls(SiteMatch& m, bool night)
{
    _wasNight = night;
    _prey = nullptr;
    _goal.reset();
    ForgetRoute();
    // Marks on hidden players are lifted only when night ends, so nobody is pulled out later for
    // hiding in an earlier night.
    for (SitePlayer& p : m.Players)
        if (!night && p.HideSeenBy == Id)
            p.HideSeenBy = 0;
}

void StaffAnomaly::Day(SiteMatch& m, float dt)
{
    const SitePlayer* near = Nearest(
        m, Position,
        [&](const SitePlayer& p, float away) {
            return away <= StareReach && p.InSite() && !p.Hidden && m.ClearLine(Position, p.Position);
        },
        std::less_equal{});
    State = near != nullptr ? Staring : Wandering;
    if (near != nullptr)
        Face(near->Position, 160.0f * dt);
    else
        Wander(m, dt, WalkSpeed);
}

void StaffAnomaly::Night(SiteMatch& m, float dt)
{
    if (PullOut(m, dt))
        return;
    SitePlayer* seen = Nearest(m, Position, [&](const SitePlayer& p, float) { return !p.Hidden && Sees(m, p); });
    const Noise* heard = seen != nullptr ? nullptr : Hear(m, Position, {}, m.OpenDoors());
    if (seen != nullptr)
    {
        // Only a new prey or the start of a hunt prompts a call, not every step with the same
        // player in sight.
        if (seen != _prey || State != Hunting)
            Call(m);
        _prey = seen;
        State = Hunting;
    }
    else if (heard != nullptr && State != Hunting)
        State = Searching;
    // A noise during a hunt renews the trail too, but leaves the state at Hunting.
    if (seen != nullptr || heard != nullptr)
    {
        _lastSeen = seen != nullptr ? seen->Position : heard->At;
        _lastSeenAt = m.Time;
    }

    if (State == Hunting || State == Searching)
    {
        if (Follow(m, dt))
            return;
        _prey = nullptr;
        _goal.reset();
    }
    State = Wandering;
    Wander(m, dt, 1.4f * WalkSpeed);
    if (m.Time >= _nextCall && m.NearestPrey(Position, 20.0f) != nullptr)
        Call(m);
}

bool StaffAnomaly::PullOut(SiteMatch& m, float dt)
{
    // HideSpot is used as an index below, so a negative one must not get through.
    const auto hider =
        std::ranges::find_if(m.Players, [&](const SitePlayer& p) { return p.Hidden && p.HideSeenBy == Id && p.HideSpot >= 0; });
    if (hider == m.Players.end())
        return false;
    State = Hunting;
    const Vec3 front = m.Map.HideSpots[hider->HideSpot].Front;
    if (DistanceXZ(front, Position) <= 1.1f)
    {
        m.Unhide(*hider, false);
        m.Take(*hider, this);
        _goal.reset();
    }
    else if (Walk(m, front, HuntSpeed(m.Spec) * dt, m.OpenDoors()) < 0.0f)
        hider->HideSeenBy = 0;
    // True even when no way was found: the mark is gone by then, so the next step goes on to sight
    // and sound.
    return true;
}

bool StaffAnomaly::Follow(SiteMatch& m, float dt)
{
    Vec3 goal = _lastSeen;
    if (State == Hunting && _prey != nullptr && _prey->Alive() && !_prey->Hidden)
    {
        if (DistanceXZ(_prey->Position, Position) <= TakeReach)
        {
            m.Take(*_prey, this);
            _prey = nullptr;
            _goal.reset();
            State = Wandering;
            return true;
        }
        // For 0.3 s after the last news it still heads for the prey itself, then only for the last
        // known place.
        if (m.Time - _lastSeenAt < 0.3f)
            goal = _prey->Position;
    }
    else if (DistanceXZ(_lastSeen, Position) <= 1.0f)
        return false;
    // The trail goes cold 5 s after the last news, or at once when Walk returns a negative value.
    return m.Time - _lastSeenAt <= LoseAfter && Walk(m, goal, HuntSpeed(m.Spec) * dt, m.OpenDoors(), 0.5f) >= 0.0f;
}

void StaffAnomaly::Wander(SiteMatch& m, float dt, float speed)
{
    if (!_goal || m.Time >= _goalUntil || DistanceXZ(*_goal, Position) < 0.8f)
    {
        _goal = SomewhereElse(m);
        _goalUntil = m.Time + 25.0f;
    }
    if (Walk(m, *_goal, speed * dt, m.OpenDoors()) < 0.0f)
        _goal.reset();
}

Vec3 StaffAnomaly::SomewhereElse(SiteMatch& m) const
{
    for (int i = 0; i < 12; ++i)
    {
        const Vec3 way = HeadingVector(m.Rng().Range(0.0f, 360.0f));
        const Vec3 spot = m.Map.NearestFloor(Position + way * m.Rng().Range(8.0f, 24.0f));
        const SiteCell* cell = m.Map.CellAt(spot);
        if (cell != nullptr && cell->Kind != RoomKind::Exit && m.Map.OnFloor(spot))
            return spot;
    }
    // Its own position counts as arrived in Wander, which is under 0.8 m, so the next step draws
    // again.
    return Position;
}

bool StaffAnomaly::Sees(const SiteMatch& m, const SitePlayer& p) const
{
    const float away = DistanceXZ(p.Position, Position);
    const float range = p.LightOn() ? LitSight : DarkSight;
    // Within Feel the cone does not matter, but the line must still be clear. In front of it at 10
    // m, a player with a light is seen (18 m) and one without is not (6 m).
    return p.InSite() && (away <= Feel || SiteMatch::InCone(Position, Yaw, p.Position, range, SightHalfAngle)) &&
           m.ClearLine(Position, p.Position);
}

void StaffAnomaly::Call(SiteMatch& m)
{
    if (m.Time < _nextCall)
        return;
    _nextCall = m.Time + CallEvery;
    TellAt(m, Above(Height), Event::StaffCall, m.Rng().Range(0, Lines));
}

}
