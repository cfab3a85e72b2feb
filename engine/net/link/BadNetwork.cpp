#include "engine/net/link/BadNetwork.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <queue>
#include <vector>

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "base/Random.h"

namespace Zuvo
{

namespace
{

using SteadyClock = std::chrono::steady_clock;

constexpr size_t MaxHeld = 2000;
constexpr size_t MaxDatagram = 1472;

/// One remote machine, which the target sees as a socket of its own.
struct Path
{
    sockaddr_in Remote;
    int Socket;
};

struct Held
{
    SteadyClock::time_point Due;
    int Socket;
    sockaddr_in To;
    std::vector<char> Data;

    bool operator<(const Held& other) const { return Due > other.Due; }
};

bool IsSame(const sockaddr_in& a, const sockaddr_in& b)
{
    return a.sin_addr.s_addr == b.sin_addr.s_addr && a.sin_port == b.sin_port;
}

}

std::unique_ptr<BadNetwork> BadNetwork::Open(const NetConditions& conditions, const sockaddr_in& listen, const sockaddr_in& target)
{
    const int front = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
    sockaddr_in address = listen;
    socklen_t size = sizeof address;
    if (bind(front, reinterpret_cast<const sockaddr*>(&address), size) < 0)
    {
        close(front);
        return nullptr;
    }
    getsockname(front, reinterpret_cast<sockaddr*>(&address), &size);

    std::unique_ptr<BadNetwork> relay(new BadNetwork);
    relay->_port = ntohs(address.sin_port);
    if (pipe(relay->_stop) < 0)
        return nullptr;
    relay->_thread = std::thread(&BadNetwork::Run, relay.get(), conditions, front, target);
    return relay;
}

BadNetwork::~BadNetwork()
{
    if (!_thread.joinable())
        return;
    close(_stop[1]);
    _thread.join();
    close(_stop[0]);
}

void BadNetwork::Run(NetConditions conditions, int front, sockaddr_in target)
{
    const auto milliseconds = std::chrono::duration_cast<std::chrono::milliseconds>(SteadyClock::now().time_since_epoch());
    Random random(static_cast<uint64_t>(milliseconds.count()));
    std::vector<Path> paths;
    std::priority_queue<Held> held;
    std::vector<pollfd> waits;
    std::array<char, 65536> data;
    bool stopping = false;

    const auto hold = [&](int socket, const sockaddr_in& to, size_t size)
    {
        if (held.size() >= MaxHeld || size > MaxDatagram || random.Below(100) < conditions.LossPercent)
            return;
        const int delay = std::max(conditions.DelayMs + random.Range(-conditions.JitterMs, conditions.JitterMs + 1), 0);
        held.push({SteadyClock::now() + std::chrono::milliseconds(delay), socket, to, {data.data(), data.data() + size}});
    };
    const auto receive = [&](int socket, sockaddr_in& from)
    {
        socklen_t length = sizeof from;
        return recvfrom(socket, data.data(), data.size(), MSG_DONTWAIT, reinterpret_cast<sockaddr*>(&from), &length);
    };

    while (!stopping || !held.empty())
    {
        waits.clear();
        waits.push_back({stopping ? -1 : _stop[0], POLLIN, 0});
        waits.push_back({front, POLLIN, 0});
        for (const Path& path : paths)
            waits.push_back({path.Socket, POLLIN, 0});

        timespec wait{1, 0};
        if (!held.empty())
        {
            const auto left = std::max(held.top().Due - SteadyClock::now(), SteadyClock::duration::zero());
            wait = {0, std::min<long>(std::chrono::nanoseconds(left).count(), 999'999'999)};
        }
        ppoll(waits.data(), waits.size(), &wait, nullptr);
        stopping |= waits[0].revents != 0;

        sockaddr_in from{};
        for (ssize_t size; (size = receive(front, from)) >= 0;)
        {
            auto path = std::find_if(paths.begin(), paths.end(), [&](const Path& p) { return IsSame(p.Remote, from); });
            if (path == paths.end())
                path = paths.insert(path, {from, socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0)});
            hold(path->Socket, target, static_cast<size_t>(size));
        }
        for (const Path& path : paths)
            for (ssize_t size; (size = receive(path.Socket, from)) >= 0;)
                hold(front, path.Remote, static_cast<size_t>(size));

        for (; !held.empty() && held.top().Due <= SteadyClock::now(); held.pop())
            sendto(held.top().Socket, held.top().Data.data(), held.top().Data.size(), 0,
                   reinterpret_cast<const sockaddr*>(&held.top().To), sizeof(sockaddr_in));
    }
    close(front);
    for (const Path& path : paths)
        close(path.Socket);
}

}
