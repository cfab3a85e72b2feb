#include "engine/web/WebSocket.h"

#include <atomic>
#include <mutex>
#include <optional>

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/websocket.hpp>

#include "engine/web/Connections.h"
#include "engine/web/Stream.h"

namespace Zuvo
{

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using Kind = WebSocketError::Kind;

namespace
{

constexpr auto ConnectLimit = std::chrono::seconds(15);
constexpr size_t LargestMessage = 16 << 20;

}

/// Lives on the clients' thread; what waits on it keeps it alive.
struct WebSocket::Connection : std::enable_shared_from_this<Connection>
{
    using Self = std::shared_ptr<Connection>;

    explicit Connection(std::chrono::seconds keepAlive) : KeepAlive(keepAlive) {}

    std::chrono::seconds KeepAlive;
    std::optional<websocket::stream<Web::Stream>> Socket;
    beast::flat_buffer Buffer;
    std::atomic<bool> Open = false;
    std::atomic<bool> Aborted = false;
    std::atomic<int> CloseStatus = 0;
    std::mutex Guard;
    std::string CloseReason;

    [[noreturn]] void Fail(const std::exception& failure)
    {
        Open = false;
        const auto* system = dynamic_cast<const boost::system::system_error*>(&failure);
        throw WebSocketError(Aborted ? Kind::Aborted : Kind::Socket, system ? system->code().message() : failure.what());
    }

    void RequireOpen() const
    {
        if (!Open)
            throw WebSocketError(Aborted ? Kind::Aborted : Kind::NotOpen, "The connection is not open");
    }

    void CloseSocket()
    {
        if (Socket)
            beast::get_lowest_layer(*Socket).close();
    }

    static Task<> Connect(Self self, std::string address)
    {
        try
        {
            const auto url = Web::Url::Parse(address, "ws");
            if (!url)
                throw std::runtime_error("Not an address: " + address);
            const auto deadline = Web::Clock::now() + ConnectLimit;
            const auto endpoints = co_await Web::Resolve(url->Host, url->Port, deadline);
            if (endpoints.empty())
                throw std::runtime_error("Unknown host " + url->Host);
            if (self->Aborted)
                throw std::runtime_error("Aborted");

            auto& socket = self->Socket.emplace(url->Secure);
            co_await socket.next_layer().Connect(endpoints, url->Host, deadline);
            beast::get_lowest_layer(socket).expires_never();
            websocket::stream_base::timeout limits{};
            limits.handshake_timeout = ConnectLimit;
            limits.idle_timeout = self->KeepAlive * 2;
            limits.keep_alive_pings = true;
            socket.set_option(limits);
            socket.read_message_max(LargestMessage);
            const std::string authority = url->Authority();
            co_await socket.async_handshake(authority, url->Target, asio::use_awaitable);
            socket.text(true);
            if (self->Aborted)
                throw std::runtime_error("Aborted");
            self->Open = true;
        }
        catch (const std::exception& failure)
        {
            self->CloseSocket();
            self->Fail(failure);
        }
    }

    static Task<> Send(Self self, std::string text)
    {
        self->RequireOpen();
        try
        {
            co_await self->Socket->async_write(asio::buffer(text), asio::use_awaitable);
        }
        catch (const std::exception& failure)
        {
            self->Fail(failure);
        }
    }

    static Task<std::optional<std::string>> Receive(Self self)
    {
        self->RequireOpen();
        try
        {
            co_await self->Socket->async_read(self->Buffer, asio::use_awaitable);
        }
        catch (const boost::system::system_error& failure)
        {
            if (failure.code() != websocket::error::closed || self->Aborted)
                self->Fail(failure);
            const auto& reason = self->Socket->reason();
            self->Open = false;
            self->CloseStatus = reason.code;
            const std::lock_guard lock(self->Guard);
            self->CloseReason = std::string(reason.reason.data(), reason.reason.size());
            co_return std::nullopt;
        }
        std::string text = beast::buffers_to_string(self->Buffer.data());
        self->Buffer.clear();
        co_return text;
    }
};

WebSocket::WebSocket(std::chrono::seconds keepAlive) : _connection(std::make_shared<Connection>(keepAlive)) {}

WebSocket::~WebSocket() { Abort(); }

Task<> WebSocket::Connect(std::string url)
{
    auto connecting = Connection::Connect(_connection, std::move(url));
    co_await asio::co_spawn(Web::ClientContext(), std::move(connecting), asio::use_awaitable);
}

Task<> WebSocket::Send(std::string text)
{
    auto sending = Connection::Send(_connection, std::move(text));
    co_await asio::co_spawn(Web::ClientContext(), std::move(sending), asio::use_awaitable);
}

Task<std::optional<std::string>> WebSocket::Receive()
{
    auto receiving = Connection::Receive(_connection);
    co_return co_await asio::co_spawn(Web::ClientContext(), std::move(receiving), asio::use_awaitable);
}

void WebSocket::Abort()
{
    _connection->Aborted = true;
    _connection->Open = false;
    asio::post(Web::ClientContext(), [connection = _connection] { connection->CloseSocket(); });
}

bool WebSocket::IsOpen() const { return _connection->Open; }
int WebSocket::CloseStatus() const { return _connection->CloseStatus; }

std::string WebSocket::CloseReason() const
{
    const std::lock_guard lock(_connection->Guard);
    return _connection->CloseReason;
}

}
