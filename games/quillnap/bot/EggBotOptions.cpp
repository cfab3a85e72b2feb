/*
 * Reads a bot's options from the launch arguments and describes them for the log. Both directions
 * of the test switches go by one table: FromLaunch collects the bits of the rows that are on, and
 * Describe turns set bits back into the rows' names.
 */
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

// One test bit with its name in the log and the launch option that sets it.
struct Switch
{
    EggBotQa Flag;
    std::string_view Name, Option;
    std::string_view Value = {};    ///< That the option must have; any for none.

    // Only the argument is trimmed and lowered, so `Value` itself must be in lower case: " Light"
    // matches "light".
    bool IsOn() const { return Args::Has(Option) && (Value.empty() || ToLowerAscii(Trim(Args::Get(Option))) == Value); }
};
// A flag without a row here can be neither set at launch nor named in the log. The three rows for
// the hill share one option and differ in value, so at most one of them is on.
constexpr Switch Switches[] = {
    {EggBotQa::Tokens, "Tokens", "-zuvo-bot-tokens"},
    {EggBotQa::Rift, "Rift", "-zuvo-bot-rift"},
    {EggBotQa::Divines, "Divines", "-zuvo-bot-divines"},
    {EggBotQa::HillLight, "HillLight", "-zuvo-bot-hill", "light"},
    {EggBotQa::HillShadow, "HillShadow", "-zuvo-bot-hill", "shadow"},
    {EggBotQa::HillMerged, "HillMerged", "-zuvo-bot-hill", "merged"},
    {EggBotQa::Raid, "Raid", "-zuvo-bot-raid"},
    {EggBotQa::Samples, "Samples", "-zuvo-bot-samples"},
    {EggBotQa::Vault, "Vault", "-zuvo-bot-vault"},
    {EggBotQa::Mech, "Mech", "-zuvo-bot-mech"},
    {EggBotQa::Wisp, "Wisp", "-zuvo-bot-wisp"},
    {EggBotQa::Forest, "Forest", "-zuvo-bot-forest"},
    {EggBotQa::Butterflies, "Butterflies", "-zuvo-bot-butterflies"},
    {EggBotQa::Stars, "Stars", "-zuvo-bot-stars"},
    {EggBotQa::Race, "Race", "-zuvo-bot-race"},
    {EggBotQa::ForestItems, "ForestItems", "-zuvo-bot-forest-items"},
    {EggBotQa::Dimension, "Dimension", "-zuvo-bot-dimension"},
    {EggBotQa::Candy, "Candy", "-zuvo-bot-candy"},
    {EggBotQa::Train, "Train", "-zuvo-bot-train"},
    {EggBotQa::Echo, "Echo", "-zuvo-bot-echo"},
    {EggBotQa::Pumpkins, "Pumpkins", "-zuvo-bot-pumpkins"},
    {EggBotQa::Boost, "Boost", "-zuvo-bot-boost"},
};

EggBotQa QaSwitches()
{
    EggBotQa qa = EggBotQa::None;
    for (const Switch& s : Switches)
        if (s.IsOn())
            qa = qa | s.Flag;
    return qa;
}

}

EggBotOptions EggBotOptions::FromLaunch()
{
    EggBotOptions options{.PoolBot = Args::Has("-zuvo-bot-standby"), .Debug = Args::Has("-zuvo-bot-debug")};
    // Leaves before the test options are read, so they keep their defaults even if given along
    // with standby.
    if (options.PoolBot)
        return options;
    options.Thief = Args::Has("-zuvo-bot-thief");
    options.Rich = Args::Has("-zuvo-bot-rich");
    options.Items = Args::Has("-zuvo-bot-items");
    options.AimRebirth = Args::Has("-zuvo-bot-rebirth");
    options.Qa = QaSwitches();
    // A value that is no number leaves the default of 90 seconds.
    options.RunSeconds = ParseNumber<double>(Args::Get("-zuvo-bot-seconds")).value_or(options.RunSeconds);
    return options;
}

std::string EggBotOptions::Describe() const
{
    std::string text;
    // Each part brings its own leading comma, because the text is put straight behind the skill in
    // the pilot's log line. With nothing set it stays empty.
    const auto add = [&text](bool is, std::string_view what) { text += is ? ", " + std::string(what) : std::string(); };
    add(PoolBot, "pool bot");
    add(Thief, "thief");
    add(Rich, "rich");
    add(Items, "wave 2's things");
    add(AimRebirth, "aims for a rebirth");
    if (Qa != EggBotQa::None)
        text += ", test switches";
    // The first name follows a space, later ones a comma: ", thief, test switches Vault, Race".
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
