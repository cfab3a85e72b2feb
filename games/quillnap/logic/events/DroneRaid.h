#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "games/quillnap/logic/events/Timetable.h"
#include "games/quillnap/logic/map/MapRecords.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Quillnap::Logic
{

enum class RaidStage : uint8_t { None, Warning, On };
enum class DroneState : uint8_t { Hover, Charging, Down };

struct Drone
{
    int Index = 0;
    int Biome = 0;
    Vec3 Spot{};    ///< the middle of the circle it drifts on
    Vec3 Position{};
    float Height = 0.0f;
    double Hp = 0.0, MaxHp = 0.0;
    int Samples = 0;             ///< for whoever downs it
    bool CarriesPart = false;    ///< of the vault
    DroneState State = DroneState::Hover;
    double NextZapAt = 0.0, ZapAt = 0.0;    ///< room times
    float DriftAngle = 0.0f;                ///< radians
    int DriftWay = 1;
    std::string DownedBy;

    bool Down() const { return State == DroneState::Down; }
    Vec3 Ground() const { return {Position.x, 0.0f, Position.z}; }
};

/// The room's raid: a warning, then a swarm that zaps and can be shot down. Times are room times.
struct DroneRaid
{
    int Number = -1;
    RaidStage Stage = RaidStage::None;
    double WarnedAt = 0.0, StartsAt = 0.0, EndsAt = 0.0;
    std::vector<Drone> Drones;
    int Downed = 0;

    bool Active() const { return Stage != RaidStage::None; }
    bool On() const { return Stage == RaidStage::On; }
    int Left() const;
    double SecondsLeft(double now) const;
    /// Health as it travels: 0 only for a drone that is down.
    uint8_t HpByte(int drone) const;
    /// Null out of range.
    Drone* At(int drone) { return drone >= 0 && drone < static_cast<int>(Drones.size()) ? &Drones[drone] : nullptr; }
    const Drone* At(int drone) const { return const_cast<DroneRaid*>(this)->At(drone); }
    void Reset();
};

/// Takes elapsed room time.
namespace RaidSchedule
{
inline constexpr double FirstSeconds = 240, EverySeconds = 600, LastsSeconds = 90, WarnSeconds = 15;

using Rounds = Timetable<225, 600, 105>;    ///< warning and raid
static_assert(Rounds::FirstSeconds == FirstSeconds - WarnSeconds && Rounds::LastsSeconds == WarnSeconds + LastsSeconds);

constexpr double WarningAt(int k) { return Rounds::StartOf(k); }
constexpr double StartOf(int k) { return WarningAt(k) + WarnSeconds; }
constexpr double EndOf(int k) { return StartOf(k) + LastsSeconds; }
inline int OnAt(double elapsed) { return Rounds::OnAt(elapsed); }
inline bool DronesOutAt(double elapsed)
{
    const int k = OnAt(elapsed);
    return k >= 0 && elapsed >= StartOf(k);
}
inline double UntilNext(double elapsed) { return Rounds::UntilNext(elapsed); }
}

namespace DroneRules
{
inline constexpr int Base = 6, PerPerson = 2, Max = 16;
inline constexpr double Hp = 40;
inline constexpr float MinHeight = 3.0f, MaxHeight = 5.0f;
inline constexpr float DriftRadius = 4.0f, DriftSpeed = 0.25f;    ///< radians a second
inline constexpr double ZapEvery = 4, ZapWarning = 0.8, ZapStun = 1, FirstZap = 3;
inline constexpr float ZapRadius = 2.5f;
inline constexpr int MinSamples = 4, MaxSamples = 8;
inline constexpr float PartChance = 0.25f;
inline constexpr float Spacing = 10.0f, BandInset = 8.0f;
inline constexpr Vec3 WhiskPosition{0.0f, 9.0f, 50.0f};    ///< their master hovers over the plaza

int CountFor(int people);
/// How far from home each drone may come, by the open biomes of the people and of the others in the room; -1 for a player
/// whose farm still loads. Everybody meets drones that they can reach.
std::vector<int> Opens(std::span<const int> people, std::span<const int> others);
std::vector<Drone> Place(Platform::Logic::SimRandom& rng, std::span<const int> opens, double startsAt);
std::vector<Drone> Place(Platform::Logic::SimRandom& rng, int open, int count, double startsAt);
/// Where its angle puts a drone.
Vec3 DriftPoint(const Drone& drone);
bool InZap(const Drone& drone, const Vec3& body);
}

}
