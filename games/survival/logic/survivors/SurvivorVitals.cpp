/*
 * Keeps a survivor's bodily values and life state consistent with each other. Starvation, cold and
 * outside harm all go through ApplyDamage, which turns Alive into Downed; Tick then lets the
 * bleed-out time run down to Out. StandUp is the shared way back for revival, dawn and
 * invulnerability, while Restore sets a state directly. The config is held by reference and has to
 * outlive the object.
 */
#include "games/survival/logic/survivors/SurvivorVitals.h"

#include <algorithm>

namespace Zuvo::Games::Survival::Logic
{

SurvivorVitals::SurvivorVitals(const SurvivalConfig& config)
    : Health(config.MaxHealth), Stamina(config.MaxStamina), Hunger(config.MaxHunger), _c(config)
{
}

float SurvivorVitals::MoveSpeed(bool wantsSprint) const
{
    if (State != LifeState::Alive)
        return State == LifeState::Downed ? _c.DownedCrawlSpeed : 0.0f;
    if (StunRemaining > 0)
        return 0.0f;
    // The threshold of 1 is the one in CanSprint; the two have to agree.
    return wantsSprint && Stamina > 1 ? _c.SprintSpeed : _c.WalkSpeed;
}

void SurvivorVitals::Tick(float dt, bool sprinting, float hungerFactor)
{
    if (dt <= 0)
        return;
    // Runs down in every life state, so a stun can wear off while the survivor is down.
    StunRemaining = std::max(0.0f, StunRemaining - dt);

    if (State == LifeState::Downed)
    {
        BleedOutRemaining -= dt;
        if (BleedOutRemaining <= 0)
        {
            BleedOutRemaining = ReviveProgress = 0;
            State = LifeState::Out;
        }
    }
    if (State != LifeState::Alive)
        return;

    if (!Invulnerable)
        Hunger = std::max(0.0f, Hunger - _c.HungerDrainPerSecond * std::max(0.0f, hungerFactor) * dt);
    if (Hunger <= 0)
        ApplyDamage(_c.StarvingDamagePerSecond * dt);

    if (sprinting && Stamina > 0)
    {
        Stamina = std::max(0.0f, Stamina - _c.SprintDrainPerSecond * dt);
        // Each sprinting tick restarts the wait, so stamina refills only after StaminaRegenDelay
        // seconds without a sprint, and not while starving.
        _staminaIdle = 0;
        return;
    }
    _staminaIdle += dt;
    if (Hunger > 0 && _staminaIdle >= _c.StaminaRegenDelay)
        Stamina = std::min(_c.MaxStamina, Stamina + _c.StaminaRegenPerSecond * dt);
}

void SurvivorVitals::TickWarmth(float dt, float rate)
{
    if (dt <= 0 || State != LifeState::Alive)
        return;
    // The clamp stops at exactly 0, which is what Frozen tests, so damage starts in the same tick
    // that warmth runs out.
    Warmth = Invulnerable ? Cold::Max : std::clamp(Warmth + rate * dt, 0.0f, Cold::Max);
    if (Frozen())
        ApplyDamage(Cold::FreezeDamage * dt);
}

void SurvivorVitals::ApplyDamage(float amount)
{
    // Written as !(amount > 0) so that NaN is turned away too. Damage to a downed survivor is
    // ignored; otherwise a second blow would refill the bleed-out time below.
    if (Invulnerable || !(amount > 0) || State != LifeState::Alive)
        return;
    Health = std::max(0.0f, Health - amount);
    if (Health > 0)
        return;
    State = LifeState::Downed;
    ReviveProgress = 0;
    BleedOutRemaining = _c.DownedBleedOutSeconds;
}

void SurvivorVitals::Heal(float amount)
{
    if (amount > 0 && State == LifeState::Alive)
        Health = std::min(_c.MaxHealth, Health + amount);
}

void SurvivorVitals::Eat(float amount)
{
    if (amount > 0 && State == LifeState::Alive)
        Hunger = std::min(_c.MaxHunger, Hunger + amount);
}

void SurvivorVitals::Stun(float seconds)
{
    if (!Invulnerable)
        StunRemaining = std::max(StunRemaining, seconds);
}

void SurvivorVitals::StandUp(float health)
{
    State = LifeState::Alive;
    Health = std::min(_c.MaxHealth, health);
    BleedOutRemaining = ReviveProgress = 0;
}

bool SurvivorVitals::AddRevive(float seconds, float speed, float health)
{
    if (seconds <= 0 || State != LifeState::Downed)
        return false;
    // A speed below 0.1 counts as 0.1, so work never stalls or runs backwards. At speed 2, three
    // seconds add six.
    ReviveProgress += std::max(0.1f, speed) * seconds;
    if (ReviveProgress < _c.ReviveSeconds)
        return false;
    StandUp(health > 0 ? health : _c.ReviveHealth);
    return true;
}

void SurvivorVitals::RespawnAtDawn()
{
    if (State == LifeState::Alive)
        return;
    StandUp(_c.DawnRespawnHealth);
    Stamina = _c.MaxStamina;
    // Raises hunger to half but never lowers it: with a maximum of 100, 20 becomes 50 and 80
    // stays.
    Hunger = std::max(Hunger, _c.MaxHunger * 0.5f);
    Warmth = Cold::Max;
}

void SurvivorVitals::SetInvulnerable(bool on)
{
    Invulnerable = on;
    // Survivors who are out get the flag but stay out until RespawnAtDawn; downed ones stand up at
    // once. Switching it off leaves the other values alone.
    if (!on || State == LifeState::Out)
        return;
    StandUp(_c.MaxHealth);
    Hunger = std::max(Hunger, _c.MaxHunger);
    StunRemaining = 0;
    Warmth = Cold::Max;
}

void SurvivorVitals::Restore(float health, float stamina, float hunger, LifeState state, float bleedOut)
{
    // Clamped so that values from outside fit this config's limits. Warmth, stun and
    // invulnerability keep what they had.
    Health = std::clamp(health, 0.0f, _c.MaxHealth);
    Stamina = std::clamp(stamina, 0.0f, _c.MaxStamina);
    Hunger = std::clamp(hunger, 0.0f, _c.MaxHunger);
    State = state;
    BleedOutRemaining = std::max(0.0f, bleedOut);
    ReviveProgress = 0;
}

}
