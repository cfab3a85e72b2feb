#pragma once

#include <string>
#include <vector>

#include "games/mystery/logic/StationPlan.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Mystery
{

using namespace Logic;

/// Leads to a spot through the station's doors, with an arrow and what is left of the way.
class WayFinder
{
public:
    // Metres
    static constexpr float Here = 3.0f;         ///< Nearer, and it needs no arrow.
    static constexpr float Replan = 2.0f;       ///< Metres after which a walker gets a new way, as does who waits:
    static constexpr double ReplanSeconds = 1.5;
    static constexpr float TurnReached = 1.2f;

    struct Way
    {
        int Sector = -1;    ///< Eighths of a turn, clockwise from straight ahead; −1 for no arrow.
        int Metres = -1;

        bool operator==(const Way&) const = default;
        /// Empty without an arrow.
        std::string Text(const Platform::App& app) const;
    };

    Way To(const Spot& target, const Vec3& at, const Platform::App& app);

private:
    const Spot* _target = nullptr;
    Vec3 _from = Zero;
    double _plannedAt = 0.0;
    std::vector<Vec3> _way;    ///< What is left of it, the next point first.
};

}
