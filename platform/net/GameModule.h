#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/logic/GameIds.h"

namespace Zuvo::Platform
{

using Logic::LateJoin;

/// What the platform knows of a game. Each game registers its own while the program loads, in `<Game>Module.cpp`:
///
///     const bool Registered = GameModuleRegistry::Register({
///         .GameId = std::string(Platform::Logic::GameIds::Parkour),
///         .ProtocolVersion = Platform::Logic::ProtocolVersions::Parkour,
///         .SceneName = std::string(ParkourRunner::Scene),
///         .InputActions = {"Move", "Look", "Jump", "Sprint", "Interact", "PushToTalk"},
///     });
struct GameModule
{
    std::string GameId;
    /// Clients, workers and the backend match on it: from ProtocolVersions.
    int ProtocolVersion = 0;
    /// Registered in Scenes; holds the game's runner.
    std::string SceneName;
    // A module without `MaxPlayers` gets these four from `Logic::GameSeats`, by which the backend fills sessions
    int MinPlayers = 1;
    int MaxPlayers = 0;
    LateJoin LateJoinPolicy = LateJoin::None;
    /// Seconds for which a player whose connection dropped tries to come back.
    float ReconnectSeconds = 60.0f;
    /// What players can do; all other actions are off. Menu and Chat are always on.
    std::vector<std::string_view> InputActions;
};

namespace GameModuleRegistry
{

/// A second module of the same id takes the place of the first. Throws std::invalid_argument without an id.
bool Register(GameModule module);
/// None for a game this program doesn't have.
const GameModule* Get(std::string_view gameId);
/// In the order of their ids.
std::vector<const GameModule*> All();

}

}
