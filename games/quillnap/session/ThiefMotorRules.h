#pragma once

#include "games/quillnap/session/EggAgent.h"

namespace Zuvo::Games::Quillnap
{

/// How the motor moves a thief: by the agent's values, at the step's own number and time.
class ThiefMotorRules final : public Platform::IMotorRules
{
public:
    explicit ThiefMotorRules(const EggAgent& agent) : _a(agent) {}

    void BeginInput(uint32_t seq) override { _seq = seq; }
    void BeginStep(double serverTime) override { _stepTime = serverTime; }
    /// Players always run as fast as they can.
    float MoveSpeed(bool) override { return _speed = _a.GroundSpeedAt(_a.Owner().Position(), _stepTime, _seq); }
    bool CanJump() override { return _stepTime >= _a.StunnedUntil && !_a.HeldAt(_stepTime); }
    float JumpVelocity() override { return _a.JumpVelocityNow(); }
    float Gravity() override { return EggAgent::GravityValue; }
    float NextVerticalVelocity(float vy, bool, double, float) override { return _a.OnTrain() ? 0.0f : std::max(vy, -EggAgent::MaxFall); }
    Vec3 ExternalDisplacement(const Vec3& position, double serverTime, float dt) override
    {
        return _a.OnTrain() ? _a.RideDisplacement(position, serverTime) : _a.Displacement(position, serverTime, dt, _speed);
    }

private:
    const EggAgent& _a;
    double _stepTime = 0.0;
    uint32_t _seq = 0;
    float _speed = 0.0f;
};

}
