#include "app/home/PartyPanel.h"

#include <algorithm>

#include "app/home/HomeScreen.h"
#include "app/skins/SkinArt.h"
#include "platform/avatar/AvatarFactory.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/account/AccountService.h"
#include "platform/core/social/PartyClient.h"
#include "platform/ui/ChatPanel.h"
#include "platform/ui/Refusals.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Shell
{

namespace
{

/// Keeps its size in a column that scrolls.
template <typename T>
std::shared_ptr<T> Keep(std::shared_ptr<T> element)
{
    element->Style().FlexShrink(0);
    return element;
}

Color DotOf(const AvatarConfig& look)
{
    if (look.Costume && AvatarFactory::Dresses(*look.Costume))
        return SkinArt::Dot(*look.Costume);
    return AvatarCatalog::ClothColors[std::clamp<int>(look.TopColor, 0, std::size(AvatarCatalog::ClothColors) - 1)];
}

std::string StatusOf(const Loc& loc, const PartyMemberDto& member, bool isMe)
{
    const std::string away = member.Online || isMe ? "" : loc.T("presence.offline") + std::string(loc.Sep());
    const char* state = member.Activity == "IN_SESSION"        ? "party.member.playing"
                        : member.IsLeader || member.Ready      ? "party.member.ready"
                                                               : "party.member.not_ready";
    return away + loc.T(state);
}

}

PartyPanel::PartyPanel(App& app, HomeScreen& home)
    : _app(app), _home(home), _scroll(Root->Add(Ui::Scroll())), _info(_scroll.Add(Keep(Ui::Column())))
{
    Root->Style().Width(380).FlexShrink(0);
    _scroll.Style().FlexGrow(1);
    RenderParty();
}

PartyPanel::~PartyPanel() = default;

void PartyPanel::RenderParty()
{
    const Loc& loc = _app.Loc;
    const auto& party = _app.Party.Current();
    _info.Clear();
    _info.Add(Keep(Ui::Label(loc.T("party.title"), "subtitle")));
    Root->ToggleClass("party--none", !party);
    if (!party)
    {
        _info.Add(Keep(Ui::Label(loc.T("party.empty"), "muted"))).Style().WhiteSpace(WhiteSpace::Normal);
        const auto create = [this] { Safe(_app, _app.Party.CreateAsync()); };
        _info.Add(Keep(Ui::Row("wrap"))).Add(Ui::Button(loc.T("party.create"), create, "btn--primary"));
        DropPartyChat();
        return;
    }
    const bool leading = party->LeaderId == _app.Account.UserId();
    for (const PartyMemberDto& member : party->Members)
        AddMember(member, leading);
    const std::string count = loc.T("party.count", {loc.Number(std::ssize(party->Members)), loc.Number(party->MaxSize)});
    _info.Add(Keep(Ui::Row("wrap"))).Add(Ui::Label(count, "muted", "grow"));
    AddActions(*party);
    _info.Add(Keep(Ui::Label(loc.T("voice.in_game_hint"), "muted", "small"))).Style().WhiteSpace(WhiteSpace::Normal);
    ShowChat(party->ConversationId);
}

void PartyPanel::AddMember(const PartyMemberDto& member, bool leading)
{
    const Loc& loc = _app.Loc;
    const bool isMe = member.UserId == _app.Account.UserId();
    Element& row = _info.Add(Keep(Ui::Row("list-item")));
    row.Add(Ui::Dot(DotOf(member.Avatar)));
    Element& words = row.Add(Ui::Column("grow"));
    Element& name = words.Add(Ui::Row("wrap"));
    name.Add(Ui::Label(member.NameWithTag()));
    if (member.IsLeader)
        name.Add(Ui::Label(loc.T("party.leader_badge"), "badge", "small"));
    if (member.IsBot)
        name.Add(Ui::Label(loc.T("bots.badge"), "badge", "small"));
    words.Add(Ui::Label(StatusOf(loc, member, isMe), "muted", "small"));

    if (!leading || isMe)
        return;
    if (member.IsBot)
        row.Add(Ui::Button("×", [this, id = member.UserId] { Safe(_app, _app.Party.KickAsync(id)); }, "btn--icon", "btn--ghost"));
    else
        row.Add(Ui::Button("…", [this, member] { OpenMenu(member); }, "btn--icon", "btn--ghost"));
}

void PartyPanel::OpenMenu(const PartyMemberDto& member)
{
    const Loc& loc = _app.Loc;
    App& app = _app;
    UiRoot::Instance()->Modal(member.NameWithTag(), "",
                              {{loc.T("party.make_leader"), [&app, id = member.UserId] { Safe(app, app.Party.PromoteAsync(id)); }},
                               {loc.T("party.remove_member"), [&app, id = member.UserId] { Safe(app, app.Party.KickAsync(id)); }},
                               {loc.T("common.cancel"), {}}});
}

void PartyPanel::AddActions(const PartyDto& party)
{
    const Loc& loc = _app.Loc;
    const std::string me = _app.Account.UserId();
    Element& actions = _info.Add(Keep(Ui::Row("wrap", "party__actions")));
    if (party.LeaderId != me)
    {
        const auto mine = std::ranges::find(party.Members, me, &PartyMemberDto::UserId);
        const bool ready = mine != party.Members.end() && mine->Ready;
        const auto toggle = [this, ready] { Safe(_app, _app.Party.SetReadyAsync(!ready)); };
        actions.Add(Ui::Button(loc.T(ready ? "party.unready" : "party.ready"), toggle, ready ? "btn--ghost" : "btn--primary"));
    }
    actions.Add(Ui::Button(loc.T("party.invite"), [this] { _home.Select("friends"); }, "btn--ghost"));
    actions.Add(Ui::Button(loc.T("party.leave"), [this] { Safe(_app, _app.Party.LeaveAsync()); }, "btn--ghost"));
}

void PartyPanel::ShowChat(const std::string& conversation)
{
    if (conversation.empty())
        return DropPartyChat();
    if (_chat && _chatId == conversation)
        return;
    _chat = std::make_unique<ChatPanel>(_app);
    _chatId = conversation;
    _chat->Root->Style().Width(Percent(100));
    _chat->SetChannels({{"party:" + conversation, _app.Loc.T("chat.party")}});
    _scroll.Add(_chat->Root);
}

void PartyPanel::DropPartyChat()
{
    _chat.reset();
    _chatId.clear();
}

}
