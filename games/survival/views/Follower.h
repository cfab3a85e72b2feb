#pragma once

#include "engine/world/Object.h"

namespace Zuvo::Games::Survival
{

/// Metres from the camera within which creatures are made and shown.
inline constexpr float DrawDistance = 75;

/// Leads what is seen of a creature smoothly to where the server has it.
class Follower
{
public:
    /// Where it appears, or comes back into sight.
    void Appear(Object& root, const Vec3& place, const Quat& turn)
    {
        root.SetLocalPose(place, turn);
        _last = place;
        Speed = 0;
    }
    void Follow(Object& root, const Vec3& place, const Quat& turn, float dt)
    {
        root.SetLocalPose(Approach(root.LocalPosition(), place, 10, dt), Slerp(root.LocalRotation(), turn, 1 - std::exp(-8 * dt)));
        const Vec3 now = root.LocalPosition();
        Speed = Approach(Speed, glm::length(Vec3(now.x - _last.x, 0, now.z - _last.z)) / std::max(dt, 0.0001f), 8, dt);
        _last = now;
    }

    float Speed = 0;    ///< Metres a second over the ground, smoothed.

private:
    Vec3 _last = Zero;
};

}
