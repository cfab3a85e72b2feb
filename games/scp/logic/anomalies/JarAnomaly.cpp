#include "games/scp/logic/anomalies/JarAnomaly.h"

#include <algorithm>

#include "games/scp/logic/anomalies/ChillAnomaly.h"

namespace Zuvo::Games::Scp::Logic
{

void JarAnomaly::Tick(SiteMatch& m, float dt)
{
    if (!m.Clock.Breached)
        return;
    if (State == Capped)
    {
        State = Pouring;
        _nextForm = m.Elapsed + FormAfter(m.Spec);
        Wire(m.Map);
    }
    Spread(m, dt);
    Chill(m, dt);
    Form(m, dt);
}

void JarAnomaly::Wire(const SiteMap& map)
{
    _ways.resize(map.Cells.size());
    _before.resize(map.Cells.size());
    _thickSince.assign(map.Cells.size(), -1.0f);
    for (const SiteCell& cell : map.Cells)
        for (size_t i = 0; i < Sides.size(); ++i)
        {
            const SiteCell* next =
                Has(cell.Links, Sides[i]) ? map.Cell(cell.X + StepX(Sides[i]), cell.Z + StepZ(Sides[i])) : nullptr;
            if (next == nullptr || Heated(*next))
                continue;
            Way& way = _ways[cell.Index][i];
            way.To = next->Index;
            for (const SiteDoor& door : map.Doors)
                if (!door.Gate && std::minmax(door.CellA, door.CellB) == std::minmax(cell.Index, next->Index))
                    way.Door = door.Id;
        }
}

void JarAnomaly::Spread(SiteMatch& m, float dt)
{
    const SiteCell* cell = m.Map.CellAt(Position);
    if (cell != nullptr && !Heated(*cell))
        m.Fog[cell->Index] = std::min(1.0f, m.Fog[cell->Index] + PourRate * dt);

    std::ranges::copy(m.Fog, _before.begin());
    const float carry = Carry(m.Spec), rate = SpreadRate(m.Spec);
    for (size_t i = 0; i < _before.size(); ++i)
    {
        if (_before[i] < Seed)
            continue;
        for (const Way& way : _ways[i])
        {
            const float most = carry * _before[i];
            if (way.To < 0 || most <= _before[way.To])
                continue;
            const float share = way.Door < 0 || m.DoorOpen(way.Door) ? 1.0f : UnderDoor;
            m.Fog[way.To] = std::min(most, m.Fog[way.To] + share * rate * (most - _before[way.To]) * dt);
        }
    }
}

void JarAnomaly::Chill(SiteMatch& m, float dt)
{
    for (SitePlayer& p : m.Players)
    {
        if (!p.InSite())
            continue;
        const SiteCell* cell = m.Map.CellAt(p.Position);
        const bool heated = cell != nullptr && Heated(*cell);
        const float fog = m.FogAt(p.Position);
        ChillAnomaly* chill = ChillAnomaly::Around(m, p);

        float change = fog >= Thin ? ColdRate(m.Spec) * fog : 0.0f;
        if (chill != nullptr)
            change += ChillAnomaly::FreezeRate(m.Spec);
        if (heated)
            change -= BlockWarm;
        else if (chill == nullptr && fog < Thin)
            change -= ClearWarm;
        if (m.NearFlare(p.Position, SiteMatch::FlareWarm))
            change -= FlareWarmth;
        p.Cold = std::clamp(p.Cold + change * dt, 0.0f, 100.0f);
        if (p.Cold < 100.0f || !m.CanTake(p))
            continue;

        Anomaly* by = chill != nullptr ? static_cast<Anomaly*>(chill) : this;
        m.Emit({.Kind = Event::Froze, .Player = p.Id, .Value = chill != nullptr ? 1 : 0, .Anomaly = by->Id, .At = p.Position});
        m.Take(p, by);
        if (chill != nullptr)
            chill->Grow();
    }
}

void JarAnomaly::Form(SiteMatch& m, float dt)
{
    for (size_t i = 0; i < m.Fog.size(); ++i)
        if (m.Fog[i] < Thick)
            _thickSince[i] = -1.0f;
        else if (_thickSince[i] < 0.0f)
            _thickSince[i] = m.Elapsed;

    if (m.Elapsed < _nextForm || ChillAnomaly::Count(m) >= CloudCap(m.Spec) || !m.Rng().Chance(FormChance * dt))
        return;
    const int cell = PickCell(m);
    if (cell < 0)
        return;
    auto formed = std::make_unique<ChillAnomaly>();
    formed->Position = m.Map.Cells[cell].Center();
    formed->Yaw = m.Rng().Range(0.0f, 360.0f);
    const Anomaly& chill = m.Spawn(std::move(formed));
    m.Emit({.Kind = Event::ChillFormed, .Value = cell, .Anomaly = chill.Id, .At = chill.Position});
    _nextForm = m.Elapsed + FormPause(m.Spec);
}

/// Where fog has been thick the longest, away from players and flares.
int JarAnomaly::PickCell(const SiteMatch& m) const
{
    int pick = -1;
    for (const SiteCell& cell : m.Map.Cells)
    {
        const float since = _thickSince[cell.Index];
        if (since < 0.0f || m.Elapsed - since < FormAfter(m.Spec) || (pick >= 0 && since >= _thickSince[pick]) ||
            Heated(cell) || m.NearFlare(cell.Center(), 6.5f) ||
            std::ranges::any_of(
                m.Players, [&](const SitePlayer& p) { return p.Alive() && DistanceXZ(p.Position, cell.Center()) < FormAway; }))
            continue;
        pick = cell.Index;
    }
    return pick;
}

}
