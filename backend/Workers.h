#pragma once

#include <optional>
#include <string>

#include "backend/Core.h"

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

JsonObject Register(Call& call);
JsonObject Poll(Call& call);
JsonObject Ready(Call& call);
JsonObject State(Call& call);
JsonObject Door(Call& call);
JsonObject Redeem(Call& call);
JsonObject Disconnected(Call& call);
JsonObject Left(Call& call);
JsonObject Cheated(Call& call);
JsonObject Result(Call& call);
JsonObject Close(Call& call);

// Content of the session's map
JsonObject House(Call& call);
JsonObject Level(Call& call);
JsonObject Plot(Call& call);
JsonObject PlotEditors(Call& call);
JsonObject EditPlot(Call& call);
JsonObject Camp(Call& call);
JsonObject SaveCamp(Call& call);
JsonObject Farm(Call& call);
JsonObject SaveFarm(Call& call);
JsonObject SaveFarms(Call& call);
JsonObject Activity(Call& call);

}

}
