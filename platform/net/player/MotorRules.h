#pragma once

#include <cstdint>

#include "base/Math.h"

namespace Zuvo::Platform
{

/// How characters of a game move. The motor asks once for each step of 1/30 s, on the server and on the owner's client, and the
/// client asks again when it plays steps anew: answer from the arguments and from state that both sides have, never from a clock
/// or a generator.
class IMotorRules
{
public:
    virtual ~IMotorRules() = default;

    // In the order of a step
    /// The command that is played: 0 or an old one while the owner is silent.
    virtual void BeginInput(uint32_t /*seq*/) {}
    virtual void BeginStep(double /*serverTime*/) {}
    /// Metres a second over the ground.
    virtual float MoveSpeed(bool wantsSprint) = 0;
    virtual bool CanJump() = 0;
    /// Metres a second, up.
    virtual float JumpVelocity() = 0;
    /// Metres a second², negative.
    virtual float Gravity() = 0;
    /// For games that fly, float or bounce: what the vertical speed becomes after gravity.
    virtual float NextVerticalVelocity(float vy, bool /*grounded*/, double /*serverTime*/, float /*dt*/) { return vy; }
    /// Metres that wind, conveyors or blows add to the step.
    virtual Vec3 ExternalDisplacement(const Vec3& /*position*/, double /*serverTime*/, float /*dt*/) { return Zero; }
};

/// Walks, runs and jumps. Games that change little derive from it.
class DefaultMotorRules : public IMotorRules
{
public:
    float Walk = 4.5f;
    float Sprint = 7.0f;
    float Jump = 6.5f;    ///< Gets over 1 m.
    float GravityValue = -20.0f;

    float MoveSpeed(bool wantsSprint) override { return wantsSprint ? Sprint : Walk; }
    bool CanJump() override { return true; }
    float JumpVelocity() override { return Jump; }
    float Gravity() override { return GravityValue; }
};

}
