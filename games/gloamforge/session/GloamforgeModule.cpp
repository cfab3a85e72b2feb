#include "engine/net/NetObject.h"
#include "engine/world/World.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/CraftRunner.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"

// What the program knows of the game before anybody plays it: how it is announced, its scene, and what a player is made of.
namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

namespace
{

const bool Registered = GameModuleRegistry::Register({
    .GameId = std::string(Platform::Logic::GameIds::Gloamforge),
    .ProtocolVersion = Platform::Logic::ProtocolVersions::Gloamforge,
    .SceneName = std::string(CraftRunner::Scene),
    .InputActions = {"Move", "Look", "Jump", "Sprint", "Interact", "UseItem", "AltUse", "Cycle", "Inventory", "Chat", "PushToTalk"},
});

const bool SceneRegistered = Scenes::Register(std::string(CraftRunner::Scene), [](World& world)
{
    world.Create("Island").Add<IslandBlocks>();
    Object& session = world.Create("Session");
    session.Add<NetObject>();
    session.Add<CraftRunner>();
});

const bool PlayerRegistered = Templates::Register(std::string(CraftRunner::PlayerTemplate), [](Object& player)
{
    NetPlayer::Build(player);
    player.Add<CraftAgent>();
});

}

}
