#include <gtest/gtest.h>

#include "games/scp/logic/site/SiteClock.h"
#include "games/scp/logic/site/SiteSpec.h"

using namespace Zuvo::Games::Scp::Logic;

namespace
{

const ScpGame& Game(std::string_view id)
{
    return *ScpGames::Find(id);
}

}

TEST(ScpGames, OnlyExactMapIdsNameAStage)
{
    const ScpGame& game = Game("scp173");
    const std::pair<std::string_view, int> ids[]{
        {"scp173.stage.1", 1},   {"scp173.stage.12", 12}, {"scp173.stage.30", 30}, {"", 0},
        {"scp173.stage.", 0},    {"scp173.stage.0", 0},   {"scp173.stage.31", 0},  {"scp173.stage.07", 0},
        {"scp173.stage.+3", 0},  {"scp173.stage. 3", 0},  {"scp173.stage.3x", 0},  {"SCP173.stage.3", 0},
        {"scp096.stage.12", 0},  {"scp173.stage.99999999999", 0},
    };
    for (const auto& [id, stage] : ids)
        EXPECT_EQ(game.StageOfMap(id), stage) << id;
    EXPECT_EQ(game.MapIdFor(-5), "scp173.stage.1");
    EXPECT_EQ(game.MapIdFor(99), "scp173.stage.30");
}

TEST(ScpGames, RowsAreFoundByIdAndByPlace)
{
    for (size_t i = 0; i < ScpGames::All.size(); ++i)
    {
        const ScpGame& game = ScpGames::All[i];
        EXPECT_EQ(game.Index, static_cast<int>(i));
        EXPECT_EQ(ScpGames::Find(game.Id), &game);
        EXPECT_EQ(ScpGames::At(game.Index), &game);
        EXPECT_EQ(game.Id, "scp" + std::string(game.Number));
        EXPECT_FALSE(game.Author.empty() || game.Source.empty()) << "the licence asks for both";
    }
    EXPECT_EQ(ScpGames::Find(""), nullptr);
    EXPECT_EQ(ScpGames::At(-1), nullptr);
    EXPECT_EQ(ScpGames::At(static_cast<int>(ScpGames::All.size())), nullptr);
}

TEST(SiteSpec, CommonNumbersByStage)
{
    struct Row
    {
        int Stage, CellsX, CellsZ, Loops, Fuses, Lives, FirstBlackout;
        float TimeLimit;
        int Batteries, Extinguishers, Cures;
        StageFlavor Flavor;
    };
    const Row rows[]{
        {1, 9, 9, 6, 3, 3, 2, 598, 5, 12, 9, StageFlavor::Normal},
        {5, 9, 9, 6, 3, 3, 1, 598, 5, 12, 9, StageFlavor::Emergency},
        {10, 12, 10, 9, 5, 3, 1, 823, 7, 15, 12, StageFlavor::Long},
        {11, 10, 10, 12, 4, 2, 1, 658, 7, 15, 12, StageFlavor::Normal},
        {21, 14, 14, 18, 5, 1, 1, 719, 10, 18, 15, StageFlavor::Normal},
        {30, 18, 16, 24, 7, 1, 1, 944, 14, 21, 18, StageFlavor::Long},
    };
    for (const Row& row : rows)
    {
        SCOPED_TRACE(row.Stage);
        const SiteSpec s = SiteSpec::For(Game("scp173"), row.Stage);
        EXPECT_EQ(s.CellsX, row.CellsX);
        EXPECT_EQ(s.CellsZ, row.CellsZ);
        EXPECT_EQ(s.Loops, row.Loops);
        EXPECT_EQ(s.Fuses, row.Fuses);
        EXPECT_EQ(s.Lives, row.Lives);
        EXPECT_EQ(s.FirstBlackoutPhase, row.FirstBlackout);
        EXPECT_EQ(s.TimeLimit, row.TimeLimit);
        EXPECT_EQ(s.Batteries, row.Batteries);
        EXPECT_EQ(s.Extinguishers, row.Extinguishers);
        EXPECT_EQ(s.Cures, row.Cures);
        EXPECT_EQ(s.Flavor, row.Flavor);
    }
    EXPECT_EQ(SiteSpec::For(Game("scp173"), 31).Seed, SiteSpec::For(Game("scp173"), 30).Seed);
    EXPECT_EQ(SiteSpec::For(Game("scp860"), 15).Flavor, StageFlavor::Normal);
    EXPECT_EQ(SiteSpec::For(Game("scp173"), 7).Zone, ZoneKind::Containment);
    EXPECT_EQ(SiteSpec::For(Game("scp173"), 7).ZoneVisit, 1);
    EXPECT_EQ(SiteSpec::For(Game("scp244"), 14).Flares, 5);
    EXPECT_EQ(SiteSpec::For(Game("scp244"), 15).Flares, 3);
    EXPECT_EQ(SiteSpec::For(Game("scp087"), 1).Flights, 36);
}

