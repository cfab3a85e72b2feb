#pragma once

#include <algorithm>

namespace Zuvo::Games::Survival::Logic
{

/// The health and the state of a creature of the forest. `States` has at least `Stunned` and `Dead`.
template <typename States>
class CreatureHealth
{
public:
    States State;
    float Health;

    bool IsDead() const { return State == States::Dead; }

protected:
    CreatureHealth(States state, float health) : State(state), Health(health) {}

    void Enter(States state)
    {
        State = state;
        _stateTime = 0;
    }
    /// Enters the state unless it is in it already.
    void Become(States state)
    {
        if (State != state)
            Enter(state);
    }

    /// Takes a blow, which may kill or stun. Whether it was hurt and lives.
    bool Survives(float amount, float stunSeconds)
    {
        if (!(amount > 0) || IsDead())
            return false;
        Health = std::max(0.0f, Health - amount);
        if (Health <= 0)
            Enter(States::Dead);
        else if (stunSeconds > 0)
        {
            _stun = std::max(_stun, stunSeconds);
            Enter(States::Stunned);
        }
        return !IsDead();
    }

    float _stateTime = 0;    ///< seconds in this state
    float _stun = 0;         ///< seconds that it can't move yet
};

}
