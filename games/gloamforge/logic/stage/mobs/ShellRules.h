#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The shell sits in a tower of the far isles, shut and safe. When it opens it sends an orb that follows a player, hurts them
/// and lifts them off the ground. A strike breaks the orb.
class ShellRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Made(Mob& m);
    void Come();
    void Think(Mob& m, float dt);
    void SteerOrb(Projectile& a, float seconds);
    void TellOrbSteer(Projectile& a, float dt);
    bool BreakOrb(CraftPlayer& p);
    void FloatByOrb(CraftPlayer& p, int shell);

private:
    const Tower* TowerOf(const Cell& c) const;
    CraftPlayer* Quarry(const Mob& m);
    bool AimsAt(const Mob& m, const CraftPlayer& p) const;
    void StartAim(Mob& m, CraftPlayer& q);
    void SendOrb(const Mob& m, CraftPlayer& q);
    static float FloatOnHit(float left);

    SimRandom _rng = Stream(0xA2BFE8A14CF10364u);
    bool _made = false;
};

}
