#pragma once

#include "games/creative/session/CreativeRunner.h"
#include "platform/ui/session/ResultsPanel.h"

namespace Zuvo::Platform
{
class App;
class TouchControls;
}

namespace Zuvo::Games::Creative
{

/// What came of a challenge: who built how much, what they got for it, and where to go now. It stands aside first, so that everybody can
/// walk round and look.
class ChallengeResults
{
public:
    ChallengeResults(Platform::App& app, const CreativeRunner& runner, Element& hud, Platform::TouchControls* touch);

    /// Now and then.
    void RefreshDocked();

private:
    void AddLines(Element& list);
    void DockResults();
    void CentreResults();
    void ShowLaterButtons(bool shown);

    Platform::App& _app;
    const CreativeRunner& _runner;
    Platform::TouchControls* const _touch;
    Platform::ResultsPanel _results;
    Element& _panel;    ///< Theirs.
    Ref<Button> _photo;
    Ref<Label> _title, _left, _hint, _rewards;
    bool _docked = false;
};

}
