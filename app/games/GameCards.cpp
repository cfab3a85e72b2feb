#include "app/games/GameCards.h"

#include <algorithm>

#include "app/games/GameArt.h"
#include "app/home/HomeScreen.h"
#include "platform/audio/AudioDirector.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/StoreOpener.h"
#include "platform/core/social/CatalogClient.h"
#include "platform/logic/GameIds.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Shell
{

namespace
{

constexpr Color Dusk{0.07f, 0.08f, 0.12f};
constexpr Color AnomalyGround = Color::Hex(0x521412);

/// Marks of games that can't simply be played.
struct StatusBadge
{
    std::string_view Status;
    std::string_view Key;
    std::string_view Class;
};
constexpr StatusBadge StatusBadges[] = {{"DEV", "game.status.dev", "badge--dev"},
                                        {"COMING_SOON", "game.status.soon", "badge--soon"},
                                        {"MAINTENANCE", "game.status.maintenance", "badge--danger"}};

struct CardParts
{
    std::shared_ptr<Element> Card;
    Element& Badges;    ///< On the picture.
    Element& Body;
    Element& Facts;     ///< Under the title.
};

CardParts MakeCard(const std::string& title, const std::string& tagline, const Color& ground, std::shared_ptr<Texture> picture)
{
    auto card = Ui::Column("card");
    Element& art = card->Add(Ui::Column("card__art"));
    art.Style().Background(ground);
    art.SetImage(std::move(picture));
    Element& badges = art.Add(Ui::Row("wrap"));
    Element& body = card->Add(Ui::Column("card__body"));
    body.Add(Ui::Label(title, "card__title"));
    body.Add(Ui::Label(tagline, "card__tagline"));
    Element& facts = body.Add(Ui::Row("wrap", "card__facts"));
    return {card, badges, body, facts};
}

void OnTap(Element& element, std::function<void()> act)
{
    element.On(UiEventKind::Click, [act = std::move(act)](UiEvent&)
    {
        AudioDirector::Ui("ui.tap");
        act();
    });
}

}

std::shared_ptr<Element> GameCards::Card(const GameCardDto& game) const
{
    const Loc& loc = _app.Loc;
    const CardInfo& info = game.Card;
    const auto say = [&](const Localized& text) { return text.Get(loc.Language()); };
    const Color accent = Color::Parse(info.Accent).value_or(Color::Hex(0x444444));
    const CardParts parts = MakeCard(CatalogClient::Title(game, loc.Language()), say(info.Tagline), Lerp(accent, Dusk, 0.45f),
                                     GameArt::For(game.GameId, info.Accent));

    const bool supported = CatalogClient::BuildSupports(game);
    if (const std::string mood = say(info.Mood); !mood.empty())
        parts.Badges.Add(Ui::Label(mood, "badge"));
    if (const auto badge = std::ranges::find(StatusBadges, game.Status, &StatusBadge::Status); badge != std::end(StatusBadges))
        parts.Badges.Add(Ui::Label(loc.T(badge->Key), "badge", badge->Class));
    if (game.Playable && !supported)
        parts.Badges.Add(Ui::Label(loc.T("game.status.update"), "badge", "badge--danger"));

    parts.Facts.Add(Ui::Label(loc.T("game.players", {loc.Number(game.MinPlayers), loc.Number(game.MaxPlayers)}), "badge"));
    if (const auto& minutes = info.DurationMinutes; minutes.size() == 2)
        parts.Facts.Add(Ui::Label(loc.T("game.minutes", {loc.Number(minutes[0]), loc.Number(minutes[1])}), "badge"));
    parts.Facts.Add(Ui::Label(loc.T("game.style." + (info.Style.empty() ? "coop" : info.Style)), "badge"));
    if (game.PlayersOnline > 0)
        parts.Facts.Add(Ui::Label(loc.T("game.online", {loc.Number(game.PlayersOnline)}), "badge"));

    if (game.Playable && supported)
    {
        OnTap(*parts.Card, [&home = _home, id = game.GameId] { home.Games().OpenGameFor(id); });
        return parts.Card;
    }
    parts.Body.Add(Ui::Label(loc.T(game.Playable ? "game.update_required" : "game.unavailable"), "muted", "small"));
    parts.Card->AddClass("card--disabled");
    if (game.Playable)
        OnTap(*parts.Card, [&app = _app] { StoreOpener::OpenUpdatePage(app.Config); });
    return parts.Card;
}

std::shared_ptr<Element> GameCards::ScpCard(const List& anomalies) const
{
    const Loc& loc = _app.Loc;
    const std::string count = loc.Number(std::ssize(anomalies));
    const CardParts parts = MakeCard(loc.T("scp.collection.title"), loc.T("scp.collection.tagline", {count}), AnomalyGround,
                                     GameArt::For("scp", "#B0352E"));
    parts.Badges.Add(Ui::Label(loc.T("scp.collection.mood"), "badge"));
    if (std::ranges::any_of(anomalies, [](const GameCardDto* game) { return game->Status == "DEV"; }))
        parts.Badges.Add(Ui::Label(loc.T("game.status.dev"), "badge", "badge--dev"));
    parts.Facts.Add(Ui::Label(loc.T("scp.collection.count", {count}), "badge"));
    int online = 0;
    for (const GameCardDto* game : anomalies)
        online += game->PlayersOnline;
    if (online > 0)
        parts.Facts.Add(Ui::Label(loc.T("game.online", {loc.Number(online)}), "badge"));
    OnTap(*parts.Card, [&home = _home] { home.Select("scp"); });
    return parts.Card;
}

GameCards::List GameCards::Games() const
{
    List games;
    for (const GameCardDto& game : _app.Catalog.Games())
        if (!game.Card.Space)
            games.push_back(&game);
    return games;
}

GameCards::List GameCards::ScpCards(const List& games)
{
    List anomalies;
    for (const GameCardDto* game : games)
        if (Logic::GameIds::IsScp(game->GameId))
            anomalies.push_back(game);
    return anomalies;
}

}
