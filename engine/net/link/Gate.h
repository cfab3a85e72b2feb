#pragma once

#include <array>
#include <cstdint>
#include <functional>

#include <enet/enet.h>

#include "base/Allowance.h"

namespace Zuvo::Wire
{

/// Stands before a server's socket: ENet only sees datagrams that an honest client could have sent.
///
/// A stranger first asks for a cookie, which proves that its address is real; the answer is shorter than the question, so
/// the server can't be used to flood others, and no memory is spent on him before. From those who are connected it refuses
/// everything that would make ENet hold memory for data that never becomes whole.
class Gate
{
public:
    /// `evicted` hears of each connection that ends here without ENet telling.
    explicit Gate(std::function<void(ENetPeer&)> evicted);

    /// Whether ENet may see the datagram it has just received.
    bool Admits(ENetHost& host);

    /// The datagram that asks for a cookie, and the answer's length.
    struct Hello
    {
        std::array<uint8_t, 4> Mark{'Z', 'U', 'V', 'O'};
        uint32_t Question = 0;    ///< Comes back with the answer, so that nobody else can give it.
        uint32_t Cookie = 0;
        std::array<uint32_t, 5> Padding{};

        bool IsMarked() const { return Mark == Hello().Mark; }
    };
    static constexpr size_t AnswerSize = 12;

private:
    uint32_t Cookie(const ENetAddress& address, uint32_t slot) const;
    bool IsInvited(const ENetAddress& address, uint32_t cookie) const;
    void MakeRoom(ENetHost& host, uint32_t connectId);
    bool IsHonest(const ENetPeer& peer, const uint8_t* data, size_t size) const;

    struct Guest
    {
        uint32_t ConnectId = 0;
        Allowance Datagrams{3000, 1500};
        Allowance Bytes{512 * 1024, 256 * 1024};
    };

    std::function<void(ENetPeer&)> _evicted;
    std::array<uint64_t, 2> _secret;
    std::array<Guest, 64> _guests;
    std::array<double, 64> _knockedAt{};    ///< When the place was last given away.
};

}
