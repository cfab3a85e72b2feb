#pragma once

#include <string>
#include <variant>
#include <vector>

#include <boost/asio/any_completion_handler.hpp>
#include <boost/asio/buffer.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/buffers_prefix.hpp>
#include <boost/beast/core/role.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/ssl/ssl_stream.hpp>

#include "engine/web/Connections.h"

namespace Zuvo::Web
{

/// A connection, plain or secure. Beast's protocols are templates: they are compiled for this one type, and what lies below them is
/// compiled once, in Stream.cpp. Only for the .cpp files of this folder.
class Stream
{
public:
    /// A client's, not connected yet.
    explicit Stream(bool secure);
    /// A server's, which is plain.
    explicit Stream(boost::asio::ip::tcp::socket accepted) : _stream(std::in_place_type<Plain>, std::move(accepted)) {}

    /// A secure one only goes to a server with a certificate for that host. The deadline stays until somebody sets another.
    Task<> Connect(std::vector<boost::asio::ip::tcp::endpoint> endpoints, std::string host, Clock::time_point deadline);

    boost::beast::tcp_stream& Tcp()
    {
        const auto secure = std::get_if<Secure>(&_stream);
        return secure ? secure->next_layer() : std::get<Plain>(_stream);
    }

    // What Beast asks of a stream
    using next_layer_type = boost::beast::tcp_stream;
    using executor_type = next_layer_type::executor_type;

    next_layer_type& next_layer() { return Tcp(); }
    executor_type get_executor() { return Tcp().get_executor(); }

    template <typename Buffers, typename Handler>
    void async_read_some(const Buffers& into, Handler&& handler)
    {
        Read(boost::beast::buffers_front(into), std::forward<Handler>(handler));
    }
    template <typename Buffers, typename Handler>
    void async_write_some(const Buffers& from, Handler&& handler)
    {
        Write({boost::asio::buffer_sequence_begin(from), boost::asio::buffer_sequence_end(from)}, std::forward<Handler>(handler));
    }
    template <typename Handler>
    friend void async_teardown(boost::beast::role_type role, Stream& stream, Handler&& handler)
    {
        stream.End(role, std::forward<Handler>(handler));
    }

private:
    using Plain = boost::beast::tcp_stream;
    using Secure = boost::beast::ssl_stream<Plain>;
    using Moved = boost::asio::any_completion_handler<void(boost::system::error_code, size_t bytes)>;
    using Ended = boost::asio::any_completion_handler<void(boost::system::error_code)>;

    void Read(boost::asio::mutable_buffer into, Moved handler);
    void Write(const std::vector<boost::asio::const_buffer>& from, Moved handler);
    void End(boost::beast::role_type role, Ended handler);

    std::variant<Plain, Secure> _stream;
};

}
