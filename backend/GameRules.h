#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/web/Json.h"

namespace Zuvo::Backend
{

/// What the backend has to know of a game's own rules, each behind one function.
namespace GameRules
{

/// The version of the game's own protocol, which clients and game servers must share. −1 for a game that nobody wrote.
int ProtocolOf(std::string_view gameId);

/// The draft of a new parkour level.
JsonObject StarterLevel(const std::string& name);
/// Why a level can't be saved, as a key that the editor has a text for.
std::optional<std::string> LevelFault(const Json& map);

/// One edit of a building plot, on its blocks. "ok", "repeated" when it was done before, else why not.
std::string EditPlot(JsonArray& blocks, const Json& edit);

/// The egg farm of somebody who never had one.
JsonObject FreshFarm();
/// A farm that its room could read again.
bool IsFarm(const Json& farm);

}

}
