/*
 * Runs a hunter that walks up to players, strikes them and leaves them losing health for a while.
 * Think settles it, lets a stun use up the turn, then seeks prey and either strolls or attacks. A
 * blow that falls only writes an end time on the player; TickWither reads that time and takes the
 * health step by step, apart from the mob's own turn.
 */
#include "games/gloamforge/logic/stage/mobs/BlackBoneRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr float WitherSeconds = 5.0f, WitherDrain = 1.5f;    ///< health a second

}

void BlackBoneRules::Think(Mob& m, float dt)
{
    constexpr float BlackBoneSight = 16.0f, BlackBoneEye = 2.1f;
    constexpr Blow BlackBoneBlow{.Reach = 1.6f, .Rise = 1.5f, .Seconds = 1.2f};
    Stage.Walking.Settle(m, dt);
    if (Stage.Creatures.StandsStunned(m, dt))
        return;
    CraftPlayer* prey = Stage.Creatures.Seek(m, Stage.Creatures.InFog(BlackBoneSight), BlackBoneEye);
    if (!prey)
    {
        m.AttackIn = std::max(m.AttackIn, 0.5f);
        m.Show(MobState::Wander);
        return Stage.Walking.WanderAbout(m, dt, _stroll, StrollSpeed, Stage.Rng);
    }
    if (Stage.Creatures.WalkUpAndStrike(m, *prey, BlackBoneBlow, _hunt, dt))
        Wither(*prey, m.Id);
}

void BlackBoneRules::Wither(CraftPlayer& p, int mob)
{
    if (!p.Alive() || p.Invulnerable)
        return;
    // Blows don't add up: one at second 10 and one at 12 end the withering at 17.
    p.WitherUntil = std::max(p.WitherUntil, Stage.Time + WitherSeconds);
    ++p.Withered;
    Stage.EmitPlayer(CraftEventKind::Withered, p, 0, mob);
}

void BlackBoneRules::TickWither(CraftPlayer& p, float dt)
{
    if (!p.Alive() || p.Invulnerable)
        return;
    // Only as much of the step as it lasted.
    const float withered = std::min(dt, std::min(Stage.Time, p.WitherUntil) - (Stage.Time - dt));
    // The result can be zero or negative once the end has passed, which the next check sorts out.
    const float lost = WitherDrain * withered;
    if (withered <= 0.0f)
        return;
    if (p.Health > lost)
        p.Health -= lost;
    else
        Stage.Harm.HurtPastArmor(p, p.Health + 1.0f);
}

}
