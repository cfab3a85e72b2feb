/*
 * Keeps the running state of a rift fight: the health of the boss's parts, the damage of each user
 * and the recent hits that decide whom the boss goes after. A part counts only in its own phase,
 * so one with health left stays closed until Phase reaches it. Record feeds both the totals and
 * the recent list, while Join touches the totals alone.
 */
#include "games/quillnap/logic/events/RiftFight.h"

#include <algorithm>

#include "games/quillnap/logic/events/RiftRules.h"
#include "games/quillnap/logic/events/WireHealth.h"

namespace Zuvo::Games::Quillnap::Logic
{

int RiftFight::PartsLeft() const
{
    int left = 0;
    for (int part = 0; part < PartCount; ++part)
        left += RiftRules::PhaseOf(part) == Phase && Hp[part] > 0.0;
    return left;
}

double RiftFight::TotalDamage() const
{
    double total = 0.0;
    for (const auto& [user, damage] : Damage)
        total += damage;
    return total;
}

bool RiftFight::PartOpen(int part) const
{
    return Stage == RiftStage::Fight && part >= 0 && part < PartCount && RiftRules::PhaseOf(part) == Phase && Hp[part] > 0.0;
}

Vec3 RiftFight::PartPoint(int part, double now) const { return BossRules::PartPoint(Boss, part, Position, Yaw, now - RisesAt); }

uint8_t RiftFight::HpByte(int part) const { return part >= 0 && part < PartCount ? WireHealth(Hp[part], MaxHp[part]) : 0; }

double RiftFight::SecondsLeft(double now) const
{
    switch (Stage)
    {
        case RiftStage::Warning: return std::max(0.0, RisesAt - now);
        case RiftStage::Rising:
        case RiftStage::Fight: return std::max(0.0, EndsBy - now);
        default: return 0.0;
    }
}

void RiftFight::Join(const std::string& userId)
{
    // An existing entry keeps its damage, so joining twice changes nothing.
    if (!userId.empty())
        Damage.try_emplace(userId, 0.0);
}

void RiftFight::Record(const std::string& userId, double damage, double now)
{
    if (userId.empty())
        return;
    Damage[userId] += damage;
    _recent.push_back({now, userId, damage});
}

void RiftFight::Rescale(int fighters)
{
    if (fighters <= Fighters || HpScale <= 0.0)
        return;
    // Current and full health grow by the same ratio, so the share left stays. From scale 1.0 to
    // three fighters (0.6 + 0.4 * 3 = 1.8), a crystal at 75 of 150 becomes 135 of 270.
    const double scale = RiftRules::HpScale(fighters);
    for (int part = 0; part < PartCount; ++part)
    {
        MaxHp[part] *= scale / HpScale;
        Hp[part] *= scale / HpScale;
    }
    Fighters = fighters;
    HpScale = scale;
}

std::string RiftFight::TopRecent(double now, const std::function<bool(const std::string&)>& may)
{
    std::erase_if(_recent, [now](const RecentHit& hit) { return now - hit.At > RiftRules::QuarryWindow; });
    std::string top;
    double most = 0.0;
    for (const auto& [user, total] : Damage)
    {
        double recent = 0.0;
        for (const RecentHit& hit : _recent)
            if (hit.UserId == user)
                recent += hit.Damage;
        // Only a strictly higher sum wins: a tie between allowed users stays with the id that
        // sorts first, and nobody is chosen without recent damage.
        if (recent <= most || !may(user))
            continue;
        top = user;
        most = recent;
    }
    return top;
}

void RiftFight::Reset()
{
    QuarryUserId.clear();
    Biome = -1;
    Stage = RiftStage::None;
    Phase = 0;
    Fighters = 0;
    // Rescale divides by this, so it returns to 1.0 rather than 0.
    HpScale = 1.0;
    Hp.fill(0.0);
    MaxHp.fill(0.0);
    Telegraphs.clear();
    Damage.clear();
    _recent.clear();
}

}
