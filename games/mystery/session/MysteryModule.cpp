#include "engine/net/NetObject.h"
#include "engine/world/World.h"
#include "games/mystery/session/MysteryAgent.h"
#include "games/mystery/session/MysteryRunner.h"
#include "games/mystery/session/MysteryStatue.h"
#include "games/mystery/world/MysteryWorld.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"

// What the program knows of the game before anybody plays it: how it is announced, its scene, and what its objects are made of.
namespace Zuvo::Games::Mystery
{

using namespace Platform;

namespace
{

const bool Registered = GameModuleRegistry::Register({
    .GameId = std::string(Platform::Logic::GameIds::Mystery),
    .ProtocolVersion = Platform::Logic::ProtocolVersions::Mystery,
    .SceneName = std::string(MysteryRunner::Scene),
    .InputActions = {"Move", "Look", "Sprint", "Interact", "UseItem", "Chat", "PushToTalk"},
});

const bool SceneRegistered = Scenes::Register(std::string(MysteryRunner::Scene), [](World& world)
{
    world.Create("Station").Add<MysteryWorld>();
    Object& session = world.Create("Session");
    session.Add<NetObject>();
    session.Add<MysteryRunner>();
});

const bool PlayerRegistered = Templates::Register(std::string(MysteryRunner::PlayerTemplate), [](Object& player)
{
    NetPlayer::Build(player);
    player.Add<MysteryAgent>();
});

const bool StatueRegistered = Templates::Register(std::string(MysteryRunner::StatueTemplate), [](Object& statue)
{
    statue.Add<NetObject>();
    statue.Add<MysteryStatue>();
});

}

}
