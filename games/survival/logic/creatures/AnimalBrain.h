#pragma once

#include <optional>

#include "games/survival/logic/creatures/AnimalSpec.h"
#include "games/survival/logic/creatures/CreatureHealth.h"
#include "games/survival/logic/creatures/CreatureStates.h"
#include "games/survival/logic/creatures/Steering.h"

namespace Zuvo::Games::Survival::Logic
{

/// What an animal knows when it thinks.
struct AnimalSenses
{
    Vec3 Position = Zero;
    bool Dark = false;
    bool HasTarget = false;    ///< the nearest survivor that it sees
    int TargetId = 0;
    Vec3 TargetPosition = Zero;
    bool FireLit = false;
    Vec3 FireCenter = Zero;
    float FireLight = 0;    ///< metres
};

struct AnimalCommand
{
    AnimalMove Move = AnimalMove::Stop;
    Vec3 Destination = Zero;
    float Speed = 0;
    int AttackId = 0;    ///< survivor to bite now, or 0

    static AnimalCommand Stop() { return {}; }
};

/// One animal of the forest. Bunnies graze and flee, all others hunt; none goes into the fire's light. The server thinks it
/// about five times a second and moves it.
class AnimalBrain : public CreatureHealth<AnimalState>
{
public:
    AnimalBrain(AnimalKind kind, const Vec3& home, const SimRandom& rng)
        : CreatureHealth(AnimalState::Idle, AnimalSpec::Of(kind).Health), Spec(AnimalSpec::Of(kind)), Home(home), _rng(rng)
    {
    }

    const AnimalSpec& Spec;
    const Vec3 Home;
    int LastHitBy = 0;

    void TakeDamage(float amount, float stunSeconds, int byId, const Vec3& byPosition);
    AnimalCommand Think(const AnimalSenses& s, float dt);

private:
    AnimalCommand Graze(const AnimalSenses& s);
    AnimalCommand Hunt(const AnimalSenses& s);
    AnimalCommand Roam(const AnimalSenses& s);
    AnimalCommand FleeFrom(const AnimalSenses& s, const Vec3& danger) const;
    AnimalCommand WalkHome(const Vec3& home);

    SimRandom _rng;
    float _cooldown = 0;    ///< seconds until it can bite again
    Grudge _grudge;
    std::optional<Vec3> _wanderTarget;
};

}
