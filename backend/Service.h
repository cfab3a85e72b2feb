#pragma once

#include <atomic>
#include <memory>
#include <string>

#include "backend/Core.h"
#include "engine/web/Server.h"

namespace Zuvo::Backend
{

/// The backend's doors: HTTP and the realtime channel. Here a sender is known by the token and held to sizes and rates;
/// what is asked is then done by the core.
class Service
{
public:
    Service(Core& core, const std::string& address, int port);
    ~Service();

    int Port() const { return _server->Port(); }

private:
    class RateLimit;

    Task<WebAnswer> Answer(WebRequest request);
    std::optional<WebChannelUser> Accept(const std::string& path, std::shared_ptr<WebChannel> channel);
    void ReceiveFrame(int socket, const std::shared_ptr<WebChannel>& channel, const std::string& text);

    Core& _core;
    std::unique_ptr<RateLimit> _users, _strangers, _passwords, _frames;
    std::atomic<int> _lastSocket = 0;
    std::unique_ptr<WebServer> _server;
};

}
