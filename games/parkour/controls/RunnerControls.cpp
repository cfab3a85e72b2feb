#include "engine/graphics/Camera.h"
#include "games/parkour/ParkourRunner.h"
#include "games/parkour/controls/SafeLanding.h"
#include "games/parkour/logic/course/RunnerMoves.h"
#include "platform/core/App.h"
#include "platform/core/ZuvoInput.h"
#include "platform/ui/session/LocalPlayer.h"

namespace Zuvo::Games::Parkour
{

using namespace Platform;

namespace
{

/// The runner at this device: keys, stick and view. There is nothing else to do in a race.
class RunnerControls final : public LocalControls
{
    void Begin(App& app) override
    {
        const auto courseStands = [] { return ParkourRunner::Instance() && ParkourRunner::Instance()->WorldReady(); };
        _hold = LocalPlayer::TakeHold(app, *Owner().Get<PredictedMotor>(), {.Distance = 6.5f, .Ready = courseStands});
        // With its back to a tower it steps inside, where walls don't show, rather than into the runner's head.
        _hold.Camera->MinDistance = 2.5f;
    }

    void Play(App& app) override
    {
        using enum TurnInput::Phase;
        _hold.Input->Now = IsFlyingPast(app.Input) ? Still : Player;
        const ParkourRunner* session = ParkourRunner::Instance();
        if (_hold.Camera && session && session->Layout())
            _hold.Camera->Owner().Get<Camera>()->Far = session->Layout()->Look.FarClip();
    }

    bool IsFlyingPast(const ZuvoInput& input)
    {
        if (input.Active() != ActiveInput::Touch || !_hold.Camera)
            return false;
        const Vec2 stick = input.MoveValue() * (input.SprintHeld() ? RunnerMoves::SprintSpeed : RunnerMoves::Speed);
        const float yaw = _hold.Camera->Yaw();
        return _landing.Holds(*Owner().Get<PredictedMotor>(), HeadingVector(yaw) * stick.y + HeadingVector(yaw + 90.0f) * stick.x);
    }

    LocalPlayer::Hold _hold;
    SafeLanding _landing;
};

const bool Joined = Templates::Extend(std::string(ParkourRunner::PlayerTemplate), [](Object& runner) { runner.Add<RunnerControls>(); });

}

}
