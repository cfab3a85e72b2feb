#pragma once

#include <span>

#include "games/mystery/controls/Reach.h"
#include "games/mystery/session/MysteryWire.h"

namespace Zuvo::Games::Mystery
{

/// A frame as a bot sees it: no more than a person at its screen would.
struct BotSight
{
    float Dt;
    double Now;
    const MysteryViewNet& View;
    Vec3 Position;
    Reach InReach;
    bool Working;
    std::span<const Figure> People;    ///< Others in sight.
    std::span<const Figure> Statues;
};

}
