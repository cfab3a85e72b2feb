#pragma once

#include <memory>

#include "games/survival/hud/BagRow.h"
#include "games/survival/hud/CampPanels.h"
#include "games/survival/hud/Goals.h"
#include "games/survival/hud/NewcomerGuide.h"
#include "games/survival/hud/Pain.h"
#include "games/survival/hud/SurvivalNews.h"
#include "platform/ui/TouchControls.h"
#include "platform/ui/session/SessionChat.h"

namespace Zuvo::Games::Survival
{

class SurvivalResults;
class SurvivorLocalControls;

/// What lies over the forest: how things stand, what to do next, what the player carries and can do right here, and the news. In
/// the end, the results.
///
/// It looks at the session five times a second and writes all its texts anew; elements ignore what they show already.
class SurvivalHud final : public Component
{
public:
    static constexpr double RefreshEvery = 0.2;
    static constexpr const char* LobbyPin = "survival.lobby";

    SurvivalHud(SurvivalRunner& session, Platform::App& app);
    ~SurvivalHud() override;

    void Created() override;
    void Update() override;
    void Destroyed() override;

    /// At once; `Update` does it by itself.
    void Refresh();

private:
    void BuildPrompt();
    void BuildCorner();
    void BuildTouch();
    void ShowLobby(const HudMoment& m) const;
    void ShowPrompt(const HudMoment& m, const SurvivorLocalControls* hands);
    static Interaction FocusOf(const HudMoment& m, const SurvivorLocalControls* hands);
    std::string LineFor(const HudMoment& m, const SurvivorLocalControls* hands, const Interaction& focus) const;
    std::string WaitingLine(const HudMoment& m) const;
    std::string PromptFor(const Interaction& thing, const HudMoment& m) const;
    void ShowWeapon(const HudMoment& m);
    void ShowResults(const HudMoment& m);

    SurvivalRunner& _session;
    Platform::App& _app;
    const SurvivalWords _say;
    const std::shared_ptr<Element> _root = Platform::Ui::Column("hud");

    Pain _pain;    ///< Below everything that comes later.
    std::unique_ptr<InfoLines> _lines;
    Goals _goals;
    Warnings _warnings;
    SurvivalNews _news;
    NewcomerGuide _guide;
    Ref<Element> _bottom, _promptBox, _hold, _holdFill;
    Ref<Label> _prompt;
    std::unique_ptr<BagRow> _bag;
    std::unique_ptr<CampPanels> _panels;
    Platform::SessionChat _chat;
    std::unique_ptr<Platform::TouchControls> _touch;
    std::unique_ptr<SurvivalResults> _results;
    Subscription _walkerSeen;
    double _nextRefresh = 0;
};

}
