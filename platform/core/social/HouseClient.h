#pragma once

#include "platform/core/ApiClient.h"
#include "platform/records/HouseRecords.h"

namespace Zuvo::Platform
{

/// Houses, read and changed. It keeps none; only the catalogue of decor stays.
class HouseClient
{
public:
    explicit HouseClient(ApiClient& api) : _api(api) {}

    Task<HouseCatalogDto> CatalogAsync();
    /// What `Logic::HouseLayout` checks edits against.
    Task<Logic::HouseRules> RulesAsync();

    Task<HouseDto> MineAsync();
    Task<HouseDto> VisitAsync(std::string ownerId);
    /// `baseVersion` is that of the house the edit began with. Refused with "VERSION_CONFLICT" when it has changed since,
    /// unless it was this client's own last save, whose answer got lost.
    Task<VersionResponse> SaveLayoutAsync(int baseVersion, std::vector<Logic::Placement> items);
    Task<HouseDto> SetVisitPolicyAsync(std::string visitPolicy);
    Task<HouseDto> SetThemeAsync(std::string theme);
    Task<> InviteAsync(std::string userId);

private:
    struct Save
    {
        int BaseVersion;
        std::vector<Logic::Placement> Items;
    };

    ApiClient& _api;
    std::optional<Save> _unanswered;    ///< The last save, when its answer got lost: the backend may have stored it.
    std::optional<HouseCatalogDto> _catalog;
};

}
