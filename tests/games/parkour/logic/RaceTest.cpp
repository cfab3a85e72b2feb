/*
 * Scripts whole races against the tracker and the round, using invented positions and times
 * instead of a running game. The fixture owns one clock and one tick counter. Its helper advances
 * both, passes a single position to the tracker and keeps the returned event, so each check
 * depends on the sightings before it. The round is tested apart from this with tables of updates,
 * each row naming the phase it must lead to.
 */
#include <gtest/gtest.h>

#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/logic/race/RaceRound.h"
#include "games/parkour/logic/race/RaceTracker.h"

using namespace Zuvo;
using namespace Zuvo::Games::Parkour::Logic;

namespace
{

/// Checkpoints every 20 m along z, the finish 20 m after the last, and a shortcut from the first to the third.
CourseDefinition Track()
{
    CourseDefinition track;
    for (int i = 0; i < 4; ++i)
        track.Checkpoints.push_back({i, {0, 0, 20.0f * i}, 3, {0, 0.2f, 20.0f * i - 1}, i == 0 ? 0.0f : 1.0f});
    track.FinishPosition = {0, 0, 80};
    // Runners who have passed checkpoint 1 can skip to 3. The tests below exercise the 3 s allowed
    // between the two switches and the 10 s the gate stays open.
    track.Shortcuts = {{1, {-5, 0, 20}, {5, 0, 20}, 1.6f, 3, 10, {-10, 0, 25}, 2, 1, 3}};
    return track;
}

class RaceTest : public testing::Test
{
protected:
    RaceTest()
    {
        // Both join at second 0 but the race starts at 10, which is also where Now begins, so a
        // finish time is Now - 10.
        for (const char* id : {"ada", "bo"})
            Referee.AddRunner(id, {0, 0, 0}, 0);
        Referee.Start(10);
    }

    /// The referee sees the runner there; a second has passed since the last look, so that no move is too fast.
    RunnerEventKind See(const char* user, const Vec3& p, double after = 1.0)
    {
        Now += after;
        Last = Referee.Observe(user, p, Now, ++Tick);
        return Last.Kind;
    }
    // Starts at the runner's own next checkpoint, so repeated calls continue the run instead of
    // repeating it. The function must return void because ASSERT_EQ leaves it with a bare return.
    void RunTo(const char* user, int checkpoint)
    {
        for (int i = Referee.Get(user)->NextCheckpoint; i <= checkpoint; ++i)
            ASSERT_EQ(See(user, {0, 0, 20.0f * i}), RunnerEventKind::Checkpoint);
    }

    // Members are initialized in this order, so Course has to stay above Referee, which is built
    // from it.
    const CourseDefinition Course = Track();
    RaceTracker Referee{Course};
    double Now = 10;
    int64_t Tick = 0;
    RunnerEvent Last;
};

}

TEST_F(RaceTest, CheckpointsCountInTheirOrder)
{
    // Checkpoint 0 is still due, so standing on checkpoint 2 at z 40 counts for nothing.
    EXPECT_EQ(See("ada", {0, 0, 40}), RunnerEventKind::None);
    EXPECT_EQ(See("ada", {0, 0, 80}), RunnerEventKind::None) << "the finish counts last";
    RunTo("ada", 3);
    EXPECT_EQ(Last.Checkpoint, 3);
    EXPECT_EQ(See("ada", {0, 0, 80}), RunnerEventKind::Finished);
    // Two ignored looks, four checkpoints and the finish take one second each, so Now is 17 and
    // the time is 7.
    EXPECT_NEAR(Referee.Get("ada")->FinishTime, Now - 10, 1e-9);
    EXPECT_EQ(See("ada", {0, -100, 0}), RunnerEventKind::None) << "who is through can't fall";
    EXPECT_EQ(See("nobody", {0, 0, 20}), RunnerEventKind::None);
}

TEST_F(RaceTest, WhoFallsGoesOnAtTheLastCheckpoint)
{
    RunTo("ada", 1);
    // Exactly at the kill height is still in play; a hundredth of a metre lower is a fall.
    EXPECT_EQ(See("ada", {0, Course.KillHeight, 25}), RunnerEventKind::None);
    for (const Vec3& out : {Vec3(0, Course.KillHeight - 0.01f, 25), Vec3(81, 0, 20), Vec3(0, 61, 20)})
    {
        EXPECT_EQ(See("ada", out), RunnerEventKind::FellOut);
        EXPECT_EQ(Last.Checkpoint, 1);
        EXPECT_EQ(Last.CorrectedPosition, Course.Checkpoints[1].RespawnPoint);
    }
    // Every fall is counted, while the checkpoint reached stays at 1.
    EXPECT_EQ(Referee.Get("ada")->Respawns, 3);
    EXPECT_EQ(See("ada", {80, 0, 20}), RunnerEventKind::None) << "on the face of the box";
}

