#include "games/quillnap/session/EggRunner.h"
#include "games/quillnap/session/farm/FarmKeeper.h"
#include "games/quillnap/session/server/EggRoom.h"
#include "platform/net/server/BackendWorkerClient.h"

// The keeper in a room that runs on a game server.
namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

FarmBackend BackendOf(const EggRoom& room)
{
    BackendWorkerClient* const backend = room.Runner.Backend;
    if (!backend)
        return {};
    const std::string session = room.Assignment.SessionId;
    return {[=](std::string userId) { return backend->Farm(session, std::move(userId)); },
            [=](std::string userId, JsonObject farm) { return backend->SaveFarm(session, std::move(userId), std::move(farm)); },
            [=](JsonObject farms) { return backend->SaveFarms(session, std::move(farms)); }};
}

}

FarmKeeper::FarmKeeper(EggRoom& room)
    : FarmKeeper(room.Sim, {.Backend = BackendOf(room),
                            .Now = [&room] { return room.Runner.InWorld().Time(); },
                            .Tell = [&room](const std::string& userId, EggMessage message) { room.Tell(userId, message); },
                            .Evict = [&room](const std::string& userId) { room.Evict(userId); },
                            .TakeClock = [&room](double utc) { room.TakeBackendClock(utc); }})
{
}

}
