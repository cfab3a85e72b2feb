#pragma once

#include <limits>
#include <vector>

#include "games/scp/logic/site/Links.h"

namespace Zuvo::Games::Scp::Logic
{

inline constexpr int NoWay = std::numeric_limits<int>::max();

/// Steps from one place of a grid to all others, `NoWay` where none leads. `next(place, side)` is the place that an open way
/// leads to, or -1.
template <class Next>
std::vector<int> GridSteps(int count, int from, const Next& next)
{
    std::vector<int> steps(static_cast<size_t>(count), NoWay);
    if (from < 0 || from >= count)
        return steps;
    std::vector<int> open;
    open.reserve(steps.size());
    open.push_back(from);
    steps[from] = 0;
    for (size_t i = 0; i < open.size(); ++i)
        for (Links side : Sides)
            if (const int to = next(open[i], side); to >= 0 && steps[to] == NoWay)
            {
                steps[to] = steps[open[i]] + 1;
                open.push_back(to);
            }
    return steps;
}

}
