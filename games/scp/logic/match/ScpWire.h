/*
 * Converts metres to whole centimetres and back; 1.239 m rounds to 124.
 */
#pragma once

#include <cmath>

/// Positions travel in whole centimetres.
namespace Zuvo::Games::Scp::Logic::ScpWire
{

inline int Cm(float metres) { return static_cast<int>(std::round(static_cast<double>(metres) * 100.0)); }
inline float Meters(int cm) { return static_cast<float>(cm) / 100.0f; }

}
