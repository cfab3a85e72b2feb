#pragma once

#include <vector>

#include "games/scp/hud/ScpMoment.h"

namespace Zuvo::Games::Scp
{

/// Leads players who know of no fuse from one place where some may lie to the next. A place is done with once anybody stood where they
/// would have spotted a fuse there. One to which the way stays barred for long is left for later.
class FuseSearch
{
public:
    /// The nearest place that is left. To be asked a few times a second.
    std::optional<Vec3> Next(const ScpMoment& m);
    /// Somebody would spot a fuse there now.
    static bool IsInSight(const ScpMoment& m, const Vec3& place);

private:
    /// Fuses lie far from the start. With fewer places the search would lead from fuse to fuse, with more through many empty rooms.
    static constexpr int PlacesForEach = 2;
    static constexpr int Patience = 20;    ///< Times that the way may be barred when asked: about four seconds.

    static std::vector<int> StepsToPlaces(const ScpMoment& m);

    std::vector<bool> _isDone;    ///< By place, as in the map's `FuseOrder`.
    size_t _next = 0;             ///< The place that was told last.
    int _barred = 0;              ///< How often the way there was barred when asked.
};

}
