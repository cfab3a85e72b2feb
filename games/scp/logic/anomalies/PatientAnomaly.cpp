#include "games/scp/logic/anomalies/PatientAnomaly.h"

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void PatientAnomaly::Tick(SiteMatch& m, float dt)
{
    const Vec3 eye = Above(1.6f);
    SitePlayer* prey = Nearest(m, Position, [&](const SitePlayer& p, float away) {
        return away < SightRange && m.CanTake(p) && m.ClearLine(eye, p.Eye());
    });
    State = prey != nullptr ? Chasing : Shambling;
    if (prey != nullptr)
    {
        if (DistanceXZ(prey->Position, Position) <= TakeReach)
            m.Take(*prey, this);
        else
            Walk(m, prey->Position, Speed(m.Spec) * dt, m.OpenDoors(), TakeReach / 2.0f);
        return;
    }
    if (!_wander)
    {
        const float x = m.Rng().Range(-8.0f, 8.0f), z = m.Rng().Range(-8.0f, 8.0f);
        _wander = m.Map.NearestFloor(Position + Vec3(x, 0.0f, z));
    }
    Stroll(m, _wander, 0.5f * Speed(m.Spec) * dt, m.OpenDoors(), 0.4f);
}

}
