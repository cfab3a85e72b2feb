#include "games/scp/logic/match/SiteRules.h"

#include <cmath>

namespace Zuvo::Games::Scp::Logic
{

bool SiteRules::Within(float dx, float dz, float length, float yaw, float halfAngle)
{
    const double heading = yaw * DegToRad;
    const float ahead = dx * static_cast<float>(std::sin(heading)) + dz * static_cast<float>(std::cos(heading));
    return ahead / length >= static_cast<float>(std::cos(static_cast<double>(halfAngle * DegToRad)));
}

bool SiteRules::InCone(const Vec3& eye, float yaw, const Vec3& p, float range, float halfAngle)
{
    const float dx = p.x - eye.x, dz = p.z - eye.z;
    const float distance = std::sqrt(dx * dx + dz * dz);
    return distance <= range && (distance < 1.0f || Within(dx, dz, distance, yaw, halfAngle));
}

uint8_t SiteRules::AxisDir(float dx, float dz)
{
    if (std::abs(dx) > std::abs(dz))
        return dx > 0.0f ? 1 : 3;
    return dz >= 0.0f ? 0 : 2;
}

}
