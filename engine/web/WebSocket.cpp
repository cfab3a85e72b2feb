#include "engine/web/WebSocket.h"

#include <atomic>
#include <mutex>
#include <variant>

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include "engine/web/Connections.h"

namespace Zuvo
{

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using Kind = WebSocketError::Kind;

namespace
{

using Plain = websocket::stream<beast::tcp_stream>;
using Secure = websocket::stream<beast::ssl_stream<beast::tcp_stream>>;

constexpr auto ConnectLimit = std::chrono::seconds(15);
constexpr size_t LargestMessage = 16 << 20;

}

/// Lives on the clients' thread; what waits on it keeps it alive.
struct WebSocket::Connection : std::enable_shared_from_this<Connection>
{
    using Self = std::shared_ptr<Connection>;

    explicit Connection(std::chrono::seconds keepAlive) : KeepAlive(keepAlive) {}

    std::chrono::seconds KeepAlive;
    std::variant<std::monostate, Plain, Secure> Stream;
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
        if (const auto plain = std::get_if<Plain>(&Stream))
            beast::get_lowest_layer(*plain).close();
        else if (const auto secure = std::get_if<Secure>(&Stream))
            beast::get_lowest_layer(*secure).close();
    }

    template <typename Socket>
    Task<> ShakeHands(Socket& socket, const Web::Url& url)
    {
        beast::get_lowest_layer(socket).expires_never();
        websocket::stream_base::timeout limits{};
        limits.handshake_timeout = ConnectLimit;
        limits.idle_timeout = KeepAlive * 2;
        limits.keep_alive_pings = true;
        socket.set_option(limits);
        socket.read_message_max(LargestMessage);
        const std::string authority = url.Authority();
        co_await socket.async_handshake(authority, url.Target, asio::use_awaitable);
        socket.text(true);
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

            if (url->Secure)
            {
                auto& socket = self->Stream.emplace<Secure>(Web::ClientContext(), Web::ClientSecurity());
                beast::get_lowest_layer(socket).expires_at(deadline);
                co_await beast::get_lowest_layer(socket).async_connect(endpoints, asio::use_awaitable);
                SSL_set_tlsext_host_name(socket.next_layer().native_handle(), url->Host.c_str());
                socket.next_layer().set_verify_callback(asio::ssl::host_name_verification(url->Host));
                co_await socket.next_layer().async_handshake(asio::ssl::stream_base::client, asio::use_awaitable);
                co_await self->ShakeHands(socket, *url);
            }
            else
            {
                auto& socket = self->Stream.emplace<Plain>(Web::ClientContext());
                beast::get_lowest_layer(socket).expires_at(deadline);
                co_await beast::get_lowest_layer(socket).async_connect(endpoints, asio::use_awaitable);
                co_await self->ShakeHands(socket, *url);
            }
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
            if (const auto secure = std::get_if<Secure>(&self->Stream))
                co_await secure->async_write(asio::buffer(text), asio::use_awaitable);
            else
                co_await std::get<Plain>(self->Stream).async_write(asio::buffer(text), asio::use_awaitable);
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
            if (const auto secure = std::get_if<Secure>(&self->Stream))
                co_await secure->async_read(self->Buffer, asio::use_awaitable);
            else
                co_await std::get<Plain>(self->Stream).async_read(self->Buffer, asio::use_awaitable);
        }
        catch (const boost::system::system_error& failure)
        {
            if (failure.code() != websocket::error::closed || self->Aborted)
                self->Fail(failure);
            const auto secure = std::get_if<Secure>(&self->Stream);
            const auto& reason = secure ? secure->reason() : std::get<Plain>(self->Stream).reason();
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
