#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Zuvo::Platform
{

enum class LateJoin
{
    None,
    Snapshot,
    BetweenRounds,
    Open,
    TeamBalanced
};

/// What the platform knows of a game. Each game registers its own while the program loads, in the file of its runner:
///
///     static const bool Registered = GameModuleRegistry::Register({
///         .GameId = std::string(GameIds::Parkour),
///         .ProtocolVersion = ProtocolVersions::Parkour,
///         .SceneName = "Parkour",
///         .MinPlayers = 1,
///         .MaxPlayers = 8,
///         .LateJoinPolicy = LateJoin::Open,
///         .ReconnectSeconds = 60,
///         .InputActions = {"Move", "Look", "Jump", "Sprint", "Interact", "PushToTalk"},
///     });
struct GameModule
{
    std::string GameId;
    /// Clients, workers and the backend match on it: from ProtocolVersions.
    int ProtocolVersion = 0;
    /// Registered in Scenes; holds the game's runner.
    std::string SceneName;
    int MinPlayers = 1;
    int MaxPlayers = 1;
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
