#include "games/scp/logic/anomalies/ChillAnomaly.h"

#include <algorithm>

#include "games/scp/logic/anomalies/JarAnomaly.h"
#include "games/scp/logic/anomalies/AllOf.h"
#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

ChillAnomaly* ChillAnomaly::Around(const SiteMatch& m, const SitePlayer& p)
{
    for (ChillAnomaly& chill : AllOf<ChillAnomaly>(m, AnomalyKind::Chill))
        if ((chill.State == Drifting || chill.State == Seeking) && DistanceXZ(chill.Position, p.Position) <= chill.Reach())
            return &chill;
    return nullptr;
}

int ChillAnomaly::Count(const SiteMatch& m)
{
    return static_cast<int>(
        std::ranges::count_if(AllOf<ChillAnomaly>(m, AnomalyKind::Chill), [](const ChillAnomaly& c) { return !c.Absent(); }));
}

void ChillAnomaly::Tick(SiteMatch& m, float dt)
{
    if (State == Gone)
        return;
    if (_bornAt < 0.0f)
        _bornAt = m.Elapsed;
    Param = static_cast<uint8_t>(std::min(255, RoundToInt(Size * 100.0f)));
    if (State == Forming)
    {
        if (m.Elapsed - _bornAt >= FormSeconds)
            State = Drifting;
        return;
    }

    if (const SitePlayer* p = Warmth(m))
    {
        State = Seeking;
        Glide(m, p->Position, SeekSpeed(m.Spec) * dt);
        return;
    }
    State = Drifting;
    if (m.Elapsed >= _driftUntil || DistanceXZ(_driftTo, Position) < 0.3f)
    {
        _driftUntil = m.Elapsed + DriftSeconds;
        _driftTo = m.Map.NearestFloor(Position + HeadingVector(m.Rng().Range(0.0f, 360.0f)) * 3.0f);
    }
    Glide(m, _driftTo, DriftSpeed * dt);
}

const SitePlayer* ChillAnomaly::Warmth(SiteMatch& m) const
{
    const float range = SenseRange(m.Spec);
    return Nearest(m, Position, [&](const SitePlayer& p, float away) {
        return away < range && m.CanTake(p) && m.Map.CellAt(p.Position) != nullptr && !InSpawnRoom(m.Map, p.Position) &&
               (away < range / 2.0f || m.ClearLine(Above(1.0f), p.Eye()));
    });
}

/// Through any door, but only where there is fog and no flare near by. Caught beside a flare, it slides away from it.
void ChillAnomaly::Glide(SiteMatch& m, const Vec3& goal, float meters)
{
    const Vec3 before = Position;
    const float yaw = Yaw;
    Walk(m, goal, meters, {});
    if (Foggy(m, Position) && !m.NearFlare(Position, SiteMatch::FlareRepel))
        return;
    Position = before;
    Yaw = yaw;
    ForgetRoute();
    for (const BurningFlare& flare : m.Flares)
    {
        const Vec3 away(before.x - flare.At.x, 0.0f, before.z - flare.At.z);
        const float gap = LengthXZ(away);
        if (gap < 0.001f || gap > SiteMatch::FlareRepel)
            continue;
        const Vec3 spot = before + away / gap * std::min(meters, SiteMatch::FlareRepel - gap + 0.1f);
        if (!m.Map.OnFloor(spot) || !Foggy(m, spot))
            continue;
        Position = spot;
        return;
    }
}

bool ChillAnomaly::Foggy(const SiteMatch& m, const Vec3& at)
{
    return m.FogAt(at) >= JarAnomaly::Thin && !InSpawnRoom(m.Map, at);
}

void ChillAnomaly::Flared(SiteMatch& m, const BurningFlare& flare, SitePlayer& p)
{
    if (State == Gone || DistanceXZ(flare.At, Position) > Reach() + SiteMatch::FlareBurst)
        return;
    State = Gone;
    Tell(m, Event::Dispersed, p);
}

}
