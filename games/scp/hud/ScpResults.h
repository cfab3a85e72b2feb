#pragma once

#include "games/scp/hud/ScpMoment.h"
#include "platform/core/social/ProgressClient.h"
#include "platform/ui/session/ResultsPanel.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Scp
{

/// How the stage ended, for everybody, and where to go from here: on to the next stage, or once more.
class ScpResults
{
public:
    ScpResults(Platform::App& app, Element& hud, const ScpMoment& m);

private:
    void AddTeam(const ScpMoment& m);
    void AddButtons(const ScpMoment& m);

    Platform::App& _app;
    Platform::ResultsPanel _panel;
};

}
