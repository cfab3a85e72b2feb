#pragma once

#include <memory>

#include "platform/core/MotorInput.h"

namespace Zuvo::Games::Quillnap
{

/// The player's own controls, until the slingshot turns the player towards its target. Characters face where they walk: so a
/// hardly visible step does it.
class TurnInput final : public Platform::IMotorInput
{
public:
    enum class Phase : uint8_t
    {
        Player,
        Turning,
        Still,    ///< Turned: nothing may turn the player away again before the shot.
    };

    explicit TurnInput(std::shared_ptr<IMotorInput> player) : _player(std::move(player)) {}

    Phase Now = Phase::Player;
    float Bearing = 0.0f;    ///< Degrees.
    int Steps = 0;           ///< Since the turn began.

    Vec2 Move() override
    {
        if (Now == Phase::Player)
            return _player->Move();
        ++Steps;
        return {0.0f, Now == Phase::Turning ? Push : 0.0f};
    }
    bool SprintHeld() override { return Now == Phase::Player && _player->SprintHeld(); }
    bool ConsumeJump() override { return _player->ConsumeJump(); }
    float CameraYaw() override { return Now == Phase::Turning ? Bearing : _player->CameraYaw(); }

private:
    static constexpr float Push = 0.03f;    ///< Of a whole stick.

    std::shared_ptr<IMotorInput> _player;
};

}
