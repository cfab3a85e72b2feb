#pragma once

#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "base/Event.h"
#include "base/Task.h"
#include "engine/web/Json.h"

namespace Zuvo
{
class WebSocket;
}

namespace Zuvo::Platform
{

enum class RealtimeState
{
    Disconnected,
    Connecting,
    Online
};

/// The one WebSocket to the backend: small requests go out, news comes in. Between Start and Stop it reconnects for ever, and
/// signs each new connection in with the token of that moment. Everything happens on the main thread.
class RealtimeClient
{
public:
    using TokenSource = std::function<std::string()>;
    using TokenRenewal = std::function<Task<bool>()>;

    /// `refresh` runs before each new try: an old token may be why the last one was refused.
    RealtimeClient(std::string url, TokenSource token, TokenRenewal refresh = {});
    ~RealtimeClient();
    RealtimeClient(const RealtimeClient&) = delete;
    RealtimeClient& operator=(const RealtimeClient&) = delete;

    void Start();
    /// At once; requests under way fail.
    void Stop();

    RealtimeState State() const { return _state; }
    Event<RealtimeState> StateChanged;
    /// Type and data, always an object, of what the backend pushed. Nothing is kept for those who were away.
    Event<const std::string&, const Json&> EventReceived;
    /// Online again: whoever keeps a copy of something reads it anew.
    Event<> Resynced;

    /// The backend's reply, an object, or an ApiException: its refusal, or "NETWORK" when the connection is lost or time is up.
    Task<Json> Request(std::string type, JsonObject data, std::chrono::seconds timeout = std::chrono::seconds(10));
    /// Hands the open connection a new token. A connection that doesn't answer is dead, and is replaced.
    Task<> ReauthAsync();

private:
    /// From one Start to its Stop.
    struct Run
    {
        bool Active = true;
        std::shared_ptr<WebSocket> Socket;
        bool Sending = false;    ///< A socket takes one message at a time.
    };
    struct Pending;

    // All of these may outlive the client: after each wait they ask the run first.
    Task<> RunLoop(std::shared_ptr<Run> run);
    Task<> Connect(std::shared_ptr<Run> run);
    Task<> ReceiveLoop(std::shared_ptr<Run> run, std::shared_ptr<WebSocket> socket);
    /// False when the connection broke.
    static Task<bool> Send(std::shared_ptr<Run> run, std::string text);
    void Dispatch(const std::string& text);
    void Acknowledge(JsonView frame);
    void HangUp();
    void FailPending();
    void SetState(RealtimeState state);

    const std::string _url;
    const TokenSource _token;
    const TokenRenewal _refresh;
    RealtimeState _state = RealtimeState::Disconnected;
    std::shared_ptr<Run> _run;
    std::map<std::string, std::shared_ptr<Pending>, std::less<>> _pending;    ///< By the id of the request.
    int _nextId = 0;     ///< Never starts again: a late answer can't be taken for another.
    int _attempt = 0;    ///< Since the last successful sign-in.
};

}
