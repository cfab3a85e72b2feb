#pragma once

#include "base/Math.h"

namespace Zuvo::Platform::Logic::Flat
{

inline Vec3 OnGround(const Vec3& p) { return {p.x, 0.0f, p.z}; }

/// Length on the ground: height does not count.
inline float LengthXZ(const Vec3& way) { return std::sqrt(way.x * way.x + way.z * way.z); }
inline float DistanceXZ(const Vec3& a, const Vec3& b) { return LengthXZ(a - b); }

/// Direction on the ground, or the zero vector when the two are one above the other.
inline Vec3 DirectionXZ(const Vec3& from, const Vec3& to)
{
    const Vec3 way{to.x - from.x, 0.0f, to.z - from.z};
    const float length = LengthXZ(way);
    return length < 0.00001f ? Zero : Vec3(way.x / length, 0.0f, way.z / length);
}

}
