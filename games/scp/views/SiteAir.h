#pragma once

#include "games/scp/logic/site/SiteClock.h"
#include "games/scp/site/looks/ZoneLook.h"
#include "games/scp/logic/site/SiteMap.h"

namespace Zuvo::Games::Scp
{

/// What whoever plays at this device sees with.
struct SiteEyes
{
    bool NightVision = false;
    bool InPocket = false;
    int PocketExit = -1;    ///< The pocket dimension's exit that leads out.
};

/// What lies between the eye and the walls: light from nowhere, and fog, which is also the colour of all that is far.
struct SiteAir
{
    Color Ambient, Fog;
    float Density = 0.0f;    ///< Exponential squared.

    /// `fogHere` is that of the jar, 0..1.
    static SiteAir Of(const Logic::SiteMap& map, const Logic::SiteClockReading& clock, bool victory, const SiteEyes& eyes,
                      float fogHere);

    /// Metres, where nothing is left to see.
    static float FarClip(float density);
};

}
