#include "games/parkour/controls/SafeLanding.h"

#include <algorithm>

#include "games/parkour/logic/course/Flight.h"

namespace Zuvo::Games::Parkour
{

using Platform::PredictedMotor;

namespace
{

constexpr double SeesLanding = 0.3;          // seconds until an eye has seen it and the thumb lets go
constexpr double SeesWhere = 1.0;            // the same for runners who fell, and find themselves at the checkpoint
constexpr float Leap = 2.0f;                 // metres a step: nobody runs or falls this fast
constexpr float Ahead[] = {0.06f, 0.12f};    // seconds of running: a crack between two decks is narrower than the second
constexpr Vec3 Clear{0.0f, 0.5f, 0.0f};      // metres: runners also get up a step

bool RunsOff(const Logic::CourseLayout& course, const Vec3& feet, const Vec3& speed, double now)
{
    return std::ranges::none_of(Ahead, [&](float t) { return Logic::Flight{feet + Clear + speed * t, Zero, 0.0f, now}.Lands(course); });
}

}

bool SafeLanding::Holds(const Logic::CourseLayout& course, const PredictedMotor& motor, const Vec3& wanted)
{
    const Vec3 at = motor.Owner().Position();
    const double now = motor.RenderTime();
    if (const uint32_t steps = motor.NextInputSeq() - std::exchange(_seq, motor.NextInputSeq()); steps > 0)
    {
        const Vec3 moved = at - std::exchange(_at, at);
        _rise = moved.y / (static_cast<float>(steps) * PredictedMotor::Step);
        if (glm::length(moved) > static_cast<float>(steps) * Leap)
            _blind = now + SeesWhere;
    }
    if (!motor.IsGrounded())
        _blind = std::max(_blind, now + SeesLanding);
    if (wanted == Zero)
        return false;
    if (motor.IsGrounded())
        return now < _blind && RunsOff(course, at, wanted, now);
    if (_rise >= 0.0f)
        return false;
    return Logic::Flight{at, Zero, _rise, now}.Lands(course) && !Logic::Flight{at, wanted, _rise, now}.Lands(course);
}

}
