/*
 * Moves a zombie on by one tick: it stands while stunned, goes for the prey that Seek finds, or
 * else strolls about.
 */
#include "games/gloamforge/logic/stage/mobs/ZombieRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

void ZombieRules::Think(Mob& z, float dt)
{
    constexpr Blow ZombieBlow{.Reach = 1.35f, .Rise = 1.2f, .Seconds = 1.3f};
    Stage.Walking.Settle(z, dt);
    // Settling comes first, so a stunned zombie still gets it.
    if (Stage.Creatures.StandsStunned(z, dt))
        return;
    if (CraftPlayer* prey = Stage.Creatures.Seek(z, Stage.Creatures.InFog(HuntSight), 1.6f))
    {
        Stage.Creatures.WalkUpAndStrike(z, *prey, ZombieBlow, Stage.Walking.HuntPath, dt);
        return;
    }
    z.Show(MobState::Wander);
    Stage.Walking.WanderAbout(z, dt, Stage.Walking.StrollPath, StrollSpeed, Stage.Rng);
}

}
