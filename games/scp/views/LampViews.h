#pragma once

#include "engine/graphics/Particles.h"
#include "games/scp/logic/site/SiteClock.h"
#include "games/scp/site/looks/SiteShell.h"
#include "games/scp/views/LightPool.h"

namespace Zuvo::Games::Scp
{

/// The site's lamps as the clock has them: lit, dim, flickering or out, and in a blackout a red light over the doors. All lamps
/// of a cell go together. Seven lights stand at the nearest that are lit.
class LampViews
{
public:
    explicit LampViews(SiteShell& shell);

    /// `darkCell` stays dark whatever the clock says. No reading: everything is lit.
    void Update(const std::optional<Logic::SiteClockReading>& clock, int darkCell);
    /// Moves the lights to what is near now; a few times a second will do.
    void PickLights(const Vec3& eye);
    /// Each frame after these: lights go out with their lamps.
    void Shine();

private:
    enum class Glow : uint8_t
    {
        Off,
        Dim,
        On
    };
    /// The lamps of a cell.
    struct Group
    {
        int Cell = 0;
        MeshRenderer* Bodies = nullptr;
        bool Lit = false;
    };

    Glow GlowOf(const Logic::SiteCell& cell, const std::optional<Logic::SiteClockReading>& clock, int darkCell) const;

    const Logic::SiteMap& _map;
    std::vector<Group> _groups;
    std::array<std::shared_ptr<Material>, 3> _glows;    ///< By `Glow`.
    LightPool _lights, _redLights;
    ParticleSystem* _shine;        ///< Around the lamps that have a light.
    std::vector<Vec3> _places;     ///< The lights' places, as they were picked last.
    std::vector<int> _groupOf;     ///< By place.
    float _intensity;              ///< A light's intensity with full power.
    float _power = 1.0f;
    bool _blackout = false;
};

}
