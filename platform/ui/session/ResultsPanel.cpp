#include "platform/ui/session/ResultsPanel.h"

#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/ui/ShareResultButton.h"
#include "platform/ui/UiRoot.h"
#include "platform/ui/session/ResultButtons.h"

namespace Zuvo::Platform
{

ResultsPanel::ResultsPanel(App& app, Element& hud, float top) : _app(app), _root(hud.Add(Ui::Panel("modal")))
{
    _root->Style().Position(Placement::Absolute).AlignSelf(Align::Center).Top(Percent(top)).MaxHeight(Percent(98 - top));
    UiRoot::Instance()->ClearToasts();
    UiRoot::Instance()->Opened(*_root);
    if (SessionCoordinator* session = SessionCoordinator::Instance())
        session->ShowResults();
}

void ResultsPanel::AddPlayer(std::string_view text, bool isMe)
{
    if (!_players)
    {
        _players = _root->Add(Ui::Scroll());
        _players->Style().FlexShrink(1);
    }
    ScrollView& players = *_players;
    Label& line = players.Add(Ui::Paragraph(text, "result", isMe ? "result--me" : ""));
    if (isMe)    // also when the rewards come and take some of the room
        players.On(UiEventKind::GeometryChanged, [&players, &line](UiEvent&) { players.ScrollTo(line); });
}

Label& ResultsPanel::AddRewards(Element* into)
{
    _rewards = (into ? *into : *_root).Add(Ui::Paragraph(_app.Loc.T("rewards.pending"), "muted", "rewards"));
    return *_rewards;
}

Element& ResultsPanel::AddButtons(const std::vector<Ui::Choice>& own, bool playAgain, bool share)
{
    Element& row = _root->Add(Ui::Row("wrap"));
    row.Style().FlexShrink(0);
    Ui::IgnoreFirstClicks(row);
    for (const Ui::Choice& choice : own)
        row.Add(Ui::Button(choice.Text, choice.Action, choice.Primary ? "btn--primary" : "btn--ghost"));
    SessionCoordinator* const session = SessionCoordinator::Instance();
    const SessionJoinDto* const current = session ? session->Current() : nullptr;
    if (share && current)
        _share = row.Add(ShareResultButton::Create(_app, current->SessionId));
    if (own.empty())
        ResultButtons::Add(row, _app, playAgain);
    else
        ResultButtons::AddBack(row, _app, false);
    if (!session || !_rewards)
        return row;

    // They may have come before the panel. Those of a match that was left early may come during this one.
    _listening = session->RewardsReceived.Subscribe([this, match = current ? current->SessionId : ""](const RewardDto& rewards)
    {
        if (match.empty() || rewards.SessionId == match)
            Show(rewards);
    });
    if (const RewardDto* here = session->LastRewards(); here && current && here->SessionId == current->SessionId)
        Show(*here);
    return row;
}

void ResultsPanel::Show(const RewardDto& rewards)
{
    if (!_rewards)
        return;
    std::string text = RewardText::For(_app.Loc, rewards);
    if (const std::string more = MoreAbout ? MoreAbout(rewards) : ""; !more.empty())
        text.append("\n").append(more);
    _rewards->SetText(text);
    _rewards->ToggleClass("muted", false);
    ShareResultButton::Ready(_share.Get());
    Rewarded.Raise(rewards);
}

}
