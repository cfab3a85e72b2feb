#include "games/quillnap/controls/EggLocalControls.h"

#include "engine/input/Controls.h"
#include "platform/core/App.h"
#include "platform/core/ZuvoInput.h"

// Life of the controls, and what keys, buttons and fingers mean.
namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float CameraDistance = 6.0f, CameraHeight = 1.9f;    // over the farms' fences, which would push it into the player's back
constexpr float FocusRange = 6.1f;    ///< A little beyond the farthest reach, that of a stall.

const bool Joined = Templates::Extend(std::string(EggRunner::PlayerTemplate), [](Object& player) { player.Add<EggLocalControls>(); });

}

// Life

void EggLocalControls::Destroyed()
{
    _results.Reset();
    _shots.Reset();
}

void EggLocalControls::Begin(App& app)
{
    EggAgent& me = *Owner().Get<EggAgent>();
    _me = me;
    _app = &app;
    _active = *this;
    _results = me.ResultReceived.Subscribe([this](EggRequest request, ActionResult result) { OnResult(request, result); });
    LocalShots::Answered = [](int eventCount) { return _active ? _active->_sling.Answered(eventCount) : std::nullopt; };

    const auto groundStands = [] { return EggRunner::Instance() && EggRunner::Instance()->ClientWorldReady(); };
    const LocalPlayer::View view{.Distance = CameraDistance, .Height = CameraHeight, .TurnStep = EggSling::TurnStep, .Ready = groundStands};
    const LocalPlayer::Hold hold = LocalPlayer::TakeHold(app, *me.Motor(), view);
    _camera = hold.Camera;
    _swings = _camera->AutoFollow;
    _camera->TurnTo(HeadingOf(me.Owner().ForwardAxis()));    // out through the farm's gate
    _sling.Begin(me, hold.Input);
    Connect();
}

/// To the room, which may come later than the player.
void EggLocalControls::Connect()
{
    EggRunner* room = EggRunner::Instance();
    if (_connected || !room || !room->ClientWorldReady())
        return;
    _shots = room->ShotJudged.Subscribe([this, room](const EggEvent& shot) { _sling.Judge(shot, room->ClientEventCount); });
    _connected = true;
}

const EggRunner* EggLocalControls::Room() const
{
    const EggRunner* room = _me ? EggRunner::Instance() : nullptr;
    return room && room->IsSpawned() ? room : nullptr;
}

void EggLocalControls::OnResult(EggRequest request, ActionResult result)
{
    // Whoever calls a race may have joined one instead.
    AskedFor& asked = _asked[static_cast<size_t>(request == EggRequest::JoinRace ? EggRequest::StartRace : request)];
    asked = {};
    if (result == ActionResult::Ok)
    {
        asked.Granted = Clock::Real();
        return;
    }
    if (request == EggRequest::Fire)
        _sling.Refused();
    else if (request == EggRequest::Board)
        _boardAskedAt.reset();
}

// Each frame

void EggLocalControls::Play(App&)
{
    // Presses are taken even when they can't do anything: they must not do it later.
    ZuvoInput& input = _app->Input;
    const std::optional<Vec2> tap = input.TryTakeTap();
    const bool used = input.ConsumeUse(), interacted = input.ConsumeInteract();
    Connect();
    const EggRunner* room = Room();
    if (!room)
        return;

    FollowTeleport();
    // A view that swung round would lead a runner off the belt: the stick keeps its direction there.
    if (_camera)
        _camera->AutoFollow = _swings && _me->RunningPadAt(_me->Owner().Position()) < 0;
    EggTargets::Find(*room, *_me, BoardingAsked(), FocusRange, _near);
    const EggTarget* best = EggTargets::Best(_near);
    _focus = best ? std::optional(*best) : std::nullopt;
    AdvanceHold(*room);
    _sling.Tick();

    if (tap)
        TapAt(*room, *tap);
    if (interacted)
        TryInteract();
    if (!input.TypingInChat())
        ReadKeys();
    BoostAfterHold();
    ReadTrigger(used, input.UseHeld());
}

/// The room has put the player somewhere else: camera and hands come along.
void EggLocalControls::FollowTeleport()
{
    const MotorState& state = _me->Motor()->State();
    if (std::exchange(_teleports, state.Teleports).value_or(state.Teleports) == state.Teleports)
        return;
    if (ThirdPersonCamera* camera = _app->CurrentCamera())
        camera->TurnTo(state.Facing);
    _hold.Cancel();
    _sling.StopAiming();
}

void EggLocalControls::AdvanceHold(const EggRunner& room)
{
    const bool held = _hold.Holding();
    if (const auto done = _hold.Update(room, *_me))
        Ask(done->Kind, done->Arg);
    else if (held && _hold.WalkedOff())
        Tell("quillnap.msg.hold_still", _stillPace);
}

void EggLocalControls::ReadKeys()
{
    const ZuvoInput& input = _app->Input;
    if (input.Ping.WasPressed())
        TryTrap();
    if (Keyboard::WasPressed(Key::R))
        TryToggleMount();
    if (Keyboard::WasPressed(Key::G))
        TryPlayLute();
    if (Keyboard::WasPressed(Key::LeftShift) || Keyboard::WasPressed(Key::RightShift) || input.Sprint.WasPressed())
        TryBoost();
}

/// A press shoots at once, a held button as often as the slingshot can.
void EggLocalControls::ReadTrigger(bool pressed, bool held)
{
    const bool keys = !_app->Input.TypingInChat();
    _holdFire = _holdFire && SlingShown();
    if (pressed || (keys && Keyboard::WasPressed(Key::F)))
        TryFire();
    else if ((held || (keys && Keyboard::IsHeld(Key::F)) || _holdFire) && CanFire())
        TryFire();
}

}
