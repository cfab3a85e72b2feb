#pragma once

#include "platform/core/Arrows.h"
#include "platform/core/WayFinder.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Mystery
{

/// Leads to a place through the station's doors, with an arrow and what is left of the way.
class StationGuide
{
public:
    static constexpr float Here = 3.0f;    ///< Metres; nearer, and it needs no arrow.

    Platform::Way To(const Vec3& target, const Vec3& at, const Platform::App& app, float here = Here);

private:
    Platform::WayFinder _finder;
};

}
