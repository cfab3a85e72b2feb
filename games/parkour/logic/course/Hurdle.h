#pragma once

#include "games/parkour/logic/course/Surfaces.h"

namespace Zuvo::Games::Parkour::Logic
{

/// What makes a place hard to get past.
enum class Hurdle : uint8_t
{
    Narrow,        ///< Or a short hop onto something small: speed carries one off.
    LongGap,       ///< It takes a run to get across.
    Mover,
    Blinker,
    BlinkerRow,    ///< From one to the next: jump half a second after that one has gone, and you land as it comes back.
    Sweeper
};

/// For a runner who stood on that surface, at that point, on the way to the goal.
Hurdle HurdleAt(const CourseLayout& course, const Surfaces& surfaces, int surface, const Vec3& feet, const Vec3& goal);

}
