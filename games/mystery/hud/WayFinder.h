#pragma once

#include <string>

#include "platform/core/WayFinder.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Mystery
{

/// Leads to a place through the station's doors, with an arrow and what is left of the way.
class WayFinder
{
public:
    static constexpr float Here = 3.0f;    ///< Metres; nearer, and it needs no arrow.

    struct Way
    {
        int Sector = -1;    ///< Eighths of a turn, clockwise from straight ahead; −1 for no arrow.
        int Metres = -1;

        bool operator==(const Way&) const = default;
        /// Empty without an arrow.
        std::string Text(const Platform::App& app) const;
    };

    Way To(const Vec3& target, const Vec3& at, const Platform::App& app, float here = Here);

private:
    Platform::WayFinder _finder;
};

}
