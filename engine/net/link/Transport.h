#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/net/link/BadNetwork.h"
#include "engine/net/link/Outbox.h"

namespace Zuvo
{

/// What the network thread has to tell, in order.
struct Arrivals
{
    struct Item
    {
        enum class Kind : uint8_t
        {
            Opened,
            Data,
            Closed    ///< The link keeps its number until it is released.
        };
        Kind What;
        Delivery How;
        uint8_t Link;
        uint32_t Address;     ///< The other machine's.
        double At;            ///< Clock::Real at the socket, however late the frame.
        uint32_t Offset, Size;
    };

    std::vector<uint8_t> Bytes;
    std::vector<Item> Items;

    std::span<const uint8_t> Content(const Item& item) const { return std::span(Bytes).subspan(item.Offset, item.Size); }
};

/// ENet on a thread of its own: links live on, are acknowledged and paced while the main thread builds a world for seconds.
/// The threads exchange filled boxes for empty ones, so nothing is allocated in steady play.
///
/// To wake a thread for every packet costs more than all the rest. So while a server keeps its frames, its main thread does
/// the work with them, and the other sleeps until a frame is late or a long transfer needs pacing.
class Transport
{
public:
    struct Settings
    {
        std::string Address;    ///< IPv4, as text.
        uint16_t Port = 0;
        bool Listens = false;
        std::optional<NetConditions> Conditions;
    };

    /// None when the address can't be read or its port is taken.
    static std::unique_ptr<Transport> Open(const Settings& settings);
    /// Says goodbye on every link first, for up to a second.
    ~Transport();

    /// The port a server listens on.
    uint16_t Port() const;

    /// Hands over everything in the box and leaves it empty.
    void Send(Outbox& box);
    /// What has arrived since the last call; valid until the next.
    const Arrivals& Receive();
    /// Smoothed, whole milliseconds; 0 when not measured yet.
    int RoundTripMs(int link) const;

    /// Ends all links behind what was sent to them, or at once. The thread goes on until the other sides know.
    void Close(bool discardQueued);
    bool IsClosed() const;

private:
    class Worker;

    explicit Transport(std::unique_ptr<Worker> worker);

    std::unique_ptr<Worker> _worker;
    Arrivals _reading;
};

}
