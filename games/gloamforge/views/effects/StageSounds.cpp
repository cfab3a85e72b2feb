/*
 * Plays the sounds of three stage events at the place where they happen, and ignores the other
 * kinds.
 */
#include "games/gloamforge/views/effects/StageSounds.h"

#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/views/CraftSounds.h"

namespace Zuvo::Games::Gloamforge
{

void StageSounds::Happens(const StageEventNet& event)
{
    const CraftAgent* const who = View.AgentOf(event.Who);
    switch (event.Kind)
    {
    case Logic::CraftEventKind::ChestOpened: return CraftSounds::At("chest.open", event.At, 0.75f, {0.92f, 1.04f});
    case Logic::CraftEventKind::BedSet:
        // Whoever set up their own has heard it already.
        if (!who || who != View.Runner->LocalAgent())
            CraftSounds::At("craft.bed", event.At, 0.6f, {0.95f, 1.05f});
        return;
    case Logic::CraftEventKind::LavaBurn:
        // The sound comes from where the player is now, not from the event's position, so without
        // an agent there's nothing to hear.
        if (who)
            CraftSounds::At("lava.burn", who->Owner().Position() + Up * 0.4f, 0.7f, {0.92f, 1.08f});
        return;
    default: return;
    }
}

}
