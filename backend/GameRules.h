#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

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

/// How one edit of a building plot went.
struct PlotEdit
{
    std::string Result;       ///< "ok", else why not.
    bool Repeated = false;    ///< It was done before: ok, and nothing to do.
};
/// Whether somebody had the right to build at a moment, in milliseconds since 1970.
using CouldEdit = std::function<bool(const std::string& userId, int64_t when)>;
/// Edits of a plot, in their order, on its blocks.
std::vector<PlotEdit> EditPlot(JsonArray& blocks, const Json& edits, int64_t now, const CouldEdit& couldEdit);

/// The egg farm of somebody who never had one.
JsonObject FreshFarm();
/// What keeps a room from ever reading this farm again: the first key with an impossible value. None for a sound farm of any version.
std::optional<std::string> FarmFault(const Json& farm);

}

}
