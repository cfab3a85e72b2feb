#include "games/quillnap/session/EggRunner.h"

#include <fmt/format.h>

#include "games/quillnap/session/EggAgent.h"
#include "games/quillnap/session/server/EggRoom.h"
#include "games/quillnap/valley/EggWorld.h"
#include "platform/core/Log.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

EggRunner::EggRunner() = default;
EggRunner::~EggRunner() = default;

std::string EggRunner::GameId() const
{
    return std::string(Platform::Logic::GameIds::Quillnap);
}

void EggRunner::Created()
{
    GameRunner::Created();
    WorldSlot<EggRunner>::Set(*this);
    EggWorld::LocalBody = []() -> std::optional<Vec3>
    {
        const EggAgent* me = EggAgent::Local();
        return me && me->SpaceHere() == EggSpace::Main ? std::optional(me->Owner().Position()) : std::nullopt;
    };
}

void EggRunner::Spawned()
{
    _world = InWorld().FindFirst<EggWorld>();
    if (_world)
        _world->Build(IsServer());
    else
        Log::Warn("[quillnap] the scene has no EggWorld: no colliders.");
    _clientBuilt = !IsServer();
}

bool EggRunner::ClientWorldReady() const
{
    return IsServer() || (_clientBuilt && (!_world || _world->SidesReady()));
}

void EggRunner::Update()
{
    if (!IsSpawned())
        return;
    if (_room)
        _room->Tick();
    if (_room || !IsServer())
        PlaceBoss(LocalTime());
}

void EggRunner::PlaceBoss(double time)
{
    if (_world)
        _world->SetBoss(Rift->BodyUp(time), Rift->Position(), Rift->BossKind());
}

// What happens

void EggRunner::SendEvent(const EggEvent& e)
{
    e.Travel([this](auto... numbers) { EventRpc.ToAll(numbers...); });
}

void EggRunner::SendEvent(const EggEvent& e, uint64_t clientId)
{
    e.Travel([this, clientId](auto... numbers) { EventRpc.To(clientId, numbers...); });
}

void EggRunner::OnEvent(EggEventKind kind, uint64_t a, uint64_t b, int c, int d, int extra)
{
    ++ClientEventCount;
    try
    {
        const EggEvent e{kind, a, b, c, d, extra};
        if (kind == EggEventKind::SlingShot)
            ShotJudged.Raise(e);
        ClientEvent.Raise(e);
    }
    catch (const std::exception& failure)
    {
        Log::Error(fmt::format("[quillnap] event {} handler failed: {}", static_cast<int>(kind), failure.what()));
    }
}

// The room, on its server

void EggRunner::ServerBegin(const SessionAssignment& assignment)
{
    _room = std::make_unique<EggRoom>(*this, assignment);
}

bool EggRunner::ServerAcceptsNewPlayers() const
{
    return _room && _room->HasSeat();
}

void EggRunner::ServerPlayerApproved(const PlayerIdentity& player)
{
    if (_room)
        _room->PlayerApproved(player);
}

void EggRunner::ServerPlayerJoined(const PlayerIdentity& player)
{
    if (_room)
        _room->PlayerJoined(player);
}

void EggRunner::ServerPlayerDisconnected(const PlayerIdentity& player)
{
    if (_room)
        _room->PlayerDisconnected(player);
}

void EggRunner::ServerPlayerLeft(const PlayerIdentity& player)
{
    if (_room)
        _room->PlayerLeft(player);
}

Task<> EggRunner::ServerPlayerSaved(std::string userId)
{
    if (_room)
        co_await _room->Farms.Saved(std::move(userId));
}

Task<> EggRunner::ServerBeforeClose()
{
    if (_room)
        co_await _room->BeforeClose();
}

bool EggRunner::VoiceCanHear(const std::string& speakerUserId, const std::string& listenerUserId) const
{
    return _room && _room->InOneParty(speakerUserId, listenerUserId);
}

Platform::Logic::CheatFlags EggRunner::SupportedCheats() const
{
    using enum Platform::Logic::CheatFlags;
    return God | Speed | Items;
}

void EggRunner::ServerCheatGod(const PlayerIdentity& player, bool on)
{
    if (_room)
        _room->CheatGod(player, on);
}

bool EggRunner::ServerCheatItems(const PlayerIdentity& player)
{
    return _room && _room->CheatItems(player);
}

void EggRunner::ServerCheatUsed(const PlayerIdentity& player, Platform::Logic::CheatFlags)
{
    if (_room)
        _room->CheatTemporary(player.UserId);
}

}
