/*
 * Passes UDP datagrams between remote machines and one target, and delays or drops them on the
 * way. What arrives is copied into a queue ordered by due time and leaves from there. Each open
 * `BadNetwork` has one `Relay` in `Relays` and one thread that sleeps until a datagram comes or
 * falls due. `LinkClock::StepBadNetworks` moves the same relays from its caller's thread, so both
 * sides take `Guard` before they touch one.
 */
#include "engine/net/link/BadNetwork.h"

#include <algorithm>
#include <array>
#include <limits>
#include <list>
#include <mutex>
#include <queue>
#include <vector>

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "base/Random.h"
#include "engine/net/link/LinkClock.h"
#include "engine/world/HeldClock.h"

namespace Zuvo
{

namespace
{

constexpr size_t MaxHeld = 2000;
// `Receive` reads into a larger buffer, so a datagram above this shows its real size and is
// dropped instead of going on cut short.
constexpr size_t MaxDatagram = 1472;

/// One remote machine, which the target sees as a socket of its own.
struct Path
{
    sockaddr_in Remote;
    int Socket;
};

struct Held
{
    double Due;    ///< By `LinkClock::Now`.
    int Socket;
    sockaddr_in To;
    std::vector<char> Data;

    // Turned round because `std::priority_queue` keeps the largest on top: of two due at 5.0 and
    // 5.2, the one at 5.0 counts as larger and leaves first.
    bool operator<(const Held& other) const { return Due > other.Due; }
};

bool IsSame(const sockaddr_in& a, const sockaddr_in& b)
{
    return a.sin_addr.s_addr == b.sin_addr.s_addr && a.sin_port == b.sin_port;
}

/// Where packets wait for their moment.
class Relay
{
public:
    Relay(const NetConditions& conditions, int front, const sockaddr_in& target)
        : Front(front), _conditions(conditions), _target(target),
          _random(HeldClock::IsHeld() ? 1 : static_cast<uint64_t>(LinkClock::Steady() * 1000.0))    // With a held clock, the same each time.
    {
    }
    ~Relay()
    {
        close(Front);
        for (const Path& path : _paths)
            close(path.Socket);
    }

    /// Takes what has come and passes on what is due.
    void Step()
    {
        sockaddr_in from{};
        for (ssize_t size; (size = Receive(Front, from)) >= 0;)
        {
            auto path = std::find_if(_paths.begin(), _paths.end(), [&](const Path& p) { return IsSame(p.Remote, from); });
            // The new socket isn't bound here: its first `sendto` gives it a port, and the
            // target's answers for this remote come back to that port.
            if (path == _paths.end())
                path = _paths.insert(path, {from, socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0)});
            Hold(path->Socket, _target, static_cast<size_t>(size));
        }
        // Answers leave through `Front`, so the remote sees them come from the address it wrote
        // to.
        for (const Path& path : _paths)
            for (ssize_t size; (size = Receive(path.Socket, from)) >= 0;)
                Hold(Front, path.Remote, static_cast<size_t>(size));
        PassOn(LinkClock::Now());
    }
    void PassOn(double now)
    {
        for (; !_held.empty() && _held.top().Due <= now; _held.pop())
            sendto(_held.top().Socket, _held.top().Data.data(), _held.top().Data.size(), 0,
                   reinterpret_cast<const sockaddr*>(&_held.top().To), sizeof(sockaddr_in));
    }

    bool IsEmpty() const { return _held.empty(); }
    /// Seconds until something is due, at most one.
    double Left() const { return _held.empty() ? 1.0 : std::clamp(_held.top().Due - LinkClock::Now(), 0.0, 1.0); }
    void AddSockets(std::vector<pollfd>& waits) const
    {
        waits.push_back({Front, POLLIN, 0});
        for (const Path& path : _paths)
            waits.push_back({path.Socket, POLLIN, 0});
    }

