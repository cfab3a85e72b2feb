#include "backend/GameRules.h"

#include <algorithm>

#include "games/parkour/logic/maps/UserMapJson.h"
#include "games/parkour/logic/maps/UserMapRules.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Backend
{

using namespace Zuvo::Platform::Logic;
using namespace Zuvo::Games::Parkour::Logic;

namespace
{

constexpr int AnomalyProtocol = 19;    ///< ScpGames::Protocol, until the backend links that game's rules.

constexpr size_t LargestPlot = 500;

constexpr std::string_view Farm =
    R"json({"v":6,"money":0.0,"speed":0.0,"treadmill":0,"trails":1,"pen":0,"incubators":2,"lock":0,"traps":3,
"rebirths":0,"bestBiome":0,"nextPetId":2,"pets":[{"id":1,"s":"meadow.chick","b":0,"m":0,"z":1.0,"st":0,"eq":true}],"eggs":[],
"index":["meadow.chick"],"items":{"crystals":0,"parasites":0,"chests":0,"tokens":0,"potions":0,"charms":0,"luminous":0,"riftEggs":0,
"samples":0,"droneParts":0,"speedBoosts":0,"luckBoosts":0,"serums":0,"labTickets":0,"butterflies":0,"essences":0,"stars":0,"candy":0,
"tickets":0},"sakura":false,"mastery":0,"lostParts":0,"blaster":false,"chompy":0,"labPity":0,"mechPoints":0,"owed":[],"forest":false,
"tree":0,"net":false,"lute":false,"mushrooms":false,"mounts":[],"echo":0,"stats":{"hatched":0,"stolen":0,"lost":0,"caught":0,"snatched":0}})json";

}

int GameRules::ProtocolOf(std::string_view gameId)
{
    return GameIds::IsScp(gameId) ? AnomalyProtocol : ProtocolVersions::For(gameId);
}

JsonObject GameRules::StarterLevel(const std::string& name)
{
    return UserMapJson::ToJson(UserMapRules::Starter(name));
}

std::optional<std::string> GameRules::LevelFault(const Json& map)
{
    if (!map.is_object())
        return "bad_version";
    if (WriteJson(map).size() > UserMapRules::MaxJsonBytes)
        return "part_count";
    const auto problem = UserMapRules::Check(UserMapJson::Parse(map));
    return problem ? std::optional<std::string>(problem->Code) : std::nullopt;
}

std::string GameRules::EditPlot(JsonArray& blocks, const Json& edit)
{
    const JsonView view(edit);
    const std::string kind = view["op"].Text();
    const int id = view["id"].Int();
    const auto block = std::find_if(blocks.begin(), blocks.end(),
                                    [id](const Json& one) { return JsonView(one)["id"].Int() == id; });
    if (id <= 0)
        return "bad_op";
    if (kind == "remove")
    {
        if (block == blocks.end())
            return "repeated";
        blocks.erase(block);
        return "ok";
    }
    const int turns = view["rot"].Int();
    if (turns < 0 || turns > 3)
        return "bad_rotation";
    if (kind == "rotate")
    {
        if (block == blocks.end())
            return "not_found";
        block->as_object()["rot"] = turns;
        return "ok";
    }
    if (kind != "place")
        return "bad_op";

    JsonObject placed;
    for (const char* member : {"id", "x", "y", "z"})
        placed[member] = view[member].Int();
    placed["kind"] = view["kind"].Text();
    placed["rot"] = turns;
    if (block != blocks.end())
        return block->get_object() == placed ? "repeated" : "duplicate_id";
    const auto sameCell = [&](const Json& one)
    {
        return std::all_of(std::begin("xyz"), std::end("xyz") - 1,
                           [&](char axis) {
                               return one.get_object().at({&axis, 1}) == placed.at({&axis, 1});
                           });
    };
    if (std::any_of(blocks.begin(), blocks.end(), sameCell))
        return "occupied";
    if (blocks.size() >= LargestPlot)
        return "limit";
    blocks.push_back(std::move(placed));
    return "ok";
}

JsonObject GameRules::FreshFarm()
{
    static const JsonObject farm = ParseJson(Farm).as_object();
    return farm;
}

bool GameRules::IsFarm(const Json& farm)
{
    const JsonView view(farm);
    return view["v"].Int() >= 1 && view["pets"].Array() && view["index"].Array() && view["stats"].Object();
}

}
