#include "games/scp/logic/anomalies/EggAnomaly.h"

#include <algorithm>

#include "games/scp/logic/anomalies/BreederAnomaly.h"

namespace Zuvo::Games::Scp::Logic
{

void EggAnomaly::Tick(SiteMatch& m, float dt)
{
    if (State == Gone || !m.Clock.Breached)
        return;
    if (State == Frozen)
    {
        if (m.Elapsed < _frozenUntil)
            return;
        State = Whole;
        _cold = 0.0f;
    }
    _cold = std::max(0.0f, _cold - 0.5f * dt);
    _age += dt;
    Param = static_cast<uint8_t>(std::min(255.0f, _age / HatchSeconds(m.Spec) * 255.0f));
    if (_age >= HatchSeconds(m.Spec))
        Hatch(m);
}

void EggAnomaly::Hatch(SiteMatch& m)
{
    State = Gone;
    const Anomaly& young = m.Spawn(BreederAnomaly::Hatchling(Position, m.Time));
    m.Emit({.Kind = Event::Hatched, .Anomaly = young.Id, .At = Position});
}

void EggAnomaly::Sprayed(SiteMatch& m, SitePlayer& p, float dt)
{
    if (State != Whole || !m.InSpray(p, Above(Height)))
        return;
    _cold += 1.5f * dt;
    if (_cold < FreezeSeconds)
        return;
    State = Frozen;
    _frozenUntil = m.Elapsed + FrozenSeconds;
    Tell(m, Event::EggFrozen, p);
}

bool EggAnomaly::Crush(SiteMatch& m, SitePlayer& p)
{
    if (State != Frozen || DistanceXZ(p.Position, Position) > CrushReach)
        return false;
    State = Gone;
    m.MakeNoise(Position, 8.0f, p.Id);
    Tell(m, Event::EggCrushed, p);
    return true;
}

}
