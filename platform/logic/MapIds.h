#pragma once

#include <string>
#include <string_view>

/// How the ids of maps are put together, for the games, their players' devices and the backend.
namespace Zuvo::Platform::Logic::MapIds
{

// Places of one person, and levels that players build. The id of the user or level follows: "house.u7"
inline constexpr char House[] = "house.";
inline constexpr char Plot[] = "plot.";
inline constexpr char Camp[] = "camp.";
inline constexpr char Level[] = "level.";

/// "gloamforge.stage."
std::string StagePrefix(std::string_view gameId);
/// "gloamforge.stage.7"
std::string Stage(std::string_view gameId, int stage);
/// The stage that a map's id names, from 1 to `stages`; 0 for any other id. Only the exact form counts: no zeros in front, nothing behind.
int StageOf(std::string_view gameId, std::string_view mapId, int stages);

}
