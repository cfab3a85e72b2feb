#pragma once

#include <map>
#include <optional>

#include "games/parkour/logic/course/Hurdle.h"
#include "games/parkour/session/ParkourRunner.h"

namespace Zuvo::Games::Parkour
{

class RunnerAgent;

/// Remembers where the runner at this device falls. Whoever falls at one place again and again hears how to get past it;
/// whoever falls where only a run helps, at once.
class FallTips
{
public:
    /// Each frame.
    void Follow(const RunnerAgent& runner);
    /// The runner has fallen, and goes on from that checkpoint. What to tell them; those who keep falling there hear it again.
    std::optional<Hurdle> Fell(int checkpoint, const CourseLayout& course, const Surfaces& surfaces);

private:
    struct Footing
    {
        Vec3 At;
        double Time;
    };

    std::optional<Footing> _stood, _leftFrom;        ///< Last, and before the fall.
    std::map<std::pair<int, Hurdle>, int> _falls;    ///< By the checkpoint before.
};

}
