/*
 * Enrols a zombie with the session when it spawns and takes it off again when it despawns.
 */
#include "games/survival/session/ZombieAgent.h"

#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/server/ZombieMind.h"

namespace Zuvo::Games::Survival
{

// Both are defined here, where ZombieMind is a whole type; the header only declares it.
ZombieAgent::ZombieAgent() = default;
ZombieAgent::~ZombieAgent() = default;

void ZombieAgent::Spawned()
{
    _session = SurvivalRunner::In(InWorld());
    _session->Enrol(*this);
}

void ZombieAgent::Despawned()
{
    if (_session)
        _session->Forget(*this);
}

}
