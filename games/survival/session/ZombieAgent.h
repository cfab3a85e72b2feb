#pragma once

#include "engine/net/NetVar.h"
#include "games/survival/logic/creatures/CreatureStates.h"
#include "games/survival/session/Notice.h"

namespace Zuvo::Games::Survival
{

using namespace Logic;

class SurvivalRunner;
class ZombieMind;

/// A zombie: a place and a state for whoever draws it. On the server a mind moves it.
class ZombieAgent final : public NetComponent
{
public:
    NetVar<ZombieState> State{*this, "State", ZombieState::Idle};
    NetVar<float> Health01{*this, "Health01", 1.0f};
    /// It strikes. One that is lost doesn't matter.
    Notice<> AttackFxRpc{*this, "AttackFxRpc", {.How = Delivery::Fast}};

    Vec3 Place() const { return Owner().Position(); }

    /// None on clients.
    std::unique_ptr<ZombieMind> Mind;

    ZombieAgent();
    ~ZombieAgent() override;

    void Spawned() override;
    void Despawned() override;

private:
    Ref<SurvivalRunner> _session;
};

}
