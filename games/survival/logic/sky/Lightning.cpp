/*
 * Runs a gap down during a storm, then asks for a place, warns there and strikes when the warning
 * runs out, with at most one event per tick.
 */
#include "games/survival/logic/sky/Lightning.h"

namespace Zuvo::Games::Survival::Logic
{

LightningEvent Lightning::Tick(float dt, bool storm, const std::function<std::optional<Vec3>()>& target)
{
    if (Warning())
    {
        Left -= dt;
        if (Left > 0)
            return LightningEvent::None;
        Left = -1.0f;
        ++Strikes;
        return LightningEvent::Struck;
    }
    if (!storm)
    {
        _next = -1.0f;
        return LightningEvent::None;
    }

    if (_next < 0)
        _next = _rng.Range(GapMin * 0.5f, GapMax * 0.5f);
    _next -= dt;
    if (_next > 0)
        return LightningEvent::None;
    // The next gap is drawn before a place is known, so a missing target costs a whole gap of 18
    // to 30 seconds instead of being asked for again next tick.
    _next = _rng.Range(GapMin, GapMax);
    const std::optional<Vec3> place = target ? target() : std::nullopt;
    if (!place)
        return LightningEvent::None;
    At = *place;
    Left = WarnSeconds;
    return LightningEvent::Warned;
}

}
