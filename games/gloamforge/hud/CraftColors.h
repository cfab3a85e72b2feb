#pragma once

#include "base/Color.h"

namespace Zuvo::Games::Gloamforge::CraftColors
{

inline constexpr Color Danger{0.89f, 0.34f, 0.30f}, Lantern{1.00f, 0.78f, 0.34f}, Withered{0.52f, 0.47f, 0.56f};

}
