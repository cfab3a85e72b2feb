#pragma once

#include "games/gloamforge/hud/CraftMoment.h"
#include "platform/core/App.h"
#include "platform/core/social/ProgressClient.h"
#include "platform/ui/session/ResultsPanel.h"

namespace Zuvo::Games::Gloamforge
{

/// How the stage ended, who brought how many crystals, and where to go from here: on to the next stage, or once more.
class CraftResults
{
public:
    CraftResults(Platform::App& app, Element& hud, const CraftMoment& m);
    Element& Root() const { return _panel.Root(); }

private:
    static std::string TitleOf(const CraftMoment& m);
    static std::string NoteOf(const CraftMoment& m);
    void AddButtons(const CraftMoment& m);

    Platform::App& _app;
    Platform::ResultsPanel _panel;
};

}
