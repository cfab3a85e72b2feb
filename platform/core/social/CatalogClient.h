#pragma once

#include "platform/core/social/BackendCopy.h"
#include "platform/records/CatalogRecords.h"

namespace Zuvo::Platform
{

/// Which games there are, in the order they are shown.
class CatalogClient final : public BackendCopy
{
public:
    explicit CatalogClient(ApiClient& api) : BackendCopy(api, "Catalogue") {}

    const std::vector<GameCardDto>& Games() const { return _games; }
    const GameCardDto* Find(std::string_view gameId) const;
    /// The id itself when it isn't known.
    std::string Title(std::string_view gameId, std::string_view language) const;
    static std::string Title(const GameCardDto& card, std::string_view language);
    /// Empty when it isn't known.
    std::string MapName(std::string_view gameId, std::string_view mapId, std::string_view language) const;
    /// This build speaks the game's protocol. Others are shown, but not offered.
    static bool BuildSupports(const GameCardDto& card);
    /// The protocol of each game that this build knows, by game id: for calls that leave it to the backend which game it will be.
    JsonObject SpokenProtocols() const;

private:
    Task<> Load() override;
    void Clear() override { _games.clear(); }

    std::vector<GameCardDto> _games;
};

}
