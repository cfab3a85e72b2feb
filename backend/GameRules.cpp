#include "backend/GameRules.h"

#include "games/creative/logic/PlotJson.h"
#include "games/creative/logic/PlotState.h"
#include "games/parkour/logic/maps/UserMapJson.h"
#include "games/parkour/logic/maps/UserMapRules.h"
#include "games/scp/logic/ScpGames.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Backend
{

using namespace Zuvo::Platform::Logic;
using namespace Zuvo::Games::Parkour::Logic;
namespace Creative = Zuvo::Games::Creative::Logic;

namespace
{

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
    return GameIds::IsScp(gameId) ? Games::Scp::Logic::ScpGames::Protocol : ProtocolVersions::For(gameId);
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

namespace
{

/// Of an edit that a room sends again because it never heard how the first went.
bool IsDone(const Creative::PlotOp& op, const Creative::PlotState& plot)
{
    const Creative::PlotBlock* const there = plot.Find(op.Block.Id);
    return op.Op == Creative::PlotOpKind::Remove ? !there : op.Op == Creative::PlotOpKind::Place && there && *there == op.Block;
}

}

std::vector<GameRules::PlotEdit> GameRules::EditPlot(JsonArray& blocks, const Json& edits, int64_t now, const CouldEdit& couldEdit)
{
    auto plot = Creative::PlotState::Load(Creative::PlotJson::ParseBlocks(blocks));
    std::vector<PlotEdit> results;
    if (const JsonArray* const list = edits.if_array())
        for (const Json& edit : *list)
        {
            const auto op = Creative::PlotJson::ReadOp(edit, static_cast<double>(now) / 1000.0);
            const auto mayEdit = [&](const std::string& userId) { return couldEdit(userId, static_cast<int64_t>(op->At * 1000.0)); };
            if (op && op->Block.Id > 0 && mayEdit(op->By) && IsDone(*op, plot))
                results.push_back({std::string(Creative::OpResults::Ok), true});
            else
                results.push_back({std::string(op ? plot.Apply(*op, mayEdit) : Creative::OpResults::BadOp)});
        }
    blocks = Creative::PlotJson::WriteBlocks(plot.Blocks());
    return results;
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
