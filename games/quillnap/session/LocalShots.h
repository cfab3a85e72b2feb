#pragma once

#include <functional>
#include <optional>

#include "base/Event.h"
#include "base/Math.h"

namespace Zuvo::Games::Quillnap
{

/// A shot of this device's player, shown at once. The room's own word on it comes later, as a `SlingShot` event.
struct LocalShot
{
    double At = 0.0;         ///< Seconds of this device's clock.
    int Part = -1;           ///< What it will hit, from `SlingTargets`; -1 for nothing.
    Vec3 From{0.0f}, To{0.0f};
    float Flight = 0.0f;     ///< Seconds in the air.
    bool Sounded = false;    ///< It was heard already.
};

/// Between the controls, which shoot, and the views and sounds, which show it.
namespace LocalShots
{

inline Event<const LocalShot&> Fired;

/// How long the jam is in the air.
inline float FlightSeconds(float metres) { return std::clamp(metres / 38.0f + 0.18f, 0.2f, 0.85f); }
/// Controls set it: the shot that the room's event of that number (`EggRunner::ClientEventCount`) answers, if it was this device's.
inline std::function<std::optional<LocalShot>(int eventCount)> Answered = [](int) { return std::nullopt; };

}

}
