#include "engine/web/Stream.h"

#include <boost/asio/bind_executor.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/websocket/ssl.hpp>

namespace Zuvo::Web
{

namespace asio = boost::asio;

Stream::Stream(bool secure) : _stream(std::in_place_type<Plain>, ClientContext())
{
    if (secure)
        _stream.emplace<Secure>(ClientContext(), ClientSecurity());
}

Task<> Stream::Connect(std::vector<asio::ip::tcp::endpoint> endpoints, std::string host, Clock::time_point deadline)
{
    Tcp().expires_at(deadline);
    co_await Tcp().async_connect(endpoints, asio::use_awaitable);
    if (const auto secure = std::get_if<Secure>(&_stream))
    {
        SSL_set_tlsext_host_name(secure->native_handle(), host.c_str());
        secure->set_verify_callback(asio::ssl::host_name_verification(host));
        co_await secure->async_handshake(asio::ssl::stream_base::client, asio::use_awaitable);
    }
}

// Asio can't post a handler of any type to the executor that it came with. All of them go on where the connection lives, as they would anyway.

void Stream::Read(asio::mutable_buffer into, Moved handler)
{
    std::visit([&](auto& stream) { stream.async_read_some(into, asio::bind_executor(get_executor(), std::move(handler))); }, _stream);
}

void Stream::Write(const std::vector<asio::const_buffer>& from, Moved handler)
{
    std::visit([&](auto& stream) { stream.async_write_some(from, asio::bind_executor(get_executor(), std::move(handler))); }, _stream);
}

void Stream::End(boost::beast::role_type role, Ended handler)
{
    using boost::beast::websocket::async_teardown;
    std::visit([&](auto& stream) { async_teardown(role, stream, asio::bind_executor(get_executor(), std::move(handler))); }, _stream);
}

}
