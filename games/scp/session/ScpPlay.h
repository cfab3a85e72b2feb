#pragma once

#include "games/scp/logic/ScpGames.h"
#include "platform/core/Loc.h"
#include "platform/core/social/StagedPlay.h"

/// The anomaly games as screens outside a match speak of them.
namespace Zuvo::Games::Scp::ScpPlay
{

/// Which stages are open, and the way into them.
inline Platform::StagedPlay Of(const Logic::ScpGame& game)
{
    return {std::string(game.Id), game.Stages, "scp"};
}

/// With its leading zeros, in the language's digits.
inline std::string NumberOf(const Platform::Loc& loc, const Logic::ScpGame& game)
{
    std::string number;
    for (const char digit : game.Number)
        number += loc.Number(digit - '0');
    return number;
}

}
