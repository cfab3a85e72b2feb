#pragma once

#include <algorithm>
#include <cmath>
#include <span>

namespace Zuvo::Games::Quillnap::Logic
{

/// What a boss pays for a share of all damage, between a least and a most.
inline int RewardFor(double share, double base, double perShare, int least, int most)
{
    share = std::isfinite(share) ? std::clamp(share, 0.0, 1.0) : 0.0;
    return std::clamp(static_cast<int>(std::round(base + perShare * share)), least, most);
}

/// How many milestones a farm passes as its points grow.
inline int MilestonesPassed(std::span<const int> milestones, int from, int to)
{
    return static_cast<int>(
        std::ranges::count_if(milestones, [&](int milestone) { return milestone > from && milestone <= to; }));
}

}
