#pragma once

#include "games/quillnap/logic/events/GreatBloom.h"
#include "games/quillnap/logic/events/RiftFight.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// Rifts open a while after each great bloom. Takes elapsed room time.
namespace RiftSchedule
{
inline constexpr double AfterBloom = 60, WarningSeconds = 30, RiseSeconds = 3, FightSeconds = 240, CloseSeconds = 4;

using Rounds = Timetable<510, 600, 274>;    ///< warning, fight and closing
static_assert(Rounds::FirstSeconds == GreatBloom::FirstSeconds + GreatBloom::LastsSeconds + AfterBloom);
static_assert(Rounds::LastsSeconds == WarningSeconds + FightSeconds + CloseSeconds);

constexpr double WarningAt(int k) { return Rounds::StartOf(k); }
inline int OnAt(double elapsed) { return Rounds::OnAt(elapsed); }
inline double UntilNext(double elapsed) { return Rounds::UntilNext(elapsed); }
}

/// What holds for both bosses.
namespace BossRules
{
constexpr RiftBoss Of(int number) { return number & 1 ? RiftBoss::Mech : RiftBoss::Overlord; }
double BaseHp(RiftBoss boss, int part);
float Height(RiftBoss boss);
/// Where a part is, for a boss that stands in the middle and rose `sinceRise` seconds ago.
Vec3 PartPoint(RiftBoss boss, int part, const Vec3& middle, float yaw, double sinceRise);
}

/// The fight, and the Overlord: four crystals, then four limbs, then the body.
namespace RiftRules
{
inline constexpr int PartCount = RiftFight::PartCount;
inline constexpr int FirstLimb = 4, Body = 8;
inline constexpr double CrystalHp = 150, LimbHp = 250, BodyHp = 1400;
inline constexpr double HpBase = 0.6, HpPerPlayer = 0.4;
inline constexpr float Height = 9.0f;

// The slingshot, here and everywhere else
inline constexpr float ConeDegrees = 40.0f, Range = 26.0f;
inline constexpr double ReloadSeconds = 0.45, ReloadSlack = 0.1;
inline constexpr double RequestLead = 0.2;    ///< a shot may claim to be this much later than the room's time
inline constexpr double BaseDamage = 10, RebirthDamage = 0.25, MasteryDamage = 0.05, MasteryDamageCap = 1.5;

inline constexpr double SlamEvery = 3.5, SlamWarning = 1.2, FirstSlam = 1.5;
inline constexpr float SlamRadius = 2.0f;
inline constexpr double SweepEvery = 9, SweepWarning = 1.5, FirstSweep = 3;
inline constexpr float SweepRadius = 7.0f;
inline constexpr double StunSeconds = 1.5;
inline constexpr float KnockMetres = 5.0f;
inline constexpr double QuarryWindow = 10;
inline constexpr float GuardianMargin = 2.0f;    ///< guardians keep this far from an open rift's arena

inline constexpr float CrystalOrbit = 5.5f, CrystalHeight = 6.5f, CrystalSpin = 0.3f;
// Sideways, up and forward, as the boss faces
inline constexpr Vec3 LimbOffsets[] = {{-3.4f, 6.2f, 0.6f}, {3.4f, 6.2f, 0.6f}, {-1.6f, 2.2f, 0.0f}, {1.6f, 2.2f, 0.0f}};
inline constexpr Vec3 BodyOffset{0.0f, 5.2f, 0.0f};

inline constexpr double TokenBase = 8, TokenPerShare = 40;
inline constexpr int TokenMin = 5, TokenMax = 30;
inline constexpr int MasteryMilestones[] = {10, 25, 50, 100};    ///< each gives a rift egg

constexpr int PhaseOf(int part) { return part < FirstLimb ? 1 : part < Body ? 2 : 3; }
constexpr double BaseHp(int part) { return part < FirstLimb ? CrystalHp : part < Body ? LimbHp : BodyHp; }
double HpScale(int players);
int MasteryLevel(int points);
double SlingDamage(int rebirths, int masteryPoints);
/// Tokens for a share of all damage.
int Tokens(double share);
int MilestonesPassed(int from, int to);

/// The ground direction of a yaw in degrees, and back; 0 for two points above each other.
Vec3 Forward(float yaw);
float YawTo(const Vec3& from, const Vec3& to);
/// A point given sideways, up and forward of a boss.
Vec3 OffsetPoint(const Vec3& offset, const Vec3& middle, float yaw);
Vec3 PartPoint(int part, const Vec3& middle, float yaw, double sinceRise);

/// How a hit moves a player: away from the strike, or from `fallback` right above it. Shorter when it would end in a farm.
Vec3 KnockAway(const Vec3& position, const Vec3& middle, const Vec3& fallback, float metres);
}

}
