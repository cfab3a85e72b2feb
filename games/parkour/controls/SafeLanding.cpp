#include "games/parkour/controls/SafeLanding.h"

#include "games/parkour/logic/course/Flight.h"

namespace Zuvo::Games::Parkour
{

using Platform::PredictedMotor;

bool SafeLanding::Holds(const Logic::CourseLayout& course, const PredictedMotor& motor, const Vec3& wanted)
{
    const Vec3 at = motor.Owner().Position();
    if (const uint32_t steps = motor.NextInputSeq() - std::exchange(_seq, motor.NextInputSeq()); steps > 0)
        _rise = (at.y - std::exchange(_at, at).y) / (static_cast<float>(steps) * PredictedMotor::Step);
    if (motor.IsGrounded() || _rise >= 0.0f || wanted == Zero)
        return false;
    const double now = motor.RenderTime();
    return Logic::Flight{at, Zero, _rise, now}.Lands(course) && !Logic::Flight{at, wanted, _rise, now}.Lands(course);
}

}
