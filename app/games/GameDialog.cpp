#include "app/games/GameDialog.h"

#include <algorithm>

#include "app/Refusals.h"
#include "app/games/GameArt.h"
#include "app/games/GameRecords.h"
#include "app/games/GuideLegend.h"
#include "app/games/Places.h"
#include "app/games/Queueing.h"
#include "app/games/StageList.h"
#include "app/home/HomeScreen.h"
#include "base/Text.h"
#include "engine/world/Tasks.h"
#include "games/scp/session/ScpPlay.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/account/AccountService.h"
#include "platform/core/social/CatalogClient.h"
#include "platform/core/social/PartyClient.h"
#include "platform/core/social/ProgressClient.h"
#include "platform/logic/GameIds.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::App
{

namespace GameIds = Logic::GameIds;

namespace
{

constexpr std::string_view Quick = "QUICK", Private = "PRIVATE";

}

// The dialog

std::string GameDialog::TitleOf(const GameCardDto& game) const
{
    const std::string& title = game.Card.Title.Get(_app.Loc.Language());
    return title.empty() ? game.GameId : title;
}

std::function<void()> GameDialog::BackTo(std::string_view gameId)
{
    return [this, id = std::string(gameId)] { OpenGameFor(id); };
}

void GameDialog::OpenGameFor(std::string_view gameId)
{
    if (const GameCardDto* game = _app.Catalog.Find(gameId))
        OpenGame(*game);
}

void GameDialog::OpenGame(const GameCardDto& game)
{
    const Loc& loc = _app.Loc;
    UiRoot& ui = *UiRoot::Instance();
    const std::string title = TitleOf(game);
    const int people = _app.Party.PeopleCount(), limit = std::min(game.PartyLimit, game.MaxPlayers);
    if (people > limit)
    {
        ui.Modal(loc.T("party.too_large_title"), loc.T("party.too_large_body", {title, loc.Number(people), loc.Number(limit)}),
                 {{loc.T("common.ok"), {}, true}});
        return;
    }
    if (!_app.Party.IsLeader(_app.Account.UserId()))
        return ui.Toast(loc.T("party.leader_starts"));

    Choices choices = ChoicesFor(game, people >= 2);
    choices.insert(choices.begin(), {loc.T("common.cancel"), {}});
    choices.push_back({loc.T("game.guide"), [this, game] { ShowGuide(game); }});
    Element& modal = ui.Modal(title, game.Card.Description.Get(loc.Language()), std::move(choices));
    AddRecords(modal, game);
    AddArt(modal, game);
}

void GameDialog::InsertAboveButtons(Element& modal, std::shared_ptr<Element> element)
{
    Element& panel = *modal.Find("modal");
    panel.Insert(panel.ChildCount() - 1, std::move(element));
}

void GameDialog::InsertList(Element& modal, std::shared_ptr<Element> list)
{
    if (ScrollView* text = modal.Find<ScrollView>(""))
        text->Style().FlexShrink(0);
    InsertAboveButtons(modal, std::move(list));
}

void GameDialog::AddArt(Element& modal, const GameCardDto& game)
{
    Element& panel = *modal.Find("modal");
    auto art = Ui::Column("modal__art");
    art->SetPickable(false);
    art->SetImage(GameArt::For(game.GameId, game.Card.Accent));
    panel.AddClass("modal--art");
    panel.Insert(0, std::move(art));
}

void GameDialog::AddRecords(Element& modal, const GameCardDto& game)
{
    const Loc& loc = _app.Loc;
    const auto add = [&](const std::string& text) -> Ref<Label>
    {
        auto line = Ui::Label(text, "small", "record");
        line->Style().WhiteSpace(WhiteSpace::Normal);
        const Ref<Label> added = *line;
        InsertAboveButtons(modal, std::move(line));
        return added;
    };
    if (game.GameId == GameIds::Quillnap)
        return Start(GameRecords::FillEggFarm(_app, add(loc.T("quillnap.record.loading"))));
    if (game.GameId == GameIds::TownLife)
        return;
    const Ref<Label> record = add(ProgressClient::Line(loc, game.GameId, _app.Progress.For(game.GameId)));
    if (!_app.Progress.Loaded())
        Start(GameRecords::FillRecord(_app, record, game.GameId));
    if (game.GameId == GameIds::Survival)
    {
        Start(_survival.FillCamp(add(loc.T("survival.camp.line_loading"))));
        Start(_survival.FillClass(add(loc.T("survival.camp.line_loading"))));
    }
}

void GameDialog::ShowGuide(const GameCardDto& game)
{
    const Loc& loc = _app.Loc;
    Element& modal = UiRoot::Instance()->Modal(loc.T("game.guide_title", {TitleOf(game)}), loc.T("guide." + game.GameId),
                                               {{loc.T("common.ok"), BackTo(game.GameId), true}});
    Element& panel = *modal.Find("modal");
    panel.AddClass("guide");
    if (auto legend = GuideLegend::Build(game.GameId, loc, _app.Input.Active()))
    {
        ScrollView* body = panel.Find<ScrollView>("");
        (body ? static_cast<Element&>(*body) : panel).Insert(body ? 0 : 1, std::move(legend));
    }
}

// Ways into a game

GameDialog::Choices GameDialog::ChoicesFor(const GameCardDto& game, bool friends)
{
    const Loc& loc = _app.Loc;
    const std::string id = game.GameId;
    const auto queue = [this, id](std::string_view mode, std::optional<std::string> map = {})
    { return [this, id, mode, map] { Queue(id, mode, map); }; };

    if (const auto staged = StagedPlay::Of(id))
    {
        Choices choices = StagedChoices(*staged, friends);
        if (GameIds::IsScp(id))
            choices.push_back({loc.T("scp.file"), [this, game] { ShowScpFile(game); }});
        return choices;
    }
    Choices choices;
    if (id == GameIds::Creative)
    {
        choices.push_back({loc.T("creative.my_plot"), [this] { Start(Places::GoToPlot(_app)); }, true});
        choices.push_back({loc.T("creative.challenge"), queue(Quick)});
        if (friends)
            choices.push_back({loc.T("creative.private_challenge"), queue(Private)});
        return choices;
    }
    if (id == GameIds::Survival)
    {
        choices.push_back({loc.T("survival.camp.play"), [this] { _survival.PlayCamp(); }, true});
        choices.push_back({loc.T("survival.quick_mission"), queue(Quick)});
    }
    else
        choices.push_back({loc.T("game.play"), queue(Quick), true});
    if (friends)
        choices.push_back({loc.T("game.private_room"), queue(Private)});

    if (id == GameIds::Survival)
    {
        choices.push_back({loc.T("game.tutorial"), queue(Private, "survival.tutorial")});
        choices.push_back({loc.T("survival.class.open"), [this] { Start(_survival.ShowClasses()); }});
        choices.push_back({loc.T("survival.difficulty.open"), [this] { Start(_survival.ShowDifficulty()); }});
    }
    else if (id == GameIds::Parkour)
        choices.push_back({loc.T("level.player_levels"), [this] { _home.ShowLevels(); }});
    return choices;
}

GameDialog::Choices GameDialog::StagedChoices(const StagedPlay& play, bool friends)
{
    const Loc& loc = _app.Loc;
    const std::string texts(play.Texts);
    const int open = play.OpenStage(_app);
    Choices choices;
    const auto start = [&](std::string_view mode) { return [this, play, open, mode] { PlayStage(play, open, mode); }; };
    if (_app.Progress.Loaded())
        choices.push_back({loc.T(texts + ".play_stage", {loc.Number(open)}), start(Quick), true});
    else
        choices.push_back({loc.T("game.play"), [this, play] { Queue(play.GameId, Quick); }, true});
    if (play.ReachableStage(_app) >= 2)
        choices.push_back({loc.T(texts + ".choose_stage"), [this, play] { ShowStages(play); }});
    if (friends)
        choices.push_back({loc.T("game.private_room"), start(Private)});
    return choices;
}

void GameDialog::Queue(std::string_view gameId, std::string_view mode, std::optional<std::string> mapId)
{
    Enter(_app, QueueFor(_app, RequestFor(_app, gameId, mode, std::move(mapId))));
}

void GameDialog::PlayStage(const StagedPlay& play, int stage, std::string_view mode)
{
    Enter(_app, play.Start(_app, stage, mode));
}

void GameDialog::ShowStages(const StagedPlay& play)
{
    const Loc& loc = _app.Loc;
    std::string progress = play.Line(loc, _app.Progress.For(play.GameId));
    if (_app.Progress.StagesOpen())
        progress += "\n" + loc.T("cheat.stages_open");
    Element& modal = UiRoot::Instance()->Modal(StageList::Title(loc, play), progress, {{loc.T("common.back"), BackTo(play.GameId)}});
    InsertList(modal, StageList::Build(_app, play, [this, play](int stage)
    {
        UiRoot::Instance()->CloseModals();
        PlayStage(play, stage, Quick);
    }));
}

void GameDialog::ShowScpFile(const GameCardDto& game)
{
    const Games::Scp::Logic::ScpGame* anomaly = Games::Scp::Logic::ScpGames::Find(game.GameId);
    if (!anomaly)
        return;
    constexpr const char* classes[] = {"safe", "euclid", "keter"};
    const Loc& loc = _app.Loc;
    const std::string kind = loc.T(std::string("scp.class.") + classes[static_cast<size_t>(anomaly->Class)]);
    Element& modal = UiRoot::Instance()->Modal(loc.T("scp.file_title", {Games::Scp::ScpPlay::NumberOf(loc, *anomaly), kind}),
                                               loc.T(game.GameId + ".file") + "\n\n" +
                                                   loc.T("scp.credit", {anomaly->ArticleTitle, anomaly->Author, anomaly->Source}),
                                               {{loc.T("common.back"), BackTo(game.GameId), true}});
    AddArt(modal, game);
}

}
