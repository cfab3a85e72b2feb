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

/// Somebody far away who always comes back to one spot of a course, to try a jump again.
class JumpTrials
{
public:
    JumpTrials(std::string_view courseId, const Vec3& from) : _course(Begun(courseId, from)), _race(_course, {"ada"}, 0)
    {
        _race.Session->MapId = std::string(courseId);
        _race.Net.ClientConnected.Always([this](uint64_t client) { _race.Join("ada", client); });
        const auto races = [this]
        {
            _ada.Frame(1.0 / 60);
            return _ada.Me && _race.Session->Phase == RacePhase::Racing;
        };
        if (!_race.Until(races, 60))
            return;
        _hands.emplace(*_course, *_ada.Me->Motor(), Thumb);
        _ada.World.ForEach<ParkourRunner>([this](ParkourRunner& session)
        { session.LocalEvent.Always([this](RunnerEventKind kind, int) { _heard.push_back(kind); }); });
    }

    bool Began() const { return _hands.has_value(); }
    Vec3 At() const { return _ada.Me->Owner().Position(); }
    bool Stands() const { return _ada.Me->Motor()->IsGrounded(); }
    void Wait(double seconds) { Until([] { return false; }, seconds); }
    /// Nothing moves for that many seconds, first on the server, then on ada's device.
    void Hitch(double server, double device)
    {
        Clock::Skip(server);
        _race.World.Frame(server);
        _race.Pass(device);
        _ada.World.Frame(server + device);
    }
    /// How often the referee has said that to ada.
    int Heard(RunnerEventKind kind) const { return static_cast<int>(std::ranges::count(_heard, kind)); }
    template <typename Condition>
    bool Until(const Condition& condition, double seconds)
    {
        for (int i = static_cast<int>(seconds * 60); i > 0 && !condition(); --i)
        {
            _hands->Frame();
            _race.Frame();
            _ada.World.Frame(1.0 / 60);
        }
        return condition();
    }

    const std::shared_ptr<SteadyThumb> Thumb = std::make_shared<SteadyThumb>();

private:
    static std::shared_ptr<CourseLayout> Begun(std::string_view id, const Vec3& from)
    {
        auto course = std::make_shared<CourseLayout>(*BuiltinCourses::ById(id));
        course->Definition.Checkpoints[0].RespawnPoint = from;
        return course;
    }

    std::vector<RunnerEventKind> _heard;
    const std::shared_ptr<CourseLayout> _course;
    FastRace _race;
    RemoteRunner _ada{_race.Net.Port, NetConditions{30, 0, 0}};
    const HeldClock _clock;    // Goodbyes take their time.
    std::optional<HelpedThumb<SteadyThumb>> _hands;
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
    JumpTrials trials(BuiltinCourses::Carnival, {-1.0f, 10.7f, 22.3f});
    ASSERT_TRUE(trials.Began());
    const auto isLow = [&] { return trials.At().y < 8.0f; };
    for (int n = 0; n < 40; ++n)
    {
        trials.Thumb->Wanted = Right * RunnerMoves::SprintSpeed;
        ASSERT_TRUE(trials.Until(isLow, 10));
        trials.Thumb->Wanted = Zero;
        ASSERT_TRUE(trials.Until([&] { return !isLow() && trials.Stands(); }, 10));
        trials.Wait(1.0 + 0.1 * n);

        const float aim = static_cast<float>(n % 5 - 2) * 1.5f;
        trials.Thumb->Wanted = DirectionXZ(trials.At(), {aim, 0.0f, 28.0f}) * RunnerMoves::SprintSpeed;
        trials.Thumb->Jump = true;
        ASSERT_TRUE(trials.Until([&] { return !trials.Stands(); }, 4)) << "never jumped";
        trials.Until([&] { return trials.Stands() || isLow(); }, 2);
        EXPECT_TRUE(trials.Stands()) << "press " << n << ", towards " << aim;
    }
}

