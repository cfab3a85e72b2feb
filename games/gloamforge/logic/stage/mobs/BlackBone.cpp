// The black bone of the ember realm: tall, quick, and whoever it strikes withers.

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

// A blow withers for at most 7.5 health: five seconds at 1.5 each.
constexpr float WitherSeconds = 5.0f, WitherDrain = 1.5f;  ///< health a second

}

void CraftStage::ThinkBlackBone(Mob& m, float dt)
{
    constexpr float BlackBoneSight = 16.0f, BlackBoneEye = 2.1f;
    constexpr Blow BlackBoneBlow{.Reach = 1.6f, .Rise = 1.5f, .Seconds = 1.2f};
    Settle(m, dt);
    if (StandsStunned(m, dt))
        return;
    CraftPlayer* prey = Seek(m, InFog(BlackBoneSight), BlackBoneEye);
    if (!prey)
    {
        // With nobody to hunt, the next blow is kept at least half a second away, so prey that
        // turns up within reach isn't struck at once.
        m.AttackIn = std::max(m.AttackIn, 0.5f);
        m.Show(MobState::Wander);
        return WanderAbout(m, dt, _boneStroll, StrollSpeed, _rng);
    }
    if (WalkUpAndStrike(m, *prey, BlackBoneBlow, _boneHunt, dt))
        Wither(*prey, m.Id);
}

void CraftStage::Wither(CraftPlayer& p, int mob)
{
    if (!p.Alive() || p.Invulnerable)
        return;
    // A new blow restarts the five seconds instead of adding to what is left of them.
    p.WitherUntil = std::max(p.WitherUntil, Time + WitherSeconds);
    ++p.Withered;
    EmitPlayer(CraftEventKind::Withered, p, 0, mob);
}

void CraftStage::TickWither(CraftPlayer& p, float dt)
{
    if (!p.Alive() || p.Invulnerable)
        return;
    // Only as much of the step as it lasted.
    const float withered = std::min(dt, std::min(Time, p.WitherUntil) - (Time - dt));
    // The step runs from Time - dt to Time. With Time 10, dt 0.1 and an end at 9.95, 0.05 seconds
    // count and 0.075 health is lost.
    const float lost = WitherDrain * withered;
    if (withered <= 0.0f)
        return;
    // The last of the health isn't subtracted here but goes through HurtPastArmor, with one point
    // more than is left.
    if (p.Health > lost)
        p.Health -= lost;
    else
        HurtPastArmor(p, p.Health + 1.0f);
}

}
