#include <gtest/gtest.h>

#include "games/vantorbel/FastArena.h"
#include "games/vantorbel/session/server/ClashRoom.h"
#include "platform/logic/Flat.h"

using namespace Zuvo;
using namespace Zuvo::Platform;
using namespace Zuvo::Games::Vantorbel;
using namespace Zuvo::Games::Vantorbel::Testing;

namespace
{

struct Idle final : IBotPilot
{
    void Tick(BotHands&, float) override {}
    std::string Outcome() const override { return ""; }
};

}

TEST(ArenaBotTest, EightFightItOutInEveryArena)
{
    for (const ClashArena& map : ClashArenas::All())
    {
        SCOPED_TRACE(map.Id);
        BotArena arena(map.Id, 8);
        ASSERT_TRUE(arena.Until([&] { return !arena.Outcomes.empty(); }, 300));
        const auto isDone = [](const auto& bot) { return !bot->Pilot->Outcome().empty(); };
        EXPECT_TRUE(arena.Until([&] { return std::ranges::all_of(arena.Bots, isDone); }, 20));
        double damage = 0, kills = 0, built = 0;
        for (const PlayerOutcome& player : arena.Outcomes[0].Players)
        {
            damage += player.Stats.at("coreDamage");
            kills += player.Stats.at("kills");
            built += player.Stats.at("built");
        }
        printf("%-24s %3.0f s: %4.0f damage to cores, %3.0f knocked down, %.0f barriers; %s\n", std::string(map.Id).c_str(),
               arena.Outcomes[0].DurationSeconds, damage, kills, built, arena.Bots[0]->Pilot->Outcome().c_str());
        EXPECT_GT(damage, 0);
        EXPECT_GT(kills, 3);
        EXPECT_GE(built, 6);
    }
}

TEST(ArenaBotTest, PeopleAreNotLeftAloneAtACore)
{
    BotArena arena(ClashArenas::GraveyardId, 8, [](ClashRunner&) { return std::make_unique<Idle>(); });
    ASSERT_TRUE(arena.Until([&] { return arena.Session->WellOpen.Value(); }, 90));
    arena.Pass(10);    // everybody goes to the well

    ClashMatch& match = arena.Session->Room()->Match;
    const int team = arena.Agent("bot1").Team;
    const Vec3 core = arena.Session->Arena().Core(1 - team);
    for (const PlayerIdentity& player : arena.Players)
        match.Get(player.UserId)->Invulnerable = true;
    ClashAgent& person = arena.Agent("bot1");
    person.Motor()->ServerTeleport(core + Vec3(team == 0 ? -12 : 12, 0.05f, 0), 0);
    const auto beside = [&](int of)
    {
        return std::ranges::count_if(arena.Session->Fighters(), [&](const ClashAgent* fighter)
        {
            const float away = Platform::Logic::Flat::DistanceXZ(fighter->Owner().Position(), person.Owner().Position());
            return fighter != &person && fighter->Team == of && away < 13.0f;
        });
    };
    for (int i = 0; i < 30 && (beside(team) < 2 || beside(1 - team) < 1); ++i)
    {
        match.HitCore("bot1", 1 - team, arena.Session->ServerTime());
        arena.Pass(0.5);
    }
    EXPECT_GE(beside(team), 2) << "they stay at the well";
    EXPECT_GE(beside(1 - team), 1) << "nobody defends it";
}

TEST(ArenaBotTest, NobodyStaysInsideSomebodyElseWhilePeopleWatch)
{
    BotArena arena(ClashArenas::GraveyardId, 4, [](ClashRunner&) { return std::make_unique<Idle>(); });
    for (const PlayerIdentity& player : arena.Players)
        arena.Session->Room()->Match.Get(player.UserId)->Invulnerable = true;
    ASSERT_TRUE(arena.Until([&] { return arena.Session->WellOpen.Value(); }, 90));
    for (const char* bot : {"bot2", "bot3", "bot4"})
        arena.Agent(bot).Motor()->ServerTeleport(ClashArena::Well + Vec3(1, 0.05f, 0), 0);
    arena.Pass(4);
    const auto away = [&](const char* bot, const Vec3& from) { return Platform::Logic::Flat::DistanceXZ(arena.Agent(bot).Owner().Position(), from); };
    const auto apart = [&](const char* one, const char* other) { return away(one, arena.Agent(other).Owner().Position()); };
    EXPECT_GT(apart("bot2", "bot3"), 0.6f);
    EXPECT_GT(apart("bot2", "bot4"), 0.6f);
    EXPECT_GT(apart("bot3", "bot4"), 0.6f);
    for (const char* bot : {"bot2", "bot3", "bot4"})
        EXPECT_LT(away(bot, ClashArena::Well), ClashArenas::WellRadius) << "they hold the well";
}
