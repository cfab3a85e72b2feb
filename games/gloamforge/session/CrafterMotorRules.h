#pragma once

#include "platform/net/player/MotorRules.h"

namespace Zuvo::Games::Gloamforge
{

class CraftAgent;

/// How players move, on the server and on their own device. Holds and floats end at moments of the server's clock, which is the
/// steps' clock: so both sides agree on the very step.
class CrafterMotorRules final : public Platform::IMotorRules
{
public:
    // Metres a second. Creatures are made for these.
    static constexpr float Walk = 4.3f, Sprint = 6.2f;
    static constexpr float Jump = 7.4f;        ///< Gets onto a block, and clear of it to place another below.
    static constexpr float Fall = 20.0f;       ///< Metres a second².
    static constexpr float FallMost = 30.0f;

    // After an orb's hit
    static constexpr float FloatRise = 1.2f;
    static constexpr float FloatWalk = 0.4f;    ///< The share of one's speed that is left.
    static constexpr float FloatDown = 3.0f;    ///< The fastest fall, for `FloatDownSeconds` after the floating has ended.
    static constexpr double FloatDownSeconds = 1.5;

    static constexpr float LyingDepth = -6.0f;    ///< A downed player who has fallen out of the world stays there.

    explicit CrafterMotorRules(const CraftAgent& agent) : _agent(agent) {}

    void BeginStep(double serverTime) override { _stepTime = serverTime; }
    float MoveSpeed(bool wantsSprint) override;
    bool CanJump() override;
    float JumpVelocity() override { return Jump; }
    float Gravity() override { return -Fall; }
    float NextVerticalVelocity(float vy, bool grounded, double serverTime, float dt) override;

private:
    const CraftAgent& _agent;
    double _stepTime = 0.0;
};

}
