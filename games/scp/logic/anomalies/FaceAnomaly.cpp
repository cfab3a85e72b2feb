#include "games/scp/logic/anomalies/FaceAnomaly.h"

#include <algorithm>

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void FaceAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached || !m.Map.Stairwell())
        return;
    _since += dt;
    switch (State)
    {
    case Watching: Watch(m, dt); return;
    case Lunging: Lunge(m, dt); return;
    case Chasing: Chase(m, dt); return;
    default: break;
    }
    if (_next < 0.0f)
        _next = m.Elapsed + 12.0f + m.Rng().NextFloat() * AppearEvery(m.Spec) * 0.5f;
    if (m.Elapsed >= _next)
        Appear(m);
}

void FaceAnomaly::Appear(SiteMatch& m)
{
    if (m.Rng().NextFloat() >= ChaseShare(m.Spec) || !AppearBehind(m))
        AppearBelow(m);
}

/// Behind somebody on dark stairs.
bool FaceAnomaly::AppearBehind(SiteMatch& m)
{
    SitePlayer* p = SomePlayer(
        m, [&](const SitePlayer& player) { return player.InSite() && DepthOf(m, player) >= 2.0f && !Lit(m, player.Position); });
    if (p == nullptr)
        return false;
    const float depth = DepthOf(m, *p) - ChaseGap;
    const Vec3 floor = m.Map.Stairs->PointAt(depth);
    if (Lit(m, floor))
        return false;
    Begin(Chasing, *p);
    _depth = depth;
    _lastDepth = DepthOf(m, *p);
    Place(floor, p->Position);
    Tell(m, Event::FaceSeen, *p, 1);
    return true;
}

/// On the landing below the deepest player.
void FaceAnomaly::AppearBelow(SiteMatch& m)
{
    SitePlayer* deepest = nullptr;
    for (SitePlayer& p : m.Players)
        if (p.InSite() && (deepest == nullptr || DepthOf(m, p) > DepthOf(m, *deepest)))
            deepest = &p;

    const float depth = deepest != nullptr ? DepthOf(m, *deepest) : 0.0f;
    const int below = static_cast<int>(depth) + 1;
    if (depth < 1.0f || below > m.Map.Stairs->Flights || m.LandingLit(below))
    {
        _next = m.Elapsed + 4.0f;
        return;
    }
    const Vec3 floor = m.Map.Stairs->Landings[below].Center;
    if (glm::distance(floor + Up * Height, deepest->Eye()) < 4.2f)
    {
        _next = m.Elapsed + 2.0f;
        return;
    }
    Begin(Watching, *deepest);
    Place(floor, deepest->Position);
    Tell(m, Event::FaceSeen, *deepest, 0);
}

void FaceAnomaly::Begin(uint8_t state, SitePlayer& target)
{
    State = state;
    _target = &target;
    _since = _unlit = _stillFor = 0.0f;
}

void FaceAnomaly::Watch(SiteMatch& m, float dt)
{
    if (Lit(m, Position))
    {
        Leave(m);
        return;
    }
    const auto reached = std::ranges::find_if(
        m.Players, [&](const SitePlayer& p) { return m.CanTake(p) && glm::distance(p.Eye(), Position) <= LungeRange; });
    if (reached != m.Players.end())
    {
        StartLunge(m, *reached);
        return;
    }
    Face(_target->Position, 90.0f * dt);
    const bool minded = std::ranges::any_of(m.Players, [&](const SitePlayer& p) {
        return p.Alive() && (glm::distance(p.Eye(), Position) < CloseRange || m.InBeam(p, Position, m.Spec.BeamRange));
    });
    _unlit = minded ? 0.0f : _unlit + dt;
    if (_unlit >= FadeUnlit || _since >= WatchMax)
        Leave(m);
}

void FaceAnomaly::Chase(SiteMatch& m, float dt)
{
    SitePlayer& p = *_target;
    const float depth = DepthOf(m, p);
    if (!p.Alive() || _since >= ChaseSeconds(m.Spec, m.IsSolo()) || Lit(m, p.Position) ||
        depth >= static_cast<float>(m.Map.Stairs->Flights) - 0.05f)
    {
        Leave(m);
        return;
    }
    _stillFor = depth > _lastDepth + 0.02f ? 0.0f : _stillFor + dt;
    _lastDepth = std::max(_lastDepth, depth);
    _depth = MoveTowards(_depth, depth - ChaseGap, ChaseRate * dt);
    Place(m.Map.Stairs->PointAt(_depth), p.Position);
    if (_stillFor >= StillLimit || glm::distance(p.Eye(), Position) < 1.1f)
        StartLunge(m, p);
}

void FaceAnomaly::StartLunge(SiteMatch& m, SitePlayer& p)
{
    Begin(Lunging, p);
    Face(p.Position, Around);
    Tell(m, Event::Lunge, p);
}

void FaceAnomaly::Lunge(SiteMatch& m, float dt)
{
    if (!m.CanTake(_target) || _since > LungeSeconds)
    {
        Leave(m);
        return;
    }
    if (glm::distance(_target->Eye(), Position) <= TakeReach)
    {
        m.Take(*_target, this);
        Leave(m);
        return;
    }
    Position = MoveTowards(Position, _target->Eye(), LungeSpeed * dt);
    Face(_target->Position, Around);
}

void FaceAnomaly::Leave(SiteMatch& m)
{
    _target = nullptr;
    State = Away;
    _next = m.Elapsed + AppearEvery(m.Spec) * (0.6f + 0.6f * m.Rng().NextFloat());
}

void FaceAnomaly::Place(const Vec3& floor, const Vec3& lookAt)
{
    Position = floor + Up * Height;
    Face(lookAt, Around);
}

}
