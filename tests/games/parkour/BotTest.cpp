#include "games/parkour/FastRace.h"

#include "engine/world/HeldClock.h"
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "platform/logic/Flat.h"

using namespace Zuvo;
using namespace Zuvo::Games::Parkour;
using namespace Zuvo::Games::Parkour::Testing;

TEST(BotTest, EverybodyFinishesEveryCourse)
{
    for (const std::string_view id : BuiltinCourses::Ids)
    {
        FastRace race(std::string(id), {"a", "b", "c", "d", "e", "f", "g", "h"});
        race.UseBots();
        ASSERT_TRUE(race.Until([&] { return !race.Outcomes.empty(); }, 650)) << id;
        EXPECT_EQ(race.Outcomes[0].Outcome, "completed");
        for (const Platform::PlayerOutcome& player : race.Outcomes[0].Players)
            EXPECT_TRUE(player.Completed) << id << ": " << player.UserId << " got stuck behind checkpoint " << player.Stats.at("checkpoints");
    }
}

/// At an edge or over the spot it comes down on, a sprinter's step leads past the goal: bots used to run to and fro there, over 600 times here.
TEST(BotTest, WhoWaitsStandsStill)
{
    using namespace Platform::Logic::Flat;
    FastRace race(std::string(BuiltinCourses::Clocktower), {"a", "b", "c", "d"});
    race.UseBots();
    std::map<std::string, Vec3> places, ways;
    int turns = 0;
    race.Until([&]
    {
        for (const Platform::PlayerIdentity& player : race.Players)
        {
            const Vec3 now = race.Agent(player.UserId).Owner().Position(), before = std::exchange(places[player.UserId], now);
            const float step = DistanceXZ(before, now);
            if (step > 1)    // Fell, and is back at the checkpoint.
                ways.erase(player.UserId);
            if (step < 0.01f || step > 1)
                continue;
            const Vec3 way = DirectionXZ(before, now);
            turns += glm::dot(std::exchange(ways[player.UserId], way), way) < -0.9f;
        }
        return false;
    }, 200);
    EXPECT_LT(turns, 60);
    EXPECT_GT(race.Agent("a").Checkpoint(), 0);
}

/// 150 ms each way, give or take 30, and one packet in twenty lost: what players do is still what they see.
TEST(BotTest, PlatformsCarryOverABadNetwork)
{
    const std::vector<std::string> names{"a", "b", "c", "d", "e", "f", "g", "h"};
    FastRace race(std::string(BuiltinCourses::Frost), names, 0);
    std::deque<RemoteRunner> runners;
    const HeldClock clock;    // Last: goodbyes take their time.
    race.Net.ClientConnected.Always([&](uint64_t client) { race.Join(names[race.Players.size()], client); });
    for (size_t i = 0; i < names.size(); ++i)
        runners.emplace_back(race.Net.Port, NetConditions{150, 30, 5});
    const Platform::MotorDiagnostics before = Platform::PredictedMotor::Stats();
    const bool began = race.Until([&]
    {
        for (RemoteRunner& runner : runners)
            runner.Frame(1.0 / 60);
        return race.Session->Phase == RacePhase::Racing;
    }, 60);
    ASSERT_TRUE(began);
    race.Until([&]
    {
        for (RemoteRunner& runner : runners)
            runner.Frame(1.0 / 60);
        return false;
    }, 80);

    const Platform::MotorDiagnostics after = Platform::PredictedMotor::Stats();
    fmt::print("{} corrections for 8 runners in 80 s, the furthest by {:.2f} m\n", after.Mispredictions - before.Mispredictions, after.MaxCorrection);
    // One each at the start, and one for every step that is lost four times over. That one may have been a jump: then a single
    // correction is as long as the jump. Platforms that stand elsewhere at the other end cost more than fifty.
    EXPECT_LE(after.Mispredictions - before.Mispredictions, 30);
    EXPECT_EQ(after.HardSnaps, before.HardSnaps);
    for (const RemoteRunner& runner : runners)
        EXPECT_GE(runner.Me->Checkpoint(), 2);
}
