#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>

#include "base/Task.h"

namespace Zuvo
{

struct WebSocketError : std::runtime_error
{
    enum class Kind
    {
        Socket,     ///< Could not connect, or the connection broke.
        NotOpen,    ///< Used before it was connected or after it ended.
        Aborted     ///< Ended by Abort.
    };

    WebSocketError(Kind kind, const std::string& message) : std::runtime_error(message), What(kind) {}

    Kind What;
};

/// One connection to a server, ws or wss, for text messages. It answers pings by itself. All calls may be made on any
/// thread and go on where they were awaited; one Receive and one Send may be under way at once. Failures are WebSocketErrors.
class WebSocket
{
public:
    /// How often a silent server is pinged. A second silence means that the connection is lost.
    explicit WebSocket(std::chrono::seconds keepAlive = std::chrono::seconds(20));
    /// Aborts.
    ~WebSocket();
    WebSocket(const WebSocket&) = delete;
    WebSocket& operator=(const WebSocket&) = delete;

    Task<> Connect(std::string url);
    Task<> Send(std::string text);
    /// The next whole message, however many parts it came in. None when the server closed the connection.
    Task<std::optional<std::string>> Receive();
    /// Ends the connection at once, without a goodbye; whatever waits fails with Aborted.
    void Abort();

    bool IsOpen() const;
    /// As the server gave them when it closed.
    int CloseStatus() const;
    std::string CloseReason() const;

private:
    struct Connection;
    std::shared_ptr<Connection> _connection;
};

}
