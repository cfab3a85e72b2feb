#pragma once

#include "games/gloamforge/logic/stage/StageFeature.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// Storms: lightning on storm nights, zombies on stormy days. Also the heart of the pale garden, which a blast can take.
class StormRules final : public StageFeature
{
public:
    using StageFeature::StageFeature;

    void Tick(float dt);
    void BreakHeart(CraftPlayer* by, const Cell& c);

    bool StormyDay() const;

    bool HeartBroken = false;    ///< of the pale garden

private:
    void StrikeLightning();
    void LightningAt(const Vec3& at);

    SimRandom _rng = Stream(0x629A292A367CD507u);
    int _lightningNight = 0, _stormDay = 0;
    float _lightningIn = 0.0f;
};

}
