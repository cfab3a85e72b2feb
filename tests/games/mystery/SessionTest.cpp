#include <deque>

#include <gtest/gtest.h>

#include "games/mystery/BotProcess.h"
#include "games/mystery/logic/StationMap.h"
#include "games/mystery/session/MysteryAgent.h"
#include "games/mystery/session/MysteryClient.h"
#include "games/mystery/session/MysteryRunner.h"
#include "platform/core/Loc.h"
#include "platform/core/ZuvoInput.h"
#include "platform/records/ProgressRecords.h"

using namespace Zuvo;
using namespace Zuvo::Games::Mystery;
using namespace Zuvo::Games::Mystery::Testing;

/// A whole match on a game server with three bots, each on a client of its own: to the table, through a vote, and to the rewards.
TEST(SessionTest, FourPlayersMeetAndTheBackendPays)
{
    LocalBackend backend;
    WorkerProcess worker(backend, {"-zuvo-fast"});
    std::deque<BotProcess> bots;
    for (const char* name : {"Sara", "Omid", "Nika"})
        bots.emplace_back(backend, name, "mystery.orbital-outpost", name,
                          std::vector<std::string>{"-zuvo-bot-stroll-min", "1", "-zuvo-bot-stroll-max", "2"});
    Client me(backend, "Arash");
    me.App->Loc.SetLanguage("en");
    ASSERT_TRUE(EnterMatch(me, "Arash", "mystery.orbital-outpost")) << ReadFile(worker.Log).value() << ReadFile(bots[0].Log).value();
    const MysteryClient* match = MysteryClient::Instance();
    const auto inPhase = [&](MysteryPhase phase) { return [match, phase] { return match->HasView() && match->View().Phase == phase; }; };
    ASSERT_TRUE(me.Until(inPhase(MysteryPhase::Roam), 20)) << ReadFile(worker.Log).value();
    EXPECT_EQ(StationMap::Current().Id, "mystery.orbital-outpost");
    for (const SeatNet& seat : match->View().Seats)
        EXPECT_EQ(seat.RoleKnown(), seat.Seat == match->View().You);

    // To the bell, by the way the station knows
    worker.Signal(SIGUSR1);
    const auto hands = std::make_shared<TestHands>();
    MysteryAgent& mine = *MysteryAgent::Local();
    mine.Motor()->SetInput(hands);
    hands->Sprint = true;
    const Vec3 table = StationMap::Current().Table;
    for (const Vec3& stop : StationMap::Current().Route(mine.Owner().Position(), table))
        EXPECT_TRUE(me.Until([&]
        {
            const Vec3 way = stop - mine.Owner().Position();
            hands->Yaw = HeadingOf(way);
            hands->Stick = {0, std::hypot(way.x, way.z) > 0.6f ? 1.0f : 0.0f};
            return hands->Stick.y == 0.0f;
        }, 10));
    worker.Signal(SIGUSR1);
    me.Pass(0.2);
    const auto tapHand = [&]
    {
        me.App->Input.TouchInteract(true);
        me.Frame();
        me.App->Input.TouchInteract(false);
        me.Pass(0.3);
    };
    tapHand();
    EXPECT_EQ(mine.WorkSpot, 0) << "the bell asks once more";
    tapHand();
    EXPECT_NE(mine.WorkSpot, 0) << "at work without a finger";
    EXPECT_GT(mine.WorkProgress, 0.0f) << "and it gets on";
    ASSERT_TRUE(me.Until(inPhase(MysteryPhase::Discuss), 5)) << ReadFile(worker.Log).value();

    // Everybody says something, and votes
    EXPECT_TRUE(me.Until([&] { return match->Chat().size() == bots.size(); }, 7));
    EXPECT_EQ(MysteryAgent::All().size(), 4u) << "all are at the table";
    worker.Signal(SIGUSR1);
    ASSERT_TRUE(me.Until(inPhase(MysteryPhase::Vote), 5));
    mine.VoteRpc(SkipVote);
    ASSERT_TRUE(me.Until(inPhase(MysteryPhase::Result), 8));
    EXPECT_EQ(match->View().VotesCast, 4);

    worker.Signal(SIGUSR2);
    ASSERT_TRUE(me.Until(inPhase(MysteryPhase::Ended), 8));
    for (const SeatNet& seat : match->View().Seats)
        EXPECT_TRUE(seat.RoleKnown());
    ASSERT_TRUE(me.Until([&] { return me.Session->LastRewards() != nullptr; }, 8)) << ReadFile(worker.Log).value();
    EXPECT_GT(me.Session->LastRewards()->Coins, 0);
    for (BotProcess& bot : bots)
        EXPECT_TRUE(me.Until([&] { return bot.ExitCode().has_value(); }, 5) && bot.ExitCode() == 0) << ReadFile(bot.Log).value();
}
