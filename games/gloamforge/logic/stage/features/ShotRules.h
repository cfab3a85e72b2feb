/*
 * Declares the rules for projectiles: others launch them through Add or AddFire, and Tick carries
 * them on until they hit something or run out.
 */
#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// Everything that flies: arrows, fireballs, bolts, orbs and thrown eyes.
class ShotRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    // The reference is for setting further fields right away; don't keep it, as the list changes
    // when shots are added or erased.
    Projectile& Add(ProjectileKind kind, const Vec3& from, const Vec3& velocity, float damage, CraftPlayer* owner,
                    int shooter = 0);
    Projectile& AddFire(ProjectileKind kind, const Vec3& from, const Vec3& velocity, const Mob& shooter);
    void Tick(float dt);

private:
    bool FlyOn(Projectile& a, float dt);
    bool IntoLava(const Vec3& from, Vec3& to) const;
    bool Meets(Projectile& a, const Vec3& to);
    void ArrowMeets(Projectile& a, const Vec3& at, CraftPlayer* player, Mob* creature);
    void FireMeets(Projectile& a, const Vec3& at, CraftPlayer* player, Mob* creature);
    bool EyeMeets(Projectile& a, const VoxelHit& hit);
    void Gone(Projectile& a, const Vec3& at);

    int _nextArrow = 1;
};

}
