#pragma once

#include "base/Math.h"
#include "games/survival/logic/creatures/SpawnDirector.h"

namespace Zuvo::Games::Survival
{

using namespace Logic;

class SurvivalRoom;
class ZombieAgent;

/// The session's zombies: where they come from, what waits for them, and their turn to think.
class Horde
{
public:
    static constexpr float FarEnough = 28;      ///< Metres: nobody sees one rise.
    static constexpr float GroanPause = 12;     ///< Seconds between two groans that tell of new ones.

    explicit Horde(SurvivalRoom& room);

    /// Springs traps, and lets a new one rise.
    void Tick(float dt);
    /// Takes away those that are gone for good.
    void Think(float dt);

    /// One more, near that place; false when there is no ground.
    bool Add(const Vec3& place);
    ZombieAgent* InReach(const Vec3& from, const Vec3& forward, float range, float& distance) const;
    /// Those that found no ground.
    int Misses() const { return _misses; }

private:
    void SpringTraps();
    void Spawn();

    SurvivalRoom& _room;
    SpawnDirector _director;
    float _untilGroan = 0;
    int _misses = 0;
};

}
