/*
 * Lets a struck animal charge whoever hit it, and calms it down again. Struck sets the quarry and
 * the rush timer; Think then runs that timer down, chasing out of reach and goring within it.
 * CalmDown clears both and hands the mob back to wandering.
 */
#include "games/gloamforge/logic/stage/mobs/BoarRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr float BoarRushSeconds = 8.0f, BoarRushSpeed = 4.6f, BoarFirstGore = 0.4f;

}

void BoarRules::Struck(CraftPlayer& p, Mob& m)
{
    // This must be read before the timer and target are overwritten. A repeated hit by the same
    // player renews the rush but neither resets the gore timer nor sends the event again.
    const bool again = m.Boar.RushFor > 0.0f && m.Target == &p;
    m.Boar.RushFor = BoarRushSeconds;
    m.Target = &p;
    m.State = MobState::Rush;
    m.Speed = BoarRushSpeed;
    m.Animal.PanicFor = m.RepathIn = 0.0f;
    m.Halt();
    if (again)
        return;
    m.AttackIn = BoarFirstGore;
    Stage.Walking.Face(m, p.Position);
    Stage.EmitMob(CraftEventKind::BoarRush, m, &p);
}

void BoarRules::Think(Mob& m, float dt)
{
    constexpr float BoarGiveUp = 24.0f, BoarRecoil = 1.0f;    ///< metres
    constexpr Blow BoarGore{.Reach = 1.4f, .Rise = 1.2f, .Seconds = 1.2f};
    m.Animal.PanicFor = 0.0f;
    m.Boar.RushFor -= dt;
    CraftPlayer* target = m.Target;
    // A rush ends when its time is up, or when the target is missing, dead or over 24 metres away.
    if (m.Boar.RushFor <= TimerSlack || !target || !target->Alive() || glm::distance(target->Position, m.Position) > BoarGiveUp)
        return CalmDown(m);
    m.State = MobState::Rush;
    m.Speed = BoarRushSpeed;
    // The timer also runs during the chase, so a boar that arrives late can gore at once.
    if (m.AttackIn > 0.0f)
        m.AttackIn -= dt;
    if (!Stage.Harm.InReachOf(m, *target, BoarGore))
    {
        Stage.Walking.ChaseAfter(m, target->Position, dt, _rush);
        return;
    }
    m.DropPath();
    Stage.Walking.Face(m, target->Position);
    if (m.AttackIn > TimerSlack)
        return;
    m.AttackIn = BoarGore.Seconds;
    Stage.Harm.Strike(m, *target);
    Stage.Harm.Knockback(m, target->Position, BoarRecoil);
}

void BoarRules::CalmDown(Mob& m)
{
    constexpr float BoarCalmPause = 2.0f;
    m.Boar.RushFor = 0.0f;
    m.Target = nullptr;
    m.Halt();
    m.Speed = MobKinds::AnimalWalk;
    m.State = MobState::Wander;
    m.RepathIn = BoarCalmPause;
}

}
