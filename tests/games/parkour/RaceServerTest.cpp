#include "games/parkour/FastRace.h"

#include "engine/physics/Physics.h"
#include "engine/world/HeldClock.h"
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/world/ParkourWorld.h"

using namespace Zuvo;
using namespace Zuvo::Games::Parkour;
using namespace Zuvo::Games::Parkour::Testing;

namespace
{

const std::string Harbor(BuiltinCourses::Harbor);

/// Stands, or runs straight ahead.
std::shared_ptr<BotInput> HandsOf(RunnerAgent& agent, const Vec3& move = Zero)
{
    auto hands = std::make_shared<BotInput>();
    hands->Hands.Move = move;
    agent.Motor()->SetInput(hands);
    return hands;
}

}

TEST(RaceServerTest, TheRaceWaitsForThoseWhoAreLate)
{
    FastRace race(Harbor, {"ada", "bo"}, 1);
    HandsOf(race.Agent("ada"));
    race.Pass(19);
    EXPECT_EQ(race.Session->Phase, RacePhase::WaitingForPlayers);
    EXPECT_TRUE(race.Session->ServerWantsNewPlayers());

    race.Join("bo");
    race.Pass(0.5);
    EXPECT_EQ(race.Session->Phase, RacePhase::WaitingForPlayers) << "bo's course isn't up yet";
    race.Pass(1.0);
    EXPECT_EQ(race.Session->Phase, RacePhase::Countdown) << "the lobby has waited long enough";
    EXPECT_FALSE(race.Session->ServerWantsNewPlayers()) << "who is sent now comes too late";
    EXPECT_TRUE(race.Session->ServerAcceptsNewPlayers()) << "who was sent before doesn't";
    race.Join("cy");
    race.Pass(3.1);
    EXPECT_EQ(race.Session->Phase, RacePhase::Racing);
    EXPECT_EQ(race.Starts, 1);
    EXPECT_FALSE(race.Session->ServerAcceptsNewPlayers());
}

TEST(RaceServerTest, NobodyPassesTheGateBeforeTheStart)
{
    FastRace race(Harbor, {"ada"});
    HandsOf(race.Agent("ada"), Forward);
    const float gate = race.Session->Layout()->StartGates[0].Center.z;
    while (race.Session->Phase != RacePhase::Racing)
    {
        race.Frame();
        ASSERT_LT(race.Agent("ada").Owner().Position().z, gate) << "phase " << int(race.Session->Phase.Value());
    }
    race.Pass(0.3);
    EXPECT_GT(race.Agent("ada").Owner().Position().z, gate);
}

TEST(RaceServerTest, WhoDropsFindsTheirProgress)
{
    FastRace race(Harbor, {"ada", "bo"});
    race.UseBots();
    ASSERT_TRUE(race.Until([&] { return race.Agent("ada").Checkpoint() == 2; }, 120));
    const uint64_t object = race.Agent("ada").ObjectId();
    race.Session->ServerPlayerDisconnected(race.Players[0]);
    race.Pass(5);
    EXPECT_EQ(race.Session->Phase, RacePhase::Racing);
    race.Agent("ada").Notify(RunnerEventKind::Checkpoint, 0);    // Their app was closed and remembers none.
    race.Session->ServerPlayerJoined(race.Players[0]);
    EXPECT_EQ(race.Agent("ada").ObjectId(), object);
    EXPECT_EQ(race.Agent("ada").Checkpoint(), 2);
    EXPECT_TRUE(race.Until([&] { return race.Agent("ada").Checkpoint() == 3; }, 60));
}

TEST(RaceServerTest, WhoLosesTheLineMayStillWin)
{
    FastRace race(Harbor, {"ada"});
    HandsOf(race.Agent("ada"));
    ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Racing; }, 30));
    race.Session->ServerPlayerDisconnected(race.Players[0]);
    race.Pass(50);
    ASSERT_EQ(race.Session->Phase, RacePhase::Racing) << "nobody waits for them";
    race.Session->ServerPlayerJoined(race.Players[0]);
    race.UseBots();
    ASSERT_TRUE(race.Until([&] { return !race.Outcomes.empty(); }, 400));
    EXPECT_TRUE(race.Outcomes[0].Players[0].Completed);
}

