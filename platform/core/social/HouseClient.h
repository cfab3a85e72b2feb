#pragma once

#include "platform/core/ApiClient.h"
#include "platform/core/UnansweredSaves.h"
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
    /// unless what is there now is one of `sent`, and only the answer got lost.
    Task<VersionResponse> SaveLayoutAsync(int baseVersion, std::vector<Logic::Placement> items, UnansweredSaves sent = {});
    Task<HouseDto> SetVisitPolicyAsync(std::string visitPolicy);
    Task<HouseDto> SetThemeAsync(std::string theme);
    Task<> InviteAsync(std::string userId);

private:
    ApiClient& _api;
    std::optional<HouseCatalogDto> _catalog;
};

}
