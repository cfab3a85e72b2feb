#include "games/scp/logic/anomalies/MannequinAnomaly.h"

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void MannequinAnomaly::Possess()
{
    State = Possessed;
    Param = 0;
    _goal.reset();
    ForgetRoute();
}

void MannequinAnomaly::Collapse()
{
    State = Collapsed;
    ForgetRoute();
}

void MannequinAnomaly::Tick(SiteMatch& m, float dt)
{
    if (State != Possessed || !m.Clock.Breached)
        return;
    if (SitePlayer* p = FirstInReach(m, Position, TakeReach))
    {
        Seize(m, *p);
        _goal.reset();
        return;
    }
    const Vec3 eye = Above(1.6f);
    const SitePlayer* seen = Nearest(m, Position, [&](const SitePlayer& p, float away) {
        return away < SightRange && m.CanTake(p) && m.ClearLine(eye, p.Eye()) && MadeOut(m, p, away, DarkSight);
    });
    if (seen != nullptr)
    {
        _lastSeen = seen->Position;
        _lastSeenAt = m.Time;
    }

    const bool hunts = m.Time - _lastSeenAt <= SeenFor;
    if (!hunts && (!_goal || DistanceXZ(*_goal, Position) < 1.0f))
    {
        _goal = SomeRoom(m);
        return;
    }
    const float moved = Walk(m, hunts ? _lastSeen : *_goal, Speed(m.Spec) * dt, UnlockedDoors{m}, TakeReach / 2.0f);
    if (moved >= 0.0f)
    {
        Drip(m, moved);
        return;
    }
    _goal.reset();
    _lastSeenAt = -100.0f;
}

void MannequinAnomaly::Drip(SiteMatch& m, float moved)
{
    _walked += moved;
    if (_walked < DripEvery)
        return;
    _walked = 0.0f;
    if (m.Map.OnFloor(Position))
        m.Ignite(m.Map.TileIndexAt(Position), PoolSeconds(m.Spec));
}

}
