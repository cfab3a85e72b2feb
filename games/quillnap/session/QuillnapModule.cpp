#include "engine/net/NetObject.h"
#include "engine/world/World.h"
#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/EggRunner.h"
#include "games/quillnap/valley/EggWorld.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"

// What the program knows of the game before anybody plays it: how it is announced, its scene, and what a player is made of.
namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

const bool Registered = GameModuleRegistry::Register({
    .GameId = std::string(Platform::Logic::GameIds::Quillnap),
    .ProtocolVersion = Platform::Logic::ProtocolVersions::Quillnap,
    .SceneName = std::string(EggRunner::Scene),
    .InputActions = {"Move", "Look", "Jump", "Sprint", "Interact", "UseItem", "Inventory", "Ping", "Chat", "PushToTalk"},
});

const bool SceneRegistered = Scenes::Register(std::string(EggRunner::Scene), [](World& world)
{
    world.Create("Valley").Add<EggWorld>();
    Object& session = world.Create("Session");
    session.Add<NetObject>();
    session.Add<EggRunner>();
});

const bool PlayerRegistered = Templates::Register(std::string(EggRunner::PlayerTemplate), [](Object& player)
{
    NetPlayer::Build(player);
    player.Add<EggAgent>();
});

}

}
