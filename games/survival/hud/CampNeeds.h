#pragma once

#include "games/survival/hud/HudMoment.h"

namespace Zuvo::Games::Survival
{

/// What a young camp needs most right now. Who has kept one for a few nights knows it by heart.
struct CampNeed
{
    static constexpr int Nights = 2;    ///< So long a camp is young.

    const char* Key;             ///< Of the words for it; what it is good for stands under the same key with ".why".
    std::optional<Vec3> Place;    ///< None when it can be done where one stands.

    /// None when the camp is older, or its player can't do anything now.
    static std::optional<CampNeed> First(const HudMoment& m);
};

}
