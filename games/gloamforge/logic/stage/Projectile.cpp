#include "games/gloamforge/logic/stage/Projectile.h"

#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge::Logic::Flight
{

void Fly(Vec3& position, Vec3& velocity, float seconds, ProjectileKind kind)
{
    position += velocity * seconds;
    if (!Falls(kind))
        return;
    position.y -= Gravity / 2.0f * seconds * seconds;
    velocity.y -= Gravity * seconds;
}

Vec3 AimVelocity(const Vec3& from, const Vec3& to, float speed)
{
    const Vec3 way = to - from;
    const float across = Platform::Logic::Flat::DistanceXZ(from, to);
    if (across < 0.001f)
        return {0.0f, way.y >= 0.0f ? speed : -speed, 0.0f};
    const float square = speed * speed;
    const float root = square * square - Gravity * (Gravity * across * across + 2.0f * way.y * square);
    const float angle = root >= 0.0f ? std::atan2(square - std::sqrt(root), Gravity * across) : Pi / 4.0f;
    const float flat = std::cos(angle) * speed / across;
    return {way.x * flat, std::sin(angle) * speed, way.z * flat};
}

}
