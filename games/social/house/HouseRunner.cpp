#include "games/social/house/HouseRunner.h"

#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "games/social/house/HouseWorld.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/Log.h"
#include "platform/core/records/HouseRecords.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"
#include "platform/net/server/BackendWorkerClient.h"

namespace Zuvo::Games::Social
{

using namespace Platform;

namespace
{

constexpr std::string_view Scene = "House";
constexpr size_t NameBytes = 60;

const bool Registered = GameModuleRegistry::Register({
    .GameId = std::string(Logic::GameIds::House),
    .ProtocolVersion = Logic::ProtocolVersions::House,
    .SceneName = std::string(Scene),
    .MinPlayers = 1,
    .MaxPlayers = 5,
    .LateJoinPolicy = LateJoin::Open,
    .ReconnectSeconds = 60.0f,
    .InputActions = {"Move", "Look", "Jump", "Sprint", "Interact", "Chat", "PushToTalk"},
});

const bool SceneRegistered = Scenes::Register(std::string(Scene), [](World& world)
{
    world.Create("Home").Add<HouseWorld>();
    Object& session = world.Create("Session");
    session.Add<NetObject>();
    session.Add<HouseRunner>();
});

}

std::string HouseRunner::GameId() const
{
    return std::string(Logic::GameIds::House);
}

std::string HouseRunner::Title() const
{
    const App* app = App::Instance();
    if (!app)
        return OwnerName->ToString();
    return OwnerName->IsEmpty() ? app->Loc.T("social.house.loading") : app->Loc.T("social.house.title", {OwnerName->View()});
}

Vec3 HouseRunner::SpawnPoint(int index) const
{
    return HouseWorld::Entrance(index);
}

// How it is furnished

void HouseRunner::ServerBegin(const SessionAssignment& assignment)
{
    SocialSpaceRunner::ServerBegin(assignment);
    Start(Load(*this, assignment.SessionId));
}

Task<> HouseRunner::Load(Ref<HouseRunner> runner, std::string sessionId)
{
    try
    {
        const Json house = co_await runner->Backend->House(std::move(sessionId));
        if (runner)
            runner->Read(house);
    }
    catch (const std::exception& failure)
    {
        Log::Warn(std::string("Home layout could not be loaded: ") + failure.what());
    }
    if (runner)
        runner->Loaded = true;
}

void HouseRunner::Read(const Json& house)
{
    Theme = JsonView(house)["theme"].Text("cabin");
    OwnerName = CutUtf8(JsonView(house)["owner"]["displayName"].Text(), NameBytes);
    const JsonArray* layout = JsonView(house)["layout"].Array();
    if (!layout)
        return;
    for (const Json& entry : *layout)
    {
        const auto placed = FromJson<PlacedItemDto>(entry);
        if (!placed.Item.empty() && Items.Count() < MostItems)
            Items.Add({placed.Item, static_cast<uint8_t>(placed.X), static_cast<uint8_t>(placed.Z),
                       static_cast<uint8_t>(placed.Rot & 3)});
    }
}

void HouseRunner::BuildWorld()
{
    _world = InWorld().FindFirst<HouseWorld>();
    _loaded = Loaded.Changed.Subscribe([this](bool, bool) { Rebuild(); });
    // Visitors may come before the furniture: they stand in an empty room, not on nothing.
    Rebuild();
}

void HouseRunner::Rebuild()
{
    if (!_world)
        return;
    std::vector<Logic::Placement> placements;
    for (const HouseItemNet& item : Items)
        placements.push_back({item.Item.ToString(), item.X, item.Z, item.Rot});
    _seats = _world->Build(placements, Theme->View());
}

}
