#include "games/social/session/HubRunner.h"

#include "engine/world/World.h"
#include "games/social/hub/HubWorld.h"
#include "games/social/session/SocialAgent.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/logic/GameIds.h"
#include "platform/logic/PlazaLayout.h"
#include "platform/net/GameModule.h"

namespace Zuvo::Games::Social
{

using namespace Platform;

namespace
{

const bool Registered = GameModuleRegistry::Register({
    .GameId = std::string(Logic::GameIds::Hub),
    .ProtocolVersion = Logic::ProtocolVersions::Hub,
    .SceneName = std::string(HubRunner::Scene),
    .InputActions = {"Move", "Look", "Jump", "Sprint", "Interact", "Chat", "PushToTalk"},
});

const bool SceneRegistered = Scenes::Register(std::string(HubRunner::Scene), [](World& world)
{
    world.Create("Plaza").Add<HubWorld>();
    Object& session = world.Create("Session");
    session.Add<NetObject>();
    session.Add<HubRunner>();
});

}

std::string HubRunner::GameId() const
{
    return std::string(Logic::GameIds::Hub);
}

std::string HubRunner::Title() const
{
    const App* app = App::Instance();
    return app ? app->Loc.T("social.hub.title") : "Lantern Square";
}

std::vector<std::string_view> HubRunner::Tips() const
{
    const bool isAlone = SocialAgent::All().size() < 2;
    return {"social.tip.gates", isAlone ? "social.tip.invite" : "social.tip.greet", "social.tip.house"};
}

const std::vector<SeatSpot>& HubRunner::Seats() const
{
    return HubWorld::SeatSpots();
}

const std::vector<Portal>& HubRunner::Portals() const
{
    return HubWorld::PortalSpots();
}

float HubRunner::WanderMin() const
{
    return Logic::PlazaLayout::WanderMin;
}

float HubRunner::WanderMax() const
{
    return Logic::PlazaLayout::WanderMax;
}

Vec3 HubRunner::SpawnPoint(int index) const
{
    return HubWorld::Spawn(index);
}

void HubRunner::BuildWorld()
{
    if (HubWorld* world = InWorld().FindFirst<HubWorld>())
        world->Build();
}

}
