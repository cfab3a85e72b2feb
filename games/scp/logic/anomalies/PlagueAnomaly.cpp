#include "games/scp/logic/anomalies/PlagueAnomaly.h"

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void PlagueAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
        return;
    if (_forcing >= 0)
    {
        State = Forcing;
        if (m.Time < _forceUntil)
            return;
        m.OpenDoor(_forcing);
        _forcing = -1;
    }
    const Vec3 eye = Above(1.6f);
    SitePlayer* prey = Nearest(m, Position, [&](const SitePlayer& p, float away) {
        return away < SightRange && p.InSite() && m.ClearLine(eye, p.Eye());
    });
    if (prey != nullptr)
        Chase(m, *prey, dt);
    else
        Shamble(m, dt);
}

void PlagueAnomaly::Chase(SiteMatch& m, SitePlayer& prey, float dt)
{
    State = Chasing;
    if (DistanceXZ(prey.Position, Position) <= TouchReach)
    {
        if (m.Time - _touchAt < TouchEvery)
            return;
        _touchAt = m.Time;
        Face(prey.Position, Around);
        m.Infect(prey, this);
    }
    else if (const SiteDoor* door = DoorAhead(m, Position, NextPoint(prey.Position), 1.8f))
    {
        _forcing = door->Id;
        _forceUntil = m.Time + ForceSeconds;
    }
    else
        Walk(m, prey.Position, Speed(m.Spec) * dt, UnlockedDoors{m}, TouchReach / 2.0f);
}

void PlagueAnomaly::Shamble(SiteMatch& m, float dt)
{
    State = Shambling;
    if (_wander)
    {
        Stroll(m, _wander, 0.45f * Speed(m.Spec) * dt, m.OpenDoors(), 0.5f);
        return;
    }
    const float x = m.Rng().Range(-9.0f, 9.0f), z = m.Rng().Range(-9.0f, 9.0f);
    const Vec3 spot = m.Map.NearestFloor(Position + Vec3(x, 0.0f, z));
    if (m.Map.CellAt(spot) != nullptr)
        _wander = spot;
}

}
