#include "games/creative/session/CreativeModule.h"

#include "engine/net/NetObject.h"
#include "engine/world/World.h"
#include "games/creative/session/CreativeAgent.h"
#include "games/creative/session/CreativeRunner.h"
#include "games/creative/world/CreativeWorld.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"

// What the program knows of the game before anybody plays it: how it is announced, its scene, and what a player is made of.
namespace Zuvo::Games::Creative
{

using namespace Platform;

namespace
{

const bool Registered = GameModuleRegistry::Register({
    .GameId = std::string(Platform::Logic::GameIds::Creative),
    .ProtocolVersion = Platform::Logic::ProtocolVersions::Creative,
    .SceneName = std::string(CreativeRunner::Scene),
    .InputActions = {InputActions.begin(), InputActions.end()},
});

const bool SceneRegistered = Scenes::Register(std::string(CreativeRunner::Scene), [](World& world)
{
    world.Create("Island").Add<CreativeWorld>();
    Object& session = world.Create("Session");
    session.Add<NetObject>();
    session.Add<CreativeRunner>();
});

const bool PlayerRegistered = Templates::Register(std::string(CreativeRunner::PlayerTemplate), [](Object& player)
{
    NetPlayer::Build(player);
    player.Add<CreativeAgent>();
});

}

}
