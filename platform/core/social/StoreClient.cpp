/*
 * Keeps the store's items, the ids the user owns and the balance, and buys items. Load replaces
 * all three from one answer, while a purchase updates them in place; both then raise Changed. The
 * set of owned ids also tells a running load that a purchase came in between.
 */
#include "platform/core/social/StoreClient.h"

#include <algorithm>

#include "platform/core/NewId.h"

namespace Zuvo::Platform
{

Task<> StoreClient::Load()
{
    // PurchaseAsync may add an id while the answer is awaited: 3 before and 4 after means loading
    // again.
    const size_t owned = _owned.size();
    StorePage page = co_await Get<StorePage>("/v1/store");
    if (_owned.size() != owned)    // The answer may be older than what was bought meanwhile.
        co_return co_await Load();
    _items = std::move(page.Items);
    _balance = page.Balance;
    _owned.clear();
    for (const StoreItemDto& item : _items)
        if (item.Owned)
            _owned.insert(item.Id);
    Changed.Raise();
}

void StoreClient::Clear()
{
    _items.clear();
    _owned.clear();
    _balance = 0;
}

// The pointer leads into _items and holds until the next load or Clear.
const StoreItemDto* StoreClient::For(std::string_view kind, std::string_view reference) const
{
    const auto found =
        std::find_if(_items.begin(), _items.end(), [&](const StoreItemDto& item) { return item.Kind == kind && item.Ref == reference; });
    return found == _items.end() ? nullptr : &*found;
}

bool StoreClient::IsLocked(std::string_view kind, std::string_view reference) const
{
    const StoreItemDto* item = For(kind, reference);
    // A thing without an item counts as unlocked, and so does everything while no items are
    // loaded.
    return item && !_owned.contains(item->Id);
}

Task<PurchaseResult> StoreClient::PurchaseAsync(std::string itemId)
{
    // Built once, so that both attempts carry the same requestId; a new id would make the second
    // one a new purchase.
    const JsonObject body{{"itemId", itemId}, {"requestId", "p" + NewId()}};
    const int emptied = _emptied;
    std::optional<PurchaseResult> result;
    try
    {
        result = co_await _api.Post<PurchaseResult>("/v1/store/purchases", body);
    }
    catch (const ApiException& failure)
    {
        if (!failure.IsNetwork() || emptied != _emptied)    // Whoever has signed in meanwhile would pay.
            throw;
    }
    // A failure of this second attempt goes to the caller, with nothing changed here.
    if (!result)
        result = co_await _api.Post<PurchaseResult>("/v1/store/purchases", body);

    _owned.insert(itemId);
    _balance = result->Balance;
    for (StoreItemDto& item : _items)
        item.Owned |= item.Id == itemId;
    Changed.Raise();
    co_return *result;
}

}