TEST_F(RaceTest, NobodyIsFasterThanTheirLegs)
{
    EXPECT_EQ(See("bo", {3, 0, 5}, 0.01), RunnerEventKind::None) << "walked about before the start";
    See("ada", {0, 0, 0});
    // 0.9 m in 0.05 s is allowed, the next 1.1 m in the same time is not, and the runner is put
    // back at the last accepted spot.
    EXPECT_EQ(See("ada", {0.9f, 0, 0}, 0.05), RunnerEventKind::None);
    EXPECT_EQ(See("ada", {2.0f, 0, 0}, 0.05), RunnerEventKind::SpeedViolation);
    EXPECT_EQ(Last.CorrectedPosition, Vec3(0.9f, 0, 0));
    EXPECT_EQ(See("ada", {0.9f, 1.6f, 0}, 0), RunnerEventKind::SpeedViolation) << "upward";
    EXPECT_EQ(See("ada", {0.9f, -2.9f, 0}, 0.1), RunnerEventKind::None) << "falling is quick";

    // A cheat that the session allows
    See("bo", {0, 0, 0});
    // 1.9 m in 0.05 s passes only because of the doubled factor. With the factor at a half, a step
    // of 0.9 m must still pass, as it did for ada at the normal one.
    Referee.SetSpeedFactor("bo", 2);
    EXPECT_EQ(See("bo", {1.9f, 0, 0}, 0.05), RunnerEventKind::None);
    Referee.SetSpeedFactor("bo", 0.5f);
    EXPECT_EQ(See("bo", {2.8f, 0, 0}, 0.05), RunnerEventKind::None);

    // Two checkpoints within a second: back to the first
    RunTo("ada", 1);
    Now += 0.5;
    // Makes the last valid look seem long ago, so the 20 m jump passes as a move and only the half
    // second between the checkpoints can be at fault.
    Referee.Get("ada")->LastValidTime = 0;
    EXPECT_EQ(See("ada", {0, 0, 40}, 0), RunnerEventKind::SpeedViolation);
    EXPECT_EQ(Last.CorrectedPosition, Course.Checkpoints[1].RespawnPoint);
    // Being sent back for speed is not counted as a fall.
    EXPECT_EQ(Referee.Get("ada")->Respawns, 0);
}

TEST_F(RaceTest, TwoFriendsOpenTheShortcut)
{
    RunTo("ada", 1);
    const Vec3 a = Course.Shortcuts[0].SwitchA, b = Course.Shortcuts[0].SwitchB, gate = Course.Shortcuts[0].GatePosition;
    // A is pressed at 20 and B at 23.1, which is 3.1 s apart and too late. The press of B still
    // stands, so A at 26.1 is 3 s after it and opens the gate until 36.1.
    EXPECT_FALSE(Referee.PressSwitch(1, true, "ada", a, 20));
    EXPECT_FALSE(Referee.PressSwitch(1, false, "ada", b, 21)) << "alone";
    EXPECT_FALSE(Referee.PressSwitch(1, true, "bo", b, 21)) << "too far away";
    EXPECT_FALSE(Referee.PressSwitch(1, false, "bo", b, 23.1)) << "too late";
    EXPECT_TRUE(Referee.PressSwitch(1, true, "ada", a, 26.1));
    EXPECT_FALSE(Referee.PressSwitch(2, true, "ada", a, 26.1));
    EXPECT_TRUE(Referee.IsShortcutOpen(1, 36));
    EXPECT_FALSE(Referee.IsShortcutOpen(1, 36.2));

    // See adds a second each time, so the three looks fall at 31, 32 and 33, all while the gate is
    // open.
    Now = 30;
    EXPECT_EQ(See("bo", gate), RunnerEventKind::None) << "has not been at the first checkpoint";
    EXPECT_EQ(See("ada", gate), RunnerEventKind::ShortcutTaken);
    EXPECT_EQ(Last.Checkpoint, 2);
    // The gate credits checkpoint 2 without a visit, so a second look at the same spot has nothing
    // left to give.
    EXPECT_EQ(Referee.Get("ada")->NextCheckpoint, 3);
    EXPECT_EQ(See("ada", gate), RunnerEventKind::None);
}

