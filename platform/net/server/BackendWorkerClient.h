#pragma once

#include <string>
#include <vector>

#include "base/Task.h"
#include "engine/web/Json.h"
#include "platform/core/ApiException.h"
#include "platform/net/GameModule.h"
#include "platform/net/GameOutcome.h"
#include "platform/records/HouseRecords.h"
#include "platform/records/LevelRecords.h"
#include "platform/records/WorkerRecords.h"

namespace Zuvo::Platform
{

/// A worker's calls to the backend. Each is sent once and throws ApiException when it fails; documents that games keep come as they
/// were saved.
class BackendWorkerClient
{
public:
    explicit BackendWorkerClient(std::string baseUrl);

    /// How the worker is doing.
    struct Stats
    {
        float TickMs = 0.0f;
        int PlayerCount = 0;
        float MemoryMb = 0.0f;
        float StillSec = 0.0f;    ///< For how long nobody has moved.
    };

    // The worker itself
    /// Everything else needs it: it brings the token.
    Task<> Register(std::string sharedSecret, std::string name, std::string host, int port, std::string region,
                    std::vector<const GameModule*> games);
    const std::string& WorkerId() const { return _workerId; }
    /// While there is no session, the backend answers when there is one, or after half a minute.
    Task<WorkerOrders> Poll(Stats stats);

    // Its session
    Task<> Ready(std::string sessionId);
    Task<> SetState(std::string sessionId, std::string status);
    /// Whether the backend may send people who have no seat yet.
    Task<> SetOpen(std::string sessionId, bool open);
    Task<RedeemedPlayer> Redeem(std::string sessionId, std::string ticket);
    Task<> PlayerDisconnected(std::string sessionId, std::string userId);
    Task<> PlayerLeft(std::string sessionId, std::string userId, std::string reason);
    Task<> Cheated(std::string sessionId, std::string userId, std::vector<std::string> what);
    Task<JsonObject> Result(std::string sessionId, GameOutcome outcome);
    Task<> Close(std::string sessionId, std::string reason, bool willExit);

    // What games keep
    Task<HouseDto> House(std::string sessionId);
    Task<LevelVersionDto> Level(std::string sessionId);
    Task<PlotDto> Plot(std::string sessionId);
    Task<PlotEditorsDto> PlotEditors(std::string sessionId);
    Task<PlotEditsResult> PlotOps(std::string sessionId, int baseRevision, JsonArray ops);
    Task<JsonObject> Camp(std::string sessionId);
    Task<JsonObject> SaveCamp(std::string sessionId, JsonObject state);
    Task<JsonObject> Farm(std::string sessionId, std::string userId);
    Task<JsonObject> SaveFarm(std::string sessionId, std::string userId, JsonObject state);
    /// By user id: all of them, or none.
    Task<JsonObject> SaveFarms(std::string sessionId, JsonObject farms);
    Task<ActivityPaid> Activity(std::string sessionId, std::string userId, std::string kind, double durationSec, int seq);

private:
    Task<JsonObject> Send(std::string method, std::string path, std::string body, int seconds, std::string bearer);
    Task<JsonObject> Get(std::string path, int seconds = 15) { return Send("GET", std::move(path), {}, seconds, _token); }
    template <typename Record>
    static Task<Record> As(Task<JsonObject> call)
    {
        const Json answer(co_await std::move(call));
        co_return FromJson<Record>(answer);
    }
    template <typename Body>
    Task<JsonObject> Post(std::string path, const Body& body, int seconds)
    {
        return Send("POST", std::move(path), ToJson(body), seconds, _token);
    }
    Task<JsonObject> Put(std::string path, const JsonObject& state) { return Send("PUT", std::move(path), ToJson(state), 15, _token); }

    std::string _baseUrl;
    std::string _workerId;
    std::string _token;
};

}
