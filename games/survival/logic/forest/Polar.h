#pragma once

#include "base/Math.h"

/// Directions on the ground. Sines and cosines are taken in double precision and rounded at the end: so every machine, whatever
/// its library, builds the same forest from the same seed.
namespace Zuvo::Games::Survival::Logic::Polar
{

constexpr double Radians(float degrees) { return degrees * (std::numbers::pi / 180.0); }

/// A point around the origin; the angle is in radians, 0 along +x and growing toward +z.
inline Vec3 OnCircle(double angle, float radius)
{
    return {static_cast<float>(std::cos(angle)) * radius, 0.0f, static_cast<float>(std::sin(angle)) * radius};
}

/// The direction of a yaw in degrees: 0 along +z, 90 along +x.
inline Vec3 Heading(float yaw)
{
    const double r = Radians(yaw);
    return {static_cast<float>(std::sin(r)), 0.0f, static_cast<float>(std::cos(r))};
}

/// The yaw of a direction.
inline float YawOf(float x, float z)
{
    return static_cast<float>(std::atan2(double(x), double(z)) * (180.0 / std::numbers::pi));
}
inline float YawOf(const Vec3& way) { return YawOf(way.x, way.z); }

/// An offset given across and along something that faces `yaw`.
inline Vec3 Turned(float yaw, float across, float along)
{
    const Vec3 f = Heading(yaw);
    return {f.z * across + f.x * along, 0.0f, f.z * along - f.x * across};
}

}
