#include "games/survival/logic/sky/FogController.h"

#include <algorithm>

#include "base/Math.h"
#include "games/survival/logic/sky/MissionClock.h"

namespace Zuvo::Games::Survival::Logic
{

float FogController::DensityFor(FogLevel level) const
{
    return level == FogLevel::Heavy ? _config.HeavyFogDensity : level == FogLevel::Light ? _config.LightFogDensity : 0.0f;
}

FogLevel FogController::ScheduledLevel(double missionTime) const
{
    const ClockReading now = MissionClock::Read(_config, missionTime);
    if (now.Phase == DayPhase::Briefing || now.Phase == DayPhase::Finished || now.Cycle < _config.FogFromCycle)
        return FogLevel::None;

    FogLevel level = FogLevel::None;
    for (const FogWindow& window : _config.FogSchedule)
    {
        if (window.Cycle < _config.FogFromCycle)
            continue;
        const double start = MissionClock::PhaseStart(_config, window.Cycle, window.Phase) + window.StartOffset;
        if (missionTime >= start && missionTime < start + window.Duration)
            level = std::max(level, window.Peak);
    }
    return level;
}

void FogController::Update(double missionTime, float dt)
{
    constexpr float Hair = 0.0001f;
    Target = _forced ? *_forced : ScheduledLevel(missionTime);
    const float goal = DensityFor(Target);
    Density = MoveTowards(Density, goal, _config.FogRampPerSecond * dt);

    if (Density > goal + Hair)
        State = FogState::Clearing;
    else if (Target == FogLevel::None)
    {
        Density = 0;
        State = FogState::Clear;
    }
    else
        State =
            Target == FogLevel::Heavy && Density >= 0.8f * _config.HeavyFogDensity ? FogState::HeavyFog : FogState::LightFog;
}

void FogController::Restore(FogState state, float density, FogLevel target)
{
    State = state;
    Density = Clamp01(density);
    Target = target;
}

}
