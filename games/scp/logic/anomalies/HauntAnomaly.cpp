#include "games/scp/logic/anomalies/HauntAnomaly.h"

#include <algorithm>
#include <limits>

#include "games/scp/logic/anomalies/AllOf.h"
#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void HauntAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
        return;
    if (_keeper)
    {
        Bells(m);
        Haunting(m, dt);
    }
    if (State != Away)
    {
        Hunt(m, dt);
        return;
    }
    if (m.Time < _until)
        return;
    _prey = Pick(m);
    if (_prey == nullptr || !Appear(m))
        _until = m.Time + 1.0f;
}

/// A blackout rings it for everybody; a player who walks up to it, for all within earshot.
void HauntAnomaly::Bells(SiteMatch& m)
{
    const bool falls = m.Clock.Blackout && !_wasBlackout;
    _wasBlackout = m.Clock.Blackout;
    if (falls)
        Ring(m, std::numeric_limits<float>::infinity());
    else if (m.Time - _ringAt >= 8.0f && std::ranges::any_of(m.Players, [&](const SitePlayer& p) {
                 return p.InSite() && DistanceXZ(p.Position, _bell) <= RingReach;
             }))
        Ring(m, HearReach);
}

void HauntAnomaly::Ring(SiteMatch& m, float reach)
{
    _ringAt = m.Time;
    int heard = 0;
    for (SitePlayer& p : m.Players)
    {
        if (!p.InSite() || DistanceXZ(p.Position, _bell) > reach)
            continue;
        ++heard;
        const bool known = p.HauntedNow();
        p.Haunt = std::max(p.Haunt, BellHaunt);
        if (!known)
            TellAt(m, p.Position, Event::Haunted, p);
    }
    TellAt(m, _bell, Event::Rang, heard);
}

void HauntAnomaly::Haunting(SiteMatch& m, float dt)
{
    for (SitePlayer& p : m.Players)
        if (p.HauntedNow() && p.InSite())
            p.Haunt = std::clamp(p.Haunt + (Alone(m, p) ? Growth(m.Spec) : -Fade) * dt, 0.0f, 100.0f);
}

bool HauntAnomaly::Alone(const SiteMatch& m, const SitePlayer& p)
{
    return std::ranges::none_of(m.Players, [&](const SitePlayer& other) {
        return &other != &p && other.InSite() && DistanceXZ(other.Position, p.Position) <= Company;
    });
}

bool HauntAnomaly::SeenByHaunted(const SiteMatch& m, const Vec3& feet)
{
    const Vec3 head = feet + Vec3(0.0f, SeenHeight, 0.0f);
    return std::ranges::any_of(m.Players, [&](const SitePlayer& p) { return p.HauntedNow() && m.Sees(p, head); });
}

/// The most haunted one whom no other of them is after.
SitePlayer* HauntAnomaly::Pick(SiteMatch& m) const
{
    SitePlayer* pick = nullptr;
    for (SitePlayer& p : m.Players)
    {
        const auto follows = [&](const HauntAnomaly& other) {
            return &other != this && other.State != Away && other._prey == &p;
        };
        if (m.CanTake(p) && p.Haunt >= ComesAt && (pick == nullptr || p.Haunt > pick->Haunt) &&
            std::ranges::none_of(AllOf<HauntAnomaly>(m, AnomalyKind::Haunt), follows))
            pick = &p;
    }
    return pick;
}

/// Behind its prey, where no haunted player sees it.
bool HauntAnomaly::Appear(SiteMatch& m)
{
    const float distance = _prey->Haunt >= 70.0f ? m.Rng().Range(3.5f, 5.0f) : m.Rng().Range(6.0f, 8.5f);
    for (float turn : {0.0f, 35.0f, -35.0f, 70.0f, -70.0f})
        for (float share : {1.0f, 0.75f, 0.5f})
        {
            const Vec3 spot = _prey->Position + HeadingVector(_prey->Yaw + 180.0f + turn) * (distance * share);
            if (!m.Map.OnFloor(spot) || !m.ClearLine(spot, _prey->Eye()) || SeenByHaunted(m, spot))
                continue;
            Position = spot;
            Face(_prey->Position, Around);
            ForgetRoute();
            State = Watching;
            return true;
        }
    return false;
}

void HauntAnomaly::Hunt(SiteMatch& m, float dt)
{
    if (SeenByHaunted(m, Position))
    {
        Leave(m, m.Rng().Range(4.0f, 6.0f));
        Tell(m, Event::Vanished);
        return;
    }
    if (!m.CanTake(_prey) || !_prey->HauntedNow())
    {
        Leave(m, 2.0f);
        return;
    }
    Face(_prey->Position, Around);
    if (_prey->Haunt < 100.0f && !Alone(m, *_prey))
        State = Watching;
    else if (DistanceXZ(_prey->Position, Position) > TakeReach)
    {
        State = Closing;
        Walk(m, _prey->Position, Speed(m.Spec) * (_prey->Haunt / 100.0f + 0.6f) * dt, UnlockedDoors{m}, TakeReach / 2.0f);
    }
    else
    {
        m.Take(*_prey, this);
        _prey->Haunt = -1.0f;
        Leave(m, 8.0f);
    }
}

void HauntAnomaly::Leave(const SiteMatch& m, float seconds)
{
    State = Away;
    _prey = nullptr;
    _until = m.Time + seconds;
}

}
