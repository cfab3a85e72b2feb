#pragma once

#include "games/vantorbel/session/ClashRunner.h"
#include "platform/ui/session/ResultsPanel.h"

namespace Zuvo::Games::Vantorbel
{

/// The winner and why, everybody's match, the rewards, and where to go now.
class ClashResults
{
public:
    ClashResults(Platform::App& app, const ClashRunner& session, Element& hud, const ClashAgent& me);

private:
    Platform::ResultsPanel _panel;
};

}
