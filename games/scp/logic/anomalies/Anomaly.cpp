#include "games/scp/logic/anomalies/Anomaly.h"

#include <algorithm>
#include <cmath>

namespace Zuvo::Games::Scp::Logic
{

float Anomaly::Walk(SiteMatch& m, const Vec3& goal, float meters, DoorTest doorOpen, float stopShort)
{
    constexpr float Radius = 0.3f, PlanAgain = 1.2f, Reached = 0.001f, Still = 0.0001f;

    const float drift = std::max(1.5f, 0.1f * FlatDistance(goal, Position));
    if (!_route || _step >= _route->size() || FlatDistance(goal, _routeGoal) > drift || m.Time - _routeAt > PlanAgain)
    {
        _route = m.Paths.Find(Position, goal, doorOpen, SitePath::WholeMap, Radius);
        _routeGoal = goal;
        _step = 1;
        _routeAt = m.Time;
        if (!_route)
            return -1.0f;
    }

    float moved = 0.0f;
    while (meters > Still && _step < _route->size())
    {
        const Vec3 way((*_route)[_step].x - Position.x, 0.0f, (*_route)[_step].z - Position.z);
        const float length = Flat(way);
        const float left = _step + 1 == _route->size() ? length - stopShort : length;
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
    }
    return moved;
}

void Anomaly::Face(const Vec3& at, float degrees)
{
    const Vec3 way = at - Position;
    if (way.x * way.x + way.z * way.z < 0.0001f)
        return;
    const float turn = std::fmod(std::fmod(HeadingOf(way) - Yaw, 360.0f) + 540.0f, 360.0f) - 180.0f;
    Yaw += std::clamp(turn, -degrees, degrees);
}

}
