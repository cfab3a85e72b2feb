#include "games/mystery/hud/EndScreen.h"

#include "games/mystery/MysteryClient.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/social/ProgressClient.h"
#include "platform/logic/TextKey.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/ui/ShareResultButton.h"
#include "platform/ui/session/ResultButtons.h"

namespace Zuvo::Games::Mystery
{

using Platform::Logic::TextKey;

EndScreen::EndScreen(Element& hud, App& app, const MysteryClient& client, const MutedSeats& muted) : _app(app)
{
    const Loc& loc = app.Loc;
    const MysteryViewNet& v = client.View();
    const bool isAborted = v.Outcome != MysteryOutcome::CrewWin && v.Outcome != MysteryOutcome::SaboteurWin;

    Element& panel = hud.Add(Ui::Panel("modal"));
    panel.Style().Position(Placement::Absolute).AlignSelf(Align::Center).Top(Percent(3)).MaxHeight(Percent(94)).Width(900).MaxWidth(Percent(97));
    Element& page = panel.Add(Ui::Scroll());
    page.Style().FlexShrink(1);
    page.Add(Ui::Label(loc.T(isAborted ? "mystery.end.aborted" : v.Outcome == MysteryOutcome::CrewWin ? "mystery.end.crew" : "mystery.end.saboteur"), "title"));
    page.Add(Ui::Paragraph(loc.T(TextKey("mystery.reason.", v.Reason)), "subtitle"));
    if (!isAborted)
        page.Add(Ui::Label(loc.T(v.HasWon() ? "mystery.end.you_won" : "mystery.end.you_lost"), "muted"));
    // Who was who beside the last talk
    Element& body = page.Add(Ui::Row());
    body.Style().AlignItems(Align::Stretch);
    Element& people = body.Add(Ui::Column("grow"));
    people.Style().FlexShrink(1).FlexBasis(0);
    for (const SeatNet& seat : v.Seats)
    {
        const std::string role = seat.RoleKnown() ? loc.T(TextKey("mystery.role.", seat.KnownRole())) : "?";
        people.Add(Ui::Label(client.NameOf(seat.Seat).append(loc.Sep()) + role, "result", seat.Seat == v.You ? "result--me" : ""));
    }
    _rewards = people.Add(Ui::Paragraph(loc.T("rewards.pending"), "muted"));
    _chat = std::make_unique<ChatBox>(app, muted, ChatChannel::Meeting, true);
    body.Add(_chat->Root);

    Element& buttons = panel.Add(Ui::Row("wrap"));
    buttons.Style().FlexShrink(0);
    SessionCoordinator* session = SessionCoordinator::Instance();
    const std::string sessionId = session && session->Current() ? session->Current()->SessionId : "";
    if (!sessionId.empty() && !isAborted)
        _share = buttons.Add(ShareResultButton::Create(app, sessionId));
    ResultButtons::Add(buttons, app);
    if (!session)
        return;
    _rewarded = session->RewardsReceived.Subscribe([this](const RewardDto& rewards) { ShowRewards(rewards); });
    if (const RewardDto* early = session->LastRewards(); early && early->SessionId == sessionId)
        ShowRewards(*early);
}

void EndScreen::ShowRewards(const RewardDto& rewards)
{
    _rewards->SetText(RewardText::For(_app.Loc, rewards));
    _rewards->RemoveClass("muted");
    _rewards->AddClass("rewards");
    ShareResultButton::Ready(_share.Get());
}

}
