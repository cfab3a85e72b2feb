#pragma once

#include <chrono>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>

#include "base/Task.h"

// What the HTTP and the WebSocket client share. Only for the .cpp files of this folder.
namespace Zuvo::Web
{

using Clock = std::chrono::steady_clock;

struct Url
{
    bool Secure = false;
    std::string Host;
    std::string Port;
    std::string Target;    ///< Path and query, at least "/".

    /// `scheme` is "http" or "ws"; with an s behind it the connection is secure. None for anything else.
    static std::optional<Url> Parse(std::string_view text, std::string_view scheme);
    /// As the Host header wants it.
    std::string Authority() const;
};

/// All connections of this process's clients live on one thread of their own, so they need no locks.
boost::asio::io_context& ClientContext();
/// Checks servers against the machine's own certificates.
boost::asio::ssl::context& ClientSecurity();

/// Empty when the host is unknown or the time is over: a name server that never answers doesn't hold anybody up.
Task<std::vector<boost::asio::ip::tcp::endpoint>> Resolve(std::string host, std::string port, Clock::time_point deadline);

}
