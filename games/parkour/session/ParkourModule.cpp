#include "engine/net/NetObject.h"
#include "engine/world/World.h"
#include "games/parkour/session/ParkourRunner.h"
#include "games/parkour/session/RunnerAgent.h"
#include "games/parkour/world/ParkourWorld.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"
#include "platform/net/player/NetPlayer.h"

// What the program knows of the game before anybody plays it: how it is announced, its scene, and what a player is made of.
namespace Zuvo::Games::Parkour
{

using namespace Platform;

namespace
{

const bool Registered = GameModuleRegistry::Register({
    .GameId = std::string(Platform::Logic::GameIds::Parkour),
    .ProtocolVersion = Platform::Logic::ProtocolVersions::Parkour,
    .SceneName = std::string(ParkourRunner::Scene),
    .InputActions = {"Move", "Look", "Jump", "Sprint", "Interact", "Ping", "PushToTalk"},
});

const bool SceneRegistered = Scenes::Register(std::string(ParkourRunner::Scene), [](World& world)
{
    world.Create("Course").Add<ParkourWorld>();
    Object& session = world.Create("Session");
    session.Add<NetObject>();
    session.Add<ParkourRunner>();
});

const bool PlayerRegistered = Templates::Register(std::string(ParkourRunner::PlayerTemplate), [](Object& player)
{
    NetPlayer::Build(player);
    player.Add<RunnerAgent>();
});

}

}
