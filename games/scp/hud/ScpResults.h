#pragma once

#include "games/scp/hud/ScpMoment.h"
#include "platform/core/social/ProgressClient.h"
#include "platform/ui/Ui.h"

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
    void AddStage(std::string_view text, const ScpGame& game, int stage, bool isFirst);
    void OnRewards(const RewardDto& rewards);

    Platform::App& _app;
    Element& _panel;
    Ref<Element> _buttons;
    Ref<Label> _rewards;
    Ref<Button> _share;
    Subscription _listening;
};

}
