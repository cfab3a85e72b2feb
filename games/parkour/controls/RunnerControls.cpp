#include "engine/graphics/Camera.h"
#include "games/parkour/controls/JumpTiming.h"
#include "games/parkour/controls/SafeLanding.h"
#include "games/parkour/logic/course/RunnerMoves.h"
#include "games/parkour/session/ParkourRunner.h"
#include "platform/core/App.h"
#include "platform/core/ZuvoInput.h"
#include "platform/ui/session/LocalPlayer.h"

namespace Zuvo::Games::Parkour
{

using namespace Platform;

namespace
{

constexpr float PitchOnPhones = 28.0f;    ///< Degrees down, until the player turns the view.

/// The runner at this device: keys, stick and view. There is nothing else to do in a race.
class RunnerControls final : public LocalControls
{
    void Begin(App& app) override
    {
        const auto courseStands = [] { return ParkourRunner::Instance() && ParkourRunner::Instance()->WorldReady(); };
        _hold = LocalPlayer::TakeHold(app, Motor(), {.Distance = 6.5f, .Ready = courseStands});
        // The runner's own back would hide the next gap on a small screen.
        if (app.Input.Active() == ActiveInput::Touch)
            _hold.Camera->TurnTo(_hold.Camera->Yaw(), PitchOnPhones);
        // With its back to a tower it steps inside, where walls don't show, rather than into the runner's head.
        _hold.Camera->MinDistance = 2.5f;
        _swings = _hold.Camera->AutoFollow;
        _hold.Input->MayJump = [this, &app]
        {
            _waits = Waits(app.Input);
            _hold.Input->Now = _waits ? TurnInput::Phase::Still : TurnInput::Phase::Player;
            return !_waits;
        };
    }

    void Play(App& app) override
    {
        using enum TurnInput::Phase;
        _hold.Input->Now = _waits || IsFlyingPast(app.Input) ? Still : Player;
        if (!_hold.Camera)
            return;
        // A turn in the air would bend the leap
        _hold.Camera->AutoFollow = _swings && !_waits && Motor().IsGrounded();
        if (const CourseLayout* course = Course())
            _hold.Camera->Owner().Get<Camera>()->Far = course->Look.FarClip();
    }

    PredictedMotor& Motor() const { return *Owner().Get<PredictedMotor>(); }
    /// None until it stands.
    static const CourseLayout* Course()
    {
        const ParkourRunner* session = ParkourRunner::Instance();
        return session ? session->Layout().get() : nullptr;
    }

    bool IsFlyingPast(const ZuvoInput& input)
    {
        const CourseLayout* course = Course();
        return course && input.Active() == ActiveInput::Touch && _landing.Holds(*course, Motor(), Wanted(input));
    }

    bool Waits(const ZuvoInput& input)
    {
        const CourseLayout* course = Course();
        return course && _timing.Waits(*course, Motor(), Wanted(input));
    }

    /// Where stick or keys lead, in metres a second.
    Vec3 Wanted(const ZuvoInput& input) const
    {
        const Vec2 stick = input.MoveValue() * (input.SprintHeld() ? RunnerMoves::SprintSpeed : RunnerMoves::Speed);
        const float yaw = _hold.Camera ? _hold.Camera->Yaw() : 0.0f;
        return HeadingVector(yaw) * stick.y + HeadingVector(yaw + 90.0f) * stick.x;
    }

    LocalPlayer::Hold _hold;
    SafeLanding _landing;
    JumpTiming _timing;
    bool _waits = false;     ///< A jump, for its moment.
    bool _swings = false;    ///< The camera, behind a runner who goes sideways.
};

const bool Joined = Templates::Extend(std::string(ParkourRunner::PlayerTemplate), [](Object& runner) { runner.Add<RunnerControls>(); });

}

}
