#pragma once

#include <algorithm>

#include "platform/logic/Flat.h"

namespace Zuvo::Games::Social
{

/// Finds the moments in which the player has time for a tip: whoever walks knows where to go.
class RestWatch
{
public:
    static constexpr double RestFor = 4.0;     ///< Seconds.
    static constexpr double Between = 15.0;    ///< Seconds from one tip to the next.
    static constexpr float SameSpot = 0.5f;    ///< Metres.

    /// Ask often.
    bool HasTime(const Vec3& feet, double now)
    {
        if (Platform::Logic::Flat::DistanceXZ(feet, _spot) > SameSpot)
        {
            _spot = feet;
            _from = std::max(_from, now + RestFor);
        }
        return now >= _from;
    }
    void Told(double now) { _from = now + Between; }

private:
    Vec3 _spot{1e6f};    ///< Nowhere yet.
    double _from = 0.0;
};

}
