#include "games/quillnap/bot/EggBotOptions.h"

#include <algorithm>
#include <string_view>

#include "base/Text.h"
#include "platform/core/LaunchArgs.h"

namespace Zuvo::Games::Quillnap
{

namespace Args = Platform::LaunchArgs;

namespace
{

struct Switch
{
    EggBotQa Flag;
    std::string_view Name, Option;
};
constexpr Switch Switches[] = {
    {EggBotQa::Samples, "Samples", "-zuvo-bot-samples"},
    {EggBotQa::Vault, "Vault", "-zuvo-bot-vault"},
    {EggBotQa::Forest, "Forest", "-zuvo-bot-forest"},
    {EggBotQa::Butterflies, "Butterflies", "-zuvo-bot-butterflies"},
    {EggBotQa::Stars, "Stars", "-zuvo-bot-stars"},
    {EggBotQa::Race, "Race", "-zuvo-bot-race"},
    {EggBotQa::Dimension, "Dimension", "-zuvo-bot-dimension"},
    {EggBotQa::Train, "Train", "-zuvo-bot-train"},
    {EggBotQa::Echo, "Echo", "-zuvo-bot-echo"},
    {EggBotQa::Pumpkins, "Pumpkins", "-zuvo-bot-pumpkins"},
    {EggBotQa::Boost, "Boost", "-zuvo-bot-boost"},
};

EggBotQa QaSwitches()
{
    EggBotQa qa = EggBotQa::None;
    for (const Switch& s : Switches)
        if (Args::Has(s.Option))
            qa = qa | s.Flag;
    return qa;
}

}

EggBotOptions EggBotOptions::FromLaunch()
{
    EggBotOptions options{.PoolBot = Args::Has("-zuvo-bot-standby"), .Debug = Args::Has("-zuvo-bot-debug")};
    if (options.PoolBot)
        return options;
    options.Thief = Args::Has("-zuvo-bot-thief");
    options.AimRebirth = Args::Has("-zuvo-bot-rebirth");
    options.Qa = QaSwitches();
    options.RunSeconds = ParseNumber<double>(Args::Get("-zuvo-bot-seconds")).value_or(options.RunSeconds);
    return options;
}

std::string EggBotOptions::Describe() const
{
    std::string text;
    const auto add = [&text](bool is, std::string_view what) { text += is ? ", " + std::string(what) : std::string(); };
    add(PoolBot, "pool bot");
    add(Thief, "thief");
    add(AimRebirth, "aims for a rebirth");
    if (Qa != EggBotQa::None)
        text += ", test switches";
    std::string_view before = " ";
    for (const Switch& s : Switches)
        if (Qa & s.Flag)
        {
            text += std::string(before) + std::string(s.Name);
            before = ", ";
        }
    return text;
}

}
