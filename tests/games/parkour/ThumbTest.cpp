#include "base/Random.h"
#include "engine/world/HeldClock.h"
#include "games/parkour/FastRace.h"
#include "games/parkour/controls/JumpTiming.h"
#include "games/parkour/controls/SafeLanding.h"
#include "games/parkour/logic/course/BuiltinCourses.h"
#include "games/parkour/logic/course/RunnerMoves.h"
#include "games/parkour/logic/course/Surfaces.h"
#include "platform/core/TurnInput.h"
#include "platform/logic/Flat.h"

using namespace Zuvo;
using namespace Zuvo::Games::Parkour;
using namespace Zuvo::Games::Parkour::Testing;
using namespace Zuvo::Platform::Logic::Flat;

namespace
{

/// Runs from deck to deck with the stick at its rim, and presses jump somewhere near each edge, whether or not the next deck is there.
class EagerThumb final : public Platform::IMotorInput
{
public:
    EagerThumb(const ParkourRunner& session, const RunnerAgent& runner)
        : _session(session), _runner(runner), _surfaces(session.Layout(), JumpRules::Design()) {}

    /// Where it pushes the stick; none where it doesn't.
    Vec3 Wanted{0.0f};

    void Think()
    {
        const Vec3 at = _runner.Owner().Position();
        _now = _runner.Motor()->RenderTime();
        if (!_runner.Motor()->IsGrounded())
        {
            _ready = _now + 0.25;
            return Push(_to < 0 ? at : PointOn(_to, at, 1.5f), at, 0.2f);
        }
        Wanted = Zero;
        if (_now < _ready)    // sees that it has landed
            return;
        if (const int under = _surfaces.SurfaceUnder(at, _now, 0.7f, 0.4f); under >= 0 && std::exchange(_on, under) != under)
            _edge = 0.2f + 0.6f * _random.NextFloat();
        const Vec3& goal = _session.Layout()->GoalAfter(_runner.Checkpoint());
        const std::vector<int> way = _surfaces.Route(_on, _surfaces.SurfaceUnder(goal, 0.0, 2.0f, 0.8f));
        if (way.size() < 2)
            return Push(goal, at);
        _to = way[1];
        const Vec3 target = PointOn(_to, at, 1.5f), edge = PointOn(_on, target, _edge);
        const Surface &from = _surfaces[_on], &to = _surfaces[_to];
        const float rise = _surfaces.TopAt(to, _now) - _surfaces.TopAt(from, _now);
        const bool isStep = Gap(_surfaces.CenterAt(from, _now), from.Size, _surfaces.CenterAt(to, _now), to.Size) <= 0.3f && rise < 0.3f;
        if (!isStep && !_jump && DistanceXZ(at, edge) > 0.4f)
            return Push(edge, at);
        Push(target, at);
        if (isStep)
            return;
        _jump |= Gap(at, Zero, _surfaces.CenterAt(to, _now), to.Size) < RunnerMoves::Reach(rise) && rise < 1.52f;
        if (!_jump)
            Wanted = Zero;    // waits for a platform
    }

    Vec2 Move() override { return Wanted == Zero ? Vec2(0.0f) : Vec2(0.0f, 1.0f); }
    bool SprintHeld() override { return true; }
    bool ConsumeJump() override { return std::exchange(_jump, false); }
    float CameraYaw() override { return HeadingOf(Wanted); }

private:
    Vec3 PointOn(int surface, const Vec3& near, float inset) const
    {
        const Surface& s = _surfaces[surface];
        const Vec3 center = _surfaces.CenterAt(s, _now), half = glm::max(s.Size * 0.5f - inset, 0.0f);
        return glm::clamp(near, center - half, center + half);
    }
    void Push(const Vec3& to, const Vec3& at, float close = 0.0f)
    {
        Wanted = DistanceXZ(at, to) <= close ? Zero : DirectionXZ(at, to) * RunnerMoves::SprintSpeed;
    }

    const ParkourRunner& _session;
    const RunnerAgent& _runner;
    const Surfaces _surfaces;
    Random _random;
    double _now = 0.0, _ready = 0.0;
    int _on = -1, _to = -1;
    float _edge = 0.0f;    ///< Metres before which it jumps.
    bool _jump = false;
};

/// Runs the same way all the time.
struct SteadyThumb final : Platform::IMotorInput
{
    Vec2 Move() override { return Wanted == Zero ? Vec2(0.0f) : Vec2(0.0f, 1.0f); }
    bool SprintHeld() override { return true; }
    bool ConsumeJump() override { return std::exchange(Jump, false); }
    float CameraYaw() override { return HeadingOf(Wanted); }

