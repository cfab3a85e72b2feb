#pragma once

#include "games/gloamforge/hud/CraftMoment.h"
#include "platform/core/App.h"
#include "platform/core/social/ProgressClient.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Games::Gloamforge
{

/// How the stage ended, who brought how many crystals, and where to go from here: on to the next stage, or once more.
class CraftResults
{
public:
    CraftResults(Platform::App& app, Element& hud, const CraftMoment& m);

private:
    static std::string TitleOf(const CraftMoment& m);
    static std::string NoteOf(const CraftMoment& m);
    void AddButtons(const CraftMoment& m);
    void AddStage(std::string_view text, int stage, bool isFirst);
    void OnRewards(const RewardDto& rewards);

    Platform::App& _app;
    Element& _panel;
    Ref<Element> _buttons;
    Ref<Label> _rewards;
    Ref<Button> _share;
    Subscription _listening;
};

}
