#include <csignal>

#include <gtest/gtest.h>

#include "app/Names.h"
#include "app/bots/BotOptions.h"
#include "app/bots/BotSummary.h"
#include "base/Text.h"
#include "engine/web/Json.h"
#include "engine/world/Files.h"
#include "platform/core/LaunchArgs.h"
#include "platform/core/social/FriendsClient.h"
#include "platform/net/Play.h"

// Bots as they run by themselves: the program itself, the real backend with its game servers, and its standby bots.
namespace Zuvo::Shell
{

namespace
{

using Testing::ChildProcess;
using Testing::LocalBackend;

/// One run of a test bot.
class Bot : public ChildProcess
{
public:
    Bot(const LocalBackend& backend, const std::string& name, std::vector<std::string> options)
        : ChildProcess(Words(backend, std::move(options)), backend.Folder() / (name + ".log"), "ZUVO_DATA=" + (backend.Folder() / name).string())
    {
    }

    bool Says(std::string_view text, double seconds) const
    {
        return Testing::Happens([&] { return ReadFile(Log).value_or("").find(text) != std::string::npos; }, seconds);
    }
    /// Its last word, once it has ended.
    JsonObject Summary()
    {
        Testing::Happens([this] { return ExitCode().has_value(); }, 90);
        const std::string log = ReadFile(Log).value_or("");
        const size_t at = log.rfind(BotSummary::Tag);
        if (at == std::string::npos || !ExitCode())
            throw std::runtime_error("No summary:\n" + log);
        const size_t begin = at + BotSummary::Tag.size();
        JsonObject summary = ParseJson(log.substr(begin, log.find('\n', begin) - begin)).as_object();
        EXPECT_EQ(ExitCode(), summary["connected"].as_bool() ? 0 : 1) << log;
        return summary;
    }

private:
    static std::vector<std::string> Words(const LocalBackend& backend, std::vector<std::string> options)
    {
        const std::string program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "zuvo";
        if (!std::filesystem::exists(program))
            throw std::runtime_error("These tests need " + program + ": build zuvo");
        options.insert(options.begin(), {program, "-zuvo-bot", "-zuvo-no3d", "-zuvo-backend", backend.Url()});
        return options;
    }
};

std::string Text(const JsonObject& summary, std::string_view name)
{
    return JsonView(Json(summary))[name].Text();
}

/// They all play at the same time, since a race takes as long as it takes.
class Bots : public testing::Test
{
protected:
    static constexpr int StandbyBots = 8;

    struct Everybody
    {
        LocalBackend Backend{{"--workers", "4", "--bots", std::to_string(StandbyBots)}};
        const std::string Meeting = (Backend.Folder() / "pair").string(), Outing = (Backend.Folder() / "outing").string();
        Bot Leader{Backend,
                   "leader",
                   {"-zuvo-bot-game", "townlife", "-zuvo-bot-seconds", "4", "-zuvo-bot-pair", Outing, "-zuvo-bot-pair-role", "host"}};
        const bool HasCompanion = TakeCompanion(Backend, Outing);    // Before the races below take all standby bots.
        Bot Maker{Backend, "maker", {"-zuvo-bot-level", "-zuvo-bot-seconds", "60"}};
        Bot Dropper{Backend,
                    "dropper",
                    {"-zuvo-bot-game", "parkour", "-zuvo-bot-map", "parkour.clocktower", "-zuvo-bot-seconds", "25", "-zuvo-bot-feed"}};
        Bot Host{Backend, "host", {"-zuvo-bot-game", "hub", "-zuvo-bot-seconds", "4", "-zuvo-bot-pair", Meeting, "-zuvo-bot-pair-role", "host"}};
        Bot Guest{Backend, "guest", {"-zuvo-bot-seconds", "4", "-zuvo-bot-pair", Meeting, "-zuvo-bot-pair-role", "guest"}};
    };

    /// Somebody takes the last standby bot along: the leader invites whoever asks for its friendship, and a bot is in the party at once.
    static bool TakeCompanion(const LocalBackend& backend, const std::string& outing)
    {
        const auto says = [&](std::string_view words)
        { return Testing::Happens([&] { return backend.StandbyLog(StandbyBots).find(words) != std::string::npos; }, 30); };
        if (!says("signed in"))
            return false;
        Testing::Client account(backend, "companion");
        const Json keys = ParseJson(ReadFile(backend.Folder() / "secrets.json").value());
        std::optional<std::string> leader;
        const bool isAsked = account.Does(account.App->Account.SignInAsBotAsync(JsonView(keys)["BotKey"].Text(), StandbyBots)) &&
                             account.Until([&] { return (leader = ReadFile(outing + "/host.txt")).has_value(); }, 60) &&
                             account.Does(account.App->Friends.AddByCodeAsync(std::string(Split(*leader, '\n').front())));
        LaunchArgs::Set({});
        return isAsked && says("joined party");
    }
    static void SetUpTestSuite()
    {
        _all = std::make_unique<Everybody>();
        ASSERT_TRUE(_all->HasCompanion);
    }
    static void TearDownTestSuite() { _all.reset(); }

