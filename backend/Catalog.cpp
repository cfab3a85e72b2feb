/*
 * Builds the catalog of games, goods, house rules, classes, rewards and names from JSON resources,
 * and answers lookups in it. Catalog::Load reads plain documents through Read, while ReadGames and
 * RulesOf handle the games and the house, which need more than a conversion. Cross-checks follow
 * once the lists they compare are filled, and a failed one throws instead of returning a partial
 * catalog. The lookups return pointers into the catalog's own vectors, or null, so a pointer holds
 * only until its vector changes.
 */
#include "backend/Catalog.h"

#include <algorithm>
#include <stdexcept>

#include <boost/describe/enum_to_string.hpp>

#include "backend/GameRules.h"
#include "engine/world/Files.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Backend
{

using namespace Zuvo::Platform::Logic;

namespace
{

Json ReadDocument(const std::string& name)
{
    const auto text = Resources::Text("backend/" + name);
    if (!text)
        throw std::runtime_error("resources/backend/" + name + ".json is missing");
    try
    {
        return ParseJson(*text);
    }
    catch (const JsonError& error)
    {
        throw std::runtime_error("resources/backend/" + name + ".json: " + error.what());
    }
}

// Catches JSON that parses but doesn't fit T. Errors from ReadDocument are already runtime_errors
// that name the file, so they pass through without a second prefix.
template <typename T>
T Read(const std::string& name)
{
    try
    {
        return FromJson<T>(ReadDocument(name));
    }
    catch (const JsonError& error)
    {
        throw std::runtime_error("resources/backend/" + name + ".json: " + error.what());
    }
}

/// The members of `over` on top of those that all have in common, object by object.
Json Merge(const Json& common, const Json& over)
{
    if (!common.is_object() || !over.is_object())
        return over;
    // Works on a copy, so the common part stays intact for the next game.
    JsonObject merged = common.get_object();
    for (const auto& member : over.get_object())
    {
        // A member that the common part lacks is created here as null, which isn't an object, so
        // the call below returns the new value whole. Common {"a": {"x": 1, "y": 2}} with {"a":
        // {"y": 3}} over it gives {"a": {"x": 1, "y": 3}}; arrays are replaced, not joined.
        Json& place = merged[member.key()];
        place = Merge(place, member.value());
    }
    return merged;
}

std::vector<Game> ReadGames(const std::string& name)
{
    const Json document = ReadDocument(name);
    const JsonView view(document);
    std::vector<Game> games;
    for (size_t i = 0; i < view["games"].Size(); ++i)
    {
        Game game = FromJson<Game>(Merge(view["common"].Copy(), view["games"].At(i).Copy()));
        game.ProtocolVersion = GameRules::ProtocolOf(game.GameId);
        // A negative protocol marks an id that the code doesn't know. Checking it before the seats
        // are read lets the error name both file and game.
        if (game.ProtocolVersion < 0)
            throw std::runtime_error("resources/backend/" + name + ".json: there is no game " + game.GameId);
        const GameSeats seats = GameSeats::Of(game.GameId).value();
        game.MinPlayers = seats.MinPlayers;
        game.MaxPlayers = seats.MaxPlayers;
        // The enumerator's own name becomes the text, and HasTeams compares it with
        // "TeamBalanced", so renaming that enumerator would change the answer.
        game.LateJoinPolicy = boost::describe::enum_to_string(seats.LateJoinPolicy, "");
        game.ReconnectSeconds = seats.ReconnectSeconds;
        games.push_back(std::move(game));
    }
    return games;
}

// The return type is a pointer to const; decltype doesn't evaluate list[0], so an empty list is
// fine and gives null. With duplicates the first match wins.
template <typename List, typename Match>
auto Find(const List& list, Match match) -> decltype(&list[0])
{
    const auto found = std::find_if(list.begin(), list.end(), match);
    return found == list.end() ? nullptr : &*found;
}

HouseRules RulesOf(const Json& house)
{
    const JsonView view(house);
    HouseRules rules;
    rules.Width = view["grid"]["width"].Int();
    rules.Depth = view["grid"]["depth"].Int();
    rules.MaxItems = view["maxItems"].Int();
    for (size_t i = 0; i < view["entrance"].Size(); ++i)
        rules.Entrance.emplace_back(view["entrance"].At(i)["x"].Int(), view["entrance"].At(i)["z"].Int());
    for (size_t i = 0; i < view["items"].Size(); ++i)
    {
        const JsonView item = view["items"].At(i);
        // Any layer other than "floor" counts as Object, a misspelt one too.
        DecorShape shape{item["id"].Text(),      item["w"].Int(),
                         item["d"].Int(),        item["layer"].Text() == "floor" ? HouseLayer::Floor : HouseLayer::Object,
                         item["maxCount"].Int(), {}};
        // Left empty when the document names no store item, and Load then skips its check for this
        // decor.
        if (item["storeItem"].Exists())
            shape.StoreItem = item["storeItem"].Text();
        // Keyed by id, so a repeated id replaces the earlier shape.
        rules.Items[shape.Id] = shape;
    }
    return rules;
}

}

bool Game::HasMap(std::string_view map) const
{
    // The default map counts even if neither list names it.
    return map == DefaultMapId || Find(Maps, [&](const MapInfo& one) { return one.MapId == map; }) ||
           std::find(MoreMaps.begin(), MoreMaps.end(), map) != MoreMaps.end();
}

bool Game::IsSpace() const { return GameIds::IsSpace(GameId); }

Catalog Catalog::Load()
{
    Catalog catalog;
    // Both files end up in one list, "games" first, so FindGame would return that entry if an id
    // stood in both.
    for (const char* file : {"games", "anomalies"})
        for (Game& game : ReadGames(file))
            catalog.Games.push_back(std::move(game));
    catalog.Store = Read<std::vector<StoreItem>>("store");
    catalog.House = ReadDocument("house");
    catalog.HouseRules = RulesOf(catalog.House);
    catalog.Classes = Read<std::vector<SurvivalClass>>("classes");
    catalog.Rewards = Read<RewardRules>("rewards");
    catalog.Start = Read<Newcomer>("newcomer");
    catalog.Names = Read<std::map<std::string, std::vector<std::string>>>("names");

    // Indexing the map adds an empty list for a missing key, so a missing list and an empty one
    // fail alike.
    for (const char* list : {"fa", "en", "bots"})
        if (catalog.Names[list].empty())
            throw std::runtime_error("resources/backend/names.json lacks " + std::string(list));
    // Needs Store and HouseRules filled already, since FindItem searches this same catalog.
    for (const auto& [id, shape] : catalog.HouseRules.Items)
        if (shape.StoreItem && !catalog.FindItem(*shape.StoreItem))
            throw std::runtime_error("The decor " + id + " is sold by " + *shape.StoreItem + ", which the store lacks");
    std::vector<Placement> furniture;
    for (size_t i = 0; i < JsonView(catalog.Start.HouseLayout).Size(); ++i)
    {
        const JsonView item = JsonView(catalog.Start.HouseLayout).At(i);
        furniture.push_back({item["item"].Text(), item["x"].Int(), item["z"].Int(), item["rot"].Int()});
    }
    // The starting layout must pass the same rules that were just read from the house document, so
    // a change to the grid or an item there can stop the start here.
    if (const auto fault = HouseLayout::Check(catalog.HouseRules, furniture, {}))
        throw std::runtime_error("The newcomer's house is wrong: " + std::string(fault->Code));
    return catalog;
}

const Game* Catalog::FindGame(std::string_view id) const
{
    return Find(Games, [id](const Game& game) { return game.GameId == id; });
}
const StoreItem* Catalog::FindItem(std::string_view id) const
{
    return Find(Store, [id](const StoreItem& item) { return item.Id == id; });
}

// Both must match, as the same ref may occur under another kind.
const StoreItem* Catalog::ItemFor(std::string_view kind, std::string_view ref) const
{
    return Find(Store, [&](const StoreItem& item) { return item.Kind == kind && item.Ref == ref; });
}

const SurvivalClass* Catalog::FindClass(std::string_view key) const
{
    return Find(Classes, [key](const SurvivalClass& one) { return one.Key == key; });
}

}
