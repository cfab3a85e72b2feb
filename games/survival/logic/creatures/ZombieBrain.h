#pragma once

#include <optional>

#include "games/survival/logic/creatures/CreatureHealth.h"
#include "games/survival/logic/creatures/CreatureStates.h"
#include "games/survival/logic/creatures/Steering.h"
#include "games/survival/logic/creatures/ZombieStrength.h"
#include "games/survival/logic/mission/SurvivalConfig.h"

namespace Zuvo::Games::Survival::Logic
{

using ZombieMove = AnimalMove;

/// What a zombie knows when it thinks.
struct ZombiePerception
{
    Vec3 Position = Zero;
    bool HasTarget = false;    ///< the nearest survivor that it sees
    int TargetId = 0;
    Vec3 TargetPosition = Zero;
    bool HeardNoise = false;
    Vec3 NoisePosition = Zero;
    bool CampLightOn = false;
    Vec3 CampCenter = Zero;
    float CampLightRadius = 0;
    int BlockingBarricadeId = 0;    ///< in its way, or 0
    bool IsDawnOrDay = false;
};

struct ZombieCommand
{
    ZombieMove Move = ZombieMove::Stop;
    Vec3 Destination = Zero;
    float Speed = 0;
    int AttackPlayerId = 0;       ///< survivor to hit now, or 0
    int AttackBarricadeId = 0;    ///< or 0

    static ZombieCommand Stop() { return {}; }
};

/// One zombie. It hunts whoever it sees, looks into noises, beats on barricades, and waits at the edge of the camp's light for
/// whoever hides there. At dawn it goes where it came from.
class ZombieBrain : public CreatureHealth<ZombieState>
{
public:
    /// Wanders around its home. `lair`: where it goes at dawn, if that is elsewhere. `nightOnly`: doesn't stay for the day.
    ZombieBrain(const SurvivalConfig& config, const SimRandom& rng, const Vec3& home, float wanderRadius,
                const ZombieStrength& strength = {}, std::optional<Vec3> lair = {}, bool nightOnly = false);

    const Vec3 Home;
    const Vec3 Lair;
    const float WanderRadius;
    const bool NightOnly;
    const ZombieStrength Strength;

    int TargetId = 0;    ///< the survivor it saw last

    float MaxHealth() const { return _config.ZombieHealth * Strength.Health; }
    /// Factor on the damage it deals to survivors and barricades.
    float DamageScale() const { return Strength.Damage; }
    bool ArrivedHome(const Vec3& position) const { return DistanceXZ(position, Lair) < 2.5f; }

    void TakeDamage(float amount, float stunSeconds) { Survives(amount, stunSeconds); }
    ZombieCommand Think(const ZombiePerception& perception, float dt);

    /// Whether the camp's light reaches a point, or would if it reached `margin` farther.
    static bool InLight(const ZombiePerception& p, const Vec3& point, float margin)
    {
        return p.CampLightOn && DistanceXZ(point, p.CampCenter) < p.CampLightRadius + margin;
    }

private:
    bool Ignores(const ZombiePerception& p) const;
    ZombieCommand Hunt(const ZombiePerception& p);
    ZombieCommand WaitAtEdge(const ZombiePerception& p);
    ZombieCommand Search(const ZombiePerception& p);
    ZombieCommand Rest(const ZombiePerception& p);
    ZombieCommand Walk(const ZombiePerception& p, const Vec3& to, float speed) const;

    const SurvivalConfig& _config;
    SimRandom _rng;
    float _sinceSeen = 0;    ///< seconds
    float _cooldown = 0;     ///< seconds until it can hit again
    Vec3 _lastKnown = Zero;    ///< where its target was
    std::optional<Vec3> _wanderTarget;
    int _ignoredId = 0;    ///< survivor whom it gave up on
    float _ignore = 0;     ///< seconds left of that
};

}
