#pragma once

#include "games/gloamforge/hud/guide/Ways.h"
#include "games/gloamforge/hud/watch/CreatureWatch.h"
#include "games/gloamforge/hud/watch/GroundWatch.h"

namespace Zuvo::Games::Gloamforge
{

/// All that the HUD has noticed when it chooses its words.
struct Noticed
{
    const CraftMoment& Moment;
    const CraftMemory& Memory;
    const CreatureWatch& Creatures;
    const GroundWatch& Ground;
    const Ways& Way;
};

/// The one line above the hotbar: the most urgent thing to know or to do right here.
struct CraftPrompt
{
    std::string Text;
    bool IsWarning = false;

    static CraftPrompt Now(const Noticed& sense);
};

}
