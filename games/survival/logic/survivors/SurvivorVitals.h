#pragma once

#include "games/survival/logic/mission/SurvivalConfig.h"
#include "games/survival/logic/survivors/Cold.h"
#include "games/survival/logic/survivors/LifeState.h"

namespace Zuvo::Games::Survival::Logic
{

/// A survivor's body. Limits and rates are the mission's.
class SurvivorVitals
{
public:
    explicit SurvivorVitals(const SurvivalConfig& config);

    float Health, Stamina;
    float Hunger;    ///< Fullness: 0 starves.
    float Warmth = Cold::Max;
    LifeState State = LifeState::Alive;
    float BleedOutRemaining = 0;    ///< seconds
    float ReviveProgress = 0;       ///< seconds of work
    float StunRemaining = 0;
    bool Invulnerable = false;

    bool CanAct() const { return State == LifeState::Alive && StunRemaining <= 0; }
    bool CanSprint() const { return State == LifeState::Alive && Stamina > 1; }
    bool Frozen() const { return Warmth <= 0; }
    /// Metres a second.
    float MoveSpeed(bool wantsSprint) const;

    void Tick(float dt, bool sprinting, float hungerFactor);
    void TickWarmth(float dt, float rate);
    void ApplyDamage(float amount);
    void Heal(float amount);
    void Eat(float amount);
    /// Stuns don't add up.
    void Stun(float seconds);
    /// Work on a downed survivor; true when it stands up, with this health or, for 0 and less, the usual one.
    bool AddRevive(float seconds, float speed, float health);
    void RespawnAtDawn();
    void SetInvulnerable(bool on);
    void Restore(float health, float stamina, float hunger, LifeState state, float bleedOut);

private:
    void StandUp(float health);

    const SurvivalConfig& _c;
    float _staminaIdle = 0;    ///< seconds since the last sprint
};

}
