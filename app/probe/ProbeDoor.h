#pragma once

#include <functional>
#include <memory>
#include <string>
#include <thread>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>

#include "base/Task.h"

namespace Zuvo::Shell
{

/// Takes questions on a port of the loopback address, one line and one connection at a time. They are answered on the main thread;
/// everything else happens on a thread of its own, so that a client that hangs can be told from one that isn't there.
class ProbeDoor
{
public:
    using Answer = std::function<std::string(const std::string& line)>;

    /// Throws boost::system::system_error when the port is taken.
    ProbeDoor(int port, Answer answer);
    ~ProbeDoor();
    ProbeDoor(const ProbeDoor&) = delete;
    ProbeDoor& operator=(const ProbeDoor&) = delete;

private:
    using Socket = boost::asio::ip::tcp::socket;
    struct Question;

    Task<> Serve();
    Task<> Talk(std::shared_ptr<Socket> client);
    static Task<std::string> ReadLine(std::shared_ptr<Socket> client);
    Task<std::string> Ask(std::string line);

    const std::shared_ptr<Answer> _answer;    ///< A question that comes too late finds none.
    const std::shared_ptr<boost::asio::io_context> _io = std::make_shared<boost::asio::io_context>();
    boost::asio::ip::tcp::acceptor _acceptor;
    std::thread _thread;
};

}
