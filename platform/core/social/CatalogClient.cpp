#include "platform/core/social/CatalogClient.h"

#include <algorithm>

#include "platform/logic/GameIds.h"

namespace Zuvo::Platform
{

Task<> CatalogClient::Load()
{
    GamesResponse answer = co_await Get<GamesResponse>("/v1/catalog/games");
    _games = std::move(answer.Games);
    Changed.Raise();
}

const GameCardDto* CatalogClient::Find(std::string_view gameId) const
{
    const auto found = std::find_if(_games.begin(), _games.end(), [&](const GameCardDto& card) { return card.GameId == gameId; });
    return found == _games.end() ? nullptr : &*found;
}

std::string CatalogClient::Title(std::string_view gameId, std::string_view language) const
{
    const GameCardDto* card = Find(gameId);
    return card ? Title(*card, language) : std::string(gameId);
}

std::string CatalogClient::Title(const GameCardDto& card, std::string_view language)
{
    const std::string& title = card.Card.Title.Get(language);
    return title.empty() ? card.GameId : title;
}

std::string CatalogClient::MapName(std::string_view gameId, std::string_view mapId, std::string_view language) const
{
    if (const GameCardDto* card = Find(gameId); card && !mapId.empty())
        for (const MapDto& map : card->Maps)
            if (map.MapId == mapId)
                return map.Name.Get(language);
    return {};
}

bool CatalogClient::BuildSupports(const GameCardDto& card)
{
    return Logic::ProtocolVersions::For(card.GameId) == card.ProtocolVersion;
}

JsonObject CatalogClient::SpokenProtocols() const
{
    JsonObject versions;
    for (const GameCardDto& game : _games)
        if (Logic::ProtocolVersions::IsCompiledIn(game.GameId))
            versions[game.GameId] = Logic::ProtocolVersions::For(game.GameId);
    return versions;
}

}
