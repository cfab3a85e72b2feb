/*
 * Moves a car along a path of points over the village's roads. PlanTo, Aim and TurnAway fill the
 * path, and Drive follows it, with _next as the first point not yet reached. Drive sets the speed
 * first, for corners and for the stop, and then spends the distance of the step. Heading jumps
 * with the path, while _yaw turns after it at a limited rate.
 */
#include "games/scp/logic/anomalies/RoadCar.h"

#include <algorithm>
#include <cmath>

#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp::Logic
{

using Platform::Logic::Flat::DistanceXZ;

namespace
{

/// Whether the car is already on its way from a to b.
bool Between(const Vec3& p, const Vec3& a, const Vec3& b)
{
    const float x = b.x - a.x, z = b.z - a.z;
    const float length2 = x * x + z * z;
    if (length2 < 0.000001f)
        return false;
    const float along = ((p.x - a.x) * x + (p.z - a.z) * z) / length2;
    // Past the first 2% of the way and less than 0.5 m beside it. From (0, 0) to (10, 0), a car at
    // (3, 0.2) is on its way.
    return along > 0.02f && along < 1.0f && std::abs((p.x - a.x) * z - (p.z - a.z) * x) / std::sqrt(length2) < 0.5f;
}

}

int RoadCar::Cell(const VillagePlan& plan) const
{
    const int cell = plan.CellAt(_position);
    return plan.Drivable(cell) ? cell : plan.Nearest(_position).Cell;
}

void RoadCar::PlanTo(const VillagePlan& plan, int cell, const std::optional<Vec3>& last, bool stop)
{
    _path.clear();
    _next = 0;
    _goal = cell;
    _stop = stop;
    if (const auto route = plan.Route(Cell(plan), cell))
    {
        // A car already between the first two centres skips the first, or it would turn back to
        // it.
        const bool started = route->size() > 1 && Between(_position, plan.Center((*route)[0]), plan.Center((*route)[1]));
        for (size_t i = started ? 1 : 0; i < route->size(); ++i)
            _path.push_back(plan.Center((*route)[i]));
    }
    // Added even without a route; the car then heads straight for this point.
    if (last)
        _path.push_back(*last);
}

void RoadCar::Aim(const VillagePlan& plan, const VillagePlan::RoadPoint& target, bool stop)
{
    // A target that moves within its cell only shifts the end of the path, which spares a new
    // route. Driving guards back() against an empty path.
    if (target.Cell == _goal && stop == _stop && Driving())
        _path.back() = target.Point;
    else
        PlanTo(plan, target.Cell, target.Point, stop);
}

void RoadCar::TurnAway(const VillagePlan& plan)
{
    const int here = Cell(plan);
    if (here < 0)
        return;
    int behind = -1;
    // Above any cosine, so the first drivable side is accepted. The side most opposite to the
    // heading wins, and in a dead end the only one does.
    float best = 2.0f;
    for (Links side : Sides)
    {
        const int next = Has(plan.Roads[here], side) ? plan.Neighbor(here, side) : -1;
        const float ahead = glm::dot(HeadingVector(Heading), VillagePlan::Step(side));
        if (!plan.Drivable(next) || ahead >= best)
            continue;
        behind = next;
        best = ahead;
    }
    if (behind >= 0)
        PlanTo(plan, behind);
}

float RoadCar::PathLeft() const
{
    float left = 0.0f;
    Vec3 from = _position;
    for (size_t i = _next; i < _path.size(); ++i)
    {
        left += DistanceXZ(from, _path[i]);
        from = _path[i];
    }
    return left;
}

float RoadCar::HeadingOnward() const
{
    constexpr float Beside = 1.0f;    // metres: the middle of the crossing under it tells nothing of the way
    const auto onward = std::find_if(_path.begin() + static_cast<std::ptrdiff_t>(_next), _path.end(),
                                     [&](const Vec3& p) { return DistanceXZ(p, _position) > Beside; });
    return onward == _path.end() ? Heading : HeadingOf(*onward - _position);
}

bool RoadCar::Drive(float speed, float acceleration, float dt)
{
    constexpr float There = 0.001f, Still = 0.0001f;
    constexpr float Gap = 0.2f;    // before the end at which it stops

    if (speed > CornerSpeed && _next + 1 < _path.size())
    {
        const Vec3 corner = _path[_next];
        const float turn = std::abs(DeltaAngle(HeadingOf(corner - _position), HeadingOf(_path[_next + 1] - corner)));
        // The distance needed to slow to CornerSpeed, (v² - c²) / 2a, with 1.5 m to spare. With
        // speeds 10 and 4 and a Brake of 6 it would be 8.5 m.
        const float brakes = (Speed * Speed - CornerSpeed * CornerSpeed) / (2.0f * Brake) + 1.5f;
        if (turn > 45.0f && DistanceXZ(corner, _position) < brakes)
            speed = CornerSpeed;
    }
    // The highest speed from which Brake still stops the car at Gap before the end.
    if (_stop)
        speed = std::min(speed, std::sqrt(std::max(0.0f, PathLeft() - Gap) * 2.0f * Brake));
    Speed = speed > Speed ? std::min(speed, Speed + acceleration * dt) : std::max(speed, Speed - Brake * dt);

    float left = Speed * dt;
    // Distance left over at one point is spent towards the next, so a fast car loses nothing at
    // corners.
    while (Driving())
    {
        const Vec3 way(_path[_next].x - _position.x, 0.0f, _path[_next].z - _position.z);
        const float length = glm::length(way);
        if (length < There)
        {
            ++_next;
            continue;
        }
        if (left <= Still)
            break;
        const float move = std::min(left, length);
        _position += way / length * move;
        Heading = HeadingOf(way);
        _next += move >= length - Still;
        left -= move;
    }
    TurnTo(Heading, dt);
    // A stopping car comes to rest about Gap before its last point and never gets to it, so
    // arrival is judged by the distance left, with 0.05 m to spare.
    return Driving() && !(_stop && PathLeft() < Gap + 0.05f);
}

void RoadCar::TurnTo(float yaw, float dt) { _yaw += std::clamp(DeltaAngle(_yaw, yaw), -TurnRate * dt, TurnRate * dt); }

}
