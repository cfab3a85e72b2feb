#pragma once

#include <optional>

#include "games/scp/controls/ScpReach.h"

namespace Zuvo
{
class Camera;
}

namespace Zuvo::Games::Scp
{

/// What a tap on the screen meant in the site.
struct ScpTap
{
    enum Kind
    {
        OnCamera = 1,
        OnMirror,
        OnEgg,
        OnBrood,
        OnWardrobe,
        OnMask,
        OnPanel,
        OnYarn
    };
    Kind What;
    int Id;    ///< The fixture's id, or the place in the session's list of anomalies.

    /// None when nothing that can be used is there to be seen.
    static std::optional<ScpTap> At(const ScpRunner& session, const ScpReach& reach, const Camera& camera, const Vec2& screen);
};

}
