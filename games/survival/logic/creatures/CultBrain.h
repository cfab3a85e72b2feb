#pragma once

#include <optional>

#include "games/survival/logic/creatures/CreatureHealth.h"
#include "games/survival/logic/creatures/CreatureStates.h"
#include "games/survival/logic/creatures/CultSpec.h"
#include "games/survival/logic/creatures/Steering.h"

namespace Zuvo::Games::Survival::Logic
{

/// What a cultist knows when it thinks.
struct CultSenses
{
    Vec3 Position = Zero;
    bool HasTarget = false;
    int TargetId = 0;
    Vec3 TargetPosition = Zero;
    int BarricadeId = 0;    ///< in a raider's way, or 0
    Vec3 BarricadePosition = Zero;
    bool Retreat = false;    ///< Day breaks: raiders go.
};

struct CultCommand
{
    AnimalMove Move = AnimalMove::Stop;
    Vec3 Destination = Zero;
    float Speed = 0;
    int AttackId = 0;           ///< survivor to hit now, or 0
    int AttackBarricade = 0;    ///< or 0
    bool Cast = false;
    Vec3 CastAt = Zero;
    int CastTarget = 0;
    bool Vanish = false;

    static CultCommand Stop() { return {}; }
};

/// One Rarezirure cultist: a guard of the shrine, or a raider who marches on the camp and breaks barricades.
class CultBrain : public CreatureHealth<CultState>
{
public:
    static constexpr float RetreatSeconds = 25;    ///< Then a raider is gone wherever it is: barricades may shut it in.

    /// Home is a guard's post, or where a raider came from and goes back to. Takes one draw of the generator, which cultists
    /// may share.
    CultBrain(CultKind kind, const Vec3& home, bool raider, SimRandom& rng);

    const CultSpec& Spec;
    const Vec3 Home;
    const bool Raider;
    int LastHitBy = 0;

    void TakeDamage(float amount, float stunSeconds, int byId, const Vec3& byPosition);
    CultCommand Think(const CultSenses& s, float dt);

private:
    struct Prey
    {
        int Id;
        Vec3 Position;
        bool Seen;
    };

    CultCommand GoHome(const CultSenses& s);
    CultCommand Fight(const CultSenses& s, const Prey& prey);
    CultCommand CastAt(const CultSenses& s, const Prey& prey, float distance);
    CultCommand March(const CultSenses& s);
    CultCommand Guard(const CultSenses& s);

    SimRandom& _rng;
    float _cooldown = 0;    ///< seconds until it can hit again
    float _castCooldown;
    Grudge _grudge;
    std::optional<Vec3> _wanderTarget;
};

}
