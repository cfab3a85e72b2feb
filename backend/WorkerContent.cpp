#include "backend/Farms.h"
#include "backend/GameRules.h"
#include "backend/Homes.h"
#include "backend/Levels.h"
#include "backend/People.h"
#include "backend/Rewards.h"
#include "backend/Survival.h"
#include "backend/Workers.h"

// What a session's worker reads and writes of its map: a house, a level, a plot, a camp, the farms of its players.
namespace Zuvo::Backend
{

namespace
{

/// What a room's edits may take to get here, besides the age they come with.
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

JsonObject Workers::House(Call& call)
{
    const std::string owner = OwnerOf(call, "house.");
    return Homes::HouseOf(call.Backend, owner, owner);
}

JsonObject Workers::Level(Call& call)
{
    const auto version = call.Db
                             .One<std::optional<std::string>>("SELECT level_version FROM sessions WHERE id = ?",
                                                              Workers::OwnSession(call))
                             .value_or(std::nullopt);
    Require(version.has_value(), Codes::NotFound);
    return Levels::VersionRecord(call.Db, *version);
}

JsonObject Workers::Plot(Call& call) { return Homes::PlotOf(call.Db, OwnerOf(call, "plot.")); }
JsonObject Workers::PlotEditors(Call& call) { return {{"editors", Homes::EditorsOf(call.Db, OwnerOf(call, "plot."))}}; }

JsonObject Workers::EditPlot(Call& call)
{
    const std::string owner = OwnerOf(call, "plot.");
    JsonObject plot = Homes::PlotOf(call.Db, owner);
    JsonArray& blocks = plot["blocks"].as_array();
    const JsonArray& editors = plot["editors"].as_array();
    const int revision = JsonView(plot["revision"]).Int();

    const auto couldEdit = [&](const std::string& by, int64_t when)
    {
        return by == owner || std::find(editors.begin(), editors.end(), Json(by)) != editors.end() ||
               call.Db.Has("SELECT 1 FROM former_editors WHERE user = ? AND editor = ? AND until >= ?", owner, by, when - EditTravelMs);
    };
    JsonArray results;
    bool refused = false, changed = false, repeats = false;
    for (const GameRules::PlotEdit& edit : GameRules::EditPlot(blocks, JsonView(call.Body)["ops"].Copy(), call.Backend.Now(), couldEdit))
    {
        repeats |= edit.Repeated;
        changed |= edit.Result == "ok" && !edit.Repeated;
        refused |= edit.Result != "ok";
        results.emplace_back(edit.Result);
    }
    if (changed)
        call.Db.Run("UPDATE plots SET blocks = ?, revision = revision + 1 WHERE user = ?", WriteJson(blocks), owner);

    // The whole plot costs everybody their undo: only for a room that really holds something else. One whose last answer was
    // lost is a revision behind and sends the same edits again.
    const int base = call.Int("baseRevision");
    const bool stale = base != revision && !(repeats && base == revision - 1);
    JsonObject answer{{"revision", revision + changed}, {"results", std::move(results)}, {"editors", editors}};
    if (refused || stale)
        answer["blocks"] = blocks;
    return answer;
}

JsonObject Workers::Camp(Call& call) { return Survival::CampFor(call.Backend, OwnerOf(call, "camp.")); }

JsonObject Workers::SaveCamp(Call& call)
{
    Require(call.Body.is_object(), Codes::BadRequest);
    Survival::SaveCamp(call.Backend, OwnerOf(call, "camp."), call.Body.get_object());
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

JsonObject Workers::SaveFarm(Call& call)
{
    RequirePlayer(call);
    Farms::Save(call.Backend, call.Ids[1], call.Ids[0], call.Body);
    return Ok;
}

/// Eggs change hands: all these farms are saved, or none.
JsonObject Workers::SaveFarms(Call& call)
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

JsonObject Workers::Activity(Call& call) { return Rewards::PayActivity(call, Workers::OwnSession(call)); }

}
