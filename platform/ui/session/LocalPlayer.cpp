#include "platform/ui/session/LocalPlayer.h"

#include "engine/world/Files.h"
#include "engine/world/Tasks.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/ZuvoInput.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Platform
{

namespace
{

constexpr float HintSeconds = 12.0f;

Task<> WalkOnceReady(Ref<PredictedMotor> motor, std::shared_ptr<IMotorInput> input, std::function<bool()> ready)
{
    while (motor && !ready())
        co_await NextFrame();
    if (motor)
        motor->SetInput(std::move(input));
}

/// Computers have no buttons on the screen that would say it.
void TellKeysOnce(const App& app)
{
    const SessionCoordinator* session = SessionCoordinator::Instance();
    UiRoot* ui = UiRoot::Instance();
    if (!ui || !session || !session->Current() || app.Input.Active() != ActiveInput::KeyboardMouse || UiRoot::ScreenKeyboard())
        return;
    const std::string told = "zuvo.told_keys." + session->Current()->GameId;
    if (!Preferences::Get(told).empty())
        return;
    Preferences::Set(told, "1");
    Preferences::Save();
    ui->Toast(app.Loc.TOr("controls.first_keys." + session->Current()->GameId, "controls.first_keys"), false, HintSeconds);
}

}

LocalPlayer::Hold LocalPlayer::TakeHold(App& app, PredictedMotor& motor, const View& view)
{
    ThirdPersonCamera& camera = app.GameplayCamera(motor.Visual ? motor.Visual.Get() : &motor.Owner(), view.FollowHeading);
    camera.Distance = view.Distance;
    camera.Height = view.Height;
    camera.Shoulder = view.Shoulder;
    camera.SetCursorLocked(app.Input.Active() == ActiveInput::KeyboardMouse);
    const auto yaw = [camera = Ref(camera)] { return camera ? camera->Yaw() : 0.0f; };
    auto input = std::make_shared<TurnInput>(std::make_shared<PlayerMotorInput>(app.Input, yaw), view.TurnStep);
    if (view.Ready && !view.Ready())
        Start(WalkOnceReady(motor, input, view.Ready));
    else
        motor.SetInput(input);
    TellKeysOnce(app);
    return {camera, std::move(input)};
}

void LocalControls::Update()
{
    App* app = App::Instance();
    const NetPlayer* player = NetPlayer::Local();
    const bool isMine = app && player && &player->Owner() == &Owner();
    if (isMine && !_isMine)
        Begin(*app);
    _isMine = isMine;
    if (isMine)
        Play(*app);
}

}
