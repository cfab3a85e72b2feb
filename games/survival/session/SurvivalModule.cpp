#include "engine/net/NetTransform.h"
#include "engine/world/World.h"
#include "games/survival/forest/SurvivalWorldBuilder.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/session/SurvivorAgent.h"
#include "games/survival/session/ZombieAgent.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"
#include "platform/net/player/NetPlayer.h"

// What the program knows of the game before anybody plays it: how it is announced, its scene, and what its objects are made of.
// What is seen, and the player's controls, join from above.
namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

const bool Registered = GameModuleRegistry::Register({
    .GameId = std::string(Platform::Logic::GameIds::Survival),
    .ProtocolVersion = Platform::Logic::ProtocolVersions::Survival,
    .SceneName = std::string(SurvivalRunner::Scene),
    .InputActions = {"Move", "Look", "Jump", "Sprint", "Interact", "UseItem", "AltUse", "Inventory", "Ping", "PushToTalk"},
});

const bool SceneRegistered = Scenes::Register(std::string(SurvivalRunner::Scene), [](World& world)
{
    world.Create("Forest").Add<SurvivalWorldBuilder>();
    Object& session = world.Create("Session");
    session.Add<NetObject>();
    session.Add<SurvivalRunner>();
});

const bool PlayerRegistered = Templates::Register(std::string(SurvivalRunner::PlayerTemplate), [](Object& player)
{
    NetPlayer::Build(player);
    player.Add<SurvivorAgent>();
});

const bool ZombieRegistered = Templates::Register(std::string(SurvivalRunner::ZombieTemplate), [](Object& zombie)
{
    zombie.SetLayer(ZuvoLayers::Zombie());
    zombie.Add<NetObject>();
    zombie.Add<NetTransform>();
    zombie.Add<ZombieAgent>();
});

}

}
