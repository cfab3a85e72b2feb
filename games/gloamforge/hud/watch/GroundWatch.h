#pragma once

#include "games/gloamforge/hud/CraftMoment.h"
#include "games/gloamforge/logic/world/VoxelPath.h"

namespace Zuvo::Games::Gloamforge
{

/// What threatens the player where they stand, and what there is close by: lava, ears, icicles, lit TNT, fire in the air, the void.
class GroundWatch
{
public:
    enum class Fire : uint8_t { None, Lava, SoulFlame };
    enum class Pillar : uint8_t { None, Crystal, Heart, CagedHeart };

    bool FireballComing = false, OrbComing = false;
    bool FireTurnsUp = false;         ///< One of them since the last look, and no other in the 3 s before.
    bool TntNear = false, IcicleAbove = false, OpenSky = false, StormSky = false;
    Fire Burning = Fire::None;
    bool QuietHere = false;           ///< The walls listen.
    bool OnSoulSand = false;
    bool OpenAbove = false;           ///< No rock over the player's head; a tree is none.
    bool InPit = false;               ///< Nobody jumps out of it ...
    bool PitIsLow = false;            ///< ... unless they dig away one block of its wall.
    bool UnderRock = false;           ///< In a cave, from where the arrow to the beacon leads into rock.
    std::optional<Vec3> WayHome;      ///< ... or in a hole, but one can walk out: as far as one sees of that way.

    // The far isles
    float FloatLeft = 0.0f;           ///< Seconds
    bool OverVoid = false, EdgeNear = false, GateNear = false;
    Pillar PillarNear = Pillar::None;
    bool FallsIntoVoid = false;       ///< Since the last look.

    void OnLaunch(const LaunchNet& launch, double now);
    void ForgetLaunch(int id);
    /// Five times a second.
    void Look(const CraftMoment& m, const CraftMemory& memory);

private:
    /// A hint that shows for a few seconds and then leaves the player alone.
    struct Reminder
    {
        double Until = CraftMemory::Never, Next = CraftMemory::Never;
        bool Ask(bool isDue, double now, double seconds, double every);
    };
    struct Flight
    {
        LaunchNet Launch;
        double Since = CraftMemory::Never;
    };

    bool IsComing(const CraftMoment& m, const Flight& flight) const;
    void LookAtFire(const CraftMoment& m);
    void LookAtGround(const CraftMoment& m, const CraftMemory& memory);
    void LookAtIsles(const CraftMoment& m);
    void LookForFall(const CraftMoment& m);
    void LookForPit(const CraftMoment& m, const Logic::Cell& feet);
    void LookForWayHome(const CraftMoment& m, const Logic::Cell& feet);
    bool GoesOnAlongWay(const CraftMoment& m);
    void PlanWay(const CraftMoment& m, const Logic::Cell& feet);
    static std::optional<Vec3> FarthestSeen(const CraftMoment& m, std::span<const Logic::PathStep> way);
    static bool LeadsOverHole(const CraftMoment& m, const Vec3& to);
    static bool LeadsUpWall(const CraftMoment& m, const Vec3& to);
    static bool IsCutOff(const CraftMoment& m);
    static bool IsUnderRock(const CraftMoment& m, const Logic::Cell& feet);
    static Fire BurningNear(const CraftMoment& m);
    static bool IsEdgeNear(const CraftMoment& m);
    static Pillar PillarOf(const CraftMoment& m);

    std::array<Flight, 8> _flights;
    Reminder _soulSand, _edge;
    double _fireAt = CraftMemory::Never, _wayAt = CraftMemory::Never, _ledOutAt = CraftMemory::Never;
    std::vector<Logic::PathStep> _way;    ///< What is left of it, on foot to the beacon.
    double _plannedAt = CraftMemory::Never;
    bool _isShutIn = false;
    std::optional<float> _lastHeight;
    double _lastLook = 0.0, _fellAt = CraftMemory::Never;
};

}