TEST(RaceServerTest, WhoHasFinishedWaitsHalfAMinuteForALostLine)
{
    FastRace race(Harbor, {"ada", "bo"});
    race.UseBots();
    const std::shared_ptr<BotInput> bo = HandsOf(race.Agent("bo"), Right);
    ASSERT_TRUE(race.Until([&] { return race.Session->Standings.Count() > 0; }, 400));
    bo->Hands.Move = Zero;
    race.Session->ServerPlayerDisconnected(race.Players[1]);
    race.Pass(28);
    EXPECT_EQ(race.Session->Phase, RacePhase::Racing);
    race.Pass(4);
    EXPECT_EQ(race.Session->Phase, RacePhase::Results);
}

TEST(RaceServerTest, WhoWinsMayGoHomeAtOnce)
{
    FastRace race(Harbor, {"ada", "bot"});
    race.UseBots();
    HandsOf(race.Agent("bot"), Right);
    ASSERT_TRUE(race.Until([&] { return race.Session->Standings.Count() > 0; }, 400));
    race.Session->ServerPlayerLeft(race.Players[0]);
    ASSERT_TRUE(race.Outcomes.empty()) << "the bot still runs";
    race.Session->ServerPlayerLeft(race.Players[1]);
    ASSERT_EQ(race.Outcomes.size(), 1u);
    EXPECT_EQ(race.Outcomes[0].Outcome, "completed");
    EXPECT_TRUE(race.Outcomes[0].Players[0].Completed);
    EXPECT_EQ(race.Outcomes[0].Players[0].Placement, 1);
}

TEST(RaceServerTest, WhoLeavesIsInTheResultsButNotOnTheBoard)
{
    FastRace race(Harbor, {"ada", "bo", "cy"});
    race.UseBots();
    ASSERT_TRUE(race.Until([&] { return race.Agent("bo").Checkpoint() == 1; }, 120));
    race.Session->ServerPlayerLeft(race.Players[1]);
    ASSERT_TRUE(race.Until([&] { return !race.Outcomes.empty(); }, 600));
    EXPECT_EQ(race.Session->Standings.Count(), 2);
    const std::vector<Platform::PlayerOutcome>& players = race.Outcomes[0].Players;
    ASSERT_EQ(players.size(), 3u);
    EXPECT_EQ(players[2].UserId, "bo");
    EXPECT_FALSE(players[2].Completed);
    EXPECT_EQ(players[2].Placement, 3);
    EXPECT_EQ(players[2].Stats.contains("finishTimeMs"), false);
    EXPECT_GT(players[0].Stats.at("finishTimeMs"), 60000);
    EXPECT_LE(players[0].ActiveSeconds, race.Outcomes[0].DurationSeconds);
    race.Pass(30);
    EXPECT_EQ(race.Outcomes.size(), 1u);
}

TEST(RaceServerTest, ARaceWithoutRunnersIsCalledOff)
{
    FastRace race(Harbor, {"ada"});
    HandsOf(race.Agent("ada"));
    ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Racing; }, 30));
    race.Session->ServerPlayerLeft(race.Players[0]);
    ASSERT_EQ(race.Outcomes.size(), 1u);
    EXPECT_EQ(race.Outcomes[0].Outcome, "aborted");
}

/// One who has gone for tea doesn't keep the others from their results, and a bot that still runs doesn't keep people from theirs.
TEST(RaceServerTest, IdleRunnersAndBotsHoldNobodyUp)
{
    FastRace race(Harbor, {"ada", "tea", "zed"});
    race.UseBots();
    HandsOf(race.Agent("tea"));
    HandsOf(race.Agent("zed"), Right);
    race.Agent("zed").Owner().Get<Platform::NetPlayer>()->Input = Platform::InputKind::Bot;
    ASSERT_TRUE(race.Until([&] { return !race.Outcomes.empty(); }, 400));
    EXPECT_TRUE(race.Outcomes[0].Players[0].Completed);
    EXPECT_EQ(race.Outcomes[0].Players[1].ActiveSeconds, 0);
    EXPECT_LT(race.Outcomes[0].DurationSeconds, race.Outcomes[0].Players[0].Stats.at("finishTimeMs") / 1000 + 1);
}

