#pragma once

#include <memory>
#include <utility>

#include "platform/core/MotorInput.h"

namespace Zuvo::Platform
{

/// The player's own controls, until a game turns the character towards something. Characters face where they walk: so a small
/// step does it.
class TurnInput final : public IMotorInput
{
public:
    enum class Phase : uint8_t
    {
        Player,
        Turning,
        Still,    ///< Turned: nothing may turn the character away again.
    };

    TurnInput(std::shared_ptr<IMotorInput> player, float step) : Step(step), _player(std::move(player)) {}

    Phase Now = Phase::Player;
    float Bearing = 0;    ///< Degrees.
    float Step;           ///< How far the stick is pushed for it.
    int Steps = 0;        ///< Since the turn began.
    /// Asked once a movement step, from a press until it says yes. None: nothing keeps a jump waiting.
    std::function<bool()> MayJump;

    void Begin(float bearing)
    {
        Now = Phase::Player;
        Bearing = bearing;
        Steps = 0;
    }

    Vec2 Move() override
    {
        if (Now == Phase::Player)
            return _player->Move();
        ++Steps;
        return {0, Now == Phase::Turning ? Step : 0};
    }
    bool SprintHeld() override { return Now == Phase::Player && _player->SprintHeld(); }
    bool ConsumeJump() override
    {
        _pressed |= _player->ConsumeJump();
        return _pressed && (!MayJump || MayJump()) && std::exchange(_pressed, false);
    }
    float CameraYaw() override { return Now == Phase::Turning ? Bearing : _player->CameraYaw(); }

private:
    std::shared_ptr<IMotorInput> _player;
    bool _pressed = false;
};

}
