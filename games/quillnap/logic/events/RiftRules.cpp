/*
 * Works out the strength, damage, rewards and geometry of the rift's bosses. The BossRules
 * functions pass a question on to the Mech's or the Overlord's own rules, while the RiftRules
 * functions hold the Overlord's answers and the sums for the fight. In the directions computed
 * here, yaw 0 faces along +z and yaw 90 along +x.
 */
#include "games/quillnap/logic/events/RiftRules.h"

#include <algorithm>

#include "games/quillnap/logic/events/BossRewards.h"
#include "games/quillnap/logic/events/MechRules.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic
{

double BossRules::BaseHp(RiftBoss boss, int part)
{
    // Without this test RiftRules::BaseHp would take a negative part for a crystal and one past
    // the end for the body.
    if (part < 0 || part >= RiftRules::PartCount)
        return 0.0;
    return boss == RiftBoss::Mech ? MechRules::BaseHp(part) : RiftRules::BaseHp(part);
}

float BossRules::Height(RiftBoss boss) { return boss == RiftBoss::Mech ? MechRules::Height : RiftRules::Height; }

Vec3 BossRules::PartPoint(RiftBoss boss, int part, const Vec3& middle, float yaw, double sinceRise)
{
    return boss == RiftBoss::Mech ? MechRules::PartPoint(part, middle, yaw)
                                  : RiftRules::PartPoint(part, middle, yaw, sinceRise);
}

double RiftRules::HpScale(int players) { return HpBase + HpPerPlayer * std::max(1, players); }

int RiftRules::MasteryLevel(int points)
{
    // Level n takes n * n points: 24 points give level 4 and 25 give 5.
    return points < 1 ? 0 : static_cast<int>(std::floor(std::sqrt(double(points)) + 1e-9));
}

double RiftRules::SlingDamage(int rebirths, int masteryPoints)
{
    // Only the mastery factor is capped, from level 10 on. Two rebirths and 25 points give 10 *
    // 1.5 * 1.25 = 18.75.
    return BaseDamage * (1.0 + RebirthDamage * std::max(0, rebirths)) *
           std::min(MasteryDamageCap, 1.0 + MasteryDamage * MasteryLevel(masteryPoints));
}

int RiftRules::Tokens(double share) { return RewardFor(share, TokenBase, TokenPerShare, TokenMin, TokenMax); }
int RiftRules::MilestonesPassed(int from, int to) { return Logic::MilestonesPassed(MasteryMilestones, from, to); }

Vec3 RiftRules::Forward(float yaw)
{
    const double angle = double(yaw) * std::numbers::pi / 180.0;
    return {static_cast<float>(std::sin(angle)), 0.0f, static_cast<float>(std::cos(angle))};
}

float RiftRules::YawTo(const Vec3& from, const Vec3& to)
{
    const double dx = double(to.x) - from.x, dz = double(to.z) - from.z;
    return dx * dx + dz * dz < 1e-8 ? 0.0f : static_cast<float>(std::atan2(dx, dz) * 180.0 / std::numbers::pi);
}

Vec3 RiftRules::OffsetPoint(const Vec3& offset, const Vec3& middle, float yaw)
{
    const Vec3 forward = Forward(yaw);
    // The height is the offset's own, whatever the height of `middle`. At yaw 90 a forward offset
    // moves along +x and a sideways one along -z.
    return {middle.x + offset.x * forward.z + offset.z * forward.x, offset.y,
            middle.z - offset.x * forward.x + offset.z * forward.z};
}

Vec3 RiftRules::PartPoint(int part, const Vec3& middle, float yaw, double sinceRise)
{
    if (part >= FirstLimb)
        return OffsetPoint(part < Body ? LimbOffsets[part - FirstLimb] : BodyOffset, middle, yaw);
    // Crystals sit a quarter turn apart and circle by CrystalSpin radians a second; before the
    // rise they wait at their starting angles.
    const double angle = part * std::numbers::pi / 2.0 + std::max(0.0, sinceRise) * double(CrystalSpin);
    return {middle.x + CrystalOrbit * static_cast<float>(std::cos(angle)), CrystalHeight,
            middle.z + CrystalOrbit * static_cast<float>(std::sin(angle))};
}

Vec3 RiftRules::KnockAway(const Vec3& position, const Vec3& middle, const Vec3& fallback, float metres)
{
    using Platform::Logic::Flat::DirectionXZ;
    Vec3 way = DirectionXZ(middle, position);
    if (way == Zero)
        way = DirectionXZ(fallback, position);
    if (way == Zero)
        way = {0.0f, 0.0f, -1.0f};
    // Each try halves the push, 5, 2.5, 1.25 and so on, until the clamped end lies outside every
    // plot. Only the end is tested, not the way there.
    for (float step = metres; step > 0.01f; step /= 2.0f)
    {
        const Vec3 end = ValleyLayout::ClampToBounds(position + way * step);
        if (ValleyLayout::PlotAt(end) < 0)
            return {end.x - position.x, 0.0f, end.z - position.z};
    }
    return Zero;
}

}
