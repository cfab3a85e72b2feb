/*
 * Tests points against mirrors and tesla gates on the ground plan: offsets are taken from the
 * fixture's centre in x and z, and height plays no part.
 */
#include "games/scp/logic/site/SiteFixtures.h"

namespace Zuvo::Games::Scp::Logic
{

float SiteMirror::Across(const Vec3& p) const
{
    const float offset = (p.x - Center.x) * Along.x + (p.z - Center.z) * Along.z;
    return std::clamp(offset, -HalfWidth, HalfWidth);
}

bool SiteMirror::Faces(const Vec3& p, float min) const
{
    const float x = p.x - Center.x, z = p.z - Center.z;
    const float distance = std::sqrt(x * x + z * z);
    return distance >= 0.001f && (x * Normal.x + z * Normal.z) / distance >= min;
}

bool TeslaGate::Contains(const Vec3& p) const
{
    const float x = std::abs(p.x - Center.x), z = std::abs(p.z - Center.z);
    // A gate 3 wide reaches 1.7 to either side along its span, and 1.25 before and behind.
    return (AcrossX ? x : z) <= Width / 2.0f + 0.2f && (AcrossX ? z : x) <= 1.25f;
}

}
