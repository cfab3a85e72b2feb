#include "app/home/HomeScreen.h"
#include "app/tabs/TabPage.h"
#include "base/Text.h"
#include "games/parkour/logic/maps/UserMapRules.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/ZuvoInput.h"
#include "platform/core/account/AccountService.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/core/social/PartyClient.h"
#include "platform/logic/BackendWords.h"
#include "platform/logic/GameIds.h"
#include "platform/records/LevelRecords.h"
#include "platform/ui/EnterSends.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Shell
{

namespace
{

namespace MapRules = Games::Parkour::Logic::UserMapRules;

struct Shelves
{
    MyLevelsPage Mine;
    PublishedLevelsPage Published;
};

Task<Shelves> Fetch(ApiClient& api)
{
    const MyLevelsPage mine = co_await api.Get<MyLevelsPage>("/v1/levels/mine");
    const PublishedLevelsPage published = co_await api.Get<PublishedLevelsPage>("/v1/levels?limit=30");
    co_return Shelves{mine, published};
}

/// The same call plays again from the result screen.
Task<> StartPlaying(App& app, Matchmaking::QueueStart play)
{
    const Matchmaking::QueueStart start = [&app, play] { return Matchmaking::TakeSeat(app, play); };
    const bool going = co_await TryOrTell(app, start(), 5.0f, EnterTexts);
    if (!going)
        co_return;
    Matchmaking::Remember("level", start);
    Say(app, "level.play_starting");
}

/// Parkour levels: the player's own, to build, and everybody's, to play.
class LevelsView final : public TabPage
{
public:
    explicit LevelsView(const PagePlace& place) : TabPage(place) {}

    void Render() override;

private:
    Task<> Load();
    void Draw(const Shelves& shelves);
    std::shared_ptr<Element> OwnRow(const MyLevelDto& level);
    std::shared_ptr<Element> PublicRow(const PublishedLevelDto& level);

    void Create(std::string_view name);
    /// Opens the level in the editor once the call has answered with it.
    Task<> Open(Task<LevelDto> level);
    void Play(const std::string& levelId, std::string_view mode);
    void Report(const std::string& levelId, const std::string& ownerId);

    bool _opening = false;
};
const bool Registered = HomePages::Register<LevelsView>("levels");

void LevelsView::Render()
{
    _root.Clear();
    _root.Add(Ui::Label(_app.Loc.T("common.loading"), "muted"));
    Start(Load());
}

Task<> LevelsView::Load()
{
    const Ref<LevelsView> self = this;
    Shelves shelves;
    const bool loaded = co_await TryOrTell(_app, Into(shelves, Fetch(_app.Api)));
    if (!self)
        co_return;
    if (loaded)
        Draw(shelves);
    else
        _home.Back();
}

void LevelsView::Draw(const Shelves& shelves)
{
    const Loc& loc = _app.Loc;
    _root.Clear();
    ScrollView& page = _root.Add(Ui::Scroll("grow"));
    Element& head = page.Add(Ui::Row());
    head.Add(Ui::Button("‹", [this] { _home.Back(); }, "btn--icon", "btn--ghost"));
    head.Add(Ui::Label(loc.T("level.title"), "subtitle", "grow"));
    page.Add(Ui::Paragraph(loc.T("level.intro"), "muted"));
    Element& create = page.Add(Ui::Row());
    TextField& name = create.Add(Ui::Styled(Ui::Field(loc.T("level.name_placeholder"), false, MapRules::MaxNameLength), "grow"));
    const auto send = [this, &name] { Create(name.Value()); };
    create.Add(Ui::Button(loc.T("level.create"), send, "btn--primary"));
    EnterSends({&name}, send);

    const auto section = [&](const std::string& title, const auto& levels, auto row)
    {
        page.Add(Ui::Label(loc.T(title), "subtitle"));
        if (levels.empty())
            page.Add(Ui::Paragraph(loc.T(title + "_empty"), "muted"));
        for (const auto& level : levels)
            page.Add((this->*row)(level));
    };
    section("level.mine", shelves.Mine.Levels, &LevelsView::OwnRow);
    section("level.published", shelves.Published.Levels, &LevelsView::PublicRow);
}

std::shared_ptr<Element> LevelsView::OwnRow(const MyLevelDto& level)
{
    const Loc& loc = _app.Loc;
    std::string line = loc.T("level.status." + ToLowerAscii(level.Status));
    if (level.Published)
        line += std::string(loc.Sep()) + loc.T("level.plays", {loc.Number(level.Plays)});
    auto row = Ui::Row("list-item");
    Element& words = row->Add(Ui::Column("grow"));
    words.Add(Ui::Label(Isolate(level.Name)));
    words.Add(Ui::Label(line, "muted", "small"));
    row->Add(Ui::Button(loc.T("level.edit"), [this, id = level.LevelId] { Start(Open(_app.Api.Get<LevelDto>("/v1/levels/" + id))); }, "btn--ghost"));
    return row;
}

std::shared_ptr<Element> LevelsView::PublicRow(const PublishedLevelDto& level)
{
    const Loc& loc = _app.Loc;
    const std::string id = level.LevelId, owner = level.Owner.UserId;
    const std::string by = NameWithClanTag(level.Owner.ClanTag, level.Owner.DisplayName);
    auto row = Ui::Row("list-item");
    Element& words = row->Add(Ui::Column("grow"));
    words.Add(Ui::Label(Isolate(level.Name)));
    words.Add(Ui::Label(loc.T("level.by", {Isolate(by)}) + std::string(loc.Sep()) + loc.T("level.plays", {loc.Number(level.Plays)}), "muted", "small"));
    row->Add(Ui::Button(loc.T("game.play"), [this, id] { Play(id, Matchmaking::Quick); }, "btn--primary"));
    if (_app.Party.PeopleCount() > 1)
        row->Add(Ui::Button(loc.T("game.private_room"), [this, id] { Play(id, Matchmaking::Private); }, "btn--ghost"));
    if (!owner.empty() && owner != _app.Account.UserId())
        row->Add(Ui::Button(loc.T("level.report"), [this, id, owner] { Report(id, owner); }, "btn--ghost"));
    return row;
}

// What the player does

void LevelsView::Create(std::string_view name)
{
    name = Trim(name);
    if (Utf16Length(name) < MapRules::MinNameLength)
        return SayBad(_app.Loc.T("level.invalid.bad_name"));
    Start(Open(_app.Api.Post<LevelDto>("/v1/levels", JsonObject{{"name", name}})));
}

Task<> LevelsView::Open(Task<LevelDto> level)
{
    if (std::exchange(_opening, true))    // Each call would make another course.
        co_return;
    const Ref<LevelsView> self = this;
    LevelDto opened;
    const bool answered = co_await TryOrTell(_app, Into(opened, std::move(level)));
    if (!self)
        co_return;
    _opening = false;
    if (answered)
        _home.OpenLevelEditor(std::move(opened));
}

void LevelsView::Play(const std::string& levelId, std::string_view mode)
{
    const JsonObject body{{"mode", mode},
                          {"protocolVersion", Logic::ProtocolVersions::Parkour},
                          {"platform", AccountService::PlatformId},
                          {"inputType", _app.Input.BackendInputType()}};
    const auto play = [&app = _app, path = "/v1/levels/" + levelId + "/play", body] { return app.Api.Post<void>(path, body); };
    Start(StartPlaying(_app, play));
}

void LevelsView::Report(const std::string& levelId, const std::string& ownerId)
{
    const Loc& loc = _app.Loc;
    const JsonObject body{{"targetUserId", ownerId}, {"context", "map"}, {"refId", levelId}, {"reason", "INAPPROPRIATE_CONTENT"}};
    const auto report = [this, body] { Run(_app.Api.Post<void>("/v1/reports", body), "level.reported"); };
    UiRoot::Instance()->Modal(loc.T("level.report_title"), loc.T("level.report_body"),
                              {{loc.T("common.cancel"), {}}, {loc.T("level.report"), IfHere(report), true}});
}

}

}
