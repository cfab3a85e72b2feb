/*
 * Works out how far creatures are drawn and tests a creature's depth, angle or distance against
 * such limits; the functions keep no state, so the caller passes in whether it showed before.
 */
#include "games/gloamforge/logic/stage/mobs/MobSight.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

namespace Zuvo::Games::Gloamforge::Logic::MobSight
{

float DrawRadiusFor(int sizeX, int sizeZ)
{
    constexpr int64_t SmallColumns = 128 * 128;
    return int64_t(sizeX) * sizeZ <= SmallColumns ? std::numeric_limits<float>::infinity() : DrawRadius;
}

float ReachFor(float depthReach, float cornerCos, float drawRadius)
{
    if (std::isinf(depthReach))
        return drawRadius;
    // Fog depth runs along the view, so a corner ray reaches farther: depth 50 at a cosine of 0.8
    // gives 62.5 metres.
    return std::min(drawRadius, std::max(Least, depthReach / std::max(0.001f, cornerCos)));
}

bool Seen(float nearestDepth, float depthReach, bool seen)
{
    return nearestDepth <= depthReach + (seen ? Slack : 0.0f);
}

bool InView(float depth, float distance, float cornerCos, float radius)
{
    // Standing within the body counts as in view, and keeps a zero distance out of the divisions
    // below.
    if (distance <= radius)
        return true;
    const float off = std::acos(std::clamp(depth / distance, -1.0f, 1.0f));
    return off <= std::acos(std::clamp(cornerCos, -1.0f, 1.0f)) + std::asin(std::min(1.0f, radius / distance));
}

bool Shows(float distanceSquared, float reach, bool drawn)
{
    const float limit = reach + (drawn ? Slack : 0.0f);
    return distanceSquared <= limit * limit;
}

}
