#pragma once

#include "games/survival/hud/HudMoment.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{
class App;
struct RewardDto;
}

namespace Zuvo::Games::Survival
{

/// How it ended, what it brought, and where to go now.
class SurvivalResults
{
public:
    SurvivalResults(Platform::App& app, Element& hud, const HudMoment& m);

private:
    void AfterTutorial(const HudMoment& m);
    void AfterCamp(const HudMoment& m);
    void AfterRescue(const HudMoment& m);
    void AddRewards();
    void Line(std::string_view text, std::string_view look) { _panel.Add(Ui::Paragraph(text, look)); }
    void OnRewards(const Platform::RewardDto& rewards);

    Platform::App& _app;
    Element& _panel;
    Ref<Label> _rewards;
    Ref<Button> _share;
    Subscription _listening;
};

}
