#include "games/parkour/FastRace.h"
#include "games/parkour/controls/SafeLanding.h"
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/logic/course/RunnerMoves.h"

using namespace Zuvo;
using namespace Zuvo::Games::Parkour;
using namespace Zuvo::Games::Parkour::Testing;

namespace
{

/// Keeps the stick at its rim, and jumps once.
class Thumb final : public Platform::IMotorInput
{
public:
    Thumb(const Platform::PredictedMotor& motor, float jumpAt) : _motor(motor), _jumpAt(jumpAt) {}

    Vec2 Move() override
    {
        const bool holds = _landing.Holds(*ParkourRunner::Instance()->Layout(), _motor, Forward * RunnerMoves::SprintSpeed);
        return {0.0f, holds ? 0.0f : 1.0f};
    }
    bool SprintHeld() override { return true; }
    bool ConsumeJump() override { return !_jumped && (_jumped = _motor.Owner().Position().z >= _jumpAt); }
    float CameraYaw() override { return 0.0f; }

private:
    const Platform::PredictedMotor& _motor;
    const float _jumpAt;
    bool _jumped = false;
    SafeLanding _landing;
};

}

TEST(LandingTest, AThumbAtTheRimLandsOnSmallDecks)
{
    // The start's deck ends at 6, the next one reaches from 8.25 to 11.75 and a sprint's jump 6 m far.
    for (const float jumpAt : {2.5f, 4.0f, 5.0f, 5.9f, 6.4f})
    {
        const auto course = std::make_shared<CourseLayout>(*BuiltinCourses::ById(BuiltinCourses::Carnival));
        course->Blocks[1].Center.x = course->SpawnPoints[0].x;
        FastRace race(course, {"ada"});
        Platform::PredictedMotor& motor = *race.Agent("ada").Motor();
        motor.SetInput(std::make_shared<BotInput>());    // stands until the gate opens
        ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Racing; }, 60));
        motor.SetInput(std::make_shared<Thumb>(motor, jumpAt));
        const auto isOver = [&] { return motor.Owner().Position().z > 8.0f && (motor.IsGrounded() || motor.Owner().Position().y < 9.0f); };
        ASSERT_TRUE(race.Until(isOver, 60)) << jumpAt;
        EXPECT_TRUE(motor.IsGrounded()) << "jumped at " << jumpAt << ", fell at " << motor.Owner().Position().z;
        race.Pass(0.25);    // until the thumb lets go
        EXPECT_TRUE(motor.IsGrounded()) << "jumped at " << jumpAt << ", ran off at " << motor.Owner().Position().z;
    }
}

TEST(LandingTest, AThumbThatStillPushesAfterAFallStaysOnTheCheckpoint)
{
    const auto course = std::make_shared<CourseLayout>(*BuiltinCourses::ById(BuiltinCourses::Carnival));
    course->Definition.Checkpoints[0].RespawnPoint.z = 2.0f;    // 4 m from the edge, as at the checkpoints on the way
    FastRace race(course, {"ada"});
    Platform::PredictedMotor& motor = *race.Agent("ada").Motor();
    motor.SetInput(std::make_shared<BotInput>());    // stands until the gate opens
    ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Racing; }, 60));
    motor.SetInput(std::make_shared<Thumb>(motor, 1000.0f));    // never jumps
    const auto isLow = [&] { return motor.Owner().Position().y < 8.0f; };
    ASSERT_TRUE(race.Until(isLow, 10));
    ASSERT_TRUE(race.Until([&] { return !isLow(); }, 10)) << "back on the start";
    race.Pass(0.9);    // until eyes have found the runner again
    EXPECT_TRUE(motor.IsGrounded()) << "ran off at " << motor.Owner().Position().z;
}
