#pragma once

#include <optional>

#include "games/survival/logic/mission/SurvivalConfig.h"

namespace Zuvo::Games::Survival::Logic
{

/// Fog over the forest: rolls in at the times of the schedule, thickens and thins slowly.
class FogController
{
public:
    explicit FogController(const SurvivalConfig& config) : _config(config) {}

    FogState State = FogState::Clear;
    float Density = 0;                   ///< 0 to 1
    FogLevel Target = FogLevel::None;    ///< what it goes toward

    /// Metres that survivors see.
    float Visibility() const { return _config.Visibility(Density); }
    FogLevel ScheduledLevel(double missionTime) const;
    void Update(double missionTime, float dt);

    /// Overrules the schedule until it is cleared.
    void Force(FogLevel level) { _forced = level; }
    void ClearForce() { _forced.reset(); }
    void Restore(FogState state, float density, FogLevel target);

private:
    float DensityFor(FogLevel level) const;

    const SurvivalConfig& _config;
    std::optional<FogLevel> _forced;
};

}
