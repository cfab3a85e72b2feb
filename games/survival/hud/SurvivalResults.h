#pragma once

#include "games/survival/hud/HudMoment.h"
#include "platform/ui/session/ResultsPanel.h"

namespace Zuvo::Platform
{
class App;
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
    void Line(std::string_view text, std::string_view look) { _panel.Root().Add(Platform::Ui::Paragraph(text, look)); }

    Platform::App& _app;
    Platform::ResultsPanel _panel;
};

}
