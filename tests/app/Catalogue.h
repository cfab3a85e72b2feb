#pragma once

#include "engine/web/Json.h"
#include "engine/world/Files.h"
#include "platform/logic/GameIds.h"
#include "platform/records/CatalogRecords.h"

namespace Zuvo::Shell
{

/// The games as the backend lists them, with people playing.
inline Platform::GamesResponse Catalogue()
{
    using namespace Platform;
    GamesResponse games;
    for (const char* file : {"backend/games", "backend/anomalies"})
    {
        const Json table = ParseJson(Resources::Text(file).value());
        const JsonView common = JsonView(table)["common"];
        for (size_t i = 0; i < JsonView(table)["games"].Size(); ++i)
        {
            const Json entry = JsonView(table)["games"].At(i).Copy();
            GameCardDto game{.Status = "LIVE", .Playable = true};
            ReadJson(common.Copy(), game);
            ReadJson(entry, game);
            game.ProtocolVersion = Logic::ProtocolVersions::For(game.GameId);
            const Logic::GameSeats seats = Logic::GameSeats::Of(game.GameId).value();
            game.MinPlayers = seats.MinPlayers;
            game.PartyLimit = game.MaxPlayers = seats.MaxPlayers;
            game.PlayersOnline = static_cast<int>((i * 37 + 12) % 190);
            games.Games.push_back(game);
        }
    }
    return games;
}

}
