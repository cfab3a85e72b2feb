/*
 * Reads a test's wishes for its bots from the launch arguments, and logs for a bot when debugging
 * is on.
 */
#include "games/survival/bot/BotOptions.h"

#include <algorithm>

#include "base/Text.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"

namespace Zuvo::Games::Survival
{

BotOptions BotOptions::FromLaunch()
{
    namespace Args = Platform::LaunchArgs;
    BotOptions options{.Scouts = Args::Has("-zuvo-bot-scouts"),
                       .NightOut = Args::Has("-zuvo-bot-night-out"),
                       .Shrine = Args::Has("-zuvo-bot-shrine"),
                       .Standby = Args::Has("-zuvo-bot-standby"),
                       .Debug = Args::Has("-zuvo-bot-debug")};
    // Without a readable number CampNights stays 0 and the camp goes on. A given 0 or less becomes
    // 1, since 0 already means staying.
    if (const auto nights = ParseNumber<int>(Args::Get("-zuvo-bot-camp-nights")))
        options.CampNights = std::max(1, *nights);
    return options;
}

void BotOptions::Tell(const std::string& line) const
{
    if (Debug)
        Platform::Log::Info("[survival-bot] " + line);
}

}
