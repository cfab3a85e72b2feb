#include "engine/net/NetObject.h"
#include "engine/world/World.h"
#include "games/vantorbel/session/ClashRunner.h"
#include "games/vantorbel/world/ClashWorld.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"
#include "platform/net/player/NetPlayer.h"

// What the program knows of the game before anybody plays it: how it is announced, its scene, and what a player is made of.
namespace Zuvo::Games::Vantorbel
{

using namespace Platform;

namespace
{

const bool Registered = GameModuleRegistry::Register({
    .GameId = std::string(Platform::Logic::GameIds::Vantorbel),
    .ProtocolVersion = Platform::Logic::ProtocolVersions::Vantorbel,
    .SceneName = std::string(ClashRunner::Scene),
    .InputActions = {"Move", "Look", "Jump", "Sprint", "UseItem", "AltUse", "Inventory", "Chat", "PushToTalk"},
});

const bool SceneRegistered = Scenes::Register(std::string(ClashRunner::Scene), [](World& world)
{
    world.Create("Arena").Add<ClashWorld>();
    Object& session = world.Create("Session");
    session.Add<NetObject>();
    session.Add<ClashRunner>();
});

const bool PlayerRegistered = Templates::Register(std::string(ClashRunner::PlayerTemplate), [](Object& player)
{
    NetPlayer::Build(player);
    player.Add<ClashAgent>();
});

}

}
