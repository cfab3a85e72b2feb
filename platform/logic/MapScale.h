#pragma once

#include <cmath>

/// How much larger every game map is than its design: lengths by √3, so areas by 3. Layouts write design metres and pass
/// them through here; halves round away from zero.
namespace Zuvo::Platform::Logic::MapScale
{

inline constexpr double Linear = 1.7320508075688772;
inline constexpr int Area = 3;

/// An enlarged length, on a grid of a quarter metre.
inline float M(float metres) { return static_cast<float>(std::round(metres * Linear * 4.0) * 0.25); }
/// An enlarged count of cells along one axis.
inline int Cells(int cells) { return static_cast<int>(std::round(cells * Linear)); }
/// An enlarged count of things spread over an area.
constexpr int ByArea(int count) { return count * Area; }

}
