#include "backend/Shop.h"

namespace Zuvo::Backend
{

std::set<std::string> Shop::Owned(Database& db, const std::string& user)
{
    const auto items = db.All<std::string>("SELECT item FROM owned_items WHERE user = ?", user);
    return {items.begin(), items.end()};
}

JsonObject Shop::Once(Call& call, const std::function<JsonObject()>& buy)
{
    const std::string request = call.NeedText("requestId", 64);
    if (const auto stored = call.Db.One<std::string>("SELECT answer FROM receipts WHERE user = ? AND request = ?", call.User,
                                                     request))
    {
        JsonObject answer = ParseJson(*stored).as_object();
        answer["duplicate"] = true;
        return answer;
    }
    JsonObject answer = buy();
    answer["duplicate"] = false;
    call.Db.Run("INSERT INTO receipts VALUES (?, ?, ?)", call.User, request, WriteJson(answer));
    return answer;
}

JsonObject Shop::Page(Call& call)
{
    const std::set<std::string> owned = Owned(call.Db, call.User);
    JsonArray items;
    for (const StoreItem& item : call.Backend.Content.Store)
        items.push_back(JsonObject{{"id", item.Id},
                                   {"kind", item.Kind},
                                   {"ref", item.Ref},
                                   {"price", item.Price},
                                   {"name", {{"fa", item.Name.Fa}, {"en", item.Name.En}}},
                                   {"owned", owned.contains(item.Id)}});
    return {{"balance", call.Db.Value<int>("SELECT coins FROM users WHERE id = ?", call.User)}, {"items", std::move(items)}};
}

JsonObject Shop::Buy(Call& call)
{
    return Once(
        call,
        [&]() -> JsonObject
        {
            const StoreItem* item = call.Backend.Content.FindItem(call.NeedText("itemId", 64));
            Require(item, Codes::NotFound);
            Require(!call.Db.Has("SELECT 1 FROM owned_items WHERE user = ? AND item = ?", call.User, item->Id),
                    Codes::AlreadyOwned);
            const bool paid = call.Db.Run("UPDATE users SET coins = coins - ?1 WHERE id = ?2 AND coins >= ?1", item->Price,
                                          call.User) > 0;
            Require(paid, Codes::InsufficientCoins);
            call.Db.Run("INSERT INTO owned_items VALUES (?, ?)", call.User, item->Id);
            return {{"itemId", item->Id}, {"balance", call.Db.Value<int>("SELECT coins FROM users WHERE id = ?", call.User)}};
        });
}

}