TEST(RaceServerTest, TwoFriendsHoldTheBridgeOpen)
{
    const auto course = std::make_shared<CourseLayout>(*BuiltinCourses::Default());
    course->SpawnPoints = {course->SwitchA, course->SwitchB};
    FastRace race(course, {"ada", "bo"});
    for (const char* name : {"ada", "bo"})
        HandsOf(race.Agent(name));
    const Vec3& bridge = course->ShortcutBridge.Center;
    const auto carries = [&](double inSeconds)
    {
        race.Session->CourseWorld()->PlaceSolids(race.Session->ServerTime() + inSeconds, bridge);
        return Physics::In(race.World).Ray(bridge + Vec3(0, 2, 0), -Up, 3, Layers::All).has_value();
    };
    EXPECT_FALSE(carries(0));
    ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Racing; }, 30));
    race.Pass(15);
    EXPECT_TRUE(carries(9.9)) << "both still stand on their switches";
    race.Session->ServerPlayerLeft(race.Players[1]);
    race.Pass(5);
    EXPECT_TRUE(carries(4.8));
    EXPECT_FALSE(carries(5.1));
}

TEST(RaceServerTest, AMapThatIsNotThereIsACarnival)
{
    FastRace race("parkour.moon-base", {"ada"});
    EXPECT_EQ(race.Session->MapId->View(), BuiltinCourses::Carnival);
    EXPECT_EQ(race.Session->Layout(), BuiltinCourses::Default());
}

/// Up, down and sideways, as fast as players may build them.
TEST(RaceServerTest, PlatformsTakeTheirRidersAlong)
{
    const HeldClock clock;
    for (const Vec3& way : {Vec3(11, 0, 0), Vec3(0, 11, 0), Vec3(7, 7, 4)})
    {
        const auto course = std::make_shared<CourseLayout>(*BuiltinCourses::Default());
        course->Movers = {{{30, 20, 0}, Vec3(30, 20, 0) + way, {3, 0.5f, 3}, 4.0f}};
        FastRace race(course, {"ada"});
        RunnerAgent& ada = race.Agent("ada");
        HandsOf(ada);
        const auto top = [&] { return course->Movers[0].At(ada.Motor()->State().Time) + Vec3(0, 0.25f, 0); };
        ada.Motor()->ServerTeleport(top(), 0);
        race.Pass(0.2);
        const Vec3 stood = ada.Owner().Position() - top();
        for (int i = 0; i < 600; ++i)
        {
            race.Frame();
            const float slipped = glm::distance(ada.Owner().Position() - top(), stood);
            ASSERT_LT(slipped, 0.05f) << "after " << i / 60.0 << " s on a way of " << way.x << " " << way.y << " " << way.z;
        }
    }
}

/// Runners who come down on a platform just as the device stutters must not find it gone from under their feet.
TEST(RaceServerTest, AHitchShakesNobodyOffAPlatform)
{
    const HeldClock clock;
    const auto course = std::make_shared<CourseLayout>(*BuiltinCourses::Default());
    course->Movers = {{{27, 20, 0}, {33, 20, 0}, {3, 0.6f, 3}, 5.0f}};
    FastRace race(course, {"ada"});
    RunnerAgent& ada = race.Agent("ada");
    HandsOf(ada);
    const auto top = [&] { return course->Movers[0].At(ada.Motor()->State().Time) + Vec3(0, 0.3f, 0); };
    ada.Motor()->ServerTeleport(top(), 0);
    race.Pass(0.2);
    for (int hitch = 1; hitch <= 12; ++hitch)
    {
        constexpr double Stands = 0.4;    // seconds
        Clock::Skip(Stands);
        race.World.Frame(Stands);
        race.Pass(0.7);
        ASSERT_LT(glm::distance(ada.Owner().Position(), top()), 0.1f) << "after hitch " << hitch;
    }
}

