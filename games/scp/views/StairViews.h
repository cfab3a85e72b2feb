#pragma once

#include <map>

#include "games/scp/site/looks/SiteShell.h"
#include "games/scp/views/LightPool.h"

namespace Zuvo::Games::Scp
{

/// In the stairwell: lights that players leave on landings, and holes with something far below.
class StairViews
{
public:
    explicit StairViews(SiteShell& shell);

    void SetLeds(std::span<const uint16_t> landings);
    void PickLights(const Vec3& eye);
    void Update();

private:
    struct Led
    {
        Object* Body;
        Vec3 LightAt;
    };

    SiteShell& _shell;
    std::map<uint16_t, Led> _leds;
    LightPool _lights;
    std::vector<MeshRenderer*> _deep;    ///< By hole.
};

}
