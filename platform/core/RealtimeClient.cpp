#include "platform/core/RealtimeClient.h"

#include <algorithm>

#include "base/Random.h"
#include "engine/web/WebSocket.h"
#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "platform/core/ApiException.h"
#include "platform/core/Log.h"
#include "platform/logic/BackendWords.h"
#include "platform/logic/Backoff.h"

namespace Zuvo::Platform
{

struct RealtimeClient::Pending
{
    std::optional<Json> Reply;
    std::optional<ApiException> Failure;

    bool IsDone() const { return Reply || Failure; }
};

namespace
{

ApiException NetworkFailure(const char* message)
{
    return {Logic::Codes::Network, message, 0};
}

/// Empty when there is none.
JsonObject ObjectIn(JsonView member)
{
    return member.Object() ? *member.Object() : JsonObject();
}

/// A subscriber that fails must not cost everybody the connection.
template <typename Call>
void Tell(const std::string& what, const Call& call)
{
    try
    {
        call();
    }
    catch (const std::exception& failure)
    {
        Log::Error("Could not handle " + what + ": " + failure.what());
    }
}

/// A long frame, as while a world is built, is our silence and not the backend's: its answer may be waiting already.
constexpr double LongestCountedFrame = 0.25;

/// A connection that died while the phone slept looks open for half a minute more, and the player hears of no match.
constexpr auto AnswersWithin = std::chrono::seconds(3);

}

RealtimeClient::RealtimeClient(std::string url, TokenSource token, TokenRenewal refresh)
    : _url(std::move(url)), _token(std::move(token)), _refresh(std::move(refresh))
{
}

RealtimeClient::~RealtimeClient()
{
    HangUp();
}

void RealtimeClient::Start()
{
    if (_run)
        return;
    _run = std::make_shared<Run>();
    Zuvo::Start(RunLoop(_run));
}

void RealtimeClient::Stop()
{
    HangUp();
    SetState(RealtimeState::Disconnected);
}

void RealtimeClient::HangUp()
{
    if (const std::shared_ptr<Run> run = std::exchange(_run, nullptr))
    {
        run->Active = false;
        if (run->Socket)
            run->Socket->Abort();
    }
    FailPending();
}

Task<> RealtimeClient::RunLoop(std::shared_ptr<Run> run)
{
    while (run->Active)
    {
        SetState(RealtimeState::Connecting);
        try
        {
            co_await Connect(run);
        }
        catch (const std::exception& failure)
        {
            if (run->Active)
                Log::Warn(std::string("Realtime connection lost: ") + failure.what());
        }
        if (!run->Active)
            co_return;
        run->Socket->Abort();
        FailPending();
        SetState(RealtimeState::Disconnected);
        if (!run->Active)
            co_return;

        if (_refresh)
        {
            try
            {
                co_await _refresh();
            }
            catch (const std::exception& failure)
            {
                Log::Warn(std::string("Could not renew the sign-in for the realtime channel: ") + failure.what());
            }
        }
        if (run->Active)
            co_await Delay(std::chrono::duration<double>(Logic::Backoff::Delay(_attempt++, 0.5, 15.0, Random::Shared().NextFloat())));
    }
}

Task<> RealtimeClient::Connect(std::shared_ptr<Run> run)
{
    const auto socket = std::make_shared<WebSocket>();
    run->Socket = socket;
    co_await socket->Connect(_url);
    if (!run->Active)
        co_return;
    const SharedTask<> receiving(ReceiveLoop(run, socket));
    JsonObject signIn{{"token", _token()}};
    co_await Request("auth", std::move(signIn));
    if (!run->Active)
        co_return;
    _attempt = 0;
    SetState(RealtimeState::Online);
    if (run->Active)
        Tell("the realtime channel's return", [this] { Resynced.Raise(); });
    co_await receiving.Wait();
}

Task<> RealtimeClient::ReceiveLoop(std::shared_ptr<Run> run, std::shared_ptr<WebSocket> socket)
{
    for (;;)
    {
        const std::optional<std::string> text = co_await socket->Receive();
        if (!run->Active || run->Socket != socket)
            co_return;
        if (!text)
        {
            Log::Info("Realtime closed by server: " + std::to_string(socket->CloseStatus()) + " " + socket->CloseReason());
            co_return;
        }
        Dispatch(*text);
        if (!run->Active)
            co_return;
    }
}

void RealtimeClient::Dispatch(const std::string& text)
{
    Json frame;
    try
    {
        frame = ParseJson(text);
    }
    catch (const JsonError& failure)
    {
        return Log::Warn(std::string("A realtime message can't be read: ") + failure.what());
    }
    if (!frame.is_object())
        return Log::Warn("A realtime message can't be read: it is no object.");
    const std::string type = JsonView(frame)["type"].Text();
    if (type == "ack")
        Acknowledge(frame);
    else
        Tell(type, [&] { EventReceived.Raise(type, ObjectIn(JsonView(frame)["data"])); });
}

void RealtimeClient::Acknowledge(JsonView answer)
{
    const auto found = _pending.find(answer["re"].Text());
    if (found == _pending.end())
        return;
    const std::shared_ptr<Pending> pending = found->second;
    _pending.erase(found);

    const JsonView error = answer["error"];
    if (answer["ok"].Bool())
        pending->Reply = ObjectIn(answer["data"]);
    else
        pending->Failure = ApiException(error["code"].Text(Logic::Codes::Internal), error["message"].Text("Error"), 0, ObjectIn(error["details"]));
}

Task<Json> RealtimeClient::Request(std::string type, JsonObject data, std::chrono::seconds timeout)
{
    if (!_run || !_run->Socket || !_run->Socket->IsOpen())
        throw NetworkFailure("Realtime not connected");

    const std::string id = "c" + std::to_string(++_nextId);
    const auto pending = std::make_shared<Pending>();
    _pending.emplace(id, pending);
    const JsonObject frame{{"id", id}, {"type", type}, {"data", std::move(data)}};
    const bool sent = co_await Send(_run, WriteJson(frame));

    for (double waited = 0.0; sent && !pending->IsDone() && waited < static_cast<double>(timeout.count());)
    {
        co_await NextFrame();
        waited += std::min<double>(Clock::Delta(), LongestCountedFrame);
    }
    // A client that is gone has answered for everything: only a request still open may touch it.
    if (!pending->IsDone())
    {
        _pending.erase(id);
        throw NetworkFailure(sent ? "Realtime request timed out" : "Realtime send failed");
    }
    if (pending->Failure)
        throw *pending->Failure;
    co_return std::move(*pending->Reply);
}

Task<bool> RealtimeClient::Send(std::shared_ptr<Run> run, std::string text)
{
    const std::shared_ptr<WebSocket> socket = run->Socket;
    while (run->Sending)
        co_await NextFrame();
    run->Sending = true;
    bool sent = true;
    try
    {
        co_await socket->Send(std::move(text));
    }
    catch (const WebSocketError&)
    {
        sent = false;
    }
    run->Sending = false;
    co_return sent;
}

Task<> RealtimeClient::ReauthAsync()
{
    const std::string token = _token();
    if (_state != RealtimeState::Online || token.empty())
        co_return;
    const std::shared_ptr<WebSocket> socket = _run->Socket;
    JsonObject signIn{{"token", token}};
    try
    {
        co_await Request("auth", std::move(signIn), AnswersWithin);
    }
    catch (const ApiException& failure)
    {
        Log::Warn("Realtime re-auth failed: " + failure.Code);
        if (failure.IsNetwork())
            socket->Abort();    // The run loop opens another.
    }
}

void RealtimeClient::FailPending()
{
    for (const auto& [id, pending] : std::exchange(_pending, {}))
        pending->Failure = NetworkFailure("Realtime disconnected");
}

void RealtimeClient::SetState(RealtimeState state)
{
    if (state == _state)
        return;
    _state = state;
    Tell("the realtime channel's state", [&] { StateChanged.Raise(state); });
}

}
