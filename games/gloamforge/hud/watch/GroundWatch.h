#pragma once

#include "games/gloamforge/hud/watch/Footpath.h"
#include "games/gloamforge/hud/watch/Shaft.h"
#include "games/gloamforge/views/IslandView.h"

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
    bool OpenAbove = false;           ///< No rock over the player's head; trees don't count.
    bool InPit = false;               ///< Nobody jumps out of it ...
    bool PitIsLow = false;            ///< ... unless they dig away one block of its wall.
    bool InDitch = false;             ///< Under the sky, with higher ground on nearly all sides.
    int BlocksToRim = 0;              ///< Blocks of their own that they need to step out; 0 for never.
    bool UnderRock = false;           ///< In a cave, from where the arrow to the beacon leads into rock.
    // Home with a crystal, and out of caves without one
    std::optional<Vec3> WayHome;      ///< Where to walk next,
    std::optional<Vec3> RockHome;     ///< or to dig.
    std::optional<Vec3> RockAhead;    ///< A few steps on, where they walk.
    std::optional<Logic::Cell> MarkHome;    ///< The block to dig there, or the place to walk to.
    Shaft Out;                        ///< Instead of all that, where one would have to dig anyway.
    bool GoesUp() const { return Out.Next != Shaft::Step::None; }
    std::optional<Vec3> WayToCrystal;    ///< Where to turn first, over ground,
    std::optional<Vec3> RockToCrystal;    ///< or to dig.
    std::optional<Logic::Cell> MarkToCrystal;

    // The far isles
    float FloatLeft = 0.0f;           ///< Seconds
    bool OverVoid = false, EdgeNear = false, GateNear = false;
    Pillar PillarNear = Pillar::None;
    bool FallsIntoVoid = false;       ///< Since the last look.

    void OnLaunch(const LaunchNet& launch, double now);
    void ForgetLaunch(int id);
    /// Five times a second.
    void Look(const CraftMoment& m, const CraftMemory& memory, const std::optional<CrystalSpot>& crystal = {});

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
    void LookForWayTo(const std::optional<CrystalSpot>& crystal, const CraftMoment& m, const Logic::Cell& feet);
    static bool HasWallsAround(const Logic::VoxelGrid& grid, const Logic::Cell& feet);
    static bool IsUnderRock(const CraftMoment& m, const Logic::Cell& feet);
    static Fire BurningNear(const CraftMoment& m);
    static bool IsEdgeNear(const CraftMoment& m);
    static Pillar PillarOf(const CraftMoment& m);

    std::array<Flight, 8> _flights;
    Reminder _soulSand, _edge;
    double _fireAt = CraftMemory::Never, _ledOutAt = CraftMemory::Never, _skyAt = CraftMemory::Never;
    Footpath _home, _toCrystal;
    std::optional<Logic::Cell> _crystal;
    Logic::Cell _besideCrystal;        ///< Where that way ends.
    std::optional<float> _lastHeight;
    double _lastLook = 0.0, _fellAt = CraftMemory::Never;
};

}
