#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/net/NetStream.h"

namespace Zuvo
{

/// How data travels.
enum class Delivery : uint8_t
{
    Reliable,    ///< Arrives, and in order.
    Fast,        ///< May be lost, doubled or overtaken, and never waits for anything. A variable's last value arrives still.
    Bulk         ///< For long transfers of calls: arrives, paced, on a stream of its own. It holds nothing up and waits for
                ///< nothing, so the object must be known there already.
};

/// Some of the links to other machines, one bit each.
using LinkSet = uint64_t;
inline constexpr int MaxLinks = 64;
constexpr LinkSet LinkBit(int link) { return LinkSet(1) << link; }

/// What a message is about. The order is part of the protocol.
enum class NetMessage : uint8_t
{
    // From a client
    Join,        ///< Protocol, list of templates, payload for the game's approval.
    Loaded,      ///< The client has built the scene and everything in it.
    // From the server
    Refused,     ///< The reason; the link ends behind it.
    Welcome,     ///< The client's id, which server this is, its clock.
    Scene,       ///< The scene to be in; what exists there follows.
    Spawn,
    Complete,    ///< All that existed has been sent.
    Despawn,
    Owner,
    Changes,     ///< New values of one object's variables and lists.
    Tick,        ///< The server's clock, and what moves.
    // Either
    Call
};

/// A frame's messages in the order they were written, each with its length and kind. Neighbours for the same receivers
/// share a packet, which is built once for all of them.
class Outbox
{
public:
    struct Parcel
    {
        enum class Job : uint8_t
        {
            Send,
            Drop,      ///< Say goodbye to a link, behind everything sent to it.
            Release    ///< The link's number may be given to a newcomer.
        };
        Job What = Job::Send;
        Delivery How = Delivery::Reliable;
        LinkSet To = 0;
        uint32_t Offset = 0;
        uint32_t Size = 0;
    };

    Outbox() = default;
    Outbox(const Outbox&) = delete;
    Outbox& operator=(const Outbox&) = delete;

    NetStream& Begin(NetMessage kind, Delivery how, LinkSet to);
    /// False, and nothing is sent, when a fast message is too long for one datagram.
    bool End();
    void Drop(int link) { Parcels.push_back({Parcel::Job::Drop, Delivery::Reliable, LinkBit(link)}); }
    void Release(int link) { Parcels.push_back({Parcel::Job::Release, Delivery::Reliable, LinkBit(link)}); }

    bool IsEmpty() const { return Parcels.empty(); }
    void Clear();
    /// Moves everything behind another's content.
    void MoveTo(Outbox& other);
    /// Bytes of the message being written, its head included.
    size_t MessageSize() const { return Bytes.size() - _start; }

    std::vector<uint8_t> Bytes;
    std::vector<Parcel> Parcels;

private:
    NetStream _stream{Bytes};
    size_t _start = 0;
    Delivery _how = Delivery::Reliable;
    LinkSet _to = 0;
};

/// The longest fast parcel: a datagram is at most 1200 bytes with its headers.
inline constexpr size_t FastLimit = 1140;

/// Calls `handle(kind, content)` for each message of a packet until it returns false; false when the packet is damaged.
template <typename Handle>
bool ForEachMessage(std::span<const uint8_t> packet, const Handle& handle)
{
    while (packet.size() >= 4)
    {
        const size_t size = packet[0] | packet[1] << 8 | packet[2] << 16;
        if (size > packet.size() - 4)
            return false;
        const auto kind = static_cast<NetMessage>(packet[3]);
        const auto content = packet.subspan(4, size);
        packet = packet.subspan(4 + size);
        if (!handle(kind, content, packet))
            return true;
    }
    return packet.empty();
}

}
