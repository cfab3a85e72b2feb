#pragma once

#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"
#include "platform/net/player/MotorRules.h"

namespace Zuvo::Games::Survival
{

/// How a survivor moves, by what both its server and its own client know: its body, and the wall of fog.
class SurvivorMotorRules final : public Platform::IMotorRules
{
public:
    SurvivorMotorRules(const SurvivorAgent& agent, Ref<SurvivalRunner> session) : _agent(agent), _session(session) {}

    float MoveSpeed(bool wantsSprint) override;
    bool CanJump() override { return _agent.Vitals->Life == LifeState::Alive; }
    float JumpVelocity() override { return 5.5f; }
    float Gravity() override { return -20; }
    Vec3 ExternalDisplacement(const Vec3& position, double time, float dt) override;

private:
    const SurvivorAgent& _agent;
    Ref<SurvivalRunner> _session;
};

}
