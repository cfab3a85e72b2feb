#pragma once

#include <optional>

#include "games/quillnap/logic/events/RiftFight.h"

/// The second boss: four cells, then two arms, then the core. It fires rockets and a sweeping beam.
namespace Zuvo::Games::Quillnap::Logic::MechRules
{

inline constexpr int FirstArm = 4, ArmCount = 2, Core = 8;
inline constexpr double CellHp = 180, ArmHp = 400, CoreHp = 1500;
inline constexpr float Height = 8.0f;
// Sideways, up and forward, as the boss faces. It has no parts 6 and 7.
inline constexpr Vec3 PartOffsets[RiftFight::PartCount] = {
    {-1.6f, 6.2f, -1.5f}, {1.6f, 6.2f, -1.5f}, {-1.6f, 4.4f, -1.5f}, {1.6f, 4.4f, -1.5f}, {-3.4f, 5.2f, 0.9f},
    {3.4f, 5.2f, 0.9f},   {0.0f, 0.0f, 0.0f},  {0.0f, 0.0f, 0.0f},   {0.0f, 4.8f, 0.7f},
};

inline constexpr double RocketEvery = 5, RocketWarning = 1.4, FirstRocket = 2;
inline constexpr int RocketsPerBarrage = 3;
inline constexpr float RocketRadius = 1.75f;
inline constexpr float RocketSpread = 4.5f;    ///< around the first target, when there are fewer targets than rockets
inline constexpr double RocketStun = 1.2;
inline constexpr float RocketKnock = 4.0f;

inline constexpr double BeamEvery = 10, BeamWarning = 1.8, BeamSweepSeconds = 1;
inline constexpr float BeamTurn = 90.0f;
inline constexpr float BeamLead = 10.0f;    ///< degrees before its target that a beam begins
inline constexpr float BeamWidth = 1.0f, BeamPastEdge = 2.0f;
inline constexpr double BeamStun = 1.5;

inline constexpr double SampleBase = 20, SamplePerShare = 120;
inline constexpr int SampleMin = 10, SampleMax = 100;
inline constexpr double DivineChance = 0.02;
inline constexpr int Milestones[] = {10, 25, 50, 100};    ///< of mech points
inline constexpr int BoostersPerMilestone = 3;

constexpr bool Has(int part) { return (part >= 0 && part < FirstArm + ArmCount) || part == Core; }
double BaseHp(int part);
Vec3 PartPoint(int part, const Vec3& middle, float yaw);
/// Samples for a share of all damage.
int Samples(double share);
int MilestonesPassed(int from, int to);
/// Its place in `Milestones`, or -1.
int MilestoneIndex(int points);

inline float BeamLength(const RiftArena& arena) { return arena.Radius + BeamPastEdge; }
/// Degrees swept so far, without a sign.
float BeamProgress(const Telegraph& beam, double now);
float BeamYawAt(const Telegraph& beam, double now);

/// A point as a beam sees it: degrees after its start, and half of what the beam's width covers there.
struct BeamPoint
{
    float Along, Half;
};
/// None out of the beam's reach.
std::optional<BeamPoint> BeamCoord(const Telegraph& beam, const Vec3& p, float margin);
/// Whether the beam went over a point between two times.
bool BeamPasses(const Telegraph& beam, const Vec3& p, double from, double to);
/// Whether it is still going to.
bool BeamThreatens(const Telegraph& beam, const Vec3& p, double now, float margin);

}
