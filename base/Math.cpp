#include "base/Math.h"

namespace Zuvo
{

Vec3 MoveTowards(const Vec3& v, const Vec3& target, float maxDelta)
{
    const Vec3 d = target - v;
    const float length = glm::length(d);
    return length <= maxDelta || length == 0.0f ? target : v + d * (maxDelta / length);
}

Vec3 Normalize(const Vec3& v)
{
    const float length = glm::length(v);
    return length <= 0.00001f ? Zero : v / length;
}

Vec2 Normalize(const Vec2& v)
{
    const float length = glm::length(v);
    return length <= 0.00001f ? Vec2(0.0f) : v / length;
}

float DeltaAngle(float a, float b)
{
    const float d = Wrap(b - a, 360.0f);
    return d > 180.0f ? d - 360.0f : d;
}

float MoveTowardsAngle(float angle, float target, float maxDelta)
{
    const float d = DeltaAngle(angle, target);
    return std::abs(d) <= maxDelta ? target : angle + (d < 0.0f ? -maxDelta : maxDelta);
}

Quat AngleAxis(float degrees, const Vec3& axis)
{
    const float half = degrees * DegToRad * 0.5f;
    const Vec3 v = Normalize(axis) * std::sin(half);
    return Quat(std::cos(half), v.x, v.y, v.z);
}

Quat Euler(float x, float y, float z)
{
    return AngleAxis(y, Up) * AngleAxis(x, Right) * AngleAxis(z, Forward);
}

Vec3 EulerAngles(const Quat& q)
{
    // R = Ry · Rx · Rz has −sin(x) at row y, column z; there, y and z turn about one axis and z is taken as 0.
    const glm::mat3 m = glm::mat3_cast(q);
    const float sinX = std::clamp(-m[2][1], -1.0f, 1.0f);
    const float x = std::asin(sinX);
    float y, z;
    if (std::abs(sinX) < 0.99999f)
    {
        y = std::atan2(m[2][0], m[2][2]);
        z = std::atan2(m[0][1], m[1][1]);
    }
    else
    {
        y = std::atan2(-m[0][2], m[0][0]);
        z = 0.0f;
    }
    return {Wrap(x * RadToDeg, 360.0f), Wrap(y * RadToDeg, 360.0f), Wrap(z * RadToDeg, 360.0f)};
}

Quat LookRotation(const Vec3& direction, const Vec3& up)
{
    const Vec3 z = Normalize(direction);
    if (z == Zero)
        return NoRotation;
    Vec3 x = Normalize(glm::cross(up, z));
    if (x == Zero)
        x = Normalize(glm::cross(std::abs(z.y) > 0.9f ? Forward * -z.y : Up, z));
    return glm::quat_cast(glm::mat3(x, glm::cross(z, x), z));
}

Quat FromToRotation(const Vec3& from, const Vec3& to)
{
    const Vec3 a = Normalize(from), b = Normalize(to);
    const float cosine = glm::dot(a, b);
    if (a == Zero || b == Zero || cosine > 0.999999f)
        return NoRotation;
    if (cosine < -0.999999f)
        return AngleAxis(180.0f, glm::cross(std::abs(a.x) < 0.9f ? Right : Up, a));
    const Vec3 axis = glm::cross(a, b);
    return glm::normalize(Quat(1.0f + cosine, axis.x, axis.y, axis.z));
}

Quat Slerp(const Quat& a, const Quat& b, float t)
{
    return glm::slerp(a, b, Clamp01(t));
}

float AngleBetween(const Quat& a, const Quat& b)
{
    return 2.0f * std::acos(std::min(std::abs(glm::dot(a, b)), 1.0f)) * RadToDeg;
}

Mat4 Compose(const Vec3& position, const Quat& rotation, const Vec3& scale)
{
    const glm::mat3 r = glm::mat3_cast(rotation);
    return Mat4(Vec4(r[0] * scale.x, 0.0f), Vec4(r[1] * scale.y, 0.0f), Vec4(r[2] * scale.z, 0.0f), Vec4(position, 1.0f));
}

Bounds Bounds::Transformed(const Mat4& m) const
{
    if (IsEmpty())
        return *this;
    const Vec3 center = TransformPoint(m, Center());
    const Vec3 half = Size() * 0.5f;
    const Vec3 reach = glm::abs(Vec3(m[0])) * half.x + glm::abs(Vec3(m[1])) * half.y + glm::abs(Vec3(m[2])) * half.z;
    return {center - reach, center + reach};
}

}
