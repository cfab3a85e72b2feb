/*
 * Decides what a slingshot shot hits. Passes tests one point for range, cone and sight, and Pick
 * uses it both to honour the player's hint and to find the best target otherwise. When Pick finds
 * nothing, MissPoint gives the end of the shot on the ground at full range.
 */
#include "games/quillnap/logic/events/Sling.h"

#include <algorithm>

#include "games/quillnap/logic/events/RiftRules.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic::Sling
{

using Platform::Logic::Flat::DistanceXZ;

std::optional<float> Passes(const Vec3& shooter, float yaw, const Vec3& point, const ISightCheck* sight)
{
    // Doubles: two targets in line differ by less than a float's cosine can tell.
    const double x = double(point.x) - shooter.x, z = double(point.z) - shooter.z, way = std::sqrt(x * x + z * z);
    if (way > RiftRules::Range)
        return std::nullopt;
    float off = 0.0f;
    // Closer than this the direction means little, so the point counts as straight ahead; it also
    // keeps the division below from meeting zero.
    if (way >= 0.5)
    {
        const double angle = double(yaw) * std::numbers::pi / 180.0;
        const double cosine = (x * std::sin(angle) + z * std::cos(angle)) / way;
        off = static_cast<float>(std::acos(std::clamp(cosine, -1.0, 1.0)) * 180.0 / std::numbers::pi);
    }
    // The cone is split over both sides: 40 degrees allow 20 left and 20 right.
    if (off > RiftRules::ConeDegrees / 2.0f || (sight && !sight->Clear(shooter, point)))
        return std::nullopt;
    return off;
}

int Pick(const Vec3& shooter, float yaw, std::span<const SlingTarget> targets, int hint, const ISightCheck* sight)
{
    // A marked target wins even if another lies nearer to the aim.
    if (hint >= 0)
    {
        const auto marked = std::ranges::find_if(targets, [&](const SlingTarget& target) {
            return target.Index == hint && Passes(shooter, yaw, target.Point, sight);
        });
        if (marked != targets.end())
            return static_cast<int>(marked - targets.begin());
    }

    constexpr float SameAngle = 1e-4f;
    int best = -1;
    float bestOff = 0.0f, bestWay = 0.0f;
    for (int i = 0; i < static_cast<int>(targets.size()); ++i)
    {
        const std::optional<float> off = Passes(shooter, yaw, targets[i].Point, sight);
        if (!off)
            continue;
        const float way = DistanceXZ(shooter, targets[i].Point);
        // The smaller angle wins, and within SameAngle the shorter way. Against a best at 5
        // degrees and 12 metres, 5.00005 degrees at 8 metres wins but 5.01 loses.
        if (best >= 0 && !(*off < bestOff - SameAngle) && !(*off <= bestOff + SameAngle && way < bestWay))
            continue;
        best = i;
        bestOff = *off;
        bestWay = way;
    }
    return best;
}

Vec3 MissPoint(const Vec3& shooter, float yaw)
{
    const Vec3 aim = RiftRules::Forward(yaw);
    return {shooter.x + RiftRules::Range * aim.x, 0.0f, shooter.z + RiftRules::Range * aim.z};
}

}
