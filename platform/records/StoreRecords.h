#pragma once

#include <vector>

#include "engine/web/Json.h"
#include "platform/records/Localized.h"

namespace Zuvo::Platform
{

struct LedgerEntryDto
{
    std::string Id;
    int Delta = 0;    ///< Coins; negative when spent.
    int BalanceAfter = 0;
    std::string Reason;
    UtcTime CreatedAt;
};
BOOST_DESCRIBE_STRUCT(LedgerEntryDto, (), (Id, Delta, BalanceAfter, Reason, CreatedAt))

struct WalletDto
{
    int Balance = 0;
    std::vector<LedgerEntryDto> Entries;
};
BOOST_DESCRIBE_STRUCT(WalletDto, (), (Balance, Entries))

struct StoreItemDto
{
    std::string Id;
    std::string Kind;    ///< "avatar_hat", "avatar_accessory" or "decor".
    std::string Ref;     ///< Which thing of that kind it unlocks.
    int Price = 0;       ///< Coins.
    Localized Name;
    bool Owned = false;
};
BOOST_DESCRIBE_STRUCT(StoreItemDto, (), (Id, Kind, Ref, Price, Name, Owned))

struct StorePage
{
    int Balance = 0;
    std::vector<StoreItemDto> Items;
};
BOOST_DESCRIBE_STRUCT(StorePage, (), (Balance, Items))

struct PurchaseResult
{
    std::string ItemId;
    int Balance = 0;
    bool Duplicate = false;    ///< Owned already.
};
BOOST_DESCRIBE_STRUCT(PurchaseResult, (), (ItemId, Balance, Duplicate))

}
