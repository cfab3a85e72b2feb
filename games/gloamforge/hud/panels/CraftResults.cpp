#include "games/gloamforge/hud/panels/CraftResults.h"

#include "games/gloamforge/hud/effects/StageEnding.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/core/social/StagedPlay.h"
#include "platform/logic/GameIds.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/ui/ShareResultButton.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

const StagedPlay Play{std::string(Platform::Logic::GameIds::Gloamforge), StageSpec::MaxStage, "gloamforge"};

void PlayStage(Platform::App& app, int stage)
{
    Matchmaking::Remember(Play.GameId, [&app, stage] { return Play.Start(app, stage, "QUICK"); });
    if (SessionCoordinator* session = SessionCoordinator::Instance())
        session->PlayAgain();
}

bool IsWon(const CraftMoment& m) { return m.State.Outcome == StageOutcome::Victory; }

}

CraftResults::CraftResults(Platform::App& app, Element& hud, const CraftMoment& m) : _app(app), _panel(hud.Add(Ui::Panel("modal")))
{
    const CraftWords& say = m.Say;
    _panel.Style().Position(Placement::Absolute).Top(Percent(12)).MaxHeight(Percent(86)).AlignSelf(Align::Center);
    _panel.Add(Ui::Paragraph(TitleOf(m), "title"));
    _panel.Add(Ui::Paragraph(say.T("gloamforge.result_line", {say.N(m.Spec.Stage), say.N(m.State.Delivered), say.N(m.State.Needed)}), "subtitle"));
    for (const CraftAgent* player : m.Session.Agents())
        if (player->Player())
            _panel.Add(Ui::Paragraph(say.T("gloamforge.result_player", {CraftWords::NameOf(player), say.N(player->Delivered)}), "result",
                                     player == m.Me ? "result--me" : ""));
    _panel.Add(Ui::Paragraph(NoteOf(m), "muted"));
    _rewards = _panel.Add(Ui::Paragraph(say.T("rewards.pending"), "muted", "rewards"));
    AddButtons(m);
}

std::string CraftResults::TitleOf(const CraftMoment& m)
{
    return m.Say.T(IsWon(m)                                     ? (m.IsFinale() ? "gloamforge.result_title.finale" : "gloamforge.result_title.victory")
                   : m.State.Outcome == StageOutcome::Defeat ? "gloamforge.result_title.defeat"
                                                                : "gloamforge.result_title.aborted");
}

/// A harder crystal is what players must know first.
std::string CraftResults::NoteOf(const CraftMoment& m)
{
    const CraftWords& say = m.Say;
    const int stage = m.Spec.Stage, next = stage + 1;
    if (!IsWon(m) || stage >= StageSpec::MaxStage)
        return say.T(IsWon(m) ? "gloamforge.result_note.all_done" : "gloamforge.result_note.retry");
    const ToolTier tier = StageSpec::CrystalTierOf(next);
    const Realm realm = StageSpec::RealmOf(next);
    if (tier != m.Spec.CrystalTier)
        return say.T("gloamforge.result_note.next_tier", {say.N(next), say.NameOf(tier)});
    if (next == StageSpec::FinaleStage)
        return say.T("gloamforge.result_note.next_finale", {say.N(next)});
    if (realm != Realm::Overworld && realm != m.Spec.Realm)
        return say.T("gloamforge.result_note.next_realm", {say.N(next), say.T(TextKey("gloamforge.realm.", realm))});
    return say.T("gloamforge.result_note.next", {say.N(next)});
}

void CraftResults::AddStage(std::string_view text, int stage, bool isFirst)
{
    _buttons->Add(Ui::Button(text, [&app = _app, stage] { PlayStage(app, stage); }, isFirst ? "btn--primary" : "btn--ghost"));
}

void CraftResults::AddButtons(const CraftMoment& m)
{
    Element& row = _panel.Add(Ui::Row("wrap"));
    _buttons = row;
    row.Style().FlexShrink(0);
    const int stage = m.Spec.Stage;
    const bool hasNext = IsWon(m) && stage < StageSpec::MaxStage;
    if (hasNext)
        AddStage(m.Say.T("gloamforge.next_stage", {m.Say.N(stage + 1)}), stage + 1, true);
    AddStage(m.Say.T(IsWon(m) ? "gloamforge.replay" : "gloamforge.retry"), stage, !hasNext);
    if (IsWon(m) && m.IsFinale())
        row.Add(Ui::Button(m.Say.T("gloamforge.endpoem.title"), [&say = m.Say] { StageEnding::ShowPoem(say); }, "btn--ghost"));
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

void CraftResults::OnRewards(const RewardDto& rewards)
{
    if (!_rewards)
        return;
    _rewards->SetText(RewardText::For(_app.Loc, rewards));
    _rewards->ToggleClass("muted", false);
    ShareResultButton::Ready(_share.Get());
}

}
