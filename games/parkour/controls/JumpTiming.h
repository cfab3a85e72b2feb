#pragma once

#include "games/parkour/logic/course/CourseLayout.h"
#include "platform/net/player/PredictedMotor.h"

namespace Zuvo::Games::Parkour
{

/// Decks that slide or blink leave a thumb moments of a tenth of a second. So a press waits, when jumping now would end in the clouds and
/// jumping a little later wouldn't.
class JumpTiming
{
public:
    /// Once a movement step, from the press until it says no. `wanted`: where the stick leads in metres a second.
    bool Waits(const Logic::CourseLayout& course, const Platform::PredictedMotor& motor, const Vec3& wanted);

private:
    std::optional<double> _since;
};

}
