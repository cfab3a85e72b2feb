/*
 * Holds a jump back while it would miss now but would land at some motor step within the next 4.5
 * seconds.
 */
#include "games/parkour/controls/JumpTiming.h"

#include "games/parkour/logic/course/Flight.h"
#include "games/parkour/logic/course/RunnerMoves.h"

namespace Zuvo::Games::Parkour
{

using Platform::PredictedMotor;

namespace
{

constexpr double Longest = 4.5;    // seconds: what slid or sank away is back by then

bool Lands(const Logic::CourseLayout& course, const Vec3& at, const Vec3& wanted, double t)
{
    return Logic::Flight{at, wanted, Logic::RunnerMoves::JumpSpeed, t}.PassesLanding(course);
}

bool LandsSoon(const Logic::CourseLayout& course, const Vec3& at, const Vec3& wanted, double now)
{
    const Logic::MovingPlatform* ridden = course.RiddenAt(at, now);
    // On a moving platform the takeoff point travels along, so its shift since now is added before
    // each trial flight.
    for (double later = now; later < now + Longest; later += PredictedMotor::Step)
        if (Lands(course, ridden ? at + ridden->At(later) - ridden->At(now) : at, wanted, later))
            return true;
    return false;
}

}

bool JumpTiming::Waits(const Logic::CourseLayout& course, const PredictedMotor& motor, const Vec3& wanted)
{
    const Vec3 at = motor.Owner().Position();
    const double now = motor.RenderTime();
    // Set at the first call and cleared with the answer no, so repeated calls for one press share
    // a single time limit.
    if (!_since)
        _since = now;
    // The search over later steps comes last because it may try many flights.
    if (motor.IsGrounded() && wanted != Zero && now < *_since + Longest && !Lands(course, at, wanted, now) &&
        LandsSoon(course, at, wanted, now))
        return true;
    _since.reset();
    return false;
}

}
