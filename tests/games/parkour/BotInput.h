#pragma once

#include <utility>

#include "platform/core/MotorInput.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::Parkour::Testing
{

/// Lets a pilot hold a motor's controls, at full stick. It looks where it goes, unless it wants to look elsewhere.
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
        if (Hands.Look || Hands.Move != Zero)
            _yaw = Hands.Look.value_or(HeadingOf(Hands.Move));
    }

    Vec2 Move() override
    {
        const float aside = (HeadingOf(Hands.Move) - _yaw) * DegToRad;
        return Hands.Move != Zero ? Vec2(std::sin(aside), std::cos(aside)) : Vec2(0.0f);
    }
    bool SprintHeld() override { return Hands.Sprint; }
    bool ConsumeJump() override { return std::exchange(Hands.Jump, false); }
    float CameraYaw() override { return _yaw; }

private:
    float _yaw = 0.0f;
};

}
