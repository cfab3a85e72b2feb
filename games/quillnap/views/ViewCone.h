#pragma once

#include "base/Math.h"

namespace Zuvo::Games::Quillnap
{

/// Where the camera stands and how much it sees. Copies are drawn in one go, so whoever adds them leaves out what is off the
/// screen.
struct ViewCone
{
    Vec3 At{0.0f};
    Quat Turn = NoRotation;

    void Open(float fieldOfView, float aspect)
    {
        const float height = std::tan(fieldOfView * 0.5f * DegToRad), width = height * aspect;
        _up = {std::cos(std::atan(height)), std::sin(std::atan(height))};
        _side = {std::cos(std::atan(width)), std::sin(std::atan(width))};
    }

    bool Near(const Vec3& p, float metres) const
    {
        const Vec3 way = p - At;
        return glm::dot(way, way) <= metres * metres;
    }
    /// Whether any of a thing that reaches this far around the point can be on the screen.
    bool Shows(const Vec3& p, float reach) const
    {
        const Vec3 seen = glm::conjugate(Turn) * (p - At);
        return seen.z > -reach && std::abs(seen.x) * _side.x - seen.z * _side.y < reach &&
               std::abs(seen.y) * _up.x - seen.z * _up.y < reach;
    }

private:
    // Cosine and sine of half the angle
    Vec2 _side{0.0f, 1.0f}, _up{0.0f, 1.0f};
};

}
