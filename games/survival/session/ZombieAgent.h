#pragma once

#include "engine/net/NetVar.h"
#include "games/survival/logic/creatures/ZombieBrain.h"
#include "games/survival/session/Creature.h"
#include "games/survival/session/Notice.h"

namespace Zuvo::Games::Survival
{

class SurvivalRunner;

/// A zombie. On the server a mind in a body that walks; on clients a place and a state for whoever draws it.
class ZombieAgent final : public NetComponent
{
public:
    static constexpr float RetreatSeconds = 25;    ///< On the way home. Then it is gone wherever it is.

    NetVar<ZombieState> State{*this, "State", ZombieState::Idle};
    NetVar<float> Health01{*this, "Health01", 1.0f};
    /// It strikes. One that is lost doesn't matter.
    Notice<> AttackFxRpc{*this, "AttackFxRpc", {.How = Delivery::Fast}};

    Vec3 Place() const { return Owner().Position(); }

    // On the server
    void ServerInit(SurvivalRunner& session, const ZombieBrain& brain);
    const ZombieBrain& Brain() const { return *_brain; }
    /// False when it is gone for good.
    bool ServerThink(float dt);
    void ServerHit(float damage, float stun);

    void Spawned() override;
    void Despawned() override;

private:
    ZombiePerception Perceive() const;
    int BarricadeAhead() const;
    void Obey(const ZombieCommand& command);
    void Hurt(int survivorId);

    Ref<SurvivalRunner> _session;
    std::optional<ZombieBrain> _brain;
    std::optional<Creature> _body;
    float _retreating = 0;    ///< Seconds.
};

}
