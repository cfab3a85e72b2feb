#pragma once

#include "games/survival/hud/HudMoment.h"

namespace Zuvo::Games::Survival
{

/// What a camp needs most right now: for the first nights, and until every lost child has a bed.
struct CampNeed
{
    static constexpr int Nights = 2;    ///< Players are led through this many in any case.

    const char* Key;              ///< Of the words for it; what it is good for stands under the same key with ".why".
    std::optional<Vec3> Place;    ///< None when it can be done where one stands.
    std::string About = {};       ///< What the words speak of: who, or how much.

    /// None when there is nothing that its player has to be told, or can do now.
    static std::optional<CampNeed> First(const HudMoment& m);
    /// What the player has been told to burn from the camp's store. `None` for those who carry fuel themselves, or have something else to do.
    static ItemId StoredFuel(const HudMoment& m);
};

}
