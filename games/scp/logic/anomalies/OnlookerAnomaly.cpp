#include "games/scp/logic/anomalies/OnlookerAnomaly.h"

#include <algorithm>

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void OnlookerAnomaly::Tick(SiteMatch& m, float dt)
{
    if (State != Hostile)
        if (SitePlayer* by = Offender(m, dt))
        {
            _target = by;
            State = Hostile;
            _until = m.Time + CalmAfter;
            ForgetRoute();
            Tell(m, Event::Angered, *by);
        }
    switch (State)
    {
    case Hostile: Chase(m, dt); return;
    case Curious: Follow(m, dt); return;
    default: Wander(m, dt);
    }
}

SitePlayer* OnlookerAnomaly::Offender(SiteMatch& m, float dt)
{
    for (SitePlayer& p : m.Players)
    {
        if (p.InSite() && p.Moving && DistanceXZ(p.Position, Position) <= TouchReach)
            return &p;
        float& stare = _stare[p];
        stare = Stares(m, p) ? stare + dt : 0.0f;
        if (stare >= StareSeconds(m.Spec))
            return &p;
    }
    return nullptr;
}

bool OnlookerAnomaly::Stares(const SiteMatch& m, const SitePlayer& p) const
{
    const Vec3 head = Above(SeenHeight);
    return p.InSite() && p.Nvg && DistanceXZ(p.Position, Position) <= StareRange && p.EyesOpen() &&
           LooksAt(p, head, StareHalfAngle) && m.ClearLine(p.Eye(), head) && m.LightAt(head) >= SiteMatch::SeeLight;
}

void OnlookerAnomaly::Wander(SiteMatch& m, float dt)
{
    if (m.Time >= _curiousAgain && m.Rng().Chance(0.25f * dt))
        _target = Nearest(m, Position, [&](const SitePlayer& p, float away) {
            return away < NoticeRange && m.CanTake(p) && m.ClearLine(Above(SeenHeight), p.Eye());
        });
    if (_target != nullptr)
    {
        State = Curious;
        _until = m.Time + m.Rng().Range(10.0f, 18.0f);
        ForgetRoute();
        return;
    }
    if (_goal)
    {
        Stroll(m, _goal, WanderSpeed * dt, m.OpenDoors(), 0.5f);
        return;
    }
    const float x = m.Rng().Range(-6.0f, 6.0f), z = m.Rng().Range(-6.0f, 6.0f);
    _goal = m.Map.NearestFloor(Position + Vec3(x, 0.0f, z));
}

/// Over a player's shoulder.
void OnlookerAnomaly::Follow(SiteMatch& m, float dt)
{
    if (!_target->InSite() || m.Time >= _until)
    {
        WanderOff(m, m.Rng().Range(8.0f, 14.0f));
        return;
    }
    if (DistanceXZ(_target->Position, Position) > Shoulder &&
        Walk(m, _target->Position, CuriousSpeed * dt, m.OpenDoors(), Shoulder) < 0.0f)
        _until = m.Time;
    Face(Position + HeadingVector(_target->Yaw), 120.0f * dt);
}

void OnlookerAnomaly::Chase(SiteMatch& m, float dt)
{
    if (_target->InSite() && m.Time < _until)
    {
        Face(_target->Position, Around);
        if (!m.CanTake(_target) || DistanceXZ(_target->Position, Position) > TakeReach)
        {
            Walk(m, _target->Position, ChaseSpeed(m.Spec) * dt, UnlockedDoors{m}, TakeReach / 2.0f);
            return;
        }
        m.Take(*_target, this);
    }
    WanderOff(m, 10.0f);
    _stare.Forget();
}

/// Not curious again for that many seconds.
void OnlookerAnomaly::WanderOff(const SiteMatch& m, float seconds)
{
    State = Wandering;
    _target = nullptr;
    _goal.reset();
    _curiousAgain = m.Time + seconds;
}

}
