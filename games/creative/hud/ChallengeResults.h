#pragma once

#include <memory>

#include "base/Event.h"
#include "games/creative/CreativeRunner.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{
class App;
class TouchControls;
struct RewardDto;
}

namespace Zuvo::Games::Creative
{

using namespace Platform;

/// What came of a challenge: who built how much, what they got for it, and where to go now. On a phone it stands aside first, so that
/// everybody can walk round and look.
class ChallengeResults
{
public:
    ChallengeResults(App& app, const CreativeRunner& runner, Element& hud, TouchControls* touch);

    /// Now and then.
    void RefreshDocked();

private:
    void AddLines(Element& list);
    void AddButtons();
    void DockResults();
    void CentreResults();
    void OnRewards(const RewardDto& rewards);

    App& _app;
    const CreativeRunner& _runner;
    TouchControls* const _touch;
    Element& _panel;
    Ref<Label> _left, _rewards;
    Ref<Button> _share;
    Subscription _listening;
    bool _docked = false;
};

}
