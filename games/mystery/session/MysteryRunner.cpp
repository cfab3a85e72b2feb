#include "games/mystery/session/MysteryRunner.h"

#include <algorithm>

#include <fmt/format.h>

#include "engine/world/World.h"
#include "games/mystery/logic/StationMap.h"
#include "games/mystery/session/MysteryClient.h"
#include "games/mystery/session/server/MysteryRoom.h"
#include "games/mystery/world/MysteryWorld.h"
#include "platform/core/Log.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Games::Mystery
{

using namespace Platform;

MysteryRunner::MysteryRunner() = default;
MysteryRunner::~MysteryRunner() = default;

std::string MysteryRunner::GameId() const
{
    return std::string(Platform::Logic::GameIds::Mystery);
}

const SeatInfo* MysteryRunner::SeatInfoOf(int seat) const
{
    const auto found = std::ranges::find(Directory, seat, &SeatInfo::Seat);
    return found == Directory.end() ? nullptr : &*found;
}

const StationPlan& MysteryRunner::BuildStation(std::string_view mapId)
{
    if (!StationMap::Select(mapId))
        Log::Warn(fmt::format("[mystery] map '{}' is no station of this build; playing {}.", mapId, StationMap::Current().Id));
    const StationPlan& plan = StationMap::Current();
    if (MysteryWorld* world = InWorld().FindFirst<MysteryWorld>())
        world->Build(plan);
    return plan;
}

// The match, on its server

Task<> MysteryRunner::ServerLoad(const SessionAssignment& assignment)
{
    const StationPlan& plan = BuildStation(assignment.MapId);
    MapId = plan.Id;
    Log::Info(fmt::format("[mystery] station {} for map '{}'.", plan.Id, assignment.MapId));
    co_return;
}

void MysteryRunner::ServerBegin(const SessionAssignment& assignment)
{
    _room = std::make_unique<MysteryRoom>(*this, assignment);
}

GameRoom* MysteryRunner::ServerRoom() const
{
    return _room.get();
}

Platform::Logic::CheatFlags MysteryRunner::SupportedCheats() const
{
    return Platform::Logic::CheatFlags::God | Platform::Logic::CheatFlags::Speed;
}

// On clients

void MysteryRunner::Spawned()
{
    if (IsServer())
        return;
    if (!Owner().Get<MysteryClient>())
        Owner().Add<MysteryClient>(*this);
    BuildForClient(MapId->View());
    _mapChanged = MapId.Changed.Subscribe([this](const auto&, const auto& now) { BuildForClient(now.View()); });
}

void MysteryRunner::BuildForClient(std::string_view mapId)
{
    if (_clientBuilt || mapId.empty())
        return;
    _clientBuilt = true;
    const StationPlan& plan = BuildStation(mapId);
    if (MysteryClient* client = MysteryClient::Instance())
        client->OnWorldBuilt(plan);
}

bool MysteryRunner::ClientWorldReady() const
{
    return _clientBuilt || (IsSpawned() && IsServer());
}

bool MysteryRunner::ClientVoiceOpen() const
{
    const MysteryClient* client = MysteryClient::Instance();
    return !client || !client->HasView() || client->View().Phase != MysteryPhase::Roam || client->View().IsSpirit();
}

void MysteryRunner::OnView(const MysteryViewNet& view)
{
    if (MysteryClient* client = MysteryClient::Instance())
        client->OnView(view);
}

void MysteryRunner::OnEvent(MysteryEventKind kind, int16_t subject, int16_t value)
{
    if (MysteryClient* client = MysteryClient::Instance())
        client->OnEvent(kind, subject, value);
}

void MysteryRunner::OnChatLine(ChatChannel channel, uint8_t seat, const ChatLine& text)
{
    if (MysteryClient* client = MysteryClient::Instance())
        client->OnChat(channel, seat, text.ToString());
}

void MysteryRunner::OnLobbyFailed()
{
    if (MysteryClient* client = MysteryClient::Instance())
        client->OnLobbyFailed();
}

}
