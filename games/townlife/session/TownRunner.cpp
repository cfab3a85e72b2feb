/*
 * Runs the town's session on both sides. On the server, ServerBegin creates the TownRoom, which is
 * then told of players who join and leave and is ticked each frame. Clients have no room: they
 * read the replicated clock, festival phase and hook bits, and LateUpdate passes these to the
 * TownWorld that BuildWorld looked up. BuildWorld also fills the seats, and on clients the
 * stations.
 */
#include "games/townlife/session/TownRunner.h"

#include "engine/world/World.h"
#include "games/townlife/logic/TownClock.h"
#include "games/townlife/logic/TownLayout.h"
#include "games/townlife/session/TownAgent.h"
#include "games/townlife/session/TownStations.h"
#include "games/townlife/session/server/TownRoom.h"
#include "games/townlife/world/TownWorld.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/logic/GameIds.h"
#include "platform/net/GameModule.h"

namespace Zuvo::Games::TownLife
{

using namespace Platform;

namespace
{

const bool Registered = GameModuleRegistry::Register({
    .GameId = std::string(Platform::Logic::GameIds::TownLife),
    .ProtocolVersion = Platform::Logic::ProtocolVersions::TownLife,
    .SceneName = std::string(TownRunner::Scene),
    .InputActions = {"Move", "Look", "Jump", "Sprint", "Interact", "Chat", "PushToTalk"},
});

const bool SceneRegistered = Scenes::Register(std::string(TownRunner::Scene), [](World& world)
{
    // The scenery and the session are separate objects; BuildWorld finds the scenery by its type.
    world.Create("Town").Add<TownWorld>();
    Object& session = world.Create("Session");
    session.Add<NetObject>();
    session.Add<TownRunner>();
});

}

// Defined here, where TownRoom is complete: the header only declares it, and the unique_ptr needs
// the full type to delete it.
TownRunner::TownRunner() = default;
TownRunner::~TownRunner() = default;

std::string TownRunner::GameId() const
{
    return std::string(Platform::Logic::GameIds::TownLife);
}

std::string TownRunner::Title() const
{
    const App* app = App::Instance();
    return app ? app->Loc.T("town.title") : "Videzarodo";
}

std::vector<std::string_view> TownRunner::Tips() const
{
    const TownAgent* me = TownAgent::Local();
    // FestivalNow counts as busy when Lit as well as when Active.
    const bool isBusy = !me || me->Job != JobKind::None || FestivalNow != FestivalPhase::Idle;
    // The first job has lines of its own.
    if (isBusy || me->JobsDone == 0)
        return {};
    // One Capped message in this session drops the tips about earning. A player who was capped and
    // has done no café step gets only the café and homes tips.
    const bool pays = me->CountOf(TownMessage::Capped) == 0;
    std::vector<std::string_view> tips;
    if (pays)
        tips.push_back("town.tip.coins");
    // On a phone nothing points to the café after the first job.
    if (me->CountOf(TownMessage::StepDone) == 0)
        tips.push_back("town.tip.cafe");
    if (pays)
        tips.push_back("town.tip.festival");
    tips.push_back("town.tip.homes");
    return tips;
}

Vec3 TownRunner::SpawnPoint(int index) const
{
    return TownLayout::Spawn(index);
}

void TownRunner::BuildWorld()
{
    _world = InWorld().FindFirst<TownWorld>();
    if (_world)
        _world->Build();
    // Cleared first, so that building again does not double the seats.
    _seats.clear();
    for (const TownLayout::Seat& seat : TownLayout::SeatSpots())
        _seats.push_back({seat.Position, seat.Facing});
    if (IsClient())
        _interactions = TownStations(*this);
}

// Each frame

void TownRunner::Update()
{
    // Only ServerBegin sets _room, so this does nothing on clients.
    if (IsSpawned() && _room)
        _room->Tick();
}

void TownRunner::LateUpdate()
{
    if (!IsSpawned() || !IsClient() || !_world)
        return;
    _world->ApplyDarkness(static_cast<float>(TownClock::Darkness(DayTime())));
    _world->ShowFestival(Hooks, FestivalNow == FestivalPhase::Lit);
}

// The jobs and the festival, on the server

void TownRunner::ServerBegin(const SessionAssignment& assignment)
{
    // The room is created last, on a runner whose base has already begun.
    SocialSpaceRunner::ServerBegin(assignment);
    _room = std::make_unique<TownRoom>(*this);
}

void TownRunner::ServerSpawned(const PlayerIdentity& player, Social::SocialAgent&)
{
    _room->PlayerJoined(player.UserId);
}

void TownRunner::ServerPlayerLeft(const PlayerIdentity& player)
{
    // The room hears of it before the base class handles the leaving.
    _room->PlayerLeft(player.UserId);
    SocialSpaceRunner::ServerPlayerLeft(player);
}

}
