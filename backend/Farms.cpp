#include "backend/Farms.h"

#include "backend/GameRules.h"

namespace Zuvo::Backend
{

JsonObject Farms::Open(Core& core, const std::string& user, const std::string& session)
{
    const auto stored = core.Db.One<std::string>("SELECT document FROM farms WHERE user = ?", user);
    const Json farm = stored ? ParseJson(*stored) : Json(GameRules::FreshFarm());
    core.Db.Run("INSERT INTO farms VALUES (?1, ?2, ?3) ON CONFLICT DO UPDATE SET holder = ?3", user, WriteJson(farm), session);
    return {{"state", farm}, {"readyBase", static_cast<double>(core.Now()) / Second}};
}

bool Farms::Holds(Database& db, const std::string& session, const std::string& user)
{
    return db.Has("SELECT 1 FROM farms WHERE user = ? AND holder = ?", user, session);
}

void Farms::Save(Core& core, const std::string& user, const std::string& session, const Json& farm)
{
    if (const auto fault = GameRules::FarmFault(farm))
        RefuseField(*fault);
    Require(core.Db.Run("UPDATE farms SET document = ? WHERE user = ? AND holder = ?", WriteJson(farm), user, session) > 0,
            Codes::Conflict);
}

EggFarmSummaryDto Farms::Summary(Call& call)
{
    const auto stored = call.Db.One<std::string>("SELECT document FROM farms WHERE user = ?", call.User);
    const Json farm = stored ? ParseJson(*stored) : Json();
    const JsonView view(farm);
    return {.Exists = stored.has_value(),
            .Rebirths = view["rebirths"].Int(),
            .BestBiome = view["bestBiome"].Int(),
            .Pets = static_cast<int>(view["pets"].Size()),
            .Discovered = static_cast<int>(view["index"].Size()),
            .Hatched = view["stats"]["hatched"].Int()};
}

}
