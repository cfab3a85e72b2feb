/*
 * Fills the bot's test options from the launch arguments. A switch that is absent leaves its
 * option false, and the kit needs the value `isles`, so any other value leaves it off too.
 */
#include "games/gloamforge/bot/BotOptions.h"

#include "platform/core/LaunchArgs.h"

namespace Zuvo::Games::Gloamforge
{

BotOptions BotOptions::FromLaunch()
{
    namespace Args = Platform::LaunchArgs;
    return {
        .Debug = Args::Has("-zuvo-bot-debug"),
        .Pillar = Args::Has("-zuvo-bot-pillar"),
        .Gates = Args::Has("-zuvo-bot-gates"),
        .Eye = Args::Has("-zuvo-bot-eye"),
        .Kit = Args::Get("-zuvo-bot-kit") == "isles",
        .NextNight = Args::Has("-zuvo-bot-next-night"),
        .LastNight = Args::Has("-zuvo-bot-last-night"),
        .CrystalsIn = Args::Has("-zuvo-bot-crystals-in"),
        .HeartsLeft = Args::Has("-zuvo-bot-hearts-left"),
    };
}

}
