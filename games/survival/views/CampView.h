#pragma once

#include <array>

#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/views/ForestView.h"

namespace Zuvo::Games::Survival
{

/// What survivors build around the fire: barricades, beds and garden, with outlines of what they could build; and the lamp on the
/// radio tower, which says how far that is.
class CampView final : public ForestView
{
public:
    CampView(const SurvivalRunner& runner, Object& root);

    void Show(const Moment& now) override;

private:
    void AddBarricades();
    void SetBeds(int mask, bool ghosts);
    void SetPlots(bool ghosts);
    Object& MakeBed(size_t bed) const;
    Object& MakePlot(const PlotNetState& plot) const;
    void ShowRadio(const Moment& now);

    const SurvivalRunner& _runner;
    Object& _root;
    std::array<Ref<Object>, ScoutPlan::Count> _beds, _bedGhosts;
    struct Plot
    {
        PlotNetState State;
        Ref<Object> Shown, Ghost;
    };
    std::array<Plot, Farming::Plots> _plots;
    Ref<Object> _radioBeacon;
};

}
