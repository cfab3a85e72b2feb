#include "app/bots/BotOptions.h"

#include <algorithm>
#include <random>

#include "app/bots/BotCheats.h"
#include "base/Text.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/Log.h"

namespace Zuvo::Shell
{

using namespace Platform;

namespace
{

template <typename T>
std::optional<T> NumberOf(std::string_view option)
{
    const std::string text = LaunchArgs::Get(option);
    const std::optional<T> number = ParseNumber<T>(text);
    if (!number && !text.empty())
        Log::Warn("[bot] " + std::string(option) + ": '" + text + "' is no number");
    return number;
}

}

BotOptions::BotOptions()
{
    const std::string list = LaunchArgs::Get("-zuvo-bot-games");
    for (const std::string_view game : Split(list, ','))
        if (!game.empty())
            Games.emplace_back(game);
    if (Games.empty())
        Games.push_back(LaunchArgs::Get("-zuvo-bot-game", "survival"));
    if (const std::string map = LaunchArgs::Get("-zuvo-bot-map"); !map.empty())
        MapId = map;
    OwnCamp = LaunchArgs::Has("-zuvo-bot-camp");
    Challenge = LaunchArgs::Has("-zuvo-bot-challenge");
    Level = LaunchArgs::Has("-zuvo-bot-level");

    Seconds = NumberOf<double>("-zuvo-bot-seconds").value_or(Seconds);
    Linger = NumberOf<double>("-zuvo-bot-linger").value_or(Linger);
    Sessions = std::max(NumberOf<int>("-zuvo-bot-sessions").value_or(Sessions), 1);
    PauseBetween = NumberOf<double>("-zuvo-bot-camp-pause").value_or(PauseBetween);
    if (LaunchArgs::Has("-zuvo-bot-rejoin"))
        RejoinAfter = NumberOf<double>("-zuvo-bot-rejoin-after").value_or(35.0);

    Name = LaunchArgs::Get("-zuvo-bot-name", "Bot" + std::to_string(1000 + std::random_device{}() % 8999));
    PairFolder = LaunchArgs::Get("-zuvo-bot-pair");
    PairRole = LaunchArgs::Get("-zuvo-bot-pair-role");
    ClassKey = LaunchArgs::Get("-zuvo-bot-class");
    CampDifficulty = NumberOf<int>("-zuvo-bot-camp-difficulty");

    Feed = LaunchArgs::Has("-zuvo-bot-feed");
    if (LaunchArgs::Has("-zuvo-bot-cheat"))
        Cheats = {LaunchArgs::Get("-zuvo-bot-cheat"), NumberOf<double>("-zuvo-bot-cheat-wait").value_or(BotCheats::UsualWait),
                  NumberOf<double>("-zuvo-bot-cheat-finish-after").value_or(BotCheats::UsualFinishAfter)};
}

}
