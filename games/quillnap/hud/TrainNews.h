#pragma once

#include "games/quillnap/hud/HudMoment.h"
#include "games/quillnap/hud/HudText.h"

namespace Zuvo::Games::Quillnap
{

/// What the phantom express means for this player right now. Waiting for it is a quiet line; what they can act on is pinned.
struct TrainNews
{
    enum class Is : uint8_t
    {
        Nothing,
        RidesOut, RidesBack, Aboard,                 ///< The player is in it.
        Boards, NeedsTicket, OutOfReach, Awaited,    ///< At the dimension's station.
        BoardsForHome, HomeAwaited,                  ///< At the hollow's.
    };

    Is State = Is::Nothing;
    int Seconds = 0;         ///< Until it arrives, leaves or comes.
    int LeavesIn = -1;       ///< Told on large screens only.
    Way To;                  ///< The door, or the way out of the hollow. None for players who are there.
    /// What a ride would cost the player. Not told to players who have no choice.
    std::optional<EggRunner::Missed> Missed;

    static TrainNews Of(const HudMoment& m);

    HudText::Values Values() const;
    std::string Line(const HudMoment& m) const;
    std::string Pin(const HudMoment& m) const;
};

}
