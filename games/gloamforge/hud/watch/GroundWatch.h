#pragma once

#include "base/Pace.h"
#include "games/gloamforge/hud/CraftMoment.h"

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
    static Fire BurningNear(const CraftMoment& m);
    static bool IsEdgeNear(const CraftMoment& m);
    static Pillar PillarOf(const CraftMoment& m);

    std::array<Flight, 8> _flights;
    Pace _soulSand{45.0}, _edge{40.0};    ///< Hints that leave the player alone again.
    double _fireAt = CraftMemory::Never;
    std::optional<float> _lastHeight;
    double _lastLook = 0.0, _fellAt = CraftMemory::Never;
};

}
