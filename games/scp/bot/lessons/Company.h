#pragma once

#include "games/scp/bot/Bot.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp
{

/// Sends the bot to a mate, until it is that close. False when it is, or when there is none.
inline bool Join(Bot& bot, const std::optional<Vec3>& mate, float closeEnough)
{
    if (!mate || bot.DistanceTo(*mate) <= closeEnough)
    {
        bot.Drop(Job::Regroup);
        return false;
    }
    if (!bot.Is(Job::Regroup) || Platform::Logic::Flat::DistanceXZ(bot.Goal, *mate) > 4.0f)
        bot.Begin(Job::Regroup, *mate);
    return true;
}

/// Sends a bot that needs company to the nearest mate.
inline bool SeekCompany(Bot& bot, bool needed, float closeEnough)
{
    Vec3 mate = Zero;
    return Join(bot, needed && !std::isinf(bot.NearestMate(mate)) ? std::optional(mate) : std::nullopt, closeEnough);
}

}
