#pragma once

#include <cstdint>

namespace Zuvo::Games::Creative::Logic
{

/// It travels: never renumber it.
enum class ChallengePhase : uint8_t
{
    Lobby,
    Building,
    Showcase,    ///< Hands off: everybody looks at what came of it.
    Over
};

}