    const int Front;

private:
    void Hold(int socket, const sockaddr_in& to, size_t size)
    {
        // The limit counts both directions and all remotes together. When it is reached, the
        // newcomer is dropped and those already waiting stay.
        if (_held.size() >= MaxHeld || size > MaxDatagram || _random.Below(100) < _conditions.LossPercent)
            return;
        // With a delay of 10 ms and a draw of -30, the sum of -20 becomes 0, and the datagram
        // leaves with the next `PassOn`.
        const int delay = std::max(_conditions.DelayMs + _random.Range(-_conditions.JitterMs, _conditions.JitterMs + 1), 0);
        _held.push({LinkClock::Now() + delay * 0.001, socket, to, {_data.data(), _data.data() + size}});
    }
    ssize_t Receive(int socket, sockaddr_in& from)
    {
        socklen_t length = sizeof from;
        return recvfrom(socket, _data.data(), _data.size(), MSG_DONTWAIT, reinterpret_cast<sockaddr*>(&from), &length);
    }

    const NetConditions _conditions;
    const sockaddr_in _target;
    Random _random;
    std::vector<Path> _paths;
    std::priority_queue<Held> _held;
    std::array<char, 65536> _data;
};

std::mutex Guard;    ///< Whoever holds it works with the relays.
std::list<Relay> Relays;

}

void LinkClock::StepBadNetworks()
{
    const std::lock_guard lock(Guard);
    for (Relay& relay : Relays)
        relay.Step();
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
    // Reads back the port that was really bound, which matters when `listen` asked for port 0.
    getsockname(front, reinterpret_cast<sockaddr*>(&address), &size);

    std::unique_ptr<BadNetwork> relay(new BadNetwork);
    relay->_port = ntohs(address.sin_port);
    // No `Relay` owns `front` yet, so a failure must close it here. The destructor then finds no
    // thread and returns at once.
    if (pipe(relay->_stop) < 0)
    {
        close(front);
        return nullptr;
    }
    {
        const std::lock_guard lock(Guard);
        Relays.emplace_back(conditions, front, target);
    }
    // Started only now, since `Run` looks up its entry in `Relays` without checking that there is
    // one.
    relay->_thread = std::thread(&BadNetwork::Run, relay.get(), front);
    return relay;
}

BadNetwork::~BadNetwork()
{
    if (!_thread.joinable())
        return;
    // Closing the write end wakes the thread's poll with a hangup. The read end stays open until
    // the thread has ended, because it may still be polling it.
    close(_stop[1]);
    _thread.join();
    close(_stop[0]);
}

void BadNetwork::Run(int front)
{
    // Held except during the poll. `relay` stays valid meanwhile, as a list keeps its iterators
    // when other entries come and go.
    std::unique_lock lock(Guard);
    const auto relay = std::ranges::find(Relays, front, &Relay::Front);
    std::vector<pollfd> waits;
    bool stopping = false;
    while (!stopping || !relay->IsEmpty())
    {
        // While a test holds the clock, its frames do the work.
        const bool rests = HeldClock::IsHeld();
        // Once stopping, the closed pipe would wake every poll at once; poll skips a descriptor of
        // -1, so the thread can sleep until the rest is due.
        waits.assign({{stopping ? -1 : _stop[0], POLLIN, 0}});
        if (!rests)
            relay->AddSockets(waits);
        const auto left = static_cast<long>((rests ? 0.02 : relay->Left()) * 1e9);
        const timespec wait{left / 1'000'000'000, left % 1'000'000'000};
        lock.unlock();
        ppoll(waits.data(), waits.size(), &wait, nullptr);
        stopping |= waits[0].revents != 0;
        lock.lock();
        if (!HeldClock::IsHeld())
            relay->Step();
        else if (stopping)
            relay->PassOn(std::numeric_limits<double>::infinity());    // No time passes for whoever waits for the end.
    }
    // Still under the lock; the relay's destructor closes `front` and the sockets of its paths.
    Relays.erase(relay);
}

}