    Vec3 Wanted{0.0f};
    bool Jump = false;
};

/// A thumb on a touch screen, with the help that the game gives it.
template <typename Thumb>
class HelpedThumb
{
public:
    HelpedThumb(const CourseLayout& course, Platform::PredictedMotor& motor, std::shared_ptr<Thumb> thumb)
        : _course(course), _motor(motor), _thumb(std::move(thumb)), _hands(std::make_shared<Platform::TurnInput>(_thumb, 0.0f))
    {
        _hands->MayJump = [this]
        {
            _waits = _timing.Waits(_course, _motor, _thumb->Wanted);
            _hands->Now = _waits ? Still : Player;
            return !_waits;
        };
        _motor.SetInput(_hands);
    }
    ~HelpedThumb() { _motor.SetInput(nullptr); }

    void Frame() { _hands->Now = _waits || _landing.Holds(_course, _motor, _thumb->Wanted) ? Still : Player; }

private:
    using enum Platform::TurnInput::Phase;

    const CourseLayout& _course;
    Platform::PredictedMotor& _motor;
    const std::shared_ptr<Thumb> _thumb;
    const std::shared_ptr<Platform::TurnInput> _hands;
    JumpTiming _timing;
    SafeLanding _landing;
    bool _waits = false;
};

}

TEST(ThumbTest, EagerThumbsFinishEveryCourse)
{
    for (const std::string_view id : {BuiltinCourses::Carnival, BuiltinCourses::Harbor, BuiltinCourses::Clocktower, BuiltinCourses::Frost,
                                      BuiltinCourses::Jungle})
    {
        FastRace race(std::string(id), {"ada"});
        const RunnerAgent& ada = race.Agent("ada");
        Platform::PredictedMotor& motor = *ada.Motor();
        motor.SetInput(std::make_shared<BotInput>());    // stands until the gate opens
        ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Racing; }, 60));

        const auto thumb = std::make_shared<EagerThumb>(*race.Session, ada);
        HelpedThumb hands(*race.Session->Layout(), motor, thumb);
        const auto play = [&]
        {
            thumb->Think();
            hands.Frame();
            return !race.Outcomes.empty();
        };
        EXPECT_TRUE(race.Until(play, 400)) << id << ": checkpoint " << ada.Checkpoint() << ", stuck at " << motor.Owner().Position().z;
    }
}

/// The carnival's first one is 3.5 m wide and slides 5 m to either side in 4 s.
TEST(ThumbTest, PressedAtAnyMomentAJumpLandsOnThePlatformThatSlidesBy)
{
    constexpr Vec3 before{-1.0f, 10.7f, 22.3f};
    const auto course = std::make_shared<CourseLayout>(*BuiltinCourses::ById(BuiltinCourses::Carnival));
    course->Definition.Checkpoints[0].RespawnPoint = before;
    FastRace race(course, {"ada"}, 0);
    race.Session->MapId = BuiltinCourses::Carnival;
    RemoteRunner ada(race.Net.Port, NetConditions{30, 0, 0});
    const HeldClock clock;    // Last: goodbyes take their time.
    race.Net.ClientConnected.Always([&](uint64_t client) { race.Join("ada", client); });
    const auto races = [&]
    {
        ada.Frame(1.0 / 60);
        return ada.Me && race.Session->Phase == RacePhase::Racing;
    };
    ASSERT_TRUE(race.Until(races, 60));

    Platform::PredictedMotor& motor = *ada.Me->Motor();
    const auto thumb = std::make_shared<SteadyThumb>();
    HelpedThumb hands(*course, motor, thumb);
    const auto until = [&](const auto& condition, double seconds)
    {
        for (int i = static_cast<int>(seconds * 60); i > 0 && !condition(); --i)
        {
            hands.Frame();
            race.Frame();
            ada.World.Frame(1.0 / 60);
        }
        return condition();
    };
    const auto isLow = [&] { return motor.Owner().Position().y < 8.0f; };
    for (int n = 0; n < 40; ++n)
    {
        thumb->Wanted = Right * RunnerMoves::SprintSpeed;
        ASSERT_TRUE(until(isLow, 10));
        thumb->Wanted = Zero;
        ASSERT_TRUE(until([&] { return !isLow() && motor.IsGrounded(); }, 10));
        until([] { return false; }, 1.0 + 0.1 * n);

        const float aim = static_cast<float>(n % 5 - 2) * 1.5f;
        thumb->Wanted = DirectionXZ(motor.Owner().Position(), {aim, 0.0f, 28.0f}) * RunnerMoves::SprintSpeed;
        thumb->Jump = true;
        ASSERT_TRUE(until([&] { return !motor.IsGrounded(); }, 4)) << "never jumped";
        until([&] { return motor.IsGrounded() || isLow(); }, 2);
        EXPECT_TRUE(motor.IsGrounded()) << "press " << n << ", towards " << aim;
    }
}
