/*
 * Lets sound rule everything: a noise heard in any state sets a new goal and starts a hunt. Once
 * Stroll has cleared that goal it searches on the spot, then roams. Anyone within reach is seized
 * before the state is even looked at.
 */
#include "games/scp/logic/anomalies/VoicesAnomaly.h"

#include <algorithm>
#include <cmath>

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void VoicesAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
        return;
    if (_nextVoice < 0.0f)
        _nextVoice = m.Time + m.Rng().Range(6.0f, 16.0f);

    constexpr Hearing Ears{.Open = 1.0f, .Muffled = 0.55f, .PlayersOnly = false};
    if (const Noise* noise = Hear(m, Above(1.0f), Ears, m.OpenDoors()))
    {
        _goal = noise->At;
        State = Hunting;
    }
    if (SitePlayer* p = FirstInReach(m, Position, TakeReach))
    {
        Seize(m, *p);
        // Drops a hunt begun in this same step, since the end of a search clears the goal.
        Search(m, 3.0f);
        return;
    }

    switch (State)
    {
    case Hunting:
        Stroll(m, _goal, HuntSpeed(m.Spec) * dt, UnlockedDoors{m}, 0.6f);
        if (!_goal)
            Search(m, 4.0f + 3.0f * m.Rng().NextFloat());
        return;
    case Searching:
        // Swings about 78 degrees from end to end; Id shifts the phase so that members of a pack
        // do not sway alike.
        Yaw += static_cast<float>(std::sin(m.Time * 2.3 + Id) * 90.0 * dt);
        if (m.Time < _until)
            return;
        State = Roaming;
        _goal.reset();
        return;
    default: Roam(m, dt);
    }
}

void VoicesAnomaly::Search(const SiteMatch& m, float seconds)
{
    State = Searching;
    _until = m.Time + seconds;
}

void VoicesAnomaly::Roam(SiteMatch& m, float dt)
{
    if (!_goal)
    {
        const float x = m.Rng().Range(-14.0f, 14.0f), z = m.Rng().Range(-14.0f, 14.0f);
        const Vec3 spot = m.Map.NearestFloor(Position + Vec3(x, 0.0f, z));
        // Off the map the goal stays empty, and the next step draws again.
        if (m.Map.CellAt(spot) != nullptr)
            _goal = spot;
    }
    if (_goal)
        Stroll(m, _goal, RoamSpeed * dt, UnlockedDoors{m}, 0.6f);
    Voice(m);
}

void VoicesAnomaly::Voice(SiteMatch& m)
{
    // Reached only from Roam, so a voice that falls due during a hunt waits until roaming resumes.
    if (m.Time < _nextVoice)
        return;
    _nextVoice = m.Time + m.Rng().Range(9.0f, 20.0f);
    // The draw is one of the player indices; the minimum of 1 keeps the range from being empty.
    Tell(m, Event::Voice, m.Rng().Range(0, std::max(1, static_cast<int>(m.Players.size()))));
}

}
