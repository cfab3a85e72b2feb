#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "games/quillnap/logic/map/MapRecords.h"

namespace Zuvo::Games::Quillnap::Logic
{

enum class RiftBoss : uint8_t { Overlord, Mech };
enum class RiftStage : uint8_t { None, Warning, Rising, Fight, Won, Failed };
enum class TelegraphKind : uint8_t { Slam, Sweep, Rocket, Beam };

/// A strike of the boss that players can still dodge. Times are room times.
struct Telegraph
{
    TelegraphKind Kind = TelegraphKind::Slam;
    Vec3 Middle{};
    float Radius = 0.0f;     ///< a beam's length
    double HitAt = 0.0;      ///< when it lands; a beam begins to sweep
    std::string Target;      ///< user it was aimed at
    float Yaw = 0.0f;        ///< where a beam begins
    float Turn = 0.0f;       ///< degrees a beam sweeps, to either side
    double Until = 0.0;      ///< when a beam is done; else `HitAt`
    float Width = 0.0f;      ///< of a beam
    int Id = 0;              ///< unique within the fight: a beam hits each player once
    double SweptTo = 0.0;    ///< up to here a beam has been applied
};

/// The room's rift, from its warning until it has closed. Times are room times, users their ids.
struct RiftFight
{
    static constexpr int PartCount = 9;

    int Number = -1;    ///< rifts so far; the two bosses take turns
    RiftBoss Boss = RiftBoss::Overlord;
    RiftStage Stage = RiftStage::None;
    int Biome = -1;
    RiftArena Arena;
    int Phase = 0;    ///< 1 to 3 in a fight
    double WarnedAt = 0.0, RisesAt = 0.0, FightFrom = 0.0, EndsBy = 0.0, ClosedAt = 0.0;
    int Fighters = 0;      ///< how many the boss's strength is made for
    double HpScale = 1.0;
    std::array<double, PartCount> Hp{}, MaxHp{};    ///< 0 for a part this boss lacks
    Vec3 Position{};
    float Yaw = 0.0f;
    std::string QuarryUserId;    ///< whom the boss is after
    std::vector<Telegraph> Telegraphs;
    double NextSlamAt = 0.0, NextSweepAt = 0.0;    ///< the boss's first and second kind of strike
    int NextTelegraphId = 0;
    std::map<std::string, double, std::less<>> Damage;    ///< who took part, even with none

    bool Mech() const { return Boss == RiftBoss::Mech; }
    bool Open() const { return Stage != RiftStage::None; }
    /// The boss can be seen.
    bool Standing() const { return Stage >= RiftStage::Rising; }
    int PartsLeft() const;
    double TotalDamage() const;

    /// Whether a part can be hit now.
    bool PartOpen(int part) const;
    Vec3 PartPoint(int part, double now) const;
    /// A part's health as it travels: 0 only when nothing is left.
    uint8_t HpByte(int part) const;
    double SecondsLeft(double now) const;

    bool TookPart(std::string_view userId) const { return Damage.contains(userId); }
    void Join(const std::string& userId);
    void Record(const std::string& userId, double damage, double now);
    /// Makes the boss stronger for more fighters, never weaker.
    void Rescale(int fighters);
    /// The player who did most damage in the last ten seconds among those who may be chosen; empty for nobody.
    std::string TopRecent(double now, const std::function<bool(const std::string&)>& may);
    /// Ends the rift. What the next one counts on stays.
    void Reset();

private:
    struct RecentHit
    {
        double At;
        std::string UserId;
        double Damage;
    };
    std::vector<RecentHit> _recent;    ///< oldest first
};

}
