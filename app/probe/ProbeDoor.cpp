#include "app/probe/ProbeDoor.h"

#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/read_until.hpp>
#include <boost/asio/redirect_error.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/asio/write.hpp>
#include <boost/core/demangle.hpp>
#include <pthread.h>

#include "engine/web/Json.h"
#include "platform/core/MainThread.h"

namespace Zuvo::Shell
{

namespace asio = boost::asio;
using asio::ip::tcp;
using boost::system::error_code;

namespace
{

constexpr size_t LongestLine = 65537;    // bytes
constexpr std::chrono::seconds ReadWithin(5), AnswerWithin(10);

std::string Failure(const std::string& what)
{
    return ToJson(JsonObject{{"error", what}});
}

/// "runtime_error" of std::runtime_error.
std::string ShortTypeName(const std::exception& failure)
{
    const std::string name = boost::core::demangle(typeid(failure).name());
    return name.substr(name.rfind(':') + 1);
}

}

/// On its way to the main thread and back. It may outlive the door.
struct ProbeDoor::Question
{
    std::shared_ptr<asio::io_context> Io;
    std::string Line;
    std::string Reply;
    asio::steady_timer Answered{*Io, AnswerWithin};
};

ProbeDoor::ProbeDoor(int port, Answer answer)
    : _answer(std::make_shared<Answer>(std::move(answer))),
      _acceptor(*_io, tcp::endpoint(asio::ip::address_v4::loopback(), static_cast<uint16_t>(port)))
{
    asio::co_spawn(*_io, Serve(), asio::detached);
    _thread = std::thread([io = _io] { io->run(); });
    ::pthread_setname_np(_thread.native_handle(), "zuvo-probe");
}

ProbeDoor::~ProbeDoor()
{
    *_answer = nullptr;
    _io->stop();
    _thread.join();
}

Task<> ProbeDoor::Serve()
{
    for (;;)
    {
        error_code error;
        auto client = std::make_shared<Socket>(co_await _acceptor.async_accept(asio::redirect_error(asio::use_awaitable, error)));
        if (error)
            continue;
        try
        {
            co_await Talk(client);
        }
        catch (const boost::system::system_error&)
        {
            // It said nothing, or hung up.
        }
    }
}

Task<> ProbeDoor::Talk(std::shared_ptr<Socket> client)
{
    std::string line = co_await ReadLine(client);
    const std::string reply = co_await Ask(std::move(line)) + "\n";
    co_await asio::async_write(*client, asio::buffer(reply), asio::use_awaitable);
}

Task<std::string> ProbeDoor::ReadLine(std::shared_ptr<Socket> client)
{
    asio::steady_timer limit(client->get_executor(), ReadWithin);
    limit.async_wait([client](error_code cancelled)
    {
        if (!cancelled)
            client->cancel();
    });
    std::string line;
    error_code error;
    co_await asio::async_read_until(*client, asio::dynamic_buffer(line, LongestLine), '\n', asio::redirect_error(asio::use_awaitable, error));
    // A line may end with the stream, or be too long.
    if (error && error != asio::error::eof && error != asio::error::not_found)
        throw boost::system::system_error(error);
    line.resize(std::min(line.find('\n'), line.size()));
    while (line.ends_with('\r'))
        line.pop_back();
    co_return line;
}

Task<std::string> ProbeDoor::Ask(std::string line)
{
    const auto question = std::make_shared<Question>(Question{_io, std::move(line), {}});
    Platform::MainThread::Post([question, answer = _answer]
    {
        try
        {
            question->Reply = *answer ? (*answer)(question->Line) : "";
        }
        catch (const std::exception& failure)
        {
            question->Reply = Failure(ShortTypeName(failure) + ": " + failure.what());
        }
        asio::post(*question->Io, [question] { question->Answered.cancel(); });
    });
    error_code cancelled;
    co_await question->Answered.async_wait(asio::redirect_error(asio::use_awaitable, cancelled));
    co_return cancelled ? question->Reply : Failure("the main thread did not answer (app paused?)");
}

}