TEST_F(RaceTest, TheBestStandFirst)
{
    for (const char* id : {"cy", "di", "ed"})
        Referee.AddRunner(id, {}, Now);
    RunTo("di", 3);
    See("di", {0, 0, 80});
    RunTo("cy", 2);
    RunTo("bo", 1);
    // bo and ada both stop at checkpoint 1, and bo ranks higher for getting there first.
    RunTo("ada", 1);
    // A runner who has left keeps a row in the standings.
    Referee.Get("ed")->Connected = false;

    std::string order;
    for (const Standing& s : Referee.Standings())
        order += s.UserId + " " + std::to_string(s.Place) + " " + std::to_string(s.Checkpoints) + (s.Finished ? " finished, " : ", ");
    EXPECT_EQ(order, "di 1 3 finished, cy 2 2, bo 3 1, ada 4 1, ed 5 0, ");

    // The same moment: whoever fell less comes first
    for (const char* id : {"ada", "bo"})
    {
        Runner& runner = *Referee.Get(id);
        runner.Finished = true;
        runner.FinishTime = Referee.Get("di")->FinishTime;
        runner.FinishTick = Referee.Get("di")->FinishTick;
    }
    // bo has no falls and leads; ada and di have one each, and ada must come before di.
    Referee.Get("di")->Respawns = Referee.Get("ada")->Respawns = 1;
    const auto standings = Referee.Standings();
    EXPECT_EQ(standings[0].UserId + standings[1].UserId + standings[2].UserId, "boadadi");
}

TEST_F(RaceTest, WhoComesBackGoesOn)
{
    RunTo("ada", 2);
    Referee.Get("ada")->Connected = false;
    // A known id gets its old entry back, progress included, rather than a fresh runner.
    Runner& back = Referee.AddRunner("ada", {1, 2, 3}, Now);
    EXPECT_TRUE(back.Connected);
    EXPECT_EQ(back.NextCheckpoint, 3);
}

TEST(RaceRoundTest, PhasesFollowTheirRules)
{
    const CourseDefinition course = Track();    // lobby 20 s, countdown 3 s, race 240 s, results 12 s
    struct Step
    {
        double Now;
        int Connected, Expected;
        bool AllFinished;
        RacePhase Then;
    };
    using enum RacePhase;
    // The first script lets every limit run out: 20, 20 + 3 = 23, 23 + 240 = 263 and 263 + 12 =
    // 275. In the second an empty lobby waits past 20 s, and a full one counts down at once; its
    // race ends at 400 with everybody finished, which is no timeout although 240 s are over. In
    // the third the race ends as soon as nobody is connected.
    const std::pair<std::vector<Step>, bool> rounds[] = {
        {{{19.9, 1, 2, false, WaitingForPlayers},
          {20, 1, 2, false, Countdown},
          {22.9, 1, 1, false, Countdown},
          {23, 1, 1, false, Racing},
          {262.9, 1, 1, false, Racing},
          {263, 1, 1, false, Results},
          {274.9, 0, 1, false, Results},
          {275, 0, 1, false, Closed},
          {999, 0, 1, true, Closed}},
         true},
        {{{100, 0, 1, false, WaitingForPlayers},
          {101, 2, 2, false, Countdown},
          {105, 2, 2, true, Racing},
          {400, 2, 2, true, Results}},
         false},
        {{{1, 1, 1, false, Countdown}, {5, 1, 1, false, Racing}, {6, 0, 1, false, Results}}, false}};
    for (const auto& [steps, timedOut] : rounds)
    {
        RaceRound round(course, 0);
        for (const Step& step : steps)
        {
            // Read before Update, whose result must tell whether the phase changed. One call moves
            // at most one phase, even when AllFinished is already true as the race begins.
            const RacePhase before = round.Phase();
            EXPECT_EQ(round.Update(step.Now, step.Connected, step.Expected, step.AllFinished), before != step.Then);
            EXPECT_EQ(round.Phase(), step.Then) << step.Now;
        }
        EXPECT_EQ(round.TimedOut(), timedOut);
        // Long after a phase has run out, the remaining time must not go negative.
        EXPECT_GE(round.PhaseRemaining(1000), 0.0);
    }
}
