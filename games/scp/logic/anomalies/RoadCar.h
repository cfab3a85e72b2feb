#pragma once

#include <optional>
#include <vector>

#include "games/scp/logic/site/VillagePlan.h"

namespace Zuvo::Games::Scp::Logic
{

/// A car on the roads of a village: it follows its path, slows down for corners and, if it must, stops at the end. It moves
/// a position and a yaw that belong to somebody else.
class RoadCar
{
public:
    static constexpr float CornerSpeed = 7.0f;    ///< for turns over 45 degrees
    static constexpr float Brake = 12.0f;         ///< m/s²
    static constexpr float TurnRate = 240.0f;     ///< degrees a second, of the body

    RoadCar(Vec3& position, float& yaw) : _position(position), _yaw(yaw) {}

    float Speed = 0.0f;
    float Heading = 0.0f;    ///< of its travel; the body turns after it

    /// Along the roads to a cell, and on to a last point off them.
    void PlanTo(const VillagePlan& plan, int cell, const std::optional<Vec3>& last = {}, bool stop = false);
    /// The same for a target that moves: call it in every step.
    void Aim(const VillagePlan& plan, const VillagePlan::RoadPoint& target, bool stop);
    /// Round, into the cell behind it.
    void TurnAway(const VillagePlan& plan);
    void Clear() { _path.clear(); }

    /// One step. Whether there is way left.
    bool Drive(float speed, float acceleration, float dt);
    void TurnTo(float yaw, float dt);

    bool Driving() const { return _next < _path.size(); }
    float PathLeft() const;
    /// Where its path leads, also while it stands. `Heading` turns only as it drives.
    float HeadingOnward() const;
    /// How far ahead it must look to stop in time.
    float StopsWithin() const { return Speed * Speed / (2.0f * Brake) + 6.0f; }
    /// The road cell under it, or the nearest one. -1 when there are no roads.
    int Cell(const VillagePlan& plan) const;

private:
    Vec3& _position;
    float& _yaw;
    std::vector<Vec3> _path;
    size_t _next = 0;    ///< point of the path
    int _goal = -1;      ///< cell
    bool _stop = false;
};

}
