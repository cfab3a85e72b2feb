#pragma once

#include "base/Pace.h"
#include "games/gloamforge/hud/guide/Footpath.h"
#include "games/gloamforge/hud/guide/NextCrystal.h"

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
    bool InCave = false;              ///< Or in a hole: trees and tables are up there.
    // Where to go next, once there is a way
    std::optional<Lead> Home;         ///< With a crystal, and out of caves without one.
    std::optional<Lead> ToCrystal;
    bool Asks(Lead::Step step) const { return (ToCrystal && ToCrystal->Next == step) || (Home && Home->Next == step); }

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
    void LookForWays(const CraftMoment& m, const Logic::Cell& feet, const std::optional<CrystalSpot>& crystal);
    static std::optional<Logic::Cell> StandsIn(const CraftMoment& m);
    static bool IsInCave(const Logic::VoxelGrid& grid, const Logic::Cell& feet);
    static Fire BurningNear(const CraftMoment& m);
    static bool IsEdgeNear(const CraftMoment& m);
    static Pillar PillarOf(const CraftMoment& m);

    std::array<Flight, 8> _flights;
    Pace _soulSand{45.0}, _edge{40.0};    ///< Hints that leave the player alone again.
    double _fireAt = CraftMemory::Never;
    Footpath _home, _toCrystal;
    std::optional<Logic::Cell> _crystal;
    Logic::Cell _besideCrystal;        ///< Where that way ends.
    std::optional<float> _lastHeight;
    double _lastLook = 0.0, _fellAt = CraftMemory::Never;
};

}
