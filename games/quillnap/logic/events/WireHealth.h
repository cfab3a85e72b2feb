#pragma once

#include <algorithm>
#include <cstdint>

#include "base/Math.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Health as it travels, in 255 steps: 0 only when nothing is left, so that nobody stops shooting too early.
inline uint8_t WireHealth(double hp, double maxHp)
{
    return maxHp <= 0.0 || hp <= 0.0 ? 0 : static_cast<uint8_t>(std::clamp(RoundToInt(hp * 255.0 / maxHp), 1, 255));
}

}
