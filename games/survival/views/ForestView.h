#pragma once

#include <optional>

#include "games/survival/logic/sky/DayPhase.h"
#include "games/survival/session/SurvivalNetState.h"

namespace Zuvo::Games::Survival
{

/// One frame, as all views see it.
struct Moment
{
    float Delta = 0;                           ///< Seconds, 0.1 at most.
    float Time = 0;                            ///< Seconds since the scene began.
    const MissionNetState* Mission = nullptr;
    ClockReading Clock;
    float Darkness = 0;                        ///< 0 by day, 1 at night.
    Vec3 Eye = Zero;                           ///< Where the player looks from.
    std::optional<Vec3> Me;                    ///< Where the player's survivor stands.
    bool IsCalm = false;                       ///< No flicker and no flashes, please.
};

/// Part of what is seen and heard. A view keeps nothing but pictures: it compares what the session says with what it shows, so
/// that players who come late, or back after a drop, see the same as everybody.
class ForestView
{
public:
    virtual ~ForestView() = default;
    virtual void Show(const Moment& now) = 0;
};

}
