#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "base/Math.h"
#include "games/quillnap/logic/map/DimensionLayout.h"
#include "games/quillnap/logic/map/Spaces.h"
#include "games/quillnap/logic/map/ValleyLayout.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Quillnap::Logic
{

class EggSim;
using Platform::Logic::SimRandom;

enum class GuardianState : uint8_t { Patrol, Alert, Chase, Return };

/// The creature that watches a biome's nests. It circles its home, wakes when an egg is grabbed, chases whoever carries one
/// of its eggs, and goes home after a catch or half a minute. What a catch does to the thief is the room's business.
class GuardianBrain
{
public:
    static constexpr float AlertSeconds = 0.6f;     ///< head start of a thief
    static constexpr float ChaseSeconds = 30.0f;    ///< from the moment it woke
    static constexpr float CatchRadius = 1.5f;
    static constexpr float EscapeMargin = 12.0f;    ///< a thief this far before the biome is out of reach
    static constexpr float KnockMetres = 3.0f;
    static constexpr float BodyRadius = 0.9f;

    // A biome's guardian draws its first place on the circle from the room's generator.
    GuardianBrain(const ValleyLayout& valley, int biome, SimRandom& random);
    GuardianBrain(const DimensionLayout& dimension, int biome, SimRandom& random);

    const int Biome;
    const BiomeSpec& Spec;
    const EggSpace Space;
    const Vec3 Home;
    const float MinZ, MaxZ;

    Vec3 Position = Zero;
    float Yaw = 0.0f;
    GuardianState State = GuardianState::Patrol;
    std::string TargetUserId;    ///< who alarmed it or is being chased; empty otherwise
    double StuckUntil = 0.0;     ///< in a trap
    double SleepUntil = 0.0;
    double StateSince = 0.0;
    double ChaseSince = 0.0;

    int Chases = 0;
    int Catches = 0;
    int SidesStalls = 0;

    float Speed() const { return Spec.GuardianSpeed; }
    bool IsStuck(double now) const { return now < StuckUntil; }
    bool Asleep(double now) const { return now < SleepUntil; }

    void Lull(double until) { SleepUntil = std::max(SleepUntil, until); }
    /// Somebody took an egg. False while it sleeps or is after somebody already.
    bool Wake(const std::string& userId, double now);
    void GoHome(double now);
    void Step(EggSim& room, double now, float dt);

private:
    GuardianBrain(const BiomeRoad& map, const ValleyLayout* valley, const Vec3& home, int biome, SimRandom& random);

    struct Gait
    {
        bool WatchProgress = false;    ///< notice being blocked, and walk around
        bool KeepOut = false;          ///< of an open rift arena
        bool Avoid = true;             ///< bend the course around blockers
    };
    struct Goal
    {
        Vec3 Point;
        bool Avoid = true;
    };

    /// Springs the trap that it has touched on its way from there, if any. Fast ones take steps of two metres and more.
    bool SpringsTrap(EggSim& room, const Vec3& from);
    void Patrol(double now, float dt);
    void BeAlarmed(const EggSim& room, double now);
    void Pursue(EggSim& room, double now, float dt);
    void Return(double now, float dt);

    Vec3 Bound(const Vec3& p) const;
    bool InKeepOut(const Vec3& p) const;
    void Face(const Vec3& p);
    void MoveToward(Vec3 goal, float speed, double now, float dt, const Gait& gait);
    Vec3 Steer(const Vec3& want) const;
    bool InsideAny(const Vec3& p) const;
    void PushOut(Vec3& next, const Vec3& steer) const;
    void WatchProgress(float distance, float speed, double now);

    // A thief among the rocks and trees of the valley's sides: GuardianSides.cpp
    enum class SidesMove : uint8_t { None, Stand, Orbit };
    Goal SidesGoal(const std::string& who, const Vec3& quarry, double now, float dt);
    Goal Rewatch(const Vec3& quarry, float gap, double now);
    bool KnowsStands(const Vec3& quarry);
    bool FindStands(const Vec3& quarry);
    bool RoomAt(const Vec3& p) const;
    const Vec3* Sees(const Vec3& from);
    bool LineClear(const Vec3& a, const Vec3& b) const;
    const Vec3& NearestStand(const Vec3& p) const;
    Goal BeginStand(const Vec3& stand, double now);
    int NearestLandform() const;
    bool BeginOrbit(int landform, const Vec3& quarry, double now);
    Goal OrbitStep(double now, float dt);
    Vec3 OrbitPoint() const;

    const BiomeRoad& _map;
    const ValleyLayout* _valley;    ///< none in the dimension
    const float _minX, _maxX;

    float _angle = 0.0f;        ///< on the patrol circle, radians
    float _direction = 1.0f;    ///< sense of the patrol
    std::optional<RiftArena> _keepOut;
    std::vector<Blocker> _near;    ///< around the last move

    struct
    {
        Vec3 From = Zero;
        double At = 0.0;
        double DetourUntil = 0.0;
        float DetourSide = 1.0f;
    } _progress;

    struct Sides
    {
        // Blockers with an index from here on are scenery of the valley's sides, and from PartFrom on parts of a landform.
        int From = std::numeric_limits<int>::max();
        int PartFrom = std::numeric_limits<int>::max();
        bool Beside = false;    ///< the last move passed some of it

        std::string WatchOf;        ///< whom the guardian tries to get closer to
        Vec3 WatchQuarry = Zero;    ///< where that one stood when the watch began
        float Closest = 0.0f;
        double ClosestAt = 0.0;
        double AskedAt = 0.0;

        SidesMove Move = SidesMove::None;
        double Since = 0.0;
        bool StandTried = false;    ///< a stand out of sight was tried during this watch
        Vec3 Stand = Zero;
        double StandUntil = 0.0;
        Vec3 StandFor = Zero;    ///< where the quarry stood when stands were sought
        int Landform = -1;
        float OrbitSign = 1.0f;

        std::vector<Vec3> Stands;
        std::vector<Blocker> Probe;
        std::vector<Blocker> Line;
    } _sides;
};

}
