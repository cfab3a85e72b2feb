#pragma once

#include "games/scp/bot/Bot.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp
{

/// Sends who needs it to the nearest mate, until they are that close.
inline bool SeekCompany(Bot& bot, bool needed, float closeEnough)
{
    Vec3 mate = Zero;
    const float away = needed ? bot.NearestMate(mate) : 0.0f;
    if (away <= closeEnough || std::isinf(away))
    {
        bot.Drop(Job::Regroup);
        return false;
    }
    if (!bot.Is(Job::Regroup) || Platform::Logic::Flat::DistanceXZ(bot.Goal, mate) > 4.0f)
        bot.Begin(Job::Regroup, mate);
    return true;
}

}
