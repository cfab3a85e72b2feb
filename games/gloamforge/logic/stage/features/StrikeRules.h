#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// What players strike and shoot, and how creatures take it.
class StrikeRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    ActionResult Attack(std::string_view id);
    void Swing(CraftPlayer& p);
    void ArrowHits(const Projectile& a, Mob& m);
    Projectile* InFrontOf(const CraftPlayer& p, ProjectileKind kind);

private:
    void StrikeCreature(CraftPlayer& p, Mob& m, float damage);
    Mob* BowTarget(const CraftPlayer& p);
    ActionResult Shoot(CraftPlayer& p);
};

}
