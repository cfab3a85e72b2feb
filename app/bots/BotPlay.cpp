#include "app/bots/BotPlay.h"

#include "engine/world/World.h"
#include "platform/core/App.h"
#include "platform/core/ZuvoInput.h"
#include "platform/net/GameRunner.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::App
{

namespace
{

/// Of a pilot's wish; anything shorter is standing still.
constexpr float LeastMove = 0.01f;

}

bool BotPlay::Tick()
{
    const NetPlayer* player = NetPlayer::Local();
    GameRunner* const runner = GameRunner::Active();
    if (!player || !player->Motor() || (runner && !runner->ClientWorldReady()))
        return false;
    player->Motor()->SetInput(_stick);
    if (!runner || runner != _runner.Get())
    {
        _runner = runner;
        _pilot = runner ? runner->CreateBotPilot() : nullptr;
    }
    _pilot ? Steer() : Wander();
    return true;
}

void BotPlay::Reset()
{
    _runner = nullptr;
    _pilot.reset();
}

void BotPlay::Steer()
{
    _hands.Clear();
    _pilot->Tick(_hands, Clock::Delta());

    const Vec3 ground(_hands.Move.x, 0.0f, _hands.Move.z);
    const bool moves = glm::length(ground) > LeastMove;
    if (_hands.Look)
        _stick->Yaw = *_hands.Look;
    else if (moves)
        _stick->Yaw = HeadingOf(ground);
    // The game turns the stick by the heading: this turns it back.
    const float angle = moves ? (HeadingOf(ground) - _stick->Yaw) * DegToRad : 0.0f;
    _stick->Value = moves ? Vec2(std::sin(angle), std::cos(angle)) : Vec2(0.0f);
    _stick->Sprint = _hands.Sprint;
    _stick->Jump |= _hands.Jump;    // until the motor has taken it
    _app.Input.TouchInteract(_hands.InteractHeld);
    if (_hands.UsePressed)
        _app.Input.TouchUse();
}

void BotPlay::Wander()
{
    if (Clock::Time() <= _nextTurn)
        return;
    _nextTurn = Clock::Time() + _random.Range(1.5f, 4.0f);
    _stick->Yaw = _random.Range(0.0f, 360.0f);
    _stick->Value = {0.0f, _random.NextFloat() < 0.85f ? 1.0f : 0.0f};
    _stick->Sprint = _random.NextFloat() < 0.3f;
    _stick->Jump |= _random.NextFloat() < 0.4f;
    _app.Input.TouchInteract(_random.NextFloat() < 0.5f);
}

}
