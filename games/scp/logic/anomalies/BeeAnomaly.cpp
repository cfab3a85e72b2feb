/*
 * Flies a bee at the nearest prey until it has stung once, then lets it drift off and vanish.
 * `Tick` calls `Chase` while it is flying, and a false from that, for old age, no prey, no way
 * through or a sting delivered, starts the departure.
 */
#include "games/scp/logic/anomalies/BeeAnomaly.h"

namespace Zuvo::Games::Scp::Logic
{

void BeeAnomaly::Tick(SiteMatch& m, float dt)
{
    if (State == Flying && !Chase(m, dt))
    {
        State = Leaving;
        _goneAt = m.Elapsed + LeaveSeconds;
        _away = HeadingVector(m.Rng().Range(0.0f, 360.0f));
    }
    else if (State == Leaving)
    {
        // Moved directly instead of through `Walk`, so no route steers it: half speed sideways
        // while it climbs.
        Position += _away * (Speed / 2.0f * dt) + Vec3(0.0f, 1.2f * dt, 0.0f);
        if (m.Elapsed >= _goneAt)
            State = Gone;
    }
}

bool BeeAnomaly::Chase(SiteMatch& m, float dt)
{
    if (m.Elapsed - _bornAt >= LifeSeconds)
        return false;
    if (!m.CanTake(_target))
        _target = m.NearestPrey(Position, 30.0f);
    if (_target == nullptr || Walk(m, _target->Position, Speed * dt, m.OpenDoors(), 0.2f) < 0.0f)
        return false;
    if (DistanceXZ(_target->Position, Position) > StingReach)
        return true;
    _target->StungUntil = m.Elapsed + StingSeconds;
    TellAt(m, _target->Position, Event::Stung, *_target);
    return false;
}

}
