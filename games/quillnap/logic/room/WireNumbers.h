#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

#include "base/Math.h"

/// How numbers become small enough to travel: rounded with halves to the even one, and cut to what their field holds.
namespace Zuvo::Games::Quillnap::Wire
{

template <typename Field>
constexpr Field Fit(int64_t value)
{
    using Limits = std::numeric_limits<Field>;
    return static_cast<Field>(std::clamp<int64_t>(value, Limits::min(), Limits::max()));
}
template <typename Field>
Field Round(double value)
{
    using Limits = std::numeric_limits<Field>;
    return std::isnan(value) ? Field{} : static_cast<Field>(std::clamp<double>(std::nearbyint(value), Limits::min(), Limits::max()));
}

inline Vec3 FromDm(int x, int z) { return {static_cast<float>(x) / 10.0f, 0.0f, static_cast<float>(z) / 10.0f}; }

/// A number as one of an enumeration's first `count` values; its first for anything else.
template <typename Enum>
constexpr Enum KindOf(int value, int count)
{
    return static_cast<Enum>(value >= 0 && value < count ? value : 0);
}

}
