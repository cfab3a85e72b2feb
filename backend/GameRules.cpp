#include "backend/GameRules.h"

#include <algorithm>

#include "base/Text.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Backend
{

using namespace Zuvo::Platform::Logic;

namespace
{

constexpr int AnomalyProtocol = 19;    ///< ScpGames::Protocol, until the backend links that game's rules.

constexpr size_t LargestLevel = 32768, LargestPlot = 500, MostParts = 120;

constexpr std::string_view Farm =
    R"json({"v":6,"money":0.0,"speed":0.0,"treadmill":0,"trails":1,"pen":0,"incubators":2,"lock":0,"traps":3,
"rebirths":0,"bestBiome":0,"nextPetId":2,"pets":[{"id":1,"s":"meadow.chick","b":0,"m":0,"z":1.0,"st":0,"eq":true}],"eggs":[],
"index":["meadow.chick"],"items":{"crystals":0,"parasites":0,"chests":0,"tokens":0,"potions":0,"charms":0,"luminous":0,"riftEggs":0,
"samples":0,"droneParts":0,"speedBoosts":0,"luckBoosts":0,"serums":0,"labTickets":0,"butterflies":0,"essences":0,"stars":0,"candy":0,
"tickets":0},"sakura":false,"mastery":0,"lostParts":0,"blaster":false,"chompy":0,"labPity":0,"mechPoints":0,"owed":[],"forest":false,
"tree":0,"net":false,"lute":false,"mushrooms":false,"mounts":[],"echo":0,"stats":{"hatched":0,"stolen":0,"lost":0,"caught":0,"snatched":0}})json";

JsonObject Part(std::string_view type, double y, double z, double w = 0, double d = 0)
{
    JsonObject part{{"t", type}, {"x", 0}, {"y", y}, {"z", z}};
    if (w > 0)
    {
        part["w"] = w;
        part["h"] = 1;
        part["d"] = d;
        part["r"] = 0;
    }
    return part;
}

}

int GameRules::ProtocolOf(std::string_view gameId)
{
    return GameIds::IsScp(gameId) ? AnomalyProtocol : ProtocolVersions::For(gameId);
}

JsonObject GameRules::StarterLevel(const std::string& name)
{
    // A pad to start on, a walkway with a checkpoint, a pad to finish on.
    return {{"v", 1},
            {"name", name},
            {"parts", JsonArray{Part("platform", 10, 0, 10, 8), Part("spawn", 10.5, -1), Part("platform", 10, 14, 4, 20),
                                Part("checkpoint", 10.5, 14), Part("platform", 10, 30, 10, 8), Part("finish", 10.5, 31)}}};
}

std::optional<std::string> GameRules::LevelFault(const Json& map)
{
    const JsonView view(map);
    const size_t name = Utf16Length(Trim(view["name"].Text())), parts = view["parts"].Array() ? view["parts"].Size() : 0;
    if (view["v"].Int() != 1)
        return "bad_version";
    if (name < 3 || name > 32)
        return "bad_name";
    if (parts == 0 || parts > MostParts || WriteJson(map).size() > LargestLevel)
        return "part_count";
    return std::nullopt;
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
