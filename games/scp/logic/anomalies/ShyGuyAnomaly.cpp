#include "games/scp/logic/anomalies/ShyGuyAnomaly.h"

#include <algorithm>

#include "games/scp/logic/anomalies/Senses.h"

namespace Zuvo::Games::Scp::Logic
{

void ShyGuyAnomaly::Tick(SiteMatch& m, float dt)
{
    switch (State)
    {
    case Distressed:
        Watch(m, dt);
        if (m.Time - _screamAt > 1.5f)
        {
            _screamAt = m.Time;
            Tell(m, Event::AnomalyMoved, 1);
        }
        if (m.Time >= _until)
            State = Charging;
        return;
    case Charging: Charge(m, dt); return;
    case Calming:
        if (m.Time < _until)
            return;
        _wander.reset();
        State = Wandering;
        return;
    default: break;
    }
    if (!m.Clock.Breached)
        State = Sitting;
    else if (!Watch(m, dt))
        Idle(m, dt);
    else
    {
        State = Distressed;
        _until = m.Time + DistressSeconds(m.Spec);
        ForgetRoute();
    }
}

bool ShyGuyAnomaly::Watch(SiteMatch& m, float dt)
{
    const size_t before = Targets.size();
    for (SitePlayer& p : m.Players)
    {
        if (!p.Alive())
            continue;
        float& glimpse = _glimpse[p];
        glimpse = m.SeesFacing(p, Above(FaceHeight), Yaw, FaceHalfAngle) ? glimpse + dt : 0.0f;
        if (glimpse < GlimpseSeconds || std::ranges::find(Targets, &p) != Targets.end())
            continue;
        Targets.push_back(&p);
        Tell(m, Event::Enraged, p);
    }
    return Targets.size() > before;
}

/// Sits for a while with its face to a wall, then walks to another one.
void ShyGuyAnomaly::Idle(SiteMatch& m, float dt)
{
    if (State == Sitting)
    {
        if (m.Time < _until)
            return;
        _wander.reset();
        State = Wandering;
    }
    if (!_wander)
        _wander = PickRoom(m);
    if (const SiteDoor* door = DoorAhead(m, Position, NextPoint(*_wander), 1.5f))
        m.OpenDoor(door->Id);
    Stroll(m, _wander, WanderSpeed * dt, UnlockedDoors{m}, 0.3f);
    if (_wander)
        return;
    State = Sitting;
    _until = m.Time + 12.0f + 14.0f * m.Rng().NextFloat();
    Yaw = WallYaw(m.Map);
}

/// Near a wall of some room.
Vec3 ShyGuyAnomaly::PickRoom(SiteMatch& m)
{
    for (int i = 0; i < 20; ++i)
    {
        const SiteCell& cell = m.Map.Cells[m.Rng().Range(0, static_cast<int>(m.Map.Cells.size()))];
        if (cell.Kind != RoomKind::Room && cell.Kind != RoomKind::Chamber)
            continue;
        const int x = cell.X * SiteSpec::CellSize + 2 + m.Rng().Range(0, 5);
        const int z = cell.Z * SiteSpec::CellSize + (m.Rng().Chance(0.5f) ? 2 : 6);
        if (m.Map.At(x, z) == Tile::Floor)
            return SiteMap::Center(x, z);
    }
    return m.Map.AnomalyStart;
}

/// Towards the nearest wall or furniture within eight tiles.
float ShyGuyAnomaly::WallYaw(const SiteMap& map) const
{
    const int x = SiteMap::TileOf(Position.x), z = SiteMap::TileOf(Position.z);
    for (int away = 1; away <= 8; ++away)
        for (Links side : Sides)
            if (map.At(x + StepX(side) * away, z + StepZ(side) * away) != Tile::Floor)
                return HeadingOf(Vec3(StepX(side), 0.0f, StepZ(side)));
    return Yaw;
}

void ShyGuyAnomaly::Charge(SiteMatch& m, float dt)
{
    while (!Targets.empty() && !Targets.front()->Alive())
        Targets.erase(Targets.begin());
    if (Targets.empty())
    {
        Calm(m);
        return;
    }
    SitePlayer& target = *Targets.front();

    if (_bashing >= 0)
    {
        if (m.Time < _bashUntil)
            return;
        m.BreakDoor(_bashing);
        _bashing = -1;
    }
    if (const SiteDoor* door = DoorAhead(m, Position, NextPoint(target.Position), 1.7f, true))
    {
        _bashing = door->Id;
        _bashUntil = m.Time + 0.45f;
        return;
    }

    if (!m.CanTake(target))
        return;    // it waits for whoever came back a moment ago
    if (DistanceXZ(target.Position, Position) > TakeReach)
    {
        const auto passes = [&](int door) { return !m.Map.Doors[door].Gate || m.DoorOpen(door); };
        Walk(m, target.Position, ChargeSpeed(m.Spec) * dt, passes, TakeReach / 2.0f);
        return;
    }
    m.Take(target, this);
    Targets.erase(Targets.begin());
    if (Targets.empty())
        Calm(m);
}

void ShyGuyAnomaly::Calm(SiteMatch& m)
{
    State = Calming;
    _until = m.Time + 8.0f;
    _glimpse.Forget();
    ForgetRoute();
}

}
