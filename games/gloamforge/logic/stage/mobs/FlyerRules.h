#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The night flyer circles above its prey on a stage's last night and swoops on whoever stands under the open sky.
class FlyerRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Made(Mob& f);
    void Come(float dt);
    void Think(Mob& f, float dt);

    void NightFalls() { _nextIn = FirstSeconds; }
    /// No more come in this night.
    void StayAway() { _made = std::max(_made, Spec.FlyersLastNight); }

private:
    static constexpr float FirstSeconds = 8.0f;    ///< into the night

    bool SwoopAt(Mob& f, CraftPlayer& prey, float dt);
    CraftPlayer* DivePrey(CraftPlayer& q);
    bool Fits(const Vec3& at) const;
    bool FlyToward(Mob& f, const Vec3& goal, float step, float maxRise);

    int _made = 0;
    float _nextIn = 0.0f;
};

}
