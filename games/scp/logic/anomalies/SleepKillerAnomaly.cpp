/*
 * After the breach it follows one player at a time and wears down the rest of every exposed player
 * in range, prey or not. Each step drains first, then either follows the prey or strolls from room
 * to room.
 */
#include "games/scp/logic/anomalies/SleepKillerAnomaly.h"

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void SleepKillerAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
        return;
    Drain(m, dt);
    // A choice holds for 6 seconds unless the prey can no longer be taken, so it does not flit
    // between two players at similar distances.
    if (!m.CanTake(_prey) || m.Time >= _retarget)
    {
        _prey = Nearest(m, Position, [&](const SitePlayer& p, float away) { return away < SenseRange && Exposed(m, p); });
        _retarget = m.Time + 6.0f;
    }

    if (_prey != nullptr)
    {
        State = Stalking;
        if (DistanceXZ(_prey->Position, Position) > Keep)
            Walk(m, _prey->Position, Speed(m.Spec) * dt, UnlockedDoors{m}, Keep);
        Face(_prey->Position, 200.0f * dt);
        return;
    }
    State = Roaming;
    if (_goal)
        Stroll(m, _goal, 0.6f * Speed(m.Spec) * dt, UnlockedDoors{m}, 0.6f);
    else
        _goal = SomeRoom(m);
}

/// Nobody grows tired where the team starts.
bool SleepKillerAnomaly::Exposed(const SiteMatch& m, const SitePlayer& p)
{
    return m.CanTake(p) && !InSpawnRoom(m.Map, p.Position);
}

void SleepKillerAnomaly::Drain(SiteMatch& m, float dt)
{
    for (SitePlayer& p : m.Players)
    {
        const float away = DistanceXZ(p.Position, Position);
        if (away > DrainFar || !Exposed(m, p))
            continue;
        // The drains are rates, hence dt: close by at T = 0.5 it is 10 points a second, or 1 in a
        // step of 0.1 s.
        p.Rest = std::max(0.0f, p.Rest - (away <= DrainNear ? NearDrain(m.Spec) : FarDrain(m.Spec)) * dt);
        p.RestDrainedAt = m.Time;
    }
}

}
