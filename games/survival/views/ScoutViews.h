#pragma once

#include <array>

#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/views/Beacons.h"
#include "games/survival/views/FigureModels.h"
#include "games/survival/views/Follower.h"
#include "games/survival/views/ForestView.h"

namespace Zuvo::Games::Survival
{

/// The lost scouts, and the doors of the dens in which they wait.
class ScoutViews final : public ForestView
{
public:
    ScoutViews(const SurvivalRunner& runner, Object& root, Beacons& beacons);

    void Show(const Moment& now) override;

private:
    struct DenView
    {
        Ref<Object> Shut, Open;
        size_t Beacon;
    };
    struct ScoutView
    {
        FigureModels::Figure Figure;
        Follower Way;
    };

    DenView MakeDen(const ScoutDen& den, Object& root, Beacons& beacons) const;
    void SetDenOpen(const DenView& den, bool open);
    void Show(const ScoutNetState& state, const Moment& now);
    /// The heading in which it sits while it rests there; none while it stands.
    std::optional<float> Seated(const ScoutNetState& state) const;

    const SurvivalRunner& _runner;
    Object& _root;
    Beacons& _beacons;
    std::array<DenView, ScoutPlan::Count> _dens;    ///< By scout.
    std::array<ScoutView, ScoutPlan::Count> _scouts;
};

}
