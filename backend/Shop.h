#pragma once

#include <optional>
#include <set>

#include "backend/Core.h"
#include "platform/records/StoreRecords.h"

namespace Zuvo::Backend
{

/// What coins buy.
namespace Shop
{

std::set<std::string> Owned(Database& db, const std::string& user);
/// The answer to the call's `requestId`, if it came before.
std::optional<std::string> Receipt(const Call& call);
void KeepReceipt(const Call& call, const std::string& answer);

/// Buys once per `requestId`: a repeat gets the first answer again, marked as a duplicate. Refusals are not remembered.
template <typename Buy>
auto Once(Call& call, Buy buy)
{
    const auto before = Receipt(call);
    auto answer = before ? FromJson<std::invoke_result_t<Buy>>(*before) : buy();
    answer.Duplicate = before.has_value();
    if (!before)
        KeepReceipt(call, ToJson(answer));
    return answer;
}

StorePage Page(Call& call);
PurchaseResult Buy(Call& call);

}

}