TEST(RaceServerTest, WhoeverFallsComesBackBesideTheOthers)
{
    const std::vector<std::string> all{"ada", "bo", "cy", "di", "ed"};
    FastRace race(Harbor, all);
    for (const std::string& who : all)
        HandsOf(race.Agent(who));
    ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Racing; }, 30));
    for (const std::string& who : all)
        race.Agent(who).Motor()->ServerTeleport({0, -5, 0}, 0);
    race.Pass(1);
    const auto at = [&](const std::string& who) { return race.Agent(who).Owner().Position(); };
    for (size_t one = 0; one < all.size(); ++one)
        for (size_t other = 0; other < one; ++other)
            EXPECT_GT(glm::distance(at(all[one]), at(all[other])), 0.8f) << all[one] << " and " << all[other];
    EXPECT_GT(at("ada").y, 0.0f);
}

/// Joy carries many a winner over the far edge.
TEST(RaceServerTest, WhoFallsAfterTheFinishComesBackToIt)
{
    FastRace race(Harbor, {"ada", "bo"});
    race.UseBots();
    HandsOf(race.Agent("bo"), Right);
    ASSERT_TRUE(race.Until([&] { return race.Session->Standings.Count() > 0; }, 400));
    HandsOf(race.Agent("ada"));
    const Vec3 finish = race.Session->Layout()->Finish();
    race.Agent("ada").Motor()->ServerTeleport(finish + Vec3(0, 1, 12), 0);
    race.Pass(0.5);
    ASSERT_LT(race.Agent("ada").Owner().Position().y, finish.y) << "there is nothing to stand on";
    race.Pass(6);
    ASSERT_EQ(race.Session->Phase, RacePhase::Racing);
    EXPECT_LT(glm::distance(race.Agent("ada").Owner().Position(), finish), 2.0f);
    EXPECT_TRUE(race.Session->Standings[0].Finished);
}

/// A device hears of a finisher before it has the new standings.
TEST(RaceServerTest, RivalsHearTheRightPlaceOfEachFinisher)
{
    const auto course = std::make_shared<CourseLayout>(*BuiltinCourses::ById(Harbor));
    course->Definition.Checkpoints.resize(1);
    course->Definition.FinishPosition = course->Definition.Checkpoints[0].Position + Forward * 10.0f;
    course->Definition.FinishRadius = 8;
    FastRace race(course, {"bo", "cy", "ada"}, 2);
    race.Session->MapId = Harbor;
    RunnerAgent* const rivals[] = {&race.Agent("cy"), &race.Agent("bo")};    // later ada's copies would be found
    for (RunnerAgent* rival : rivals)
        HandsOf(*rival);
    RemoteRunner ada(race.Net.Port, NetConditions{30, 0, 0});
    const HeldClock clock;    // Last: goodbyes take their time.
    race.Net.ClientConnected.Always([&](uint64_t client) { race.Join("ada", client); });

    const auto pass = [&](double seconds, const auto& condition)
    {
        return race.Until([&]
        {
            ada.World.Frame(1.0 / 60);
            return condition();
        }, seconds);
    };
    ASSERT_TRUE(pass(60, [&] { return race.Session->Phase == RacePhase::Racing; }));
    std::vector<int> places;
    ada.World.ForEach<ParkourRunner>([&](ParkourRunner& session)
    {
        session.RunnerFinished.Always([&](int runnerIndex)
        {
            const StandingNet* standing = session.StandingOf(runnerIndex);
            places.push_back(standing && standing->Finished ? standing->Place : 0);
        });
    });
    for (RunnerAgent* rival : rivals)
    {
        HandsOf(*rival, Forward);
        pass(3, [] { return false; });
    }
    EXPECT_EQ(places, (std::vector{1, 2}));
}
