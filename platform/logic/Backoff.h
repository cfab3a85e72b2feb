#pragma once

#include <algorithm>

#include "base/Math.h"

namespace Zuvo::Platform::Logic::Backoff
{

/// Seconds before the next try: doubles with each attempt up to the cap, spread by a jitter of 0..1 over ±25 %.
inline float Delay(int attempt, double baseSeconds, double maxSeconds, float jitter01)
{
    const double delay = std::min(double(1 << std::clamp(attempt, 0, 10)) * baseSeconds, maxSeconds);
    return static_cast<float>(delay * (0.75 + 0.5 * Clamp01(jitter01)));
}

}
