#include "platform/net/server/BackendWorkerClient.h"

#include <algorithm>
#include <cmath>

#include "engine/web/Http.h"
#include "platform/logic/BackendWords.h"
#include "platform/net/NetworkBootstrap.h"

namespace Zuvo::Platform
{

namespace
{

std::string Session(const std::string& sessionId, std::string_view what)
{
    return "/internal/v1/sessions/" + sessionId + std::string(what);
}

/// Tenths, halves to the even one.
double Tenths(double seconds)
{
    return std::nearbyint(seconds * 10.0) / 10.0;
}

struct PlayerResult
{
    std::string UserId;
    bool Completed;
    double ActiveSec;
    std::optional<int> Placement;
    std::optional<int> Score;
    std::map<std::string, double> Stats;
    std::optional<JsonObject> ClassDeeds;
    std::optional<std::vector<std::string>> Cheats;
};
BOOST_DESCRIBE_STRUCT(PlayerResult, (), (UserId, Completed, ActiveSec, Placement, Score, Stats, ClassDeeds, Cheats))

struct SessionResult
{
    std::string Outcome;
    double DurationSec;
    std::vector<PlayerResult> Players;
};
BOOST_DESCRIBE_STRUCT(SessionResult, (), (Outcome, DurationSec, Players))

SessionResult ResultOf(const GameOutcome& outcome)
{
    SessionResult result{outcome.Outcome, Tenths(outcome.DurationSeconds), {}};
    for (const PlayerOutcome& player : outcome.Players)
    {
        PlayerResult& one = result.Players.emplace_back();
        one.UserId = player.UserId;
        one.Completed = player.Completed;
        one.ActiveSec = Tenths(std::max(std::min(player.ActiveSeconds, outcome.DurationSeconds), 0.0f));
        one.Placement = player.Placement;
        one.Score = player.Score;
        one.Stats = player.Stats;
        if (const auto& deeds = player.ClassDeeds)
            one.ClassDeeds = JsonObject{{"classId", deeds->ClassId}, {"a", std::max(deeds->A, 0)}, {"b", std::max(deeds->B, 0)}};
        if (!player.Cheats.empty())
            one.Cheats = player.Cheats;
    }
    return result;
}

ApiException RefusalOf(const HttpAnswer& answer)
{
    std::string code(Logic::Codes::Internal), message = "HTTP " + std::to_string(answer.Status);
    try
    {
        const Json document = ParseJson(answer.Body);
        const JsonView error = JsonView(document)["error"];
        code = error["code"].Text(code);
        message = error["message"].Text(message);
    }
    catch (const JsonError&)
    {
        // Some page of a server in between.
    }
    return {code, message, answer.Status};
}

}

BackendWorkerClient::BackendWorkerClient(std::string baseUrl) : _baseUrl(std::move(baseUrl))
{
    while (_baseUrl.ends_with('/'))
        _baseUrl.pop_back();
}

Task<JsonObject> BackendWorkerClient::Send(std::string method, std::string path, std::string body, int seconds, std::string bearer)
{
    HttpRequest request;
    request.Method = std::move(method);
    request.Url = _baseUrl + path;
    request.TimeLimit = std::chrono::seconds(seconds);
    if (!body.empty())
        request.Headers.emplace_back("Content-Type", "application/json");
    request.Body = std::move(body);
    if (!bearer.empty())
        request.Headers.emplace_back("Authorization", "Bearer " + bearer);

    const HttpAnswer answer = co_await SendHttp(std::move(request));
    if (!answer.Arrived())
        throw ApiException(Logic::Codes::Network, answer.Error, 0);
    if (!answer.Ok())
        throw RefusalOf(answer);
    co_return answer.Body.empty() ? JsonObject() : FromJson<JsonObject>(answer.Body);
}

Task<> BackendWorkerClient::Register(std::string sharedSecret, std::string name, std::string host, int port, std::string region,
                                     std::vector<const GameModule*> games)
{
    JsonArray supported;
    for (const GameModule* game : games)
        supported.push_back(JsonObject{{"gameId", game->GameId}, {"protocolVersion", game->ProtocolVersion}});
    const JsonObject body{{"name", name},     {"host", host},
                          {"port", port},     {"region", region},
                          {"buildVersion", NetworkBootstrap::BuildVersion}, {"supportedGames", std::move(supported)}};
    const Json answer(co_await Send("POST", "/internal/v1/workers/register", ToJson(body), 15, std::move(sharedSecret)));
    const auto registered = FromJson<WorkerRegistered>(answer);
    _workerId = registered.WorkerId;
    _token = registered.WorkerToken;
}

Task<WorkerOrders> BackendWorkerClient::Poll(Stats stats)
{
    const JsonObject body{{"stats", JsonObject{{"tickMs", stats.TickMs},
                                               {"playerCount", stats.PlayerCount},
                                               {"memoryMb", stats.MemoryMb},
                                               {"stillSec", stats.StillSec}}}};
    co_return co_await As<WorkerOrders>(Post("/internal/v1/workers/poll", body, 40));
}

Task<> BackendWorkerClient::Ready(std::string sessionId)
{
    co_await Post(Session(sessionId, "/ready"), JsonObject(), 15);
}

Task<> BackendWorkerClient::SetState(std::string sessionId, std::string status)
{
    const JsonObject body{{"status", status}};
    co_await Post(Session(sessionId, "/state"), body, 10);
}

Task<> BackendWorkerClient::SetOpen(std::string sessionId, bool open)
{
    const JsonObject body{{"open", open}};
    co_await Post(Session(sessionId, "/door"), body, 10);
}

Task<RedeemedPlayer> BackendWorkerClient::Redeem(std::string sessionId, std::string ticket)
{
    const JsonObject body{{"ticket", ticket}};
    co_return co_await As<RedeemedPlayer>(Post(Session(sessionId, "/redeem"), body, 8));
}

Task<> BackendWorkerClient::PlayerDisconnected(std::string sessionId, std::string userId)
{
    co_await Post(Session(sessionId, "/players/" + userId + "/disconnected"), JsonObject(), 10);
}

Task<> BackendWorkerClient::PlayerLeft(std::string sessionId, std::string userId, std::string reason)
{
    const JsonObject body{{"reason", reason}};
    co_await Post(Session(sessionId, "/players/" + userId + "/left"), body, 10);
}

Task<> BackendWorkerClient::Cheated(std::string sessionId, std::string userId, std::vector<std::string> what)
{
    const JsonObject body{{"what", JsonArray(what.begin(), what.end())}};
    co_await Post(Session(sessionId, "/players/" + EscapeUrl(userId) + "/cheated"), body, 10);
}

Task<JsonObject> BackendWorkerClient::Result(std::string sessionId, GameOutcome outcome)
{
    return Post(Session(sessionId, "/result"), ResultOf(outcome), 20);
}

Task<> BackendWorkerClient::Close(std::string sessionId, std::string reason, bool willExit)
{
    const JsonObject body{{"reason", reason}, {"willExit", willExit}};
    co_await Post(Session(sessionId, "/close"), body, 10);
}

Task<HouseDto> BackendWorkerClient::House(std::string sessionId)
{
    return As<HouseDto>(Get(Session(sessionId, "/house")));
}
Task<LevelVersionDto> BackendWorkerClient::Level(std::string sessionId)
{
    return As<LevelVersionDto>(Get(Session(sessionId, "/level")));
}
Task<PlotDto> BackendWorkerClient::Plot(std::string sessionId)
{
    return As<PlotDto>(Get(Session(sessionId, "/plot")));
}
Task<PlotEditorsDto> BackendWorkerClient::PlotEditors(std::string sessionId)
{
    return As<PlotEditorsDto>(Get(Session(sessionId, "/plot/editors"), 10));
}

Task<PlotEditsResult> BackendWorkerClient::PlotOps(std::string sessionId, int baseRevision, JsonArray ops)
{
    const JsonObject body{{"baseRevision", baseRevision}, {"ops", std::move(ops)}};
    return As<PlotEditsResult>(Post(Session(sessionId, "/plot/ops"), body, 20));
}

Task<JsonObject> BackendWorkerClient::Camp(std::string sessionId) { return Get(Session(sessionId, "/camp")); }
Task<JsonObject> BackendWorkerClient::SaveCamp(std::string sessionId, JsonObject state) { return Put(Session(sessionId, "/camp"), state); }

Task<JsonObject> BackendWorkerClient::Farm(std::string sessionId, std::string userId)
{
    return Get(Session(sessionId, "/players/" + EscapeUrl(userId) + "/farm"));
}

Task<JsonObject> BackendWorkerClient::SaveFarm(std::string sessionId, std::string userId, JsonObject state)
{
    return Put(Session(sessionId, "/players/" + EscapeUrl(userId) + "/farm"), state);
}

Task<JsonObject> BackendWorkerClient::SaveFarms(std::string sessionId, JsonObject farms)
{
    const JsonObject body{{"farms", std::move(farms)}};
    return Put(Session(sessionId, "/farms"), body);
}

Task<ActivityPaid> BackendWorkerClient::Activity(std::string sessionId, std::string userId, std::string kind, double durationSec, int seq)
{
    const JsonObject body{{"userId", userId}, {"kind", kind}, {"durationSec", Tenths(durationSec)}, {"seq", seq}};
    return As<ActivityPaid>(Post(Session(sessionId, "/activities"), body, 15));
}

}
