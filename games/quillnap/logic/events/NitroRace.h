#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "games/quillnap/logic/map/ValleyLayout.h"

namespace Zuvo::Games::Quillnap::Logic
{

enum class RaceStage : uint8_t { None, Joining, Running, Over };
/// Why a racer dropped out.
enum class RaceOut : uint8_t { Left, NotAtStart, FarmLoading, TimeUp };

struct Racer
{
    std::string UserId;
    bool Person = false;
    int NextRing = 0;
    int Place = 0;           ///< from 1; 0 until finished
    double Seconds = 0.0;    ///< of a finisher
    bool Out = false;
    RaceOut OutWhy = RaceOut::Left;
    int Samples = 0, Tokens = 0;    ///< paid

    bool Finished() const { return Place > 0; }
    bool Running() const { return Place < 1 && !Out; }
};

/// The room's mounted race through ten rings. Times are room times.
struct NitroRace
{
    int Number = -1;
    RaceStage Stage = RaceStage::None;
    std::string StarterUserId;
    double CalledAt = 0.0, StartsAt = 0.0, EndsBy = 0.0, OverAt = 0.0, NextAllowedAt = 0.0;
    std::vector<Racer> Racers;    ///< as they joined
    int Finishers = 0;
    int PeopleRaced = 0;

    bool Active() const { return Stage != RaceStage::None; }
    bool Joining() const { return Stage == RaceStage::Joining; }
    bool Running() const { return Stage == RaceStage::Running; }
    bool PodiumPays() const { return PeopleRaced > 1; }
    int PeopleRunning() const;
    /// Null for players who do not race.
    Racer* Of(std::string_view userId);
    const Racer* Of(std::string_view userId) const { return const_cast<NitroRace*>(this)->Of(userId); }
    /// Still to run or running.
    bool InIt(std::string_view userId) const;
    double SecondsLeft(double now) const;
    void Reset();
};

namespace RaceRules
{
inline constexpr int RingCount = 10, PadCount = 6;
inline constexpr float RingRadius = 4.0f, PadRadius = 2.5f;
inline constexpr float NitroFactor = 1.8f;
inline constexpr double NitroSeconds = 2;
inline constexpr double JoinSeconds = 15, MaxSeconds = 90, CooldownSeconds = 180, ResultsSeconds = 8;
inline constexpr float StartAhead = 4.0f;     ///< metres from the gate to the start
inline constexpr float StartReach = 12.0f;    ///< whoever is farther away when the race begins is out
inline constexpr float GateReach = StallReach;
inline constexpr int MaxRacers = 8;
inline constexpr int MinLengthCm = 90000, MaxLengthCm = 110000;
inline constexpr int PlaceSamples[] = {30, 20, 10}, FinisherSamples = 5;
inline constexpr int PlaceTokens[] = {10, 6, 4};
inline constexpr float SweepMax = 60.0f;    ///< a longer move was a jump, not a ride
inline constexpr std::string_view Activity = "race";
inline constexpr int ActivityPlaces = 3, PodiumPeople = 2;

/// One person among bots wins nothing big.
constexpr bool PodiumPays(int peopleRaced) { return peopleRaced >= PodiumPeople; }
constexpr bool PaysActivity(int place, bool person) { return person && place >= 1 && place <= ActivityPlaces; }
constexpr bool PaysActivity(int place, bool person, bool podium) { return podium && PaysActivity(place, person); }
int SamplesFor(int place, bool podium = true);
int TokensFor(int place, bool podium = true);

const Vec3& Gate();
bool AtGate(const Vec3& p, float slack);
float CourseLength(const ValleyLayout& layout);
/// Leg 0 leads to the first ring; which one passes nearest to a pad.
int LegOf(const ValleyLayout& layout, int pad);
/// With every corner cut as far as the rings allow.
float ShortestWay(const ValleyLayout& layout);
/// With every pad taken.
double BestSeconds(const ValleyLayout& layout, float groundSpeed);
/// Whether a rider could come in within the time limit.
bool CanFinish(const ValleyLayout& layout, double speedStat, float mountFactor);
/// How far along a move it enters a ring, 0 to 1: orders racers that finish within one step.
float CrossingFraction(const Vec3& from, const Vec3& to, const Vec3& ring, float radius);
}

}
