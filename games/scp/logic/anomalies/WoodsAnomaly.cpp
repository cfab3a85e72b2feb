/*
 * Counts footsteps towards each player who is off the trail and takes them at the last one.
 * Nothing happens before the breach; after it, Tick runs Stalk for every player and then Murmurs
 * once. The count lives in the player's `Stalk`, the seconds between changes in `_timer`.
 */
#include "games/scp/logic/anomalies/WoodsAnomaly.h"

#include <algorithm>

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void WoodsAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
        return;
    for (SitePlayer& p : m.Players)
        Stalk(m, p, dt);
    Murmurs(m);
}

void WoodsAnomaly::Stalk(SiteMatch& m, SitePlayer& p, float dt)
{
    float& timer = _timer[p];
    if (!p.InSite())
    {
        p.Stalk = 0;
        timer = 0.0f;
        return;
    }
    const float every = StepEvery(m.Spec);
    if (m.Map.OnTrail(p.Position))
    {
        // The same timer runs both ways, so seconds gathered off the trail carry over here once a
        // step has been heard.
        timer = p.Stalk < 1 ? 0.0f : timer + dt;
        if (timer >= FallBack * every)
        {
            timer = 0.0f;
            --p.Stalk;
        }
        return;
    }

    timer += dt * (m.Clock.Blackout ? MistFactor : 1.0f);
    if (timer < every)
        return;
    timer = 0.0f;
    const int steps = StepsToTake(m.Spec);
    p.Stalk = std::min(steps, p.Stalk + 1);
    TellAt(m, Behind(p, steps - p.Stalk), Event::Footstep, p, p.Stalk);
    // Somebody who can't be taken now stays at the full count and is tried again after the next
    // interval.
    if (p.Stalk < steps || !m.CanTake(p))
        return;
    Position = p.Position;
    m.Take(p, this);
}

Vec3 WoodsAnomaly::Behind(const SitePlayer& p, int stepsLeft)
{
    // The last step sounds 0.8 m behind, and one with two left at 0.8 + 3.2 = 4 m.
    return p.Position - HeadingVector(p.Yaw) * (0.8f + 1.6f * static_cast<float>(std::max(0, stepsLeft)));
}

void WoodsAnomaly::Murmurs(SiteMatch& m)
{
    if (_nextMurmur < 0.0f)
        _nextMurmur = m.Time + (0.5f + 0.5f * m.Rng().NextFloat()) * MurmurEvery;
    if (m.Time < _nextMurmur)
        return;
    // Set before a listener is sought, so a turn with nobody on the trail lapses. The gap is 15.6
    // to 36.4 seconds.
    _nextMurmur = m.Time + (0.6f + 0.8f * m.Rng().NextFloat()) * MurmurEvery;

    const SitePlayer* p =
        SomePlayer(m, [&](const SitePlayer& player) { return player.Alive() && m.Map.OnTrail(player.Position); });
    if (p == nullptr)
        return;
    const Vec3 way = HeadingVector(m.Rng().Range(0.0f, 360.0f));
    TellAt(m, p->Position + way * m.Rng().Range(8.0f, 12.0f), Event::Murmur, *p);
}

}
