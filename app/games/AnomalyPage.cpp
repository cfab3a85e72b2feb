#include "app/games/GameCards.h"
#include "app/home/HomeScreen.h"
#include "app/home/Redraw.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Shell
{

namespace
{

/// One card for each anomaly, behind the card on the first tab that stands for them all.
class AnomalyPage final : public HomePage
{
public:
    explicit AnomalyPage(const PagePlace& place)
        : _app(place.App), _root(place.Root), _home(place.Home), _cards(place.App, place.Home)
    {
        if (const auto* played = std::any_cast<std::string>(&place.Subject.Unsaved))
            _played = *played;
    }

    void Render() override { ShowScp(); }
    void Changed() override
    {
        RedrawInPlace(_root, [this] { ShowScp(); });
    }
    std::optional<PageSubject> Resume() override    // For the next one of them.
    {
        return PageSubject{.Unsaved = SessionCoordinator::Instance()->Flow().GameId()};
    }

private:
    void ShowScp();

    App& _app;
    Element& _root;
    HomeScreen& _home;
    const GameCards _cards;
    std::string _played;    ///< The game that the player comes back from, until its card is in sight.
};
const bool Registered = HomePages::Register<AnomalyPage>("scp");

void AnomalyPage::ShowScp()
{
    const Loc& loc = _app.Loc;
    _root.Clear();
    Element& header = _root.Add(Ui::Row());
    header.Add(Ui::Button(loc.T("common.back"), [this] { _home.Select("games"); }, "btn--ghost"));
    header.Add(Ui::Label(loc.T("scp.collection.title"), "title"));

    ScrollView& page = _root.Add(Ui::Scroll("grow"));
    const auto note = [&](const char* key, std::string_view size)
    { page.Add(Ui::Label(loc.T(key), "muted", size)).Style().WhiteSpace(WhiteSpace::Normal); };
    note("scp.collection.about", "");
    Element& row = page.Add(Ui::Row("wrap", "cards"));
    for (const GameCardDto* game : GameCards::ScpCards(_cards.Games()))
    {
        Element& card = row.Add(_cards.Card(*game));
        if (game->GameId != _played)
            continue;
        page.ScrollTo(card);
        card.Later(std::chrono::seconds(0), [this] { _played.clear(); });    // News may replace the card before it is laid out.
    }
    note("scp.collection.license", "small");
}

}

}
