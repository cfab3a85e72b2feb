#pragma once

#include <memory>
#include <vector>

#include "app/Names.h"
#include "engine/ui/Element.h"
#include "platform/records/CatalogRecords.h"

namespace Zuvo::Shell
{

class HomeScreen;

/// The cards that games are chosen from.
class GameCards
{
public:
    using List = std::vector<const GameCardDto*>;

    GameCards(App& app, HomeScreen& home) : _app(app), _home(home) {}

    std::shared_ptr<Element> Card(const GameCardDto& game) const;
    /// All anomaly games at once: leads to their page.
    std::shared_ptr<Element> ScpCard(const List& anomalies) const;

    /// Those of a list that are anomaly games.
    static List ScpCards(const List& games);
    /// Every game that has a card, whether it can be played now or not. Social spaces have none.
    List Games() const;

private:
    App& _app;
    HomeScreen& _home;
};

}