    inline static std::unique_ptr<Everybody> _all;
};

}

TEST(BotOptionsTest, ListsMayHaveHolesAndNumbersBeAnything)
{
    struct Case
    {
        std::vector<std::string> Options;
        std::vector<std::string> Games;
        int Sessions;
        double Seconds;
    };
    const Case cases[] = {
        {{}, {"survival"}, 1, 90},
        {{"-zuvo-bot-games", ",parkour,,hub,"}, {"parkour", "hub"}, 1, 90},
        {{"-zuvo-bot-games", ",,", "-zuvo-bot-game", "house"}, {"house"}, 1, 90},
        {{"-zuvo-bot-sessions", "-3", "-zuvo-bot-seconds", "soon"}, {"survival"}, 1, 90},
        {{"-zuvo-bot-sessions", "3", "-zuvo-bot-seconds", "12.5"}, {"survival"}, 3, 12.5},
    };
    for (const Case& c : cases)
    {
        LaunchArgs::Set(c.Options);
        const BotOptions options;
        EXPECT_EQ(options.Games, c.Games) << testing::PrintToString(c.Options);
        EXPECT_EQ(options.Sessions, c.Sessions) << testing::PrintToString(c.Options);
        EXPECT_EQ(options.Seconds, c.Seconds) << testing::PrintToString(c.Options);
    }
    LaunchArgs::Set({});
}

TEST(StandbyBotsTest, MoreComeWhenAMatchCannotBeginWithout)
{
    const LocalBackend backend{{"--workers", "1", "--bots", "1"}};
    Bot player{backend, "player", {"-zuvo-bot-game", "mystery", "-zuvo-bot-seconds", "6"}};
    EXPECT_EQ(player.Summary().at("players"), 4);
}

TEST(ShutdownTest, GameServersStillSave)
{
    LocalBackend backend{{"--workers", "1", "--bots", "0"}};
    const Bot player{backend, "player", {"-zuvo-bot-camp"}};
    ASSERT_TRUE(player.Says("Connected to game server", 30));
    backend.ShutDown();
    std::string logs;
    for (const auto& log : std::filesystem::directory_iterator(backend.Folder() / "logs"))
        logs += ReadFile(log.path()).value();
    EXPECT_NE(logs.find("Camp saved (close)"), std::string::npos) << logs;
}

TEST_F(Bots, WhoDropsOutComesBackAndPostsAllTheWhile)
{
    ASSERT_TRUE(_all->Dropper.Says("Connected to game server", 30));
    Testing::Rest(1);
    _all->Dropper.Signal(SIGSTOP);
    Testing::Rest(11);    // the server gives up after 10
    _all->Dropper.Signal(SIGCONT);

    const JsonObject summary = _all->Dropper.Summary();
    EXPECT_EQ(summary.at("reconnects"), 1) << ToJson(summary);
    EXPECT_EQ(Text(summary, "reason"), "completed");
    EXPECT_EQ(Text(summary, "played"), "parkour") << "the same session, not another one";
    EXPECT_EQ(Text(summary, "feed"), "ok:text+photo+thumb+react+comment+delete");
}

TEST_F(Bots, TwoWhoPairUpPlayTogether)
{
    const JsonObject host = _all->Host.Summary(), guest = _all->Guest.Summary();
    EXPECT_FALSE(Text(host, "session").empty());
    EXPECT_EQ(Text(guest, "session"), Text(host, "session")) << ToJson(guest);
}

TEST_F(Bots, LevelIsBuiltBeatenPublishedAndRacedByFour)
{
    const JsonObject summary = _all->Maker.Summary();
    EXPECT_TRUE(Text(summary, "level").starts_with("played(plays=1):")) << ToJson(summary);
    EXPECT_TRUE(Text(summary, "outcome").starts_with("parkour:finished")) << ToJson(summary);
    EXPECT_EQ(summary.at("players"), 4) << "three standby bots fill a lone player's race";
    int raced = 0;    // The race ends when its player is through: bots may still be running.
    for (int slot = 1; slot <= StandbyBots; ++slot)
        raced += _all->Backend.StandbyLog(slot).find("parkour:") != std::string::npos;
    EXPECT_GE(raced, 3);
}

TEST_F(Bots, CompanionGoesWhereItsLeaderGoes)
{
    const std::string session = Text(_all->Leader.Summary(), "session").substr(0, 6);
    EXPECT_TRUE(Testing::Happens([&]
    {
        const std::string log = _all->Backend.StandbyLog(StandbyBots);
        const size_t joined = log.find("joined party"), plays = log.find("playing townlife (" + session, joined);
        return log.find("home after 1 session(s)", plays) != std::string::npos;
    }, 30)) << _all->Backend.StandbyLog(StandbyBots);
}

}
