#include "games/gloamforge/session/SignsOfLife.h"

#include <cmath>

#include "base/Math.h"

namespace Zuvo::Games::Gloamforge
{

SignsOfLife::Step SignsOfLife::Observe(const Platform::InputCmd& cmd, float height, uint8_t teleports)
{
    constexpr float LeastMove = 0.1f;
    const bool pressed = Has(cmd.Buttons, Platform::InputButtons::Jump);
    const bool turned = Turned(cmd.YawDegrees());
    return {turned || pressed || glm::length(cmd.Move()) > LeastMove, Jumped(pressed, height, teleports)};
}

bool SignsOfLife::Turned(float yaw)
{
    constexpr float Counts = 4.0f;    // degrees in all, to and fro
    if (_yaw)
        _turned += std::abs(DeltaAngle(*_yaw, yaw));
    _yaw = yaw;
    if (_turned <= Counts)
        return false;
    _turned = 0.0f;
    return true;
}

/// Off the ground soon after the press. Stairs don't lift anybody that fast, and whoever was teleported hasn't jumped.
bool SignsOfLife::Jumped(bool pressed, float height, uint8_t teleports)
{
    constexpr int WindowSteps = 3;
    constexpr float LeastRise = 0.05f;
    if (pressed)
        _pressedFor = WindowSteps;
    const float rise = _height && teleports == _teleports ? height - *_height : 0.0f;
    const bool jumped = rise > LeastRise && _rise <= LeastRise && _pressedFor > 0;
    _pressedFor = jumped ? 0 : std::max(0, _pressedFor - 1);
    _height = height;
    _rise = rise;
    _teleports = teleports;
    return jumped;
}

}
