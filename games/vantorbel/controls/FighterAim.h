#pragma once

#include "games/vantorbel/session/ClashRunner.h"

namespace Zuvo
{
class Camera;
}

namespace Zuvo::Games::Vantorbel
{

/// What the crosshair is on.
struct FighterAim
{
    Vec3 Point;
    bool IsInReach = false;    ///< A bolt gets there.
    bool IsRival = false;      ///< Somebody of the others, or their core.
    bool IsFallen = false;     ///< Somebody of the others who has been down for a moment already.
    bool IsBarrier = false;    ///< One of theirs: bolts break it.
    bool IsOwn = false;        ///< A barrier or the core of the player's own team: bolts end there for nothing.

    /// None before there is a camera.
    static std::optional<FighterAim> Now(const ClashRunner& session, const ClashAgent& me, const Camera* camera);
};

}
