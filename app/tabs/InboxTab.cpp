#include <algorithm>

#include "app/home/HomeScreen.h"
#include "app/tabs/TabPage.h"
#include "base/Text.h"
#include "games/creative/session/PlotVisit.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/social/ClanClient.h"
#include "platform/core/social/FriendsClient.h"
#include "platform/core/social/InboxClient.h"
#include "platform/core/social/PartyClient.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Shell
{

namespace
{

/// What happened to the player, with what they can do about it.
class InboxTab final : public TabPage
{
public:
    explicit InboxTab(const PagePlace& place) : TabPage(place) {}

    void Render() override;
    void Changed() override { Redraw(); }

private:
    void Draw();
    void Redraw()
    {
        RedrawInPlace(_root, [this] { Draw(); });
    }
    std::shared_ptr<Element> Row(const InboxItemDto& item);
    std::string Text(const InboxItemDto& item) const;
    static std::string ClanName(const InboxItemDto& item);
    void AddActions(Element& row, const InboxItemDto& item);
    void AddButton(Element& row, std::string_view text, std::string_view look, std::function<void()> click);
    /// Two buttons that answer what was asked.
    void AddAnswers(Element& row, std::string_view yes, std::function<Task<>()> accept, std::function<Task<>()> decline,
                    std::string_view success = {});
    /// `refresh`: the answer has changed more than this item.
    void Act(Task<> call, std::string_view success = {}, bool refresh = false);
};
const bool Registered = HomePages::Register<InboxTab>("inbox");

void InboxTab::Render()
{
    constexpr auto load = [](App& app) -> Task<>
    {
        co_await app.Inbox.RefreshAsync();
        co_await app.Inbox.MarkShownReadAsync();
    };
    Draw();
    Run(load(_app));
}

void InboxTab::Draw()
{
    const Loc& loc = _app.Loc;
    _root.Clear();
    ScrollView& page = _root.Add(Ui::Scroll("grow"));
    page.Add(Ui::Label(loc.T("inbox.title"), "subtitle"));
    if (_app.Inbox.Items().empty())
        page.Add(Ui::Label(loc.T("inbox.empty"), "muted"));
    for (const InboxItemDto& item : _app.Inbox.Items())
        page.Add(Row(item));
    if (_app.Inbox.HasMore())
        page.Add(Ui::Button(loc.T("inbox.more"), [this] { Act(_app.Inbox.LoadMoreAsync()); }, "btn--ghost"));
}

std::shared_ptr<Element> InboxTab::Row(const InboxItemDto& item)
{
    const Loc& loc = _app.Loc;
    auto row = Ui::Row("list-item", item.Expired ? "list-item--muted" : item.Read ? "" : "list-item--unread");
    row->Add(Ui::Label(loc.TOr("inbox.kind." + ToLowerAscii(item.Kind), "inbox.kind.system"), "badge", "inbox__kind"));
    Element& words = row->Add(Ui::Column("grow"));
    words.Add(Ui::Label(Text(item), "inbox__text"));
    std::string age = Ago(loc, item.CreatedAt, "time", "time.just_now");
    if (item.Expired)
        age += std::string(loc.Sep()) + loc.T("inbox.expired");
    words.Add(Ui::Label(age, "muted", "small"));
    if (!item.Expired)
        AddActions(*row, item);
    row->Add(Ui::Button("×", [this, id = item.Id] { Act(_app.Inbox.RemoveAsync(id)); }, "btn--icon", "btn--ghost"));
    return row;
}

// What it says

std::string InboxTab::ClanName(const InboxItemDto& item)
{
    const std::string &name = item.Data.Name, &tag = item.Data.Tag;
    if (tag.empty())
        return name.empty() ? "?" : name;
    return name + " [" + tag + "]";
}

std::string InboxTab::Text(const InboxItemDto& item) const
{
    struct Sentence
    {
        std::string_view Kind, Key;
    };
    static constexpr Sentence Sentences[] = {
        {"FRIEND_ADDED", "inbox.friend_added"},  {"FRIEND_REQUEST", "friends.request_from"}, {"PARTY_INVITE", "inbox.party_invite"},
        {"HOUSE_INVITE", "inbox.house_invite"},  {"PLOT_INVITE", "inbox.plot_invite"},       {"CLAN_INVITE", "inbox.clan_invite"},
        {"CLAN_REQUEST", "inbox.clan_request"}};

    const Loc& loc = _app.Loc;
    const std::string actor = item.Actor ? item.Actor->DisplayName : loc.T("inbox.someone");
    if (item.Kind == "PING")
    {
        const std::string key = "ping.received." + item.Data.Ping;
        return loc.T(loc.Has(key) ? key : "ping.received.come_play", {actor});
    }
    if (item.Kind == "CLAN_JOINED")
        return loc.T("inbox.clan_joined", {ClanName(item)});
    const auto sentence = std::ranges::find(Sentences, item.Kind, &Sentence::Kind);
    return sentence == std::end(Sentences) ? loc.T("inbox.system") : loc.T(sentence->Key, {actor, ClanName(item)});
}

// What to do about it

void InboxTab::AddActions(Element& row, const InboxItemDto& item)
{
    const std::string& kind = item.Kind;
    const std::string ref = item.RefId, actor = item.Actor ? item.Actor->UserId : "";
    App& app = _app;
    if (kind == "CLAN_JOINED")
        return AddButton(row, "inbox.open_clan", "btn--primary", [this] { _home.Select("clan"); });
    if (kind == "PING" || kind == "FRIEND_ADDED")
    {
        if (!actor.empty())
            AddButton(row, "party.invite", "btn--ghost", [this, actor] { Act(WithoutAnswer(_app.Party.InviteAsync(actor)), "party.invite_sent"); });
        return;
    }
    if (ref.empty())
        return;
    if (kind == "PARTY_INVITE")
        AddAnswers(row, "inbox.join", [&app, ref] { return app.Party.AcceptAsync(ref); }, [&app, ref] { return app.Party.DeclineAsync(ref); });
    else if (kind == "FRIEND_REQUEST")
        AddAnswers(row, "common.accept", [&app, ref] { return app.Friends.AcceptAsync(ref); }, [&app, ref] { return app.Friends.DeclineAsync(ref); },
                   "friends.added");
    else if (kind == "CLAN_REQUEST")
        AddAnswers(row, "common.accept", [&app, ref] { return app.Clans.AcceptRequestAsync(ref); },
                   [&app, ref] { return app.Clans.DeclineRequestAsync(ref); });
    else if (kind == "CLAN_INVITE")
        AddAnswers(row, "common.accept", [&app, ref] { return app.Clans.AcceptInviteAsync(ref); },
                   [&app, ref] { return app.Clans.DeclineInviteAsync(ref); }, "clan.joined");
    else if (kind == "HOUSE_INVITE")
        AddButton(row, "house.visit", "btn--primary", [this, ref] { _home.VisitHome(ref); });
    else if (kind == "PLOT_INVITE")
        AddButton(row, "creative.visit_plot", "btn--primary", [&app, ref] { Start(Games::Creative::GoToPlot(app, ref)); });
}

void InboxTab::AddButton(Element& row, std::string_view text, std::string_view look, std::function<void()> click)
{
    row.Add(Ui::Button(_app.Loc.T(text), std::move(click), look));
}

void InboxTab::AddAnswers(Element& row, std::string_view yes, std::function<Task<>()> accept, std::function<Task<>()> decline,
                          std::string_view success)
{
    AddButton(row, yes, "btn--primary", [this, accept = std::move(accept), success] { Act(accept(), success, true); });
    AddButton(row, "common.decline", "btn--ghost", [this, decline = std::move(decline)] { Act(decline(), {}, true); });
}

void InboxTab::Act(Task<> call, std::string_view success, bool refresh)
{
    Run(std::move(call), success, [this, refresh](bool)
    {
        Redraw();
        if (refresh)
            Run(_app.Inbox.RefreshAsync());    // Changed draws it. Somebody else may have answered what was refused.
    });
}

}

}
