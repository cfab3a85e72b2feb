#include <gtest/gtest.h>

#include "games/scp/session/Expedition.h"
#include "games/scp/site/SiteSolid.h"

// Whole matches: a server and players who know no more than clients do, 150 ms apart, give or take 30, and one packet in twenty lost.
using namespace Zuvo;
using namespace Zuvo::Platform;
using namespace Zuvo::Games::Scp;
using namespace Zuvo::Games::Scp::Testing;

namespace
{

const std::vector<std::string> Team = {"ada", "bo"};

}

class MatchTest : public testing::TestWithParam<const char*>
{
};

TEST_P(MatchTest, ATeamFindsItsWayOut)
{
    Expedition match(GetParam(), 3, Team, Expedition::Bad);
    ASSERT_TRUE(match.Start(Team));
    const ScpRunner& seen = match.Players[0].Brain.Session();
    match.Listen(match.Players[0]);
    const int fuses = match.Session->State->Needed, items = seen.Items.Count(), corrections = PredictedMotor::Stats().Mispredictions;
    EXPECT_EQ(seen.Map()->Tiles, match.Session->Map()->Tiles);
    for (const PlayerIdentity& player : match.Identities)
        match.Session->ServerCheatGod(player, true);    // what the anomaly does to them is another test's

    ASSERT_TRUE(match.Until([&] { return !match.Outcomes.empty(); }, 400));
    EXPECT_LT(PredictedMotor::Stats().Mispredictions - corrections, 50) << "doors and stairs stop nobody who isn't stopped there";
    const GameOutcome& outcome = match.Outcomes[0];
    EXPECT_EQ(outcome.Outcome, "victory");
    ASSERT_EQ(outcome.Players.size(), 2u);
    double delivered = 0;
    for (const PlayerOutcome& player : outcome.Players)
    {
        EXPECT_TRUE(player.Completed);
        EXPECT_EQ(player.Score, 3);
        delivered += player.Stats.at("fusesDelivered");
    }
    EXPECT_EQ(delivered, fuses);

    // As it was seen from afar
    ASSERT_TRUE(match.Until([&] { return seen.State->Outcome == SiteOutcome::Victory; }, 5));
    match.Pass(1);
    auto heard = match.Players[0].Heard;
    EXPECT_GE(heard[SiteEventKind::Picked], fuses);
    EXPECT_EQ(heard[SiteEventKind::FuseIn], fuses);
    EXPECT_EQ(heard[SiteEventKind::GateOpens], 1);
    EXPECT_LT(seen.Items.Count(), items);
    EXPECT_TRUE(seen.DoorOpen(seen.Map()->GateDoor));
    const float end = seen.Elapsed();
    EXPECT_NEAR(end, outcome.DurationSeconds, 2.0f);
    match.Pass(2);
    EXPECT_EQ(seen.Elapsed(), end);
    EXPECT_EQ(match.Outcomes.size(), 1u);
}

// A facility, a stairwell, the cabinet maze, a village, the woods and the store
INSTANTIATE_TEST_SUITE_P(Sites, MatchTest, testing::Values("scp650", "scp087", "scp432", "scp265", "scp860", "scp3008"),
                         [](const auto& info) { return std::string(info.param); });

TEST(LostMatchTest, WhoRunsIntoTheDoctorsArmsIsTaken)
{
    Expedition match("scp049", 5, Team, Expedition::Bad);
    ASSERT_TRUE(match.Start(Team));
    for (Expedition::Player& player : match.Players)
        player.Brain.Wants = Explorer::Plan::MeetIt;
    match.Listen(match.Players[1]);
    const ScpRunner& seen = match.Players[1].Brain.Session();
    const int lives = seen.State->Lives;
    ASSERT_GT(lives, 0);
    bool wasHidden = false;
    ASSERT_TRUE(match.Until([&]
    {
        for (const ScpAgent* player : seen.Players())
            wasHidden |= player->Status->Down() && !player->Motor()->Visual->IsActive();
        return !match.Outcomes.empty();
    }, 900));
    EXPECT_TRUE(wasHidden);
    EXPECT_EQ(match.Outcomes[0].Outcome, "defeat");
    EXPECT_FALSE(match.Outcomes[0].Players[0].Completed);
    EXPECT_FALSE(match.Outcomes[0].Players[0].Score);
    match.Pass(1);
    EXPECT_EQ(seen.State->Lives, 0);
    EXPECT_GE(match.Players[1].Heard[SiteEventKind::PlayerTaken], lives);
    EXPECT_GE(match.Players[1].Heard[SiteEventKind::PlayerBack], lives - 1);
    EXPECT_EQ(match.Players[1].Heard[SiteEventKind::Defeat], 1);
}

/// A phone in a lift: the same program finds back, and so does one that was started anew.
TEST(DroppedPlayerTest, FindsEverythingAsItWas)
{
    Expedition match("scp650", 1, Team, Expedition::Bad);
    ASSERT_TRUE(match.Start(Team));
    for (const PlayerIdentity& player : match.Identities)
        match.Session->ServerCheatGod(player, true);
    match.Players[1].Brain.Wants = Explorer::Plan::Stand;    // or else he may have all the fuses before her
    ASSERT_TRUE(match.Until([&] { return match.Of("ada").Fuses > 0; }, 200));
    match.Players[1].Brain.Wants = Explorer::Plan::Escape;
    const auto objectOf = [&](const char* user) { return match.Players[0].Name == user ? match.Players[0].Brain.Agent()->ObjectId() : 0; };
    const uint64_t object = objectOf("ada");

    match.Players[0].Net.Shutdown(true);
    ASSERT_TRUE(match.Until([&] { return !match.Players[0].Net.IsListening() && !match.Players[0].Net.ShutdownInProgress(); }, 20));
    match.Pass(10);
    EXPECT_TRUE(match.Session->State->Running());
    const int fuses = match.Of("ada").Fuses;
    EXPECT_GT(fuses, 0) << "they stay where they were";

    for (const bool anew : {false, true})
    {
        if (anew)
            match.Players[0].Net.Shutdown(true);
        Expedition::Player& ada = anew ? match.Join("ada") : match.Players[0];
        if (!anew)
            match.Connect(ada);
        ada.Brain.Wants = Explorer::Plan::Stand;
        ASSERT_TRUE(match.Until([&] { return ada.Brain.Agent() != nullptr; }, 30));
        match.Pass(0.5);
        EXPECT_EQ(ada.Brain.Agent()->ObjectId(), object);
        EXPECT_EQ(ada.Brain.Agent()->Status->Fuses, fuses);
        EXPECT_EQ(match.Session->Sim()->Players.size(), 2u);
        const ScpRunner& seen = ada.Brain.Session();
        EXPECT_NEAR(seen.Elapsed(), match.Session->Elapsed(), 0.6f);
        for (int door = 0; door < seen.Doors.Count(); ++door)
            EXPECT_GE(seen.Solid()->IsOpen(door), seen.DoorOpen(door)) << door;

        ada.Brain.Wants = Explorer::Plan::Escape;
        const Vec3 stood = match.Of("ada").Position;
        EXPECT_TRUE(match.Until([&] { return glm::distance(match.Of("ada").Position, stood) > 3.0f; }, 5)) << "and walk on";
    }
    EXPECT_TRUE(match.Until([&] { return !match.Outcomes.empty(); }, 300));
    EXPECT_EQ(match.Outcomes[0].Outcome, "victory");
}
