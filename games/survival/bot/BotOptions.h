#pragma once

#include <string>

namespace Zuvo::Games::Survival
{

/// What a test asks of its bots. Release builds have no options.
struct BotOptions
{
    bool Scouts = false;      ///< Looks for lost scouts, their keys and their keepsakes.
    bool NightOut = false;    ///< Guards outside the firelight from the second night on.
    bool Shrine = false;      ///< Opens the shrine's chest when there is nothing else to do.
    bool Standby = false;     ///< Leaves the good things to people who are there.
    bool Debug = false;       ///< Logs what it is about.
    int CampNights = 0;       ///< Nights after which its camp is done; with 0 it stays.

    static BotOptions FromLaunch();
    /// Logs what a bot is about, if that is wanted.
    void Tell(const std::string& line) const;
};

}
