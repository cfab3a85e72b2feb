#include "games/survival/logic/forest/SnowPlan.h"

#include <algorithm>

#include "platform/logic/Flat.h"

namespace Zuvo::Games::Survival::Logic
{

float SnowPlan::Bearing()
{
    static const float bearing = BearingOf(ForestLayout::BigCabin().Center);
    return bearing;
}

float SnowPlan::DeltaAngle(float a, float b)
{
    const float d = std::fmod(a - b, 360.0f);
    return d > 180.0f ? d - 360.0f : d < -180.0f ? d + 360.0f : d;
}

float SnowPlan::Depth(const Vec3& p)
{
    const float distance = Platform::Logic::Flat::DistanceXZ(p, ForestLayout::CampCenter);
    const float off = std::abs(DeltaAngle(BearingOf(p), Bearing()));
    if (distance < From || off > HalfAngle)
        return 0.0f;
    const float toSide = distance * (HalfAngle - off) * DegToRad;
    return std::min(1.0f, std::min(toSide, distance - From) / Fade);
}

}
