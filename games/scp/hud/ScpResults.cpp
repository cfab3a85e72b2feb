#include "games/scp/hud/ScpResults.h"

#include "games/scp/session/ScpPlay.h"
#include "platform/core/App.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/net/player/NetPlayer.h"
#include "platform/ui/ShareResultButton.h"

namespace Zuvo::Games::Scp
{

namespace
{

std::string_view TitleOf(SiteOutcome outcome)
{
    return outcome == SiteOutcome::Victory  ? "scp.result_title.victory"
           : outcome == SiteOutcome::Defeat ? "scp.result_title.defeat"
                                            : "scp.result_title.aborted";
}

void PlayStage(Platform::App& app, const ScpGame& game, int stage)
{
    Matchmaking::Remember(std::string(game.Id), [&app, &game, stage] { return ScpPlay::Of(game).Start(app, stage, "QUICK"); });
    if (SessionCoordinator* session = SessionCoordinator::Instance())
        session->PlayAgain();
}

}

ScpResults::ScpResults(Platform::App& app, Element& hud, const ScpMoment& m) : _app(app), _panel(hud.Add(Ui::Panel("modal")))
{
    const ScpWords& say = m.Say;
    const bool isWon = m.State.Outcome == SiteOutcome::Victory;
    const int stage = m.Spec.Stage, last = m.Spec.MaxStage();
    _panel.Style().Position(Placement::Absolute).Top(Percent(14)).MaxHeight(Percent(84)).AlignSelf(Align::Center);
    _panel.Add(Ui::Label(say.T(TitleOf(m.State.Outcome)), "title"));
    _panel.Add(Ui::Paragraph(
        say.T("scp.result_line", {ScpPlay::NumberOf(say.L, say.Game), say.N(stage), say.N(m.State.Delivered), say.N(m.State.Needed)}), "subtitle"));
    AddTeam(m);
    const char* note = !isWon ? "scp.result_note.retry" : stage < last ? "scp.result_note.next" : "scp.result_note.all_done";
    _panel.Add(Ui::Paragraph(say.T(note, {say.N(std::min(last, stage + 1))}), "muted"));
    _rewards = _panel.Add(Ui::Paragraph(say.T("rewards.pending"), "muted", "rewards"));
    AddButtons(m);
}

void ScpResults::AddTeam(const ScpMoment& m)
{
    for (const ScpAgent* player : m.Session.Players())
    {
        const char* fate = player->Status->Escaped() ? "scp.result_player.escaped" : "scp.result_player.left";
        if (player->Player())
            _panel.Add(Ui::Paragraph(m.Say.T(fate, {ScpWords::NameOf(player)}), "small"));
    }
}

void ScpResults::AddStage(std::string_view text, const ScpGame& game, int stage, bool isFirst)
{
    _buttons->Add(Ui::Button(text, [&app = _app, &game, stage] { PlayStage(app, game, stage); }, isFirst ? "btn--primary" : "btn--ghost"));
}

void ScpResults::AddButtons(const ScpMoment& m)
{
    Element& row = _panel.Add(Ui::Row("wrap"));
    _buttons = row;
    row.Style().FlexShrink(0);
    const ScpGame& game = m.Session.Game();
    const int stage = m.Spec.Stage;
    const bool isWon = m.State.Outcome == SiteOutcome::Victory, hasNext = isWon && stage < m.Spec.MaxStage();
    if (hasNext)
        AddStage(m.Say.T("scp.next_stage", {m.Say.N(stage + 1)}), game, stage + 1, true);
    AddStage(m.Say.T(isWon ? "scp.replay" : "scp.retry"), game, stage, !hasNext);
    SessionCoordinator* const session = SessionCoordinator::Instance();
    if (session && session->Current())
        _share = row.Add(ShareResultButton::Create(_app, session->Current()->SessionId));
    row.Add(Ui::Button(m.Say.T("session.back_to_party"), []
    {
        if (SessionCoordinator* session = SessionCoordinator::Instance())
            session->BackToParty();
    }, "btn--ghost"));
    if (!session)
        return;
    _listening = session->RewardsReceived.Subscribe([this](const RewardDto& rewards) { OnRewards(rewards); });
    if (const RewardDto* here = session->LastRewards(); here && session->Current() && here->SessionId == session->Current()->SessionId)
        OnRewards(*here);
}

void ScpResults::OnRewards(const RewardDto& rewards)
{
    if (!_rewards)
        return;
    _rewards->SetText(RewardText::For(_app.Loc, rewards));
    _rewards->ToggleClass("muted", false);
    ShareResultButton::Ready(_share.Get());
}

}
