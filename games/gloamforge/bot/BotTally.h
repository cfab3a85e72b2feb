#pragma once

#include <string>

#include "games/gloamforge/session/CraftNet.h"

namespace Zuvo::Games::Gloamforge
{

/// What the bot has achieved, for the line at its end.
struct BotTally
{
    int Taken = 0, Downs = 0;
    int Ate = 0, Crafted = 0, ChestsOpened = 0;
    int Shots = 0, Returned = 0, Withered = 0;
    bool HeartBroken = false;    ///< In a pale garden.

    // The far isles
    int Gates = 0, VoidFalls = 0, Hearts = 0, Orbs = 0, Floats = 0, Blinks = 0, Eyes = 0, Pillars = 0;

    int Stuck = 0;               ///< Not in the line: ways on which it got stuck, for tests.

    std::string Summary(const CraftStateNet& state, int delivered, Logic::ToolTier pickaxe) const;
};

}
