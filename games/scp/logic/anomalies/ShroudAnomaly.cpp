#include "games/scp/logic/anomalies/ShroudAnomaly.h"

#include <algorithm>

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void ShroudAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
        return;
    if (State == Leaping)
    {
        Leap(m, dt);
        return;
    }
    if (State == Wrapping)
    {
        if (m.Time < _until)
            return;
        State = Drifting;
        Param = 0;
        return;
    }

    const bool held = HeldByBeams(m);
    if (held != (State == Held))
    {
        State = held ? Held : Drifting;
        Tell(m, held ? Event::Held : Event::Loosed);
    }
    if (held)
    {
        Touch(m, 0.0f);
        return;
    }

    const Cast cast = Shadowed(m);
    if (cast.Player == nullptr)
    {
        Touch(m, std::max(0.0f, _touch - dt));
        Drift(m, dt);
        return;
    }
    Touch(m, _touch + dt);
    if (_touch < TouchGrace(m.Spec))
        return;
    _prey = cast.Player;
    _touch = 0.0f;
    State = Leaping;
    Face(_prey->Position, Around);
    Tell(m, Event::Leap, *_prey, cast.By != nullptr ? cast.By->Number + 1 : 0);
}

void ShroudAnomaly::Touch(const SiteMatch& m, float seconds)
{
    _touch = seconds;
    Param = static_cast<uint8_t>(std::min(255.0f, seconds / TouchGrace(m.Spec) * 255.0f));
}

bool ShroudAnomaly::HeldByBeams(const SiteMatch& m) const
{
    static const float Apart = std::cos(HoldAngle * DegToRad);

    const Vec3 chest = Above(0.5f);
    Vec3 first = Zero;
    for (const SitePlayer& p : m.Players)
    {
        const Vec3 way = chest - p.Position;
        if (!m.InBeam(p, chest, SiteMatch::FlashRange) || LengthXZ(way) < 0.001f)
            continue;
        const Vec3 beam = Vec3(way.x, 0.0f, way.z) / LengthXZ(way);
        if (first == Zero)
            first = beam;
        else if (glm::dot(first, beam) <= Apart)
            return true;
    }
    return false;
}

void ShroudAnomaly::CastShadows(const SiteMatch& m, const SitePlayer& p)
{
    _shadows.clear();
    Shadows::Of(m.Map, m.OpenDoors(), m.Clock.Light, p.Id, p.Position, _lights, _shadows);
}

ShroudAnomaly::Cast ShroudAnomaly::Shadowed(SiteMatch& m)
{
    _lights.clear();
    for (const SitePlayer& p : m.Players)
        if (p.Alive() && p.LightOn())
            _lights.push_back({p.Id, p.Eye(), p.Yaw});

    for (SitePlayer& p : m.Players)
    {
        if (!m.CanTake(p))
            continue;
        CastShadows(m, p);
        for (const CastShadow& shadow : _shadows)
            if (Shadows::Covers(shadow, Position, Radius, m.Map, m.OpenDoors()))
                return {&p, shadow.By.empty() ? nullptr : m.Player(shadow.By)};
    }
    return {};
}

/// Into the nearest player's longest shadow, or behind whoever casts none.
void ShroudAnomaly::Drift(SiteMatch& m, float dt)
{
    const SitePlayer* p = Nearest(m, Position, [&](const SitePlayer& player, float) { return m.CanTake(player); });
    if (p == nullptr)
        return;
    CastShadows(m, *p);
    const auto longest = std::ranges::max_element(_shadows, {}, &CastShadow::Length);
    const Vec3 target = longest == _shadows.end() ? p->Position - HeadingVector(p->Yaw) * Keep
                                                  : longest->From + longest->Dir * std::min(longest->Length, 2.0f);
    const Vec3 goal = m.Map.NearestFloor(target);
    if (DistanceXZ(goal, Position) <= 0.25f)
        Face(p->Position, 180.0f * dt);
    else
        Walk(m, goal, Speed(m.Spec) * dt, UnlockedDoors{m});
}

void ShroudAnomaly::Leap(SiteMatch& m, float dt)
{
    const bool free = m.CanTake(_prey);
    if (free && DistanceXZ(_prey->Position, Position) <= TakeReach)
    {
        m.Take(*_prey, this);
        State = Wrapping;
        _until = m.Time + WrapSeconds;
    }
    else if (free && m.Map.ClearLine(Position, _prey->Position, UnlockedDoors{m}))
    {
        const Vec3 way(_prey->Position.x - Position.x, 0.0f, _prey->Position.z - Position.z);
        Face(_prey->Position, Around);
        Position += way * std::min(1.0f, LeapSpeed * dt / LengthXZ(way));
        return;
    }
    else
        State = Drifting;
    _prey = nullptr;
}

}
