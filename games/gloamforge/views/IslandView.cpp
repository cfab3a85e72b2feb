/*
 * Finds the session's player with a given network id by a linear search, giving null without a
 * runner, for id 0 or when none matches.
 */
#include "games/gloamforge/views/IslandView.h"

#include "games/gloamforge/session/CraftAgent.h"

namespace Zuvo::Games::Gloamforge
{

const CraftAgent* IslandView::AgentOf(uint64_t id) const
{
    if (Runner && id != 0)
        for (const CraftAgent* agent : Runner->Agents())
            if (agent->ObjectId() == id)
                return agent;
    return nullptr;
}

}
