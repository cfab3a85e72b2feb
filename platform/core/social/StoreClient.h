#pragma once

#include <set>

#include "platform/core/social/BackendCopy.h"
#include "platform/records/StoreRecords.h"

namespace Zuvo::Platform
{

/// What coins buy, what the user owns of it, and how many coins are left.
class StoreClient final : public BackendCopy
{
public:
    explicit StoreClient(ApiClient& api) : BackendCopy(api, "Store") {}

    const std::vector<StoreItemDto>& Items() const { return _items; }
    /// Ids of store items.
    const std::set<std::string>& Owned() const { return _owned; }
    int Balance() const { return _balance; }

    /// The item that unlocks a thing; none when the thing is free.
    const StoreItemDto* For(std::string_view kind, std::string_view reference) const;
    bool IsLocked(std::string_view kind, std::string_view reference) const;
    /// Sent once more when no answer came: the backend knows a repeat and takes the coins once.
    Task<PurchaseResult> PurchaseAsync(std::string itemId);

private:
    Task<> Load() override;
    void Clear() override;

    std::vector<StoreItemDto> _items;
    std::set<std::string> _owned;
    int _balance = 0;
};

}
