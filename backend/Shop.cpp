#include "backend/Shop.h"

namespace Zuvo::Backend
{

std::set<std::string> Shop::Owned(Database& db, const std::string& user)
{
    const auto items = db.All<std::string>("SELECT item FROM owned_items WHERE user = ?", user);
    return {items.begin(), items.end()};
}

std::optional<std::string> Shop::Receipt(const Call& call)
{
    return call.Db.One<std::string>("SELECT answer FROM receipts WHERE user = ? AND request = ?", call.User, call.NeedText("requestId", 64));
}

void Shop::KeepReceipt(const Call& call, const std::string& answer)
{
    call.Db.Run("INSERT INTO receipts VALUES (?, ?, ?)", call.User, call.NeedText("requestId", 64), answer);
}

StorePage Shop::Page(Call& call)
{
    const std::set<std::string> owned = Owned(call.Db, call.User);
    StorePage page{.Balance = call.Db.Value<int>("SELECT coins FROM users WHERE id = ?", call.User)};
    for (const StoreItem& item : call.Backend.Content.Store)
        page.Items.push_back(
            {.Id = item.Id, .Kind = item.Kind, .Ref = item.Ref, .Price = item.Price, .Name = item.Name, .Owned = owned.contains(item.Id)});
    return page;
}

PurchaseResult Shop::Buy(Call& call)
{
    return Once(call, [&]() -> PurchaseResult
    {
        const StoreItem* item = call.Backend.Content.FindItem(call.NeedText("itemId", 64));
        Require(item, Codes::NotFound);
        Require(!call.Db.Has("SELECT 1 FROM owned_items WHERE user = ? AND item = ?", call.User, item->Id), Codes::AlreadyOwned);
        const bool paid = call.Db.Run("UPDATE users SET coins = coins - ?1 WHERE id = ?2 AND coins >= ?1", item->Price, call.User) > 0;
        Require(paid, Codes::InsufficientCoins);
        call.Db.Run("INSERT INTO owned_items VALUES (?, ?)", call.User, item->Id);
        return {.ItemId = item->Id, .Balance = call.Db.Value<int>("SELECT coins FROM users WHERE id = ?", call.User)};
    });
}

}
