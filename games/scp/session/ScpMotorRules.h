#pragma once

#include "platform/net/player/MotorRules.h"

namespace Zuvo::Games::Scp
{

class ScpAgent;

/// How players move: as fast as what has happened to them lets them, and down stairs without hopping.
class ScpMotorRules final : public Platform::IMotorRules
{
public:
    static constexpr float Walk = 3.9f, Sprint = 5.8f, JumpSpeed = 5.6f, Fall = -20.0f;
    static constexpr float StickySpeed = 0.55f;    ///< Share of the speed, for the stung and on sticky stairs.
    static constexpr int ColdStiff = 50;           ///< From this cold on, everybody slows.
    static constexpr float StairPress = 4.5f;      ///< Metres a second, down.

    explicit ScpMotorRules(const ScpAgent& agent) : _agent(agent) {}

    /// Share of the speed.
    static float ColdSpeed(int cold);

    float MoveSpeed(bool wantsSprint) override;
    bool CanJump() override { return !Still(); }
    float JumpVelocity() override { return JumpSpeed; }
    float Gravity() override { return Fall; }
    /// Whoever is down stays there: in the stairwell's shaft there is no floor to come to.
    float NextVerticalVelocity(float vy, bool grounded, double serverTime, float dt) override;
    Vec3 ExternalDisplacement(const Vec3& position, double serverTime, float dt) override;

private:
    bool Still() const;
    float GroundSpeed() const;

    const ScpAgent& _agent;
};

}
