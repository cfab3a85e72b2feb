#include "backend/GameRules.h"

#include "games/creative/logic/PlotJson.h"
#include "games/creative/logic/PlotState.h"
#include "games/parkour/logic/maps/UserMapJson.h"
#include "games/parkour/logic/maps/UserMapRules.h"
#include "games/quillnap/logic/farm/FarmJson.h"
#include "games/scp/logic/ScpGames.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Backend
{

using namespace Zuvo::Platform::Logic;
using namespace Zuvo::Games::Parkour::Logic;
using Zuvo::Games::Quillnap::Logic::FarmState;
namespace FarmJson = Zuvo::Games::Quillnap::Logic::FarmJson;
namespace Creative = Zuvo::Games::Creative::Logic;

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

/// Was this edit made before? A room sends it again when it never heard how the first went.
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

JsonObject GameRules::FreshFarm() { return FarmJson::Write(FarmState::Fresh()); }

std::optional<std::string> GameRules::FarmFault(const Json& farm)
{
    const std::string fault = FarmJson::Read(farm).Fault;
    return fault.empty() ? std::nullopt : std::optional(fault);
}

}
