#include "games/survival/hud/SurvivalResults.h"

#include "games/survival/session/SurvivalPlay.h"
#include "platform/core/App.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/core/social/ProgressClient.h"
#include "platform/logic/GameIds.h"
#include "platform/net/client/SessionCoordinator.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

void PlayAgain()
{
    if (SessionCoordinator* session = SessionCoordinator::Instance())
        session->PlayAgain();
}

/// Whoever plays again after the tutorial plays their own camp.
void PlayOwnCamp(Platform::App& app)
{
    Matchmaking::Remember(std::string(Platform::Logic::GameIds::Survival), [&app] { return CampPlay::Start(app); });
    PlayAgain();
}

}

SurvivalResults::SurvivalResults(Platform::App& app, Element& hud, const HudMoment& m) : _app(app), _panel(app, hud, 20)
{
    if (m.Session.IsTutorial())
    {
        AfterTutorial(m);
        return;
    }
    m.Session.IsCamp() ? AfterCamp(m) : AfterRescue(m);
    _panel.AddRewards();
    _panel.MoreAbout = [&loc = app.Loc](const RewardDto& rewards)
    { return rewards.ClassProgress ? ClassPlay::ProgressLine(loc, *rewards.ClassProgress) : ""; };
    _panel.AddButtons();
}

void SurvivalResults::AfterTutorial(const HudMoment& m)
{
    const bool isDone = m.Mission.Outcome == MissionOutcome::Victory;
    Line(m.Say.T(isDone ? "survival.tutorial.done_title" : "survival.tutorial.failed_title"), "title");
    Line(m.Say.T(isDone ? "survival.tutorial.done_body" : "survival.tutorial.failed_body"), "");
    _panel.AddButtons({{m.Say.T("survival.tutorial.play_real"), [&app = _app] { PlayOwnCamp(app); }, true},
                       {m.Say.T("survival.tutorial.again"), PlayAgain}},
                      false, false);
}

void SurvivalResults::AfterCamp(const HudMoment& m)
{
    const SurvivalWords& say = m.Say;
    const bool isWon = m.Mission.Outcome == MissionOutcome::Victory, isLost = !isWon && m.Mission.Defeat == DefeatReason::Overrun;
    const int nights = m.Session.CampNights;
    Line(say.T(isWon ? "survival.camp.result.victory" : isLost ? "survival.camp.result.overrun" : "survival.camp.result.ended"), "title");
    if (m.Me)
        Line(say.T("survival.camp.result.nights", {say.N(m.Me->Vitals->NightsSurvived), say.N(nights), say.N(SurvivalCamp::MaxNights)}),
             "subtitle");
    if (const auto& scouts = m.Session.ScoutStates; scouts.Count() > 0)
    {
        const auto home = std::ranges::count_if(scouts, [](const ScoutNetState& scout) { return scout.AtCamp(); });
        Line(say.T("survival.camp.result.scouts", {say.N(home), say.N(scouts.Count()), say.N(m.Mission.ScoutNights)}), "muted");
    }
    const char* next = isWon ? "survival.camp.result.again" : isLost ? "survival.camp.result.retry" : "survival.camp.result.saved";
    Line(say.T(next, {say.N(std::min(nights, SurvivalCamp::MaxNights - 1) + 1)}), "muted");
}

void SurvivalResults::AfterRescue(const HudMoment& m)
{
    const bool isWon = m.Mission.Outcome == MissionOutcome::Victory;
    Line(m.Say.T(isWon ? "survival.result.victory" : TextKey("survival.result.defeat.", m.Mission.Defeat)), "title");
    if (m.Me)
        Line(m.Say.T("survival.result.nights", {m.Say.N(m.Me->Vitals->NightsSurvived)}), "subtitle");
}

}
