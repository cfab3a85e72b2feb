/*
 * Enters the games, their shared scene and their player template in the platform's registries
 * while static objects are initialised. Nothing here is called by name: the constants exist for
 * the side effects of their initialisers.
 */
#include "engine/net/NetObject.h"
#include "games/scp/session/ScpAgent.h"
#include "games/scp/session/ScpRunner.h"
#include "games/scp/site/SiteSolid.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"
#include "platform/net/player/NetPlayer.h"

// What the program knows of the anomaly games before anybody plays them: thirty-one games of one scene and one kind of player.
namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

bool RegisterGames()
{
    for (const ScpGame& game : ScpGames::All)
    {
        const std::string id(game.Id);
        // The same protocol number goes into both registries, so a change to `ScpGames::Protocol`
        // reaches every game at once.
        Platform::Logic::ProtocolVersions::Register(id, ScpGames::Protocol);
        GameModuleRegistry::Register({
            .GameId = id,
            .ProtocolVersion = ScpGames::Protocol,
            .SceneName = std::string(ScpRunner::Scene),
            .InputActions = {"Move", "Look", "Jump", "Sprint", "Interact", "UseItem", "AltUse", "Chat", "PushToTalk"},
        });
    }
    return true;
}

const bool Registered = RegisterGames();

const bool SceneRegistered = Scenes::Register(std::string(ScpRunner::Scene), [](World& world)
{
    // The runner looks this component up by type in `UseSite`; without it, no site is built and
    // door states have nowhere to go.
    world.Create("Site").Add<SiteSolid>();
    Object& session = world.Create("Session");
    session.Add<NetObject>();
    session.Add<ScpRunner>();
});

const bool PlayerRegistered = Templates::Register(std::string(ScpRunner::PlayerTemplate), [](Object& player)
{
    NetPlayer::Build(player);
    player.Add<ScpAgent>();
});

}

}
