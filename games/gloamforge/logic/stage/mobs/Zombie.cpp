// The zombie walks up to whom it sees and strikes. It keeps out of torchlight.

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

void CraftStage::ThinkZombie(Mob& z, float dt)
{
    constexpr Blow ZombieBlow{.Reach = 1.35f, .Rise = 1.2f, .Seconds = 1.3f};
    Settle(z, dt);
    if (StandsStunned(z, dt))
        return;
    if (CraftPlayer* prey = Seek(z, InFog(HuntSight), 1.6f))
    {
        WalkUpAndStrike(z, *prey, ZombieBlow, _huntPath, dt);
        return;
    }
    z.Show(MobState::Wander);
    WanderAbout(z, dt, _strollPath, StrollSpeed, _rng);
}

}
