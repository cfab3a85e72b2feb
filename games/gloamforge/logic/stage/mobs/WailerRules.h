#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The wailer floats out of reach, wails, takes aim and spits a fireball, which a player can strike back at it. At dawn it
/// leaves upwards.
class WailerRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Made(Mob& m);
    void Come(float dt);
    bool Think(Mob& m, float dt);
    bool ReturnFireball(CraftPlayer& p);
    float GroundUnder(const Vec3& from) const;

private:
    std::optional<Vec3> Spot();
    CraftPlayer* Quarry(Mob& m, bool& sees);
    bool Sees(const Vec3& eye, const CraftPlayer& p) const;
    void Spit(const Mob& m, const CraftPlayer& q);
    void StartRising(Mob& m);
    bool RiseAway(Mob& m, float dt);
    void FloatOn(Mob& m, const CraftPlayer* q, bool sees, float dt);
    void PickHover(Mob& m, const CraftPlayer* q, bool roomy, bool settled);
    void Drift(Mob& m, const CraftPlayer* q, bool roomy, float dt);
    std::optional<Vec3> FloatsOver(const Vec3& from);
    bool HasRoom(const Vec3& feet, float margin) const;
    bool WayClear(const Vec3& from, const Vec3& to, bool roomy) const;
    bool NearAnother(const Mob* m, const Vec3& at) const;

    SimRandom _rng = Stream(0x47B5481DBEFA4FA4u);
    int _night = 0, _made = 0;
    float _nextIn = 0.0f;
};

}
