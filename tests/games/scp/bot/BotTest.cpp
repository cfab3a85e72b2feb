#include <fmt/format.h>
#include <gtest/gtest.h>

#include "games/scp/bot/BotTeam.h"

namespace Zuvo::Games::Scp::Testing
{

using namespace Platform;

namespace
{

const std::vector<std::string> Four = {"ada", "bo", "cyrus", "dara"};

struct Match
{
    std::string_view Game;
    SiteEventKind Told = SiteEventKind::Victory;    ///< What the bots must have brought about by then.
};

std::string NameOf(std::string_view game) { return std::string(game); }

}

/// One of each kind of site.
class BotMatch : public testing::TestWithParam<Match>
{
};

TEST_P(BotMatch, EndsInTheLift)
{
    BotTeam team(*ScpGames::Find(GetParam().Game), 1, Four);
    ASSERT_TRUE(team.Play()) << "of " << team.Session->State->Needed << " fuses they brought " << team.Session->State->Delivered;
    EXPECT_GT(team.Heard[GetParam().Told], 0);
    for (const auto& bot : team.Bots)
        EXPECT_TRUE(bot->Pilot->Outcome().starts_with("victory:game=")) << bot->Pilot->Outcome();
}

INSTANTIATE_TEST_SUITE_P(Games, BotMatch,
                         testing::Values(Match{"scp079", SiteEventKind::CameraSmashed}, Match{"scp087", SiteEventKind::LedPlaced},
                                         Match{"scp432", SiteEventKind::ChalkDrawn}, Match{"scp265"}, Match{"scp860"}, Match{"scp3008"}),
                         [](const auto& info) { return NameOf(info.param.Game); });

/// How bots fare in every game, for whoever changes the rules or the bots. It takes a while:
/// `test-games-scp-bot --gtest_also_run_disabled_tests --gtest_filter=*Tour*`
class DISABLED_Tour : public testing::TestWithParam<ScpGame>
{
};

TEST_P(DISABLED_Tour, OfAFewStages)
{
    for (const int stage : {2, 10, 20})
    {
        BotTeam team(GetParam(), stage, Four);
        team.Play();
        double escaped = 0, taken = 0;
        for (const PlayerOutcome& player : team.Outcome->Players)
        {
            escaped += player.Stats.at("escaped");
            taken += player.Stats.at("timesTaken");
        }
        fmt::print("{:8} stage {:2}: {:8} {} escaped, {:2} times taken, {}/{} fuses, {:4.0f} s of {:.0f}\n", GetParam().Id, stage, team.Outcome->Outcome,
                   escaped, taken, int(team.Session->State->Delivered), int(team.Session->State->Needed), team.Outcome->DurationSeconds,
                   team.Session->Spec()->TimeLimit);
    }
}

INSTANTIATE_TEST_SUITE_P(Games, DISABLED_Tour, testing::ValuesIn(Logic::ScpGames::All), [](const auto& info) { return NameOf(info.param.Id); });

}
