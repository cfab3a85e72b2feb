/*
 * Four constants, set up at program start, enter the game's settings, its scene and the templates
 * for players and statues in shared registries. The functions passed along build objects later:
 * the runner creates its players and statues by the same template names.
 */
#include "engine/net/NetObject.h"
#include "engine/world/World.h"
#include "games/mystery/MysteryAgent.h"
#include "games/mystery/MysteryRunner.h"
#include "games/mystery/MysteryStatue.h"
#include "games/mystery/controls/MysteryLocalControls.h"
#include "games/mystery/world/MysteryWorld.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"

// What the program knows of the game before anybody plays it: how it is announced, its scene, and what its objects are made of.
namespace Zuvo::Games::Mystery
{

using namespace Platform;

namespace
{

constexpr std::string_view Scene = "MysteryMap";

// The upper limit matches MostPlayers in the runner, to which the assigned capacity is clamped.
const bool Registered = GameModuleRegistry::Register({
    .GameId = std::string(Platform::Logic::GameIds::Mystery),
    .ProtocolVersion = Platform::Logic::ProtocolVersions::Mystery,
    .SceneName = std::string(Scene),
    .MinPlayers = 4,
    .MaxPlayers = 8,
    .LateJoinPolicy = LateJoin::None,
    .ReconnectSeconds = 90.0f,
    .InputActions = {"Move", "Look", "Sprint", "Interact", "UseItem", "Chat", "PushToTalk"},
});

const bool SceneRegistered = Scenes::Register(std::string(Scene), [](World& world)
{
    // The runner finds this component by searching the world; without it no station is built.
    world.Create("Station").Add<MysteryWorld>();
    Object& session = world.Create("Session");
    session.Add<NetObject>();
    session.Add<MysteryRunner>();
});

const bool PlayerRegistered = Templates::Register(std::string(MysteryRunner::PlayerTemplate), [](Object& player)
{
    NetPlayer::Build(player);
    player.Add<MysteryAgent>();
    player.Add<MysteryLocalControls>();
});

const bool StatueRegistered = Templates::Register(std::string(MysteryRunner::StatueTemplate), [](Object& statue)
{
    statue.Add<NetObject>();
    statue.Add<MysteryStatue>();
});

}

}
