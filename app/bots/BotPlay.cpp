#include "app/bots/BotPlay.h"

#include "engine/world/World.h"
#include "platform/core/App.h"
#include "platform/core/ZuvoInput.h"
#include "platform/net/GameRunner.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Shell
{

namespace
{

/// Length of a pilot's wish; anything shorter is standing still.
constexpr float LeastMove = 0.01f;

}

bool BotPlay::Tick()
{
    const NetPlayer* player = NetPlayer::Local();
    GameRunner* const runner = GameRunner::Active();
    if (!player || !player->Motor() || (runner && !runner->ClientWorldReady()))
        return false;
    player->Motor()->SetInput(_input);
    if (!runner || runner != _pilotRunner.Get())
    {
        _pilotRunner = runner;
        _pilot = runner ? runner->CreateBotPilot() : nullptr;
    }
    _pilot ? Steer() : Wander();
    return true;
}

void BotPlay::Reset()
{
    _pilotRunner = nullptr;
    _pilot.reset();
}

void BotPlay::Steer()
{
    _hands.Clear();
    _pilot->Tick(_hands, Clock::Delta());

    const Vec3 ground(_hands.Move.x, 0.0f, _hands.Move.z);
    const bool moves = glm::length(ground) > LeastMove;
    if (_hands.Look)
        _input->Yaw = *_hands.Look;
    else if (moves)
        _input->Yaw = HeadingOf(ground);
    // The game turns the stick by the heading: this turns it back.
    const float angle = moves ? (HeadingOf(ground) - _input->Yaw) * DegToRad : 0.0f;
    _input->MoveValue = moves ? Vec2(std::sin(angle), std::cos(angle)) : Vec2(0.0f);
    _input->Sprint = _hands.Sprint;
    _input->JumpRequested |= _hands.Jump;    // until the motor has taken it
    _app.Input.TouchInteract(_hands.InteractHeld);
    if (_hands.UsePressed)
        _app.Input.TouchUse();
}

void BotPlay::Wander()
{
    if (Clock::Time() <= _nextTurn)
        return;
    _nextTurn = Clock::Time() + _random.Range(1.5f, 4.0f);
    _input->Yaw = _random.Range(0.0f, 360.0f);
    _input->MoveValue = {0.0f, _random.NextFloat() < 0.85f ? 1.0f : 0.0f};
    _input->Sprint = _random.NextFloat() < 0.3f;
    _input->JumpRequested |= _random.NextFloat() < 0.4f;
    _app.Input.TouchInteract(_random.NextFloat() < 0.5f);
}

}
