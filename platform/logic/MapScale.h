#pragma once

#include <cmath>
#include <cstdint>

/// How much larger every game map is than its design: lengths by √3, so areas by 3. Layouts write design metres and pass
/// them through here; halves round away from zero.
namespace Zuvo::Platform::Logic::MapScale
{

inline constexpr double Linear = 1.7320508075688772;
inline constexpr int Area = 3;

/// An enlarged length, on a grid of a quarter metre.
constexpr float M(float metres)
{
    const double quarters = metres * Linear * 4.0;
    const auto whole = static_cast<int64_t>(quarters);
    const double rest = quarters - static_cast<double>(whole);
    return static_cast<float>(whole + (rest >= 0.5) - (rest <= -0.5)) * 0.25f;
}
/// An enlarged count of cells along one axis.
inline int Cells(int cells) { return static_cast<int>(std::round(cells * Linear)); }
/// An enlarged count of things spread over an area.
constexpr int ByArea(int count) { return count * Area; }

}
