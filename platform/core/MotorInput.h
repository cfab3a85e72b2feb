#pragma once

#include <functional>

#include "base/Math.h"

namespace Zuvo::Platform
{

class ZuvoInput;

/// What moves a character, asked once a movement step: the player's own controls, or a bot.
class IMotorInput
{
public:
    virtual ~IMotorInput() = default;
    /// Right and forward, at most 1 long, as seen along the camera's heading.
    virtual Vec2 Move() = 0;
    virtual bool SprintHeld() = 0;
    /// Once for each press.
    virtual bool ConsumeJump() = 0;
    /// Heading in degrees.
    virtual float CameraYaw() = 0;
};

/// The player at this device.
class PlayerMotorInput final : public IMotorInput
{
public:
    PlayerMotorInput(ZuvoInput& input, std::function<float()> cameraYaw);

    Vec2 Move() override;
    bool SprintHeld() override;
    bool ConsumeJump() override;
    float CameraYaw() override { return _yaw(); }

private:
    ZuvoInput& _input;
    std::function<float()> _yaw;
};

}
