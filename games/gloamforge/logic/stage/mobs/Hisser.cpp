// The hisser creeps up, lights its fuse beside its prey, and bursts unless the prey gets away.

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

// FuseFor is the whole memory of the fuse: zero is unlit, above that it holds the seconds burnt.
// False comes back after the burst alone; the other paths return true.
bool CraftStage::ThinkHisser(Mob& h, float dt)
{
    constexpr float HisserEye = 1.4f;
    constexpr float HisserFuseReach = 2.2f, HisserFuseRise = 1.5f;  ///< how near it lights the fuse
    constexpr float HisserFuseSeconds = 1.5f;
    constexpr float HisserEscape = 4.5f;  ///< Farther, the fuse winds back.
    Settle(h, dt);
    if (StandsStunned(h, dt))
        return true;
    const bool burns = h.Is(MobState::Burn);
    const CraftPlayer* prey = Seek(h, InFog(HuntSight), HisserEye);
    if (h.FuseFor > 0.0f)
    {
        // The limit that keeps it burning is wider than the 2.2 m that light it, so a prey
        // stepping back to 3 m doesn't stop it. Being on fire does.
        if (!burns && prey && glm::distance(prey->Position, h.Position) <= HisserEscape)
        {
            h.DropPath();
            Face(h, prey->Position);
            h.Show(MobState::Fuse);
            h.FuseFor += dt;
            if (h.FuseFor < HisserFuseSeconds)
                return true;
            Burst(h);
            return false;
        }
        // It unwinds as fast as it burnt. After 1 s of fuse and 0.4 s of escape, a prey back in
        // range has 0.9 s left.
        h.FuseFor = std::max(0.0f, h.FuseFor - dt);
    }
    const bool hissing = h.FuseFor > 0.0f;
    if (!prey)
    {
        h.Show(hissing ? MobState::Fuse : MobState::Wander);
        WanderAbout(h, dt, _strollPath, StrollSpeed, _rng);
        return true;
    }
    if (!burns && !hissing && Flat::DistanceXZ(h.Position, prey->Position) <= HisserFuseReach &&
        std::abs(h.Position.y - prey->Position.y) <= HisserFuseRise &&
        World().LineOfSight(h.Position + Up * HisserEye, prey->Eye()))
    {
        h.DropPath();
        // Barely above zero, so that the next tick finds the fuse lit.
        h.FuseFor = 0.0001f;
        Face(h, prey->Position);
        h.Show(MobState::Fuse);
        EmitMob(CraftEventKind::Fuse, h, prey);
        return true;
    }
    // Still hissing, it goes on chasing while the fuse winds back.
    h.Show(hissing ? MobState::Fuse : MobState::Chase);
    ChaseAfter(h, prey->Position, dt, _huntPath);
    return true;
}

void CraftStage::Burst(Mob& h)
{
    constexpr float HisserBlastRadius = 3.0f;
    h.State = MobState::Crumble;  // its own blast doesn't hurt it
    h.CrumbleFor = 0.0f;
    BlastFrom(h.Position + Up * 0.8f, {HisserBlastRadius, h.Damage}, nullptr, h.Id);
}

}
