#pragma once

#include <cstdint>
#include <vector>

#include "base/Math.h"

namespace Zuvo::Games::Parkour::Logic
{

/// One puff of cloud: a ball of diameter 1 out of even triangles, 320 of them for two splits, 80 for one.
struct CloudShape
{
    std::vector<Vec3> Corners;
    std::vector<uint32_t> Triangles;    ///< Three corners each.

    static CloudShape Build(int splits = 2);
};

}
