#pragma once

#include <optional>
#include <string>

#include "backend/Core.h"
#include "platform/records/HouseRecords.h"
#include "platform/records/LevelRecords.h"
#include "platform/records/WorkerRecords.h"

namespace Zuvo::Backend
{

/// Game server processes. Each registers, waits for one match, hosts it and ends. What their calls bring lands here.
namespace Workers
{

/// One that waits for work and speaks this version of the game.
std::optional<std::string> FindIdle(Core& core, const Game& game);
/// Whether any that is there, busy or not, speaks this version of the game.
bool AnyKnows(Core& core, const Game& game);
/// Hands the session to the worker, which takes some seconds to load it.
void Assign(Core& core, const std::string& session, const std::string& worker);
/// Notices the dead and the stuck, and answers polls that waited long enough.
void Tick(Core& core);
/// The process is gone.
void Lost(Core& core, const std::string& worker);
/// The id behind a token, or refused.
std::string Identify(Database& db, std::string_view token);

/// The session `{id}`, which the calling worker hosts or hosted.
const std::string& OwnSession(const Call& call);

WorkerRegistered Register(Call& call);
WorkerOrders Poll(Call& call);
OkResponse Ready(Call& call);
OkResponse State(Call& call);
OkResponse Door(Call& call);
RedeemedPlayer Redeem(Call& call);
OkResponse Disconnected(Call& call);
OkResponse Left(Call& call);
OkResponse Cheated(Call& call);
ResultStored Result(Call& call);
OkResponse Close(Call& call);

// Content of the session's map
HouseDto House(Call& call);
LevelVersionDto Level(Call& call);
PlotDto Plot(Call& call);
PlotEditorsDto PlotEditors(Call& call);
PlotEditsResult EditPlot(Call& call);
JsonObject Camp(Call& call);
OkResponse SaveCamp(Call& call);
JsonObject Farm(Call& call);
OkResponse SaveFarm(Call& call);
OkResponse SaveFarms(Call& call);
ActivityPaid Activity(Call& call);
}

}
