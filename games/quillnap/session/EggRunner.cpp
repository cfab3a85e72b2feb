/*
 * Links the scene, the replicated values and the server's room. Spawning finds the valley and
 * builds it, each update places the rift's boss in it, and events pass through `EventRpc` to
 * `OnEvent`, which raises them for listeners. `_room` is set by `ServerBegin`; until then a server
 * has no boss placed.
 */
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
    // The hook captures nothing and looks up the local agent at each call, so it holds no pointer
    // to an agent that may be gone. A player in another space counts as none.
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
    // A scene without an EggWorld counts as ready once `Spawned` has run; otherwise such a client
    // would wait forever.
    return IsServer() || (_clientBuilt && (!_world || _world->SidesReady()));
}

void EggRunner::Update()
{
    if (!IsSpawned())
        return;
    GameRunner::Update();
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
    // Counted before the handlers run, so that they read the number of the very event they are
    // handling, which is what `LocalShots::Answered` is asked with.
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

GameRoom* EggRunner::ServerRoom() const
{
    return _room.get();
}

Platform::Logic::CheatFlags EggRunner::SupportedCheats() const
{
    using enum Platform::Logic::CheatFlags;
    return God | Speed | Items;
}

}
