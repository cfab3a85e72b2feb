#include "games/survival/hud/SurvivalResults.h"

#include "games/survival/session/SurvivalPlay.h"
#include "platform/core/App.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/core/social/ProgressClient.h"
#include "platform/logic/GameIds.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/ui/ShareResultButton.h"
#include "platform/ui/session/ResultButtons.h"

namespace Zuvo::Games::Survival
{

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

SurvivalResults::SurvivalResults(Platform::App& app, Element& hud, const HudMoment& m) : _app(app), _panel(hud.Add(Ui::Panel("modal")))
{
    _panel.Style().Position(Placement::Absolute).Top(Percent(20)).MaxHeight(Percent(78)).AlignSelf(Align::Center);
    if (m.Session.IsTutorial())
    {
        AfterTutorial(m);
        return;
    }
    m.Session.IsCamp() ? AfterCamp(m) : AfterRescue(m);
    AddRewards();
}

void SurvivalResults::AfterTutorial(const HudMoment& m)
{
    const bool isDone = m.Mission.Outcome == MissionOutcome::Victory;
    Line(m.Say.T(isDone ? "survival.tutorial.done_title" : "survival.tutorial.failed_title"), "title");
    Line(m.Say.T(isDone ? "survival.tutorial.done_body" : "survival.tutorial.failed_body"), "");
    Element& row = _panel.Add(Ui::Row("wrap"));
    row.Add(Ui::Button(m.Say.T("survival.tutorial.play_real"), [&app = _app] { PlayOwnCamp(app); }, "btn--primary"));
    row.Add(Ui::Button(m.Say.T("survival.tutorial.again"), PlayAgain, "btn--ghost"));
    row.Add(Ui::Button(m.Say.T("session.back_to_party"), []
    {
        if (SessionCoordinator* session = SessionCoordinator::Instance())
            session->BackToParty();
    }, "btn--ghost"));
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

void SurvivalResults::AddRewards()
{
    _rewards = _panel.Add(Ui::Paragraph(_app.Loc.T("rewards.pending"), "muted", "rewards"));
    Element& row = _panel.Add(Ui::Row("wrap"));
    row.Style().FlexShrink(0);
    SessionCoordinator* const session = SessionCoordinator::Instance();
    if (session && session->Current())
        _share = row.Add(ShareResultButton::Create(_app, session->Current()->SessionId));
    ResultButtons::Add(row, _app);
    if (!session)
        return;
    _listening = session->RewardsReceived.Subscribe([this](const RewardDto& rewards) { OnRewards(rewards); });
    if (const RewardDto* here = session->LastRewards(); here && session->Current() && here->SessionId == session->Current()->SessionId)
        OnRewards(*here);
}

void SurvivalResults::OnRewards(const RewardDto& rewards)
{
    if (!_rewards)
        return;
    std::string text = RewardText::For(_app.Loc, rewards);
    if (const std::string progress = rewards.ClassProgress ? ClassPlay::ProgressLine(_app.Loc, *rewards.ClassProgress) : ""; !progress.empty())
        text.append("\n") += progress;
    _rewards->SetText(text);
    _rewards->ToggleClass("muted", false);
    ShareResultButton::Ready(_share.Get());
}

}
