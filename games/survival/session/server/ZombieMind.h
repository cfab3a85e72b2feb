#pragma once

#include "games/survival/logic/creatures/ZombieBrain.h"
#include "games/survival/session/server/Creature.h"

namespace Zuvo::Games::Survival
{

class SurvivalRoom;
class ZombieAgent;

/// What moves a zombie: it sees and hears for the brain, and does what that wants.
class ZombieMind
{
public:
    static constexpr float RetreatSeconds = 25;    ///< On the way home. Then it is gone wherever it is.

    /// The zombie has to be spawned.
    ZombieMind(SurvivalRoom& room, ZombieAgent& zombie, const ZombieBrain& brain);

    bool IsDead() const { return _brain.IsDead(); }
    /// False when it is gone for good.
    bool Think(float dt);
    void Hit(float damage, float stun);

private:
    ZombiePerception Perceive() const;
    int BarricadeAhead() const;
    void Obey(const ZombieCommand& command);
    void Hurt(int survivorId);

    SurvivalRoom& _room;
    ZombieAgent& _zombie;
    ZombieBrain _brain;
    Creature _body;
    float _retreating = 0;    ///< Seconds.
};

}
