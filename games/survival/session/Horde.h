#pragma once

#include <vector>

#include "games/survival/logic/creatures/SpawnDirector.h"
#include "games/survival/session/ZombieAgent.h"

namespace Zuvo::Games::Survival
{

/// Where the session's zombies come from, and the traps that wait for them. On the server.
class Horde
{
public:
    static constexpr float FarEnough = 28;      ///< Metres: nobody sees one rise.
    static constexpr float GroanPause = 12;     ///< Seconds between two groans that tell of new ones.

    explicit Horde(SurvivalRunner& session);

    void Tick(float dt);
    /// Those that found no ground.
    int Misses() const { return _misses; }

    /// One more, near that place; false when there is no ground.
    bool Add(const Vec3& place);

private:
    void SpringTraps();
    void Spawn();

    SurvivalRunner& _session;
    SpawnDirector _director;
    float _untilGroan = 0;
    int _misses = 0;
};

}
