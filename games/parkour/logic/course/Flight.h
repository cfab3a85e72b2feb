#pragma once

#include "games/parkour/logic/course/CourseLayout.h"

namespace Zuvo::Games::Parkour::Logic
{

/// A runner in the air, or about to jump.
struct Flight
{
    Vec3 At;
    Vec3 Speed;    ///< Over the ground, in metres a second, for as long as the stick stays where it is.
    float Rise;    ///< Metres a second.
    double Time;

    /// Something will be there to stand on where it ends.
    bool Lands(const CourseLayout& course) const;
    /// ... or on its way down, for runners who stop above it.
    bool PassesLanding(const CourseLayout& course) const;
};

}
