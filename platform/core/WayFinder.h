#pragma once

#include <functional>
#include <vector>

#include "base/Math.h"

namespace Zuvo::Platform
{

/// Leads a walker through a place's doors: where to go next, and how far it still is. It keeps the way that it found and plans anew
/// once the walker has gone on, so it may be asked each frame.
class WayFinder
{
public:
    static constexpr float Replan = 2.0f;          ///< Metres after which a walker gets a new way, as does anyone who waits:
    static constexpr double ReplanSeconds = 1.5;
    static constexpr float TurnReached = 0.5f;    ///< Sooner, and an arrow leads into the wall beside a door.

    /// The points to walk through from one place to another; none where no way leads.
    using Route = std::function<std::vector<Vec3>(const Vec3& from, const Vec3& to)>;

    struct Onward
    {
        Vec3 Next = Zero;
        float Metres = 0.0f;
    };

    /// Straight ahead where there is no way.
    Onward To(const Vec3& target, const Vec3& at, const Route& route);

private:
    Vec3 _target = Zero, _from = Zero;
    double _plannedAt = 0.0;
    std::vector<Vec3> _way;    ///< What is left of it, the next point first.
};

}
