#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>

#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

// Space is left-handed: metres, x right, y up, z forward. Angles are degrees at every interface.
// Models face +z; a positive pitch looks down; heading 0 is +z and 90 is +x.
namespace Zuvo
{

using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Int2 = glm::ivec2;
using Int3 = glm::ivec3;
using Quat = glm::quat;
using Mat4 = glm::mat4;

inline constexpr float Pi = std::numbers::pi_v<float>;
inline constexpr float DegToRad = Pi / 180.0f;
inline constexpr float RadToDeg = 180.0f / Pi;

inline constexpr Vec3 Zero{0.0f, 0.0f, 0.0f};
inline constexpr Vec3 One{1.0f, 1.0f, 1.0f};
inline constexpr Vec3 Up{0.0f, 1.0f, 0.0f};
inline constexpr Vec3 Right{1.0f, 0.0f, 0.0f};
inline constexpr Vec3 Forward{0.0f, 0.0f, 1.0f};
inline constexpr Quat NoRotation{1.0f, 0.0f, 0.0f, 0.0f};

constexpr float Clamp01(float v) { return v < 0.0f ? 0.0f : v > 1.0f ? 1.0f : v; }
constexpr float Lerp(float a, float b, float t) { return a + (b - a) * Clamp01(t); }
inline Vec3 Lerp(const Vec3& a, const Vec3& b, float t) { return a + (b - a) * Clamp01(t); }
inline Vec2 Lerp(const Vec2& a, const Vec2& b, float t) { return a + (b - a) * Clamp01(t); }

/// How far v lies from a to b, clamped to 0..1; 0 when a and b are the same.
constexpr float InverseLerp(float a, float b, float v) { return a == b ? 0.0f : Clamp01((v - a) / (b - a)); }

/// 3t² − 2t³ between two values, t clamped.
constexpr float SmoothStep(float a, float b, float t)
{
    t = Clamp01(t);
    return a + (b - a) * (t * t * (3.0f - 2.0f * t));
}

/// The usual smoothing of every view: moves toward the target at a rate a second, the same at any frame rate.
inline float Approach(float v, float target, float rate, float dt)
{
    return v + (target - v) * Clamp01(1.0f - std::exp(-rate * dt));
}
inline Vec3 Approach(const Vec3& v, const Vec3& target, float rate, float dt)
{
    return v + (target - v) * Clamp01(1.0f - std::exp(-rate * dt));
}

constexpr float MoveTowards(float v, float target, float maxDelta)
{
    const float d = target - v;
    return (d < 0.0f ? -d : d) <= maxDelta ? target : v + (d < 0.0f ? -maxDelta : maxDelta);
}
Vec3 MoveTowards(const Vec3& v, const Vec3& target, float maxDelta);

/// Length 1, or the zero vector for anything shorter than 0.00001: callers pass zero vectors and must not get NaN.
Vec3 Normalize(const Vec3& v);
Vec2 Normalize(const Vec2& v);

/// The remainder, from 0 up to `length`, also for negative values.
inline float Wrap(float v, float length) { return v - std::floor(v / length) * length; }

/// b − a wrapped to (−180, 180].
float DeltaAngle(float a, float b);
float MoveTowardsAngle(float angle, float target, float maxDelta);

/// Heading of a direction on the ground: atan2(x, z) in degrees, 0 = +z, 90 = +x.
inline float HeadingOf(const Vec3& direction) { return std::atan2(direction.x, direction.z) * RadToDeg; }
/// The flat direction of a heading.
inline Vec3 HeadingVector(float degrees) { return {std::sin(degrees * DegToRad), 0.0f, std::cos(degrees * DegToRad)}; }

/// Turns about z, then x, then y, about the fixed axes of the parent: R = Ry · Rx · Rz.
Quat Euler(float x, float y, float z);
inline Quat Euler(const Vec3& degrees) { return Euler(degrees.x, degrees.y, degrees.z); }
/// The angles that Euler would need, each in 0..360.
Vec3 EulerAngles(const Quat& rotation);
Quat AngleAxis(float degrees, const Vec3& axis);

/// +z onto the direction and +y as near to up as possible; no rotation for a zero direction.
Quat LookRotation(const Vec3& direction, const Vec3& up = Up);
/// The shortest turn from one direction to another.
Quat FromToRotation(const Vec3& from, const Vec3& to);
/// The short way round, t clamped.
Quat Slerp(const Quat& a, const Quat& b, float t);
/// Degrees between two rotations.
float AngleBetween(const Quat& a, const Quat& b);

/// T · R · S: how an object's pose becomes a matrix.
Mat4 Compose(const Vec3& position, const Quat& rotation, const Vec3& scale);
inline Vec3 TransformPoint(const Mat4& m, const Vec3& p) { return Vec3(m * Vec4(p, 1.0f)); }
inline Vec3 TransformVector(const Mat4& m, const Vec3& v) { return Vec3(m * Vec4(v, 0.0f)); }

/// Nearest integer, halves to the even one: how values are rounded for the wire.
inline int RoundToInt(float v) { return static_cast<int>(std::nearbyint(v)); }
inline int RoundToInt(double v) { return static_cast<int>(std::nearbyint(v)); }

/// An axis-aligned box. A new one is empty: it holds no point and grows from there.
struct Bounds
{
    Vec3 Min{1e30f};
    Vec3 Max{-1e30f};

    static Bounds FromCenter(const Vec3& center, const Vec3& size) { return {center - size * 0.5f, center + size * 0.5f}; }

    bool IsEmpty() const { return Min.x > Max.x; }
    Vec3 Center() const { return (Min + Max) * 0.5f; }
    Vec3 Size() const { return IsEmpty() ? Zero : Max - Min; }
    void Grow(const Vec3& p)
    {
        Min = glm::min(Min, p);
        Max = glm::max(Max, p);
    }
    void Grow(const Bounds& b)
    {
        Min = glm::min(Min, b.Min);
        Max = glm::max(Max, b.Max);
    }
    bool Contains(const Vec3& p) const
    {
        return p.x >= Min.x && p.y >= Min.y && p.z >= Min.z && p.x <= Max.x && p.y <= Max.y && p.z <= Max.z;
    }
    bool Intersects(const Bounds& b) const
    {
        return Min.x <= b.Max.x && Max.x >= b.Min.x && Min.y <= b.Max.y && Max.y >= b.Min.y && Min.z <= b.Max.z && Max.z >= b.Min.z;
    }
    /// The box around this one after a transform.
    Bounds Transformed(const Mat4& m) const;
};

}
