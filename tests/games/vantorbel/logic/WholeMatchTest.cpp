#include <gtest/gtest.h>

#include "games/vantorbel/logic/HeadlessArena.h"

using namespace Zuvo::Games::Vantorbel::Logic;

namespace
{

/// Every second one is of team 1.
void Begin(HeadlessArena& arena, std::initializer_list<Duty> duties)
{
    for (const Duty duty : duties)
        arena.Join("fighter-" + std::to_string(arena.Fighters.size()), duty);
    arena.Match.Start(0);
}

void PlayOut(HeadlessArena& arena)
{
    while (arena.Match.Phase() == ClashPhase::Playing)
    {
        arena.Step();
        for (const ClashPlayer& p : arena.Match.Players())
        {
            ASSERT_TRUE(p.Energy >= 0 && p.Energy <= ClashRules::EnergyMax) << p.Id << " has energy " << p.Energy;
            ASSERT_EQ(p.Hp <= 0, p.Down) << p.Id;
            ASSERT_TRUE(p.Down || !p.Out) << p.Id;
        }
        for (const int team : {0, 1})
            ASSERT_EQ(arena.Match.Team(team).Barriers, std::ranges::count(arena.Barriers, team, &HeadlessArena::Barrier::Team));
    }
}

/// Nothing is lost on the way to the results.
void CheckBooks(const HeadlessArena& arena)
{
    int kills = 0, downs = 0, down = 0;
    float coreDamage[2]{};
    for (const ClashPlayer& p : arena.Match.Players())
    {
        kills += p.Kills;
        downs += p.Downs;
        down += p.Down;
        coreDamage[p.Team] += static_cast<float>(p.CoreDamage);
    }
    EXPECT_EQ(downs, kills + arena.Count(ClashEvent::Down));
    EXPECT_EQ(arena.Count(ClashEvent::Respawn), downs - down);
    for (const int team : {0, 1})
    {
        if (!arena.Match.CoreStanding(team))
            continue;
        const float lost = arena.Match.Team(team).CoreMax - arena.Match.Team(team).CoreHpNow;
        EXPECT_NEAR(coreDamage[1 - team], lost, 0.05f * lost + 1) << "each bolt is rounded";
    }
    EXPECT_EQ(arena.Count(ClashEvent::Over), 1);
    EXPECT_EQ(arena.Events.back().Kind, ClashEvent::Over);
    EXPECT_EQ(arena.Events.back().Team, arena.Match.Winner());
}

}

TEST(WholeMatchTest, EqualTeamsFightUntilTimeIsUp)
{
    int captures = 0;
    for (const ClashArena& map : ClashArenas::All())
    {
        SCOPED_TRACE(map.Id);
        HeadlessArena arena(map);
        Begin(arena, {Duty::Gather, Duty::Gather, Duty::Hold, Duty::Hold, Duty::Raid, Duty::Raid, Duty::Raid, Duty::Raid});
        PlayOut(arena);
        CheckBooks(arena);
        EXPECT_EQ(arena.Match.EndReason(), ClashEnd::Timeout);
        EXPECT_NEAR(arena.Now, ClashRules::MatchSecondsFast, 0.2);
        EXPECT_GT(arena.Count(ClashEvent::Respawn), 10);
        for (const ClashPlayer& p : arena.Match.Players())
            EXPECT_NEAR(p.ActiveSeconds, arena.Now, 0.1) << p.Id;
        for (const int team : {0, 1})
        {
            EXPECT_EQ(arena.Match.Level(team, Upgrade::Sparks), 2);
            EXPECT_EQ(arena.Match.Team(team).CoreMax, 1250);
            EXPECT_EQ(arena.Match.Team(team).Barriers, ClashRules::MaxBarriersPerTeam);
        }
        captures += arena.Count(ClashEvent::Captured);
    }
    EXPECT_GT(captures, 0);
}

TEST(WholeMatchTest, RaidersBreakThroughToTheCore)
{
    int barriersBroken = 0;
    for (const ClashArena& map : ClashArenas::All())
    {
        SCOPED_TRACE(map.Id);
        HeadlessArena arena(map);
        Begin(arena, {Duty::Stand, Duty::Raid, Duty::Gather, Duty::Hold, Duty::Stand, Duty::Raid, Duty::Stand, Duty::Raid});
        PlayOut(arena);
        CheckBooks(arena);
        EXPECT_EQ(arena.Match.Winner(), 1);
        EXPECT_EQ(arena.Match.EndReason(), ClashEnd::CoreFell);
        for (const ClashPlayer& p : arena.Match.Players())
            EXPECT_EQ(p.Out, p.Team == 0) << p.Id;
        barriersBroken += arena.BarriersBroken;
    }
    EXPECT_GT(barriersBroken, 0);
}

TEST(WholeMatchTest, ATeamThatDropsOutOneByOneForfeits)
{
    HeadlessArena arena(ClashArenas::All()[1]);
    Begin(arena, {Duty::Hold, Duty::Hold, Duty::Gather, Duty::Gather, Duty::Raid, Duty::Raid});
    for (const char* id : {"fighter-1", "fighter-3", "fighter-5"})
    {
        while (arena.Match.Get("fighter-0")->ActiveSeconds < 20.0f * static_cast<float>(7 - arena.Fighters.size()))
            arena.Step();
        EXPECT_EQ(arena.Match.Phase(), ClashPhase::Playing) << id;
        arena.Leave(id);
    }
    PlayOut(arena);
    CheckBooks(arena);
    EXPECT_EQ(arena.Match.EndReason(), ClashEnd::Forfeit);
    EXPECT_EQ(arena.Match.Winner(), 0);
    EXPECT_NEAR(arena.Now, 60, 0.3);
    EXPECT_NEAR(arena.Match.Get("fighter-1")->ActiveSeconds, 20, 0.2);
}
