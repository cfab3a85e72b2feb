/*
 * Holds the mech's part health and placement, its rewards and the geometry of its sweeping beam.
 * BeamProgress tells how many degrees are swept, and BeamCoord turns a point into degrees along
 * that same sweep. BeamPasses and BeamThreatens compare the two, so neither has to care which way
 * the beam turns.
 */
#include "games/quillnap/logic/events/MechRules.h"

#include <algorithm>

#include "games/quillnap/logic/events/BossRewards.h"
#include "games/quillnap/logic/events/RiftRules.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic::MechRules
{

double BaseHp(int part)
{
    if (!Has(part))
        return 0.0;
    // Has already refused 6 and 7, so what remains after the cells and the core is an arm.
    return part < FirstArm ? CellHp : part == Core ? CoreHp : ArmHp;
}

Vec3 PartPoint(int part, const Vec3& middle, float yaw)
{
    return RiftRules::OffsetPoint(part >= 0 && part < RiftFight::PartCount ? PartOffsets[part] : Zero, middle, yaw);
}

int Samples(double share) { return RewardFor(share, SampleBase, SamplePerShare, SampleMin, SampleMax); }
int MilestonesPassed(int from, int to) { return Logic::MilestonesPassed(Milestones, from, to); }

int MilestoneIndex(int points)
{
    const auto* found = std::ranges::find(Milestones, points);
    return found == std::end(Milestones) ? -1 : static_cast<int>(found - Milestones);
}

float BeamProgress(const Telegraph& beam, double now)
{
    const double lasts = beam.Until - beam.HitAt;
    // A beam without duration jumps from 0 to its full turn at HitAt, which also avoids dividing
    // by zero.
    const double done = lasts > 0.0 ? std::clamp((now - beam.HitAt) / lasts, 0.0, 1.0) : now >= beam.HitAt ? 1.0 : 0.0;
    return std::abs(beam.Turn) * static_cast<float>(done);
}

float BeamYawAt(const Telegraph& beam, double now)
{
    const float progress = BeamProgress(beam, now);
    return beam.Turn > 0.0f ? beam.Yaw + progress : beam.Turn < 0.0f ? beam.Yaw - progress : beam.Yaw;
}

std::optional<BeamPoint> BeamCoord(const Telegraph& beam, const Vec3& p, float margin)
{
    const float way = Platform::Logic::Flat::DistanceXZ(beam.Middle, p);
    if (way > beam.Radius + margin)
        return std::nullopt;
    const float half = beam.Width / 2.0f + std::max(0.0f, margin);
    // This near the middle the beam's width covers the point at any angle. Returning here also
    // keeps a distance of 0 out of the division below.
    if (way <= half)
        return BeamPoint{0.0f, 180.0f};
    const float bearing = DeltaAngle(beam.Yaw, RiftRules::YawTo(beam.Middle, p));
    // The sign flip makes degrees grow in the beam's own direction. A half width of 0.5 at
    // distance 1 covers 30 degrees to each side.
    return BeamPoint{beam.Turn >= 0.0f ? bearing : -bearing, std::asin(std::min(1.0f, half / way)) * RadToDeg};
}

bool BeamPasses(const Telegraph& beam, const Vec3& p, double from, double to)
{
    if (to < beam.HitAt || beam.Until < from)
        return false;
    const std::optional<BeamPoint> point = BeamCoord(beam, p, 0.0f);
    // Tests the whole stretch swept between the times, so a long step skips nobody. From 18 to 36
    // degrees with a Half of 5, points from 13 to 41 are hit.
    return point && point->Along >= BeamProgress(beam, std::max(from, beam.HitAt)) - point->Half &&
           point->Along <= BeamProgress(beam, std::min(to, beam.Until)) + point->Half;
}

bool BeamThreatens(const Telegraph& beam, const Vec3& p, double now, float margin)
{
    if (beam.Until < now)
        return false;
    const std::optional<BeamPoint> point = BeamCoord(beam, p, margin);
    // Reaches from the present angle to the end of the turn, so points already left behind drop
    // out.
    return point && point->Along >= BeamProgress(beam, now) - point->Half && point->Along <= std::abs(beam.Turn) + point->Half;
}

}
