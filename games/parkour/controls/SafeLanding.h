#pragma once

#include "games/parkour/logic/course/CourseLayout.h"
#include "platform/net/player/PredictedMotor.h"

namespace Zuvo::Games::Parkour
{

/// A thumb pushes the stick to its rim and leaves it there, which carries a jump past small decks. Above the last deck that a jump can
/// still reach, the runner is held back for as long as going on would end in the clouds. Having landed, they stop at its edge for the
/// moment in which the thumb can't know yet. So do they at the checkpoint, when the thumb still pushes from before a fall. A jump goes off
/// at once all the same.
class SafeLanding
{
public:
    /// Each frame, with where the stick leads in metres a second. True while the runner has to come straight down, or stand.
    bool Holds(const Logic::CourseLayout& course, const Platform::PredictedMotor& motor, const Vec3& wanted);

private:
    Vec3 _at{0.0f};         ///< After the last step, whose number is `_seq`.
    uint32_t _seq = 0;
    float _rise = 0.0f;     ///< Metres a second.
    double _blind = 0.0;    ///< Until when the thumb can't know where the runner stands.
};

}
