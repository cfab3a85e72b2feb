#include "backend/Farms.h"
#include "backend/GameRules.h"
#include "backend/Homes.h"
#include "backend/Levels.h"
#include "backend/People.h"
#include "backend/Rewards.h"
#include "backend/Survival.h"
#include "backend/Workers.h"
#include "platform/logic/MapIds.h"

// What a session's worker reads and writes of its map: a house, a level, a plot, a camp, the farms of its players.
namespace Zuvo::Backend
{

namespace MapIds = Platform::Logic::MapIds;

namespace
{

/// How long a room's edits may be on their way here, on top of the age they come with.
constexpr int64_t EditTravelMs = 1000;

/// The user in the name of the session's map, as in "plot.<user>".
std::string OwnerOf(const Call& call, std::string_view kind)
{
    const std::string map = call.Db.Value<std::string>("SELECT map FROM sessions WHERE id = ?", Workers::OwnSession(call));
    Require(map.starts_with(kind), Codes::NotFound);
    return map.substr(kind.size());
}

void RequirePlayer(const Call& call)
{
    Require(call.Db.Has("SELECT 1 FROM seats WHERE session = ? AND user = ?", Workers::OwnSession(call), call.Ids[1]),
            Codes::NotFound);
}

}

HouseDto Workers::House(Call& call)
{
    const std::string owner = OwnerOf(call, MapIds::House);
    return Homes::HouseOf(call.Backend, owner, owner);
}

LevelVersionDto Workers::Level(Call& call)
{
    const auto version = call.Db
                             .One<std::optional<std::string>>("SELECT level_version FROM sessions WHERE id = ?",
                                                              Workers::OwnSession(call))
                             .value_or(std::nullopt);
    Require(version.has_value(), Codes::NotFound);
    return Levels::VersionRecord(call.Db, *version);
}

PlotDto Workers::Plot(Call& call)
{
    return Homes::PlotOf(call.Db, OwnerOf(call, MapIds::Plot));
}
PlotEditorsDto Workers::PlotEditors(Call& call)
{
    return {Homes::EditorsOf(call.Db, OwnerOf(call, MapIds::Plot))};
}

PlotEditsResult Workers::EditPlot(Call& call)
{
    const std::string owner = OwnerOf(call, MapIds::Plot);
    PlotDto plot = Homes::PlotOf(call.Db, owner);

    const auto couldEdit = [&](const std::string& by, int64_t when)
    {
        return by == owner || std::ranges::find(plot.Editors, by) != plot.Editors.end() ||
               call.Db.Has("SELECT 1 FROM former_editors WHERE user = ? AND editor = ? AND until >= ?", owner, by, when - EditTravelMs);
    };
    PlotEditsResult answer;
    bool refused = false, changed = false, repeats = false;
    for (const GameRules::PlotEdit& edit : GameRules::EditPlot(plot.Blocks, JsonView(call.Body)["ops"].Copy(), call.Backend.Now(), couldEdit))
    {
        repeats |= edit.Repeated;
        changed |= edit.Result == "ok" && !edit.Repeated;
        refused |= edit.Result != "ok";
        answer.Results.emplace_back(edit.Result);
    }
    if (changed)
        call.Db.Run("UPDATE plots SET blocks = ?, revision = revision + 1 WHERE user = ?", WriteJson(plot.Blocks), owner);

    // Sending the whole plot costs everybody their undo: only a room that really holds something else gets it. One whose last answer was
    // lost is a revision behind and sends the same edits again.
    const int base = call.Int("baseRevision");
    const bool stale = base != plot.Revision && !(repeats && base == plot.Revision - 1);
    answer.Revision = plot.Revision + changed;
    answer.Editors = plot.Editors;
    if (refused || stale)
        answer.Blocks = plot.Blocks;
    return answer;
}

JsonObject Workers::Camp(Call& call)
{
    return Survival::CampFor(call.Backend, OwnerOf(call, MapIds::Camp));
}

OkResponse Workers::SaveCamp(Call& call)
{
    Require(call.Body.is_object(), Codes::BadRequest);
    Survival::SaveCamp(call.Backend, OwnerOf(call, MapIds::Camp), call.Body.get_object());
    return Ok;
}

JsonObject Workers::Farm(Call& call)
{
    // Once they have gone, the next room has the farm.
    Require(call.Db.Has("SELECT 1 FROM seats WHERE session = ? AND user = ? AND status != 'LEFT'", Workers::OwnSession(call),
                        call.Ids[1]),
            Codes::NotFound);
    return Farms::Open(call.Backend, call.Ids[1], call.Ids[0]);
}

OkResponse Workers::SaveFarm(Call& call)
{
    RequirePlayer(call);
    Farms::Save(call.Backend, call.Ids[1], call.Ids[0], call.Body);
    return Ok;
}

/// Eggs change hands: all these farms are saved, or none.
OkResponse Workers::SaveFarms(Call& call)
{
    const JsonObject* farms = JsonView(call.Body)["farms"].Object();
    Require(farms, Codes::BadRequest);
    const std::string& session = Workers::OwnSession(call);
    JsonArray elsewhere;
    for (const auto& [user, farm] : *farms)
        if (!Farms::Holds(call.Db, session, user))
            elsewhere.emplace_back(user);
    if (!elsewhere.empty())
        Refuse(Codes::Conflict, {{"userIds", std::move(elsewhere)}});
    for (const auto& [user, farm] : *farms)
        Farms::Save(call.Backend, user, session, farm);
    return Ok;
}

ActivityPaid Workers::Activity(Call& call)
{
    return Rewards::PayActivity(call, Workers::OwnSession(call));
}
}
