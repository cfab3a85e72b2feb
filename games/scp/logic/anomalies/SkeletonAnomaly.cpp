#include "games/scp/logic/anomalies/SkeletonAnomaly.h"

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void SkeletonAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
        return;
    if (State == Dormant)
    {
        Doze(m);
        return;
    }
    if (m.Clock.Blackout && m.Time >= _rousedUntil && (State == Roaming || State == Hunting))
    {
        CalmDown();
        State = Dormant;
        ForgetRoute();
        Tell(m, Event::Dormant);
        return;
    }
    Prowl(m, dt,
          {.TakeReach = TakeReach,
           .EatSeconds = FeedSeconds,
           .Eating = Feeding,
           .BashReach = 2.2f,
           .BashSeconds = BashSeconds(m.Spec),
           .RoamSpeed = RoamSpeed,
           .HuntSpeed = Speed(m.Spec),
           .StopShort = 0.9f});
}

void SkeletonAnomaly::Doze(SiteMatch& m)
{
    if (!m.Clock.Blackout)
    {
        CalmDown();
        Tell(m, Event::Roused);
    }
    else if (const SitePlayer* p = FirstInReach(m, Position, WakeReach))
    {
        HuntAt(p->Position);
        _rousedUntil = m.Time + RousedSeconds;
        Face(p->Position, Around);
        Tell(m, Event::Roused, *p, 1);
    }
}

std::optional<Vec3> SkeletonAnomaly::Sense(SiteMatch& m)
{
    const Vec3 eye = Above(2.0f);
    const SitePlayer* seen = Nearest(m, Position, [&](const SitePlayer& p, float away) {
        return away <= SightRange && m.CanTake(p) &&
               (away <= 1.5f || SiteMatch::InCone(eye, Yaw, p.Position, SightRange, SightHalfAngle)) &&
               m.ClearLine(eye, p.Eye()) && MadeOut(m, p, away, DarkSight);
    });
    if (seen != nullptr)
        return seen->Position;
    const Noise* heard = Hear(m, eye, {.Open = 0.6f, .Muffled = 0.3f}, m.OpenDoors());
    return heard != nullptr ? std::optional(heard->At) : std::nullopt;
}

}
