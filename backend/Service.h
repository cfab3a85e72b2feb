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
    /// `proxy` is an address that is believed when it names the sender; empty for none.
    Service(Core& core, const std::string& address, int port, const std::string& proxy = {});
    ~Service();

    int Port() const { return _server->Port(); }

private:
    class PasswordGuard;
    class SlowWork;

    /// Pictures from players, and what game servers save.
    Task<bool> MayBeLarge(const WebRequest& head);
    Task<WebAnswer> Answer(WebRequest request);
    std::optional<WebChannelUser> Accept(const std::string& path, std::shared_ptr<WebChannel> channel);
    Task<> ReceiveFrame(int socket, std::shared_ptr<WebChannel> channel, std::string text);
    /// What a frame asks for, on the core's thread; returns the data of the answer.
    std::string DoFrame(int socket, std::string_view type, Call& call);

    Core& _core;
    std::unique_ptr<RateLimit> _users, _strangers;
    std::unique_ptr<RateLimit> _frames, _crowds;    ///< Limits for one realtime channel, and for all from one address.
    std::unique_ptr<PasswordGuard> _guard;
    std::unique_ptr<SlowWork> _passwords, _pictures;
    std::atomic<int> _lastSocket = 0;
    std::unique_ptr<WebServer> _server;
};

}
