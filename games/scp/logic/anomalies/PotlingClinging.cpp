#include <algorithm>

#include "games/scp/logic/anomalies/PotlingAnomaly.h"
#include "games/scp/logic/anomalies/AllOf.h"
#include "games/scp/logic/anomalies/Senses.h"
#include "games/scp/logic/match/ScpTapRules.h"

// Potlings on players, and players against potlings.
namespace Zuvo::Games::Scp::Logic
{

namespace
{

auto Potlings(const SiteMatch& m) { return AllOf<PotlingAnomaly>(m, AnomalyKind::Potling); }

}

void PotlingAnomaly::Recount(SiteMatch& m)
{
    for (SitePlayer& p : m.Players)
        p.Clung = 0;
    for (const PotlingAnomaly& potling : Potlings(m))
        if (potling.Victim != nullptr)
            ++potling.Victim->Clung;
}

int PotlingAnomaly::Count(const SiteMatch& m)
{
    return static_cast<int>(std::ranges::count_if(Potlings(m), [](const PotlingAnomaly& p) { return p.State != Crumbled; }));
}

bool PotlingAnomaly::TryLatch(SiteMatch& m)
{
    SitePlayer* p = Nearest(
        m, Position, [&](const SitePlayer& player, float away) { return away <= ClingReach && m.CanTake(player); },
        std::less_equal{});
    if (p == nullptr)
        return false;
    Victim = p;
    State = Clinging;
    Param = FreeSlot(m);
    Position = p->Position;
    _nextChatter = m.Time + 0.4f;
    Recount(m);
    Tell(m, Event::Clung, *p, p->Clung);
    if (p->Clung < ClingLimit)
        return true;

    m.Take(*p, this);
    for (PotlingAnomaly& potling : Potlings(m))
        if (potling.Victim == p)
            potling.Scatter(m);
    return true;
}

/// Where on the player nobody else clings.
uint8_t PotlingAnomaly::FreeSlot(const SiteMatch& m) const
{
    for (uint8_t slot = 0; slot < ClingLimit; ++slot)
        if (std::ranges::none_of(Potlings(m), [&](const PotlingAnomaly& other) {
                return &other != this && other.Victim == Victim && other.Param == slot;
            }))
            return slot;
    return 0;
}

void PotlingAnomaly::Hold(SiteMatch& m)
{
    if (!m.CanTake(Victim))
    {
        Scatter(m);
        return;
    }
    Position = Victim->Position;
    Yaw = Victim->Yaw;
    if (m.Time < _nextChatter)
        return;
    _nextChatter = m.Time + ChatterEvery;
    m.MakeNoise(Position, ChatterNoise, Victim->Id);
}

void PotlingAnomaly::Scatter(SiteMatch& m)
{
    State = Scattering;
    Victim = nullptr;
    _until = m.Time + ScatterSeconds;
    _goal = m.Map.NearestFloor(Position + HeadingVector(m.Rng().Range(0.0f, 360.0f)) * 5.0f);
    Recount(m);
}

void PotlingAnomaly::Crumble(SiteMatch& m)
{
    State = Crumbled;
    Victim = nullptr;
    Recount(m);
}

void PotlingAnomaly::Swat(SiteMatch& m, SitePlayer& by)
{
    const bool clung = State == Clinging;
    Crumble(m);
    m.MakeNoise(by.Position, SwatNoise, by.Id);
    Tell(m, Event::Swatted, by, clung ? 1 : 0);
}

PotlingAnomaly* PotlingAnomaly::SwatTarget(const SiteMatch& m, const SitePlayer& p)
{
    PotlingAnomaly* target = nullptr;
    int bestRank = -1;
    float nearest = 0.0f;
    for (PotlingAnomaly& potling : Potlings(m))
    {
        const float away = DistanceXZ(potling.Position, p.Position);
        const int rank = ScpTapRules::SwatRank(potling.Victim == &p, potling.Victim != nullptr, away,
                                               away <= SwatReach && m.ClearLine(p.Position, potling.Position),
                                               SiteMatch::InCone(p.Eye(), p.Yaw, potling.Position, SwatReach, SwatHalfAngle));
        if (potling.State == Crumbled || !ScpTapRules::SwatBetter(rank, away, bestRank, nearest))
            continue;
        target = &potling;
        bestRank = rank;
        nearest = away;
    }
    return target;
}

}
