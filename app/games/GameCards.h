#pragma once

#include <memory>
#include <vector>

#include "app/Names.h"
#include "engine/ui/Element.h"
#include "platform/core/records/CatalogRecords.h"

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
    /// What can be played: social spaces have no card.
    List Playable() const;

private:
    App& _app;
    HomeScreen& _home;
};

}
