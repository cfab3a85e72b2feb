#pragma once

#include "backend/Core.h"
#include "platform/records/FarmRecords.h"

namespace Zuvo::Backend
{

/// The egg farms, one for each player, kept as their rooms write them.
namespace Farms
{

/// For a room whose player just came. From now on only this session may save it: a room that lost its player can't overwrite
/// what the next one saved.
JsonObject Open(Core& core, const std::string& user, const std::string& session);
bool Holds(Database& db, const std::string& session, const std::string& user);
void Save(Core& core, const std::string& user, const std::string& session, const Json& farm);

EggFarmSummaryDto Summary(Call& call);
}

}
