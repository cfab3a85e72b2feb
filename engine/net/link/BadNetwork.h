#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <thread>

#include <netinet/in.h>

namespace Zuvo
{

/// What an artificial bad network does to every packet, each way.
struct NetConditions
{
    int DelayMs = 0;
    int JitterMs = 0;      ///< The most that the delay varies, up and down; packets may overtake each other.
    int LossPercent = 0;
};

/// A relay on this machine that behaves like a bad network: packets to its port go on to a target, and answers back, late
/// or never. The link under test knows nothing of it.
class BadNetwork
{
public:
    /// None when the port is taken. Port 0 takes a free one.
    static std::unique_ptr<BadNetwork> Open(const NetConditions& conditions, const sockaddr_in& listen, const sockaddr_in& target);
    /// Delivers what is under way first.
    ~BadNetwork();

    uint16_t Port() const { return _port; }

private:
    BadNetwork() = default;
    void Run(int front);

    uint16_t _port = 0;
    int _stop[2] = {-1, -1};
    std::thread _thread;
};

}
