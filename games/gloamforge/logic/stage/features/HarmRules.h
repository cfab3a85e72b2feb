#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// Damage: whom it hurts and how much, how creatures fall, and what a blow does to its victim.
class HarmRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    static constexpr float RespawnSeconds = 5.0f;

    void Hurt(CraftPlayer& p, float amount, int mob);
    void HurtPastArmor(CraftPlayer& p, float amount);
    static float HurtScale(const Mob& m);
    void Fell(Mob& m, CraftPlayer* by);
    void GiveDrops(CraftPlayer& p, MobKind kind);
    void Knockback(Mob& m, const Vec3& from, float metres);
    bool BlowLands(const Mob& m, const CraftPlayer& p) const;
    bool InReachOf(const Mob& m, const CraftPlayer& p, const Blow& blow) const;
    void Strike(const Mob& m, CraftPlayer& p);
    void TickCrumbling(float dt);
    void StartBurning(Mob& m);

private:
    SimRandom _eyeRng = Stream(0x9F555FA3C84C64C2u);
};

}
