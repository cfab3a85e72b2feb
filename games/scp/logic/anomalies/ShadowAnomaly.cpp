#include "games/scp/logic/anomalies/ShadowAnomaly.h"

#include <algorithm>

namespace Zuvo::Games::Scp::Logic
{

void ShadowAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
    {
        State = Gone;
        _until = m.Time + 2.0f + static_cast<float>(Id);    // they come one by one
        return;
    }
    if (State == Gone)
    {
        if (m.Time >= _until && !Reappear(m))
            _until = m.Time + 2.0f;
        return;
    }
    if (Lit(m, Position))
    {
        Vanish(m);
        return;
    }

    State = Lurking;
    SitePlayer* prey = m.NearestPrey(Position, SenseRange);
    if (prey == nullptr)
        return;
    if (DistanceXZ(prey->Position, Position) <= TakeReach && !Lit(m, prey->Position))
    {
        Seize(m, *prey);
        Vanish(m);
        return;
    }
    const Vec3 before = Position;
    const float moved = Walk(m, prey->Position, Speed(m.Spec) * dt, m.OpenDoors(), TakeReach / 2.0f);
    if (moved > 0.0f && Lit(m, Position))
    {
        Position = before;
        ForgetRoute();
    }
    else if (moved > 0.01f)
        State = Creeping;
}

bool ShadowAnomaly::Lit(const SiteMatch& m, const Vec3& feet)
{
    return m.LightAt(feet + Vec3(0.0f, 1.2f, 0.0f)) >= SiteMatch::SeeLight;
}

void ShadowAnomaly::Vanish(SiteMatch& m)
{
    State = Gone;
    _until = m.Time + 4.0f + 4.0f * m.Rng().NextFloat();
    ForgetRoute();
    Tell(m, Event::Vanished);
}

/// In a dark room, away from everybody.
bool ShadowAnomaly::Reappear(SiteMatch& m)
{
    for (int i = 0; i < 30; ++i)
    {
        const std::optional<Vec3> spot = SomeRoom(m);
        if (!spot || Lit(m, *spot) || std::ranges::any_of(m.Players, [&](const SitePlayer& p) {
                return p.Alive() && DistanceXZ(p.Position, *spot) < 8.0f;
            }))
            continue;
        Position = *spot;
        State = Lurking;
        return true;
    }
    return false;
}

}
