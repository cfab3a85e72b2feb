#pragma once

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include <unistd.h>

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/asio/write.hpp>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include "base/Task.h"

namespace Zuvo::Testing
{

namespace asio = boost::asio;

/// Stands before a plain server and speaks TLS, as a proxy does. Its certificate is for 127.0.0.1, and this process trusts it.
class SecureDoor
{
    using Socket = asio::ip::tcp::socket;

public:
    explicit SecureDoor(int server) : _server(asio::ip::address_v4::loopback(), static_cast<uint16_t>(server))
    {
        Security();    // Before a client reads whom to trust.
        asio::co_spawn(_context, Listen(), asio::detached);
        _thread = std::thread([this] { _context.run(); });
    }
    ~SecureDoor()
    {
        _context.stop();
        _thread.join();
        std::filesystem::remove(Certificate());    // Whom to trust is read by now.
    }

    int Port() const { return _door.local_endpoint().port(); }

private:
    struct Guest
    {
        asio::ssl::stream<Socket> Outside;
        Socket Inside;
    };

    static std::filesystem::path Certificate()
    {
        return std::filesystem::temp_directory_path() / ("zuvo-certificate-" + std::to_string(::getpid()));
    }
    /// One for all doors: the clients of a process read whom they trust only once.
    static asio::ssl::context& Security()
    {
        static asio::ssl::context security = []
        {
            EVP_PKEY* const key = EVP_EC_gen("P-256");
            X509* const certificate = X509_new();
            X509_set_version(certificate, 2);
            X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
            X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
            X509_set_pubkey(certificate, key);
            X509_EXTENSION* const name = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "IP:127.0.0.1");
            X509_add_ext(certificate, name, -1);
            X509_sign(certificate, key, EVP_sha256());

            FILE* const file = std::fopen(Certificate().c_str(), "w");
            PEM_write_X509(file, certificate);
            std::fclose(file);
            ::setenv("SSL_CERT_FILE", Certificate().c_str(), 1);

            asio::ssl::context made(asio::ssl::context::tls_server);
            SSL_CTX_use_certificate(made.native_handle(), certificate);
            SSL_CTX_use_PrivateKey(made.native_handle(), key);
            X509_EXTENSION_free(name);
            X509_free(certificate);
            EVP_PKEY_free(key);
            return made;
        }();
        return security;
    }

    Task<> Listen()
    {
        while (true)
        {
            Socket socket = co_await _door.async_accept(asio::use_awaitable);
            const auto guest = std::make_shared<Guest>(Guest{{std::move(socket), Security()}, Socket(_context)});
            asio::co_spawn(_context, Welcome(guest), asio::detached);
        }
    }
    Task<> Welcome(std::shared_ptr<Guest> guest)
    {
        co_await guest->Outside.async_handshake(asio::ssl::stream_base::server, asio::use_awaitable);
        co_await guest->Inside.async_connect(_server, asio::use_awaitable);
        asio::co_spawn(_context, CarryIn(guest), asio::detached);
        co_await Carry(guest->Inside, guest->Outside);
        boost::system::error_code ignored;
        co_await guest->Outside.async_shutdown(asio::redirect_error(asio::use_awaitable, ignored));
        guest->Outside.next_layer().close();
    }
    static Task<> CarryIn(std::shared_ptr<Guest> guest)
    {
        co_await Carry(guest->Outside, guest->Inside);
        boost::system::error_code ignored;
        guest->Inside.shutdown(Socket::shutdown_send, ignored);
    }
    /// Until either end closes.
    template <typename From, typename To>
    static Task<> Carry(From& from, To& to)
    {
        boost::system::error_code error;
        for (std::vector<char> bytes(16384); !error;)
        {
            const size_t size = co_await from.async_read_some(asio::buffer(bytes), asio::redirect_error(asio::use_awaitable, error));
            if (!error)
                co_await asio::async_write(to, asio::buffer(bytes, size), asio::redirect_error(asio::use_awaitable, error));
        }
    }

    const asio::ip::tcp::endpoint _server;
    asio::io_context _context;
    asio::ip::tcp::acceptor _door{_context, {asio::ip::address_v4::loopback(), 0}};
    std::thread _thread;
};

}
