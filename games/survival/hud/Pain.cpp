#include "games/survival/hud/Pain.h"

#include "games/survival/forest/SurvivalLayout.h"
#include "games/survival/logic/camp/Campfire.h"
#include "games/survival/views/SurvivalClient.h"

namespace Zuvo::Games::Survival
{

void Pain::Follow(SurvivorAgent* me)
{
    if (_me.Get() == me)
        return;
    _struck.Reset();
    _me = me;
    if (me)
        _struck = me->Vitals.Changed.Subscribe([this](const SurvivorNetState& before, const SurvivorNetState& now)
        {
            if (now.WasStruckSince(before))
                Feel(before.Health - now.Health);
        });
}

void Pain::Fear(const HudMoment& m)
{
    constexpr float Far = 14, Near = 3;    // metres
    const SurvivalClient* views = SurvivalClient::Instance();
    const bool isSafe = m.Mission.FireFill > 0 && m.IsNear(SurvivalLayout::Fire, Campfire::Spec(m.Session.FireLevel).LightRadius);
    const std::optional<Vec3> foe = views && m.IsAlive() && !isSafe ? views->NearestFoe(m.Feet) : std::nullopt;
    _fear = foe ? 1 - Clamp01((DistanceXZ(*foe, m.Feet) - Near) / (Far - Near)) : 0;
}

void Pain::Feel(float damage)
{
    constexpr float Worst = 25, Arm = 25;    // health; metres that a foe strikes or throws
    constexpr double FreshSeconds = 3;
    _freshUntil = Clock::Real() + FreshSeconds;
    const float strength = Lerp(0.4f, 1.0f, Clamp01(damage / Worst));
    const SurvivalClient* views = SurvivalClient::Instance();
    const std::optional<Vec3> foe = views ? views->NearestFoe(_me->Position()) : std::nullopt;
    if (foe && DistanceXZ(*foe, _me->Position()) < Arm)
        _edge.Hurt(strength, *foe - _me->Position());
    else
        _edge.Hurt(strength);
    _app.Buzz();
}

}
