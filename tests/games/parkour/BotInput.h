#pragma once

#include <utility>

#include "platform/core/MotorInput.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::Parkour::Testing
{

/// Lets a pilot hold a motor's controls: always ahead at full stick, toward where it wants to go.
class BotInput final : public Platform::IMotorInput
{
public:
    Platform::BotHands Hands;

    void Think(Platform::IBotPilot& pilot, float dt)
    {
        const bool jump = Hands.Jump;
        Hands.Clear();
        pilot.Tick(Hands, dt);
        Hands.Jump |= jump;    // until the motor has taken it
        if (Hands.Move != Zero)
            _yaw = HeadingOf(Hands.Move);
    }

    Vec2 Move() override { return {0.0f, Hands.Move != Zero ? 1.0f : 0.0f}; }
    bool SprintHeld() override { return Hands.Sprint; }
    bool ConsumeJump() override { return std::exchange(Hands.Jump, false); }
    float CameraYaw() override { return _yaw; }

private:
    float _yaw = 0.0f;
};

}