TEST(SiteSpec, MorePlayersNeedMoreFusesAndBringLives)
{
    const SiteSpec s = SiteSpec::For(Game("scp173"), 1);
    const int needed[]{3, 3, 3, 4, 5}, lives[]{4, 4, 5, 6, 7};
    for (int players = 0; players <= 4; ++players)
    {
        EXPECT_EQ(s.NeededFor(players), needed[players]);
        EXPECT_EQ(s.LivesFor(players), lives[players]);
    }
}

TEST(SiteClock, BlackoutsComeOnceAPhaseAndLeaveTimeAround)
{
    for (const ScpGame& game : ScpGames::All)
        for (int stage : {1, 15, 30})
        {
            const SiteSpec s = SiteSpec::For(game, stage);
            for (int phase = 0; phase < 12; ++phase)
            {
                const float length = SiteClock::BlackoutLength(s, phase), start = SiteClock::BlackoutStart(s, phase);
                EXPECT_EQ(length > 0.0f, phase >= s.FirstBlackoutPhase);
                EXPECT_LE(length, s.MaxBlackout);
                EXPECT_GE(start, 10.0f);
                EXPECT_LE(start + length, std::max(s.PhaseSeconds - 6.0f, 10.0f + length));
                if (length <= 0.0f)
                    continue;
                const float begin = s.PhaseSeconds * static_cast<float>(phase) + start;
                EXPECT_TRUE(SiteClock::Read(s, begin - 1.0f).Flicker);
                EXPECT_FALSE(SiteClock::Read(s, begin - 1.0f).Blackout);
                EXPECT_TRUE(SiteClock::Read(s, begin + 0.1f).Blackout);
                EXPECT_EQ(SiteClock::Read(s, begin + 0.1f).Light, s.NightLight);
                EXPECT_FALSE(SiteClock::Read(s, begin + length + 0.1f).Blackout);
            }
        }
}

TEST(SiteClock, TheChargingGateTakesTheLights)
{
    const SiteSpec s = SiteSpec::For(Game("scp173"), 1), village = SiteSpec::For(Game("scp265"), 1);
    EXPECT_TRUE(SiteClock::Read(s, 50.0f, 50.0f).Blackout);
    EXPECT_TRUE(SiteClock::Read(s, 69.9f, 50.0f).Blackout);
    EXPECT_FALSE(SiteClock::Read(s, 70.0f, 50.0f).Blackout);
    EXPECT_FALSE(SiteClock::Read(village, 51.0f, 50.0f).Blackout);
    EXPECT_FALSE(SiteClock::Read(s, 3.9f).Breached);
    EXPECT_TRUE(SiteClock::Read(s, 4.0f).Breached);
    EXPECT_EQ(SiteClock::Read(s, -5.0f).Elapsed, 0.0f);
}
