#include "games/scp/logic/anomalies/MaskAnomaly.h"

#include <algorithm>
#include <cmath>

#include "games/scp/logic/anomalies/MannequinAnomaly.h"
#include "games/scp/logic/anomalies/AllOf.h"
#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void MaskAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
        return;
    if (!_out)
    {
        _out = true;
        Jump(m);
    }
    if (State == Lying)
    {
        Lure(m, dt);
        return;
    }
    for (SitePlayer& p : m.Players)
        Fade(p, dt);
    if (State == Worn)
        Ride(m);
    else if (m.Elapsed >= _sealUntil)
    {
        _aloneSince = -1.0f;
        State = Lying;
        Tell(m, Event::Unsealed);
    }
}

void MaskAnomaly::Lure(SiteMatch& m, float dt)
{
    bool company = false;
    for (SitePlayer& p : m.Players)
    {
        if (!p.InSite())
            continue;
        company = company || DistanceXZ(p.Position, Position) < CompanyReach;
        const float pull = Pull(m, p);
        if (pull <= 0.0f)
        {
            Fade(p, dt);
            continue;
        }
        p.Urge = std::min(100.0f, std::max(0.0f, p.Urge) + pull * dt);
        Whisper(m, p);
        if (p.Urge < 100.0f || !m.CanTake(p))
            continue;
        p.Urge = 0.0f;
        m.Take(p, this);
        Jump(m);
        return;
    }
    if (company)
        _aloneSince = -1.0f;
    else if (_aloneSince < 0.0f)
        _aloneSince = m.Time;
    else if (m.Time - _aloneSince >= IdleJump(m.Spec))
        Jump(m);
}

float MaskAnomaly::Pull(const SiteMatch& m, const SitePlayer& p) const
{
    const float away = DistanceXZ(p.Position, Position);
    const Vec3 mask = Above(0.15f);
    const float rate = away <= LureReach && m.Sees(p, mask)               ? LureLook
                       : away <= CloseReach && m.ClearLine(p.Eye(), mask) ? LureNear
                                                                          : 0.0f;
    return rate * LureRate(m.Spec);
}

void MaskAnomaly::Whisper(SiteMatch& m, const SitePlayer& p)
{
    if (m.Time - _whispered[p] < WhisperEvery)
        return;
    _whispered[p] = m.Time;
    Tell(m, Event::MaskWhisper, p, m.Rng().Range(0, Lines));
}

void MaskAnomaly::Fade(SitePlayer& p, float dt)
{
    if (p.Urge > 0.0f)
        p.Urge = std::max(0.0f, p.Urge - UrgeFade * dt);
}

void MaskAnomaly::Ride(SiteMatch& m)
{
    Position = _body->Position;
    const float left = (_hostUntil - m.Time) / HostSeconds(m.Spec);
    _body->Param = static_cast<uint8_t>(Clamp01(1.0f - left) * 255.0f);
    if (m.Time >= _hostUntil)
        Drop(m);
}

/// Onto the nearest mannequin that was never used.
void MaskAnomaly::Jump(SiteMatch& m)
{
    MannequinAnomaly* body = nullptr;
    float nearest = JumpReach;
    for (MannequinAnomaly& mannequin : AllOf<MannequinAnomaly>(m, AnomalyKind::Mannequin))
        if (const float away = DistanceXZ(mannequin.Position, Position);
            mannequin.State == MannequinAnomaly::Idle && away < nearest)
        {
            body = &mannequin;
            nearest = away;
        }
    _aloneSince = -1.0f;
    if (body == nullptr)
        return;
    _body = body;
    _body->Possess();
    State = Worn;
    _hostUntil = m.Time + HostSeconds(m.Spec);
    Position = body->Position;
    m.Emit({.Kind = Event::Possessed, .Anomaly = body->Id, .At = Position});
}

void MaskAnomaly::Drop(SiteMatch& m)
{
    _body->Collapse();
    _body = nullptr;
    Position = m.Map.NearestFloor(Position);
    _aloneSince = -1.0f;
    State = Lying;
    Tell(m, Event::Collapsed);
}

bool MaskAnomaly::Seal(SiteMatch& m, SitePlayer& p)
{
    if (State != Lying || !m.Clock.Breached || DistanceXZ(p.Position, Position) > SealReach)
        return false;
    State = Sealed;
    _sealUntil = m.Elapsed + SealSeconds(m.Spec);
    Tell(m, Event::Sealed, p, static_cast<int>(std::ceil(SealSeconds(m.Spec))));
    return true;
}

}