/// The jungle's lift rises 3 m in 3 s and sinks again; 2 m behind it is a deck as high as its top.
TEST(ThumbTest, PressedAtAnyMomentAJumpOffALiftLandsOnTheDeckAbove)
{
    JumpTrials trials(BuiltinCourses::Jungle, {0.0f, 13.0f, 166.0f});
    ASSERT_TRUE(trials.Began());
    const auto isLow = [&] { return trials.At().y < 8.0f; };
    for (int n = 0; n < 60; ++n)
    {
        trials.Thumb->Wanted = (n == 0 ? -Forward : Right) * RunnerMoves::SprintSpeed;    // walls stand beside the start
        ASSERT_TRUE(trials.Until(isLow, 10));
        trials.Thumb->Wanted = Zero;
        ASSERT_TRUE(trials.Until([&] { return !isLow() && trials.Stands(); }, 10));
        trials.Thumb->Wanted = Forward * 2.0f;
        const float edge = 166.2f + 0.45f * static_cast<float>(n % 7);
        trials.Until([&] { return trials.At().z > edge; }, 3);
        trials.Thumb->Wanted = Zero;
        trials.Wait(0.5 + 0.1 * n);

        const float high = trials.At().y;
        trials.Thumb->Wanted = Forward * RunnerMoves::SprintSpeed;
        trials.Thumb->Jump = true;
        ASSERT_TRUE(trials.Until([&] { return !trials.Stands(); }, 5)) << "never jumped";
        trials.Until([&] { return trials.Stands() || isLow(); }, 2);
        EXPECT_GT(trials.At().z, 170.5f) << "press " << n << ", " << high << " m high";
        EXPECT_TRUE(trials.Stands()) << "press " << n << ", " << high << " m high";
    }
}

/// Whoever falls while network and device stutter has only fallen: nobody says that they were too fast.
TEST(ThumbTest, HitchesMakeNobodyLookTooFast)
{
    JumpTrials trials(BuiltinCourses::Jungle, {0.0f, 16.0f, 0.0f});
    ASSERT_TRUE(trials.Began());
    Random random;
    trials.Thumb->Wanted = -Forward * RunnerMoves::SprintSpeed;
    for (int n = 0; n < 1000; ++n)
    {
        trials.Wait(0.1 + 0.3 * random.NextFloat());
        trials.Hitch(n % 3 == 0 ? 0.0 : 0.4 * random.NextFloat(), n % 3 == 1 ? 0.0 : 0.4 * random.NextFloat());
    }
    EXPECT_GT(trials.Heard(RunnerEventKind::FellOut), 50);
    EXPECT_EQ(trials.Heard(RunnerEventKind::SpeedViolation), 0);
}

/// A device falls silent, then sends its steps in a heap, which a stuttering server plays in long frames.
TEST(ThumbTest, StepsThatComeInHeapsMakeNobodyLookTooFast)
{
    JumpTrials trials(BuiltinCourses::Jungle, {0.0f, 16.0f, 0.0f});
    ASSERT_TRUE(trials.Began());
    Random random;
    for (int n = 0; n < 650; ++n)
    {
        const Vec3 way = n % 100 >= 60 ? -Forward : n % 8 < 4 ? Right : -Right;
        trials.Thumb->Wanted = way * RunnerMoves::SprintSpeed;
        trials.Thumb->Jump = n % 2 == 0;
        trials.Wait(0.1 + 0.3 * random.NextFloat());
        trials.Hitch(0.0, 0.15 + 0.15 * random.NextFloat());
        for (int i = 0; i < 4; ++i)
            trials.Hitch(0.07 + 0.08 * random.NextFloat(), 0.0);
    }
    EXPECT_GT(trials.Heard(RunnerEventKind::FellOut), 50);
    EXPECT_EQ(trials.Heard(RunnerEventKind::SpeedViolation), 0);
}
