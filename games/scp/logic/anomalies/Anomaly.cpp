/*
 * Gives anomalies their movement and their events: walking a planned way, turning, and emitting
 * under their id. `Walk` keeps its route between calls and searches again when the way is used up,
 * the goal has drifted or the plan is over 1.2 s old, unless goal and doors are still the same.
 * `Stroll` builds on it and drops the goal on arrival or failure.
 */
#include "games/scp/logic/anomalies/Anomaly.h"

#include <algorithm>
#include <cmath>

namespace Zuvo::Games::Scp::Logic
{

namespace
{

/// Tells which doors of the site let somebody through.
uint64_t DoorPrint(const SiteMatch& m, DoorTest doorOpen)
{
    // Hashes the doors in map order, adding 1 for a passable door and 2 for a shut one, so the
    // same count of open doors in other places gives another print. Overflow simply wraps, as the
    // type is unsigned.
    uint64_t print = 1;
    for (const SiteDoor& door : m.Map.Doors)
        print = print * 0x9E3779B97F4A7C15u + (doorOpen(door.Id) ? 1 : 2);
    return print;
}

}

float Anomaly::Walk(SiteMatch& m, const Vec3& goal, float meters, DoorTest doorOpen, float stopShort)
{
    constexpr float Radius = 0.3f, PlanAgain = 1.2f, Reached = 0.001f, Still = 0.0001f;

    // The goal may stray by a tenth of the way that is left, but by 1.5 m at least: with 40 m to
    // go that is 4 m, with 10 m it is 1.5 m.
    const float drift = std::max(1.5f, 0.1f * _routeLeft);
    const bool old = m.Time - _routeAt > PlanAgain;
    const uint64_t doors = old || _route.empty() ? DoorPrint(m, doorOpen) : _routeDoors;
    if (old && goal == _routeGoal && doors == _routeDoors)
        _routeAt = m.Time;    // another search would find the same way
    if (_step >= _route.size() || DistanceXZ(goal, _routeGoal) > drift || m.Time - _routeAt > PlanAgain)
    {
        _routeDoors = doors;
        _routeGoal = goal;
        _routeAt = m.Time;
        _route.reserve(64);    // so that hardly any way makes it grow
        if (!m.Paths.Find(Position, goal, doorOpen, SitePath::WholeMap, Radius, _route))
            return -1.0f;
        _step = _route.size() > 1 ? 1 : 0;    // a way within one tile is its end alone
        _routeLeft = 0.0f;
        for (size_t i = 1; i < _route.size(); ++i)
            _routeLeft += DistanceXZ(_route[i - 1], _route[i]);
    }

    float moved = 0.0f;
    while (meters > Still && _step < _route.size())
    {
        const Vec3 way(_route[_step].x - Position.x, 0.0f, _route[_step].z - Position.z);
        const float length = LengthXZ(way);
        // Only the last leg is cut: 3 m long with `stopShort` 1 leaves 2 m to walk. Already closer
        // than that, the rest is negative and the leg counts as done.
        const float left = _step + 1 == _route.size() ? length - stopShort : length;
        if (left <= Reached)
        {
            ++_step;
            continue;
        }
        const float move = std::min(meters, left);
        Position += way / length * move;
        Yaw = HeadingOf(way);
        if (move >= left - Still)
            ++_step;
        meters -= move;
        moved += move;
        _routeLeft -= move;
    }
    return moved;
}

void Anomaly::Stroll(SiteMatch& m, std::optional<Vec3>& goal, float meters, DoorTest doorOpen, float arrived)
{
    if (Walk(m, *goal, meters, doorOpen) < 0.0f || DistanceXZ(*goal, Position) < arrived)
        goal.reset();
}

void Anomaly::Face(const Vec3& at, float degrees)
{
    const Vec3 way = at - Position;
    if (way.x * way.x + way.z * way.z < 0.0001f)
        return;
    // Wraps the turn into -180..180 so that it takes the short way round: from yaw 350 to heading
    // 10, -340 becomes 200 and then 20. The inner `fmod` copes with a yaw far outside 0..360.
    const float turn = std::fmod(std::fmod(HeadingOf(way) - Yaw, 360.0f) + 540.0f, 360.0f) - 180.0f;
    Yaw += std::clamp(turn, -degrees, degrees);
}

void Anomaly::Seize(SiteMatch& m, SitePlayer& p)
{
    Face(p.Position, Around);
    m.Take(p, this);
}

std::optional<Vec3> Anomaly::SomeRoom(SiteMatch& m)
{
    const SiteCell& cell = m.Map.Cells[m.Rng().Range(0, static_cast<int>(m.Map.Cells.size()))];
    return cell.Kind == RoomKind::Spawn || cell.Kind == RoomKind::Exit ? std::nullopt : std::optional(cell.Center());
}

void Anomaly::TellAt(SiteMatch& m, const Vec3& at, Event kind, int value) const
{
    m.Emit({.Kind = kind, .Value = value, .Anomaly = Id, .At = at});
}

void Anomaly::TellAt(SiteMatch& m, const Vec3& at, Event kind, const SitePlayer& p, int value) const
{
    m.Emit({.Kind = kind, .Player = p.Id, .Value = value, .Anomaly = Id, .At = at});
}

}
