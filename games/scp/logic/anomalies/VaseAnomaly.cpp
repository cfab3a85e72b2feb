/*
 * Turns commotion into Agitation and Agitation into potlings. Rates from players and darkness are
 * spread over time, while single events gather in _impulse and are spent once in the next Tick.
 * _pressure then lets potlings out one by one, and full agitation sets off a flood, both within
 * the cap. Nothing but a flood lowers Agitation here.
 */
#include "games/scp/logic/anomalies/VaseAnomaly.h"

#include <algorithm>

#include "games/scp/logic/anomalies/PotlingAnomaly.h"

namespace Zuvo::Games::Scp::Logic
{

void VaseAnomaly::Tick(SiteMatch& m, float dt)
{
    PotlingAnomaly::Recount(m);
    if (!m.Clock.Breached)
    {
        _impulse = 0.0f;
        return;
    }
    const int cap = Cap(m.Spec);
    // A negative value marks the first step after the breach, so the opening brood comes only
    // once.
    if (_pressure < 0.0f)
    {
        _pressure = 0.0f;
        Brood(m, std::min(BreachBrood(m.Spec), cap));
    }

    // Kept apart from the sum below because Stir also adds to _impulse, which must be complete
    // before it is read.
    const float stir = Stir(m);
    Agitation = Clamp01(Agitation + _impulse + (stir + WarmStir) * dt);
    _impulse = 0.0f;

    const int room = cap - PotlingAnomaly::Count(m);
    // With no room the flood waits at full agitation, and the branch below runs instead. At T = 0
    // a birth takes 20 s when calm and 5 s at full agitation.
    if (Agitation >= 1.0f && room > 0)
        BoilOver(m, std::min(FloodCount(m.Spec), room));
    else if ((_pressure += (3.0f * Agitation + 1.0f) * dt / BirthEvery(m.Spec)) >= 1.0f)
    {
        if (room > 0)
            Emerge(m, m.Rng().Range(0.0f, 360.0f));
        // The surplus carries over; without room the pressure stays at 1, so a potling follows as
        // soon as a place is free.
        _pressure = room > 0 ? _pressure - 1.0f : 1.0f;
    }
    State = m.Elapsed < _boilUntil ? Boiling : Agitation >= 0.5f ? Stirring : Calm;
    Param = static_cast<uint8_t>(RoundToInt(Agitation * 255.0f));
}

float VaseAnomaly::Stir(const SiteMatch& m)
{
    float rate = m.Clock.Blackout ? DarkStir : 0.0f;
    for (const SitePlayer& p : m.Players)
        if (p.InSite())
            rate += StirBy(m, p);

    for (const Noise& noise : m.Noises)
    {
        const float away = DistanceXZ(noise.At, Position);
        // Steps are left out because StirBy already counts moving players.
        if (noise.Steps || away > noise.Radius)
            continue;
        // A noise of radius 12 at 3 m adds 0.75 * 0.06 = 0.045, or 0.03 when the line is blocked
        // and the reach drops to 6.
        const float reach = m.ClearLine(Position, noise.At) ? noise.Radius : noise.Radius / 2.0f;
        _impulse += std::max(0.0f, 1.0f - away / reach) * BangStir;
    }
    return rate;
}

float VaseAnomaly::StirBy(const SiteMatch& m, const SitePlayer& p) const
{
    const float away = DistanceXZ(p.Position, Position);
    if (away > RunReach)
        return 0.0f;
    const SiteCell* cell = m.Map.CellAt(p.Position);
    float rate = cell != nullptr && cell->Index == m.Map.ChamberCell ? NearStir : 0.0f;
    if (away < TouchReach)
        rate += TouchStir;
    if (p.Moving)
    {
        const float reach = (p.Sprinting ? RunReach : WalkReach) * (m.ClearLine(Position, p.Eye()) ? 1.0f : 0.5f);
        // Sprinting at 7 m adds 0.175 a second in clear view and nothing behind a wall, where the
        // reach is 7.
        rate += std::max(0.0f, 1.0f - away / reach) * (p.Sprinting ? RunStir : WalkStir);
    }
    return rate;
}

void VaseAnomaly::Emerge(SiteMatch& m, float angle)
{
    auto potling = std::make_unique<PotlingAnomaly>();
    potling->Position = m.Map.NearestFloor(Position + HeadingVector(angle) * (Radius + 0.9f));
    potling->Climb(m, Position);
    m.Spawn(std::move(potling));
}

void VaseAnomaly::Brood(SiteMatch& m, int count)
{
    const float first = m.Rng().Range(0.0f, 360.0f);
    for (int i = 0; i < count; ++i)
        Emerge(m, first + static_cast<float>(i) * 360.0f / static_cast<float>(count));
}

void VaseAnomaly::BoilOver(SiteMatch& m, int count)
{
    Brood(m, count);
    Agitation = AfterFlood;
    _pressure = 0.0f;
    _boilUntil = m.Elapsed + BoilSeconds;
    m.MakeNoise(Position, 12.0f);
    Tell(m, Event::Flood, count);
}

void VaseAnomaly::Flashed(SiteMatch& m, SitePlayer& p)
{
    const SiteCell* cell = m.Map.CellAt(p.Position);
    if (m.Clock.Breached && cell != nullptr && cell->Index == m.Map.ChamberCell)
        _impulse += LightStir;
}

bool VaseAnomaly::Crush(SiteMatch& m, SitePlayer& p)
{
    if (m.Elapsed - _swatAt[p] < PotlingAnomaly::SwatEvery)
        return false;
    PotlingAnomaly* target = PotlingAnomaly::SwatTarget(m, p);
    if (target == nullptr)
        return false;
    // The wait starts only with a swat that has a target, so swinging at nothing costs no time.
    _swatAt[p] = m.Elapsed;
    target->Swat(m, p);
    return true;
}

}
