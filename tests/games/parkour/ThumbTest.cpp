#include "base/Random.h"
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

}

TEST(ThumbTest, EagerThumbsFinishEveryCourse)
{
    using enum Platform::TurnInput::Phase;
    for (const std::string_view id : {BuiltinCourses::Carnival, BuiltinCourses::Harbor, BuiltinCourses::Clocktower, BuiltinCourses::Frost,
                                      BuiltinCourses::Jungle})
    {
        FastRace race(std::string(id), {"ada"});
        const RunnerAgent& ada = race.Agent("ada");
        Platform::PredictedMotor& motor = *ada.Motor();
        motor.SetInput(std::make_shared<BotInput>());    // stands until the gate opens
        ASSERT_TRUE(race.Until([&] { return race.Session->Phase == RacePhase::Racing; }, 60));

        const auto thumb = std::make_shared<EagerThumb>(*race.Session, ada);
        const auto hands = std::make_shared<Platform::TurnInput>(thumb, 0.0f);
        JumpTiming timing;
        SafeLanding landing;
        bool waits = false;
        hands->MayJump = [&]
        {
            waits = timing.Waits(*race.Session->Layout(), motor, thumb->Wanted);
            hands->Now = waits ? Still : Player;
            return !waits;
        };
        motor.SetInput(hands);
        const auto play = [&]
        {
            thumb->Think();
            hands->Now = waits || landing.Holds(*race.Session->Layout(), motor, thumb->Wanted) ? Still : Player;
            return !race.Outcomes.empty();
        };
        EXPECT_TRUE(race.Until(play, 400)) << id << ": checkpoint " << ada.Checkpoint() << ", stuck at " << motor.Owner().Position().z;
    }
}
