/*
 * Decides what a hisser does in a tick: settle, sit out a stun, tend a lit fuse, then wander,
 * light up or chase. Think keeps the seconds burnt in Hisser.FuseFor, where zero means unlit, and
 * calls Burst when they reach 1.5. It returns false after a burst and true otherwise.
 */
#include "games/gloamforge/logic/stage/mobs/HisserRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

bool HisserRules::Think(Mob& h, float dt)
{
    constexpr float HisserEye = 1.4f;
    constexpr float HisserFuseReach = 2.2f, HisserFuseRise = 1.5f;    ///< how near it lights the fuse
    constexpr float HisserFuseSeconds = 1.5f;
    constexpr float HisserEscape = 4.5f;    ///< Farther, the fuse winds back.
    Stage.Walking.Settle(h, dt);
    if (Stage.Creatures.StandsStunned(h, dt))
        return true;
    const bool burns = h.Is(MobState::Burn);
    const CraftPlayer* prey = Stage.Creatures.Seek(h, Stage.Creatures.InFog(HuntSight), HisserEye);
    if (h.Hisser.FuseFor > 0.0f)
    {
        // With the prey lost or beyond 4.5 m, or the hisser on fire, the fuse isn't fed and falls
        // to the unwinding below.
        if (!burns && prey && glm::distance(prey->Position, h.Position) <= HisserEscape)
        {
            h.DropPath();
            Stage.Walking.Face(h, prey->Position);
            h.Show(MobState::Fuse);
            h.Hisser.FuseFor += dt;
            if (h.Hisser.FuseFor < HisserFuseSeconds)
                return true;
            Burst(h);
            return false;
        }
        h.Hisser.FuseFor = std::max(0.0f, h.Hisser.FuseFor - dt);
    }
    const bool hissing = h.Hisser.FuseFor > 0.0f;
    if (!prey)
    {
        h.Show(hissing ? MobState::Fuse : MobState::Wander);
        Stage.Walking.WanderAbout(h, dt, Stage.Walking.StrollPath, StrollSpeed, Stage.Rng);
        return true;
    }
    // Height counts apart from the flat distance: a prey 1 m away but 2 m up lights nothing.
    if (!burns && !hissing && Flat::DistanceXZ(h.Position, prey->Position) <= HisserFuseReach &&
        std::abs(h.Position.y - prey->Position.y) <= HisserFuseRise &&
        World().LineOfSight(h.Position + Up * HisserEye, prey->Eye()))
    {
        h.DropPath();
        // Zero would read as unlit, so lighting leaves a trace for the next tick to build on.
        h.Hisser.FuseFor = 0.0001f;
        Stage.Walking.Face(h, prey->Position);
        h.Show(MobState::Fuse);
        Stage.EmitMob(CraftEventKind::Fuse, h, prey);
        return true;
    }
    h.Show(hissing ? MobState::Fuse : MobState::Chase);
    Stage.Walking.ChaseAfter(h, prey->Position, dt, Stage.Walking.HuntPath);
    return true;
}

void HisserRules::Burst(Mob& h)
{
    constexpr float HisserBlastRadius = 3.0f;
    h.State = MobState::Crumble;    // its own blast doesn't hurt it
    h.StateEndsIn = 0.0f;
    Stage.Blasts.Burst(h.Position + Up * 0.8f, {HisserBlastRadius, h.Damage}, nullptr, h.Id);
}

}
