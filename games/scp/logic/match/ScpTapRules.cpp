/*
 * Tests taps against mirrors and ranks creatures for a swat; callers keep the best rank and
 * distance so far and pass them to SwatBetter.
 */
#include "games/scp/logic/match/ScpTapRules.h"

namespace Zuvo::Games::Scp::Logic
{

float ScpTapRules::RayToPane(const SiteMirror& mirror, const Vec3& origin, const Vec3& dir, float slack)
{
    const Vec3 normal(mirror.Normal.x, 0.0f, mirror.Normal.z);
    const Vec3 center = Vec3(mirror.Center.x, 0.0f, mirror.Center.z) + normal * PaneOffset;
    const float towards = glm::dot(dir, normal);
    if (towards > -0.0001f)
        return -1.0f;    // from behind, or along the glass
    // The direction needn't have length 1, because the result counts in its lengths.
    const float t = glm::dot(center - origin, normal) / towards;
    if (t <= 0.0f)
        return -1.0f;
    const Vec3 hit = origin + dir * t;
    const float beside = std::abs((hit.x - center.x) * mirror.Along.x + (hit.z - center.z) * mirror.Along.z);
    const bool onGlass =
        beside <= mirror.HalfWidth + slack && hit.y >= SiteMirror::Bottom - slack && hit.y <= SiteMirror::Top + slack;
    return onGlass ? t : -1.0f;
}

int ScpTapRules::SwatRank(bool onSwatter, bool clinging, float distance, bool clear, bool inFront)
{
    if (onSwatter)
        return 0;
    if (!clear || distance > 1.8f)
        return -1;
    // A clinging creature doesn't have to be in front.
    return clinging ? 1 : inFront ? 2 : -1;
}

bool ScpTapRules::SwatBetter(int rank, float distance, int bestRank, float bestDistance)
{
    if (rank < 0)
        return false;
    // Full ties keep the earlier creature, so the order of candidates decides them.
    return bestRank < 0 || rank < bestRank || (rank == bestRank && distance < bestDistance);
}

}
