/*
 * Decides for each datagram whether ENet may process it. `Admits` sorts them into three kinds: a
 * `Hello` is answered here with a cookie, a connect request must bring that cookie back, and
 * anything else must come from the address of an existing peer, stay within its allowances and
 * pass `IsHonest`. Before a connect request goes on, `MakeRoom` may end an unfinished connection
 * to free a place. `_guests` and `_knockedAt` are indexed by ENet's peer number, so peers beyond
 * their length are not served.
 */
#include "engine/net/link/Gate.h"

#include <cstring>
#include <random>
#include <span>
#include <utility>

#include "engine/world/World.h"

namespace Zuvo::Wire
{

namespace
{

/// Reliable data this far ahead of what has arrived can't come from our own client, which sends some 60 packets a second.
constexpr uint16_t FarthestAhead = 1024;
/// A cookie is good for 16 to 32 seconds.
constexpr double CookieSlot = 16.0;
// Stands in the header of a client that hasn't been told its peer number yet, as in its connect
// request.
constexpr uint16_t NobodyYet = ENET_PROTOCOL_MAXIMUM_PEER_ID;

/// SipHash-2-4 of 16 bytes: without the key nobody can tell a cookie.
uint64_t SipHash(const std::array<uint64_t, 2>& key, uint64_t a, uint64_t b)
{
    uint64_t v0 = key[0] ^ 0x736F6D6570736575, v1 = key[1] ^ 0x646F72616E646F6D;
    uint64_t v2 = key[0] ^ 0x6C7967656E657261, v3 = key[1] ^ 0x7465646279746573;
    const auto mix = [&](int rounds)
    {
        while (rounds-- > 0)
        {
            v0 += v1, v1 = std::rotl(v1, 13) ^ v0, v0 = std::rotl(v0, 32);
            v2 += v3, v3 = std::rotl(v3, 16) ^ v2;
            v0 += v3, v3 = std::rotl(v3, 21) ^ v0;
            v2 += v1, v1 = std::rotl(v1, 17) ^ v2, v2 = std::rotl(v2, 32);
        }
    };
    for (const uint64_t word : {a, b, uint64_t(16) << 56})
    {
        v3 ^= word;
        mix(2);
        v0 ^= word;
    }
    v2 ^= 0xFF;
    mix(4);
    return v0 ^ v1 ^ v2 ^ v3;
}

// Copies because a command may start at any offset in a datagram, where a cast pointer could be
// misaligned. The caller must have checked that enough bytes are left.
template <typename T>
T ReadAs(const uint8_t* at)
{
    T value;
    std::memcpy(&value, at, sizeof value);
    return value;
}

}

Gate::Gate(std::function<void(ENetPeer&)> evicted) : _evicted(std::move(evicted))
{
    std::random_device random;
    for (uint64_t& half : _secret)
        half = static_cast<uint64_t>(random()) << 32 | random();
}

// Computed from address, port and time slot alone, so nothing needs to be stored for whoever asks.
uint32_t Gate::Cookie(const ENetAddress& address, uint32_t slot) const
{
    return static_cast<uint32_t>(SipHash(_secret, static_cast<uint64_t>(address.host) << 16 | address.port, slot));
}

bool Gate::IsInvited(const ENetAddress& address, uint32_t cookie) const
{
    // A cookie made at second 100 belongs to slot 6 and is accepted through slot 7, until second
    // 128.
    const auto slot = static_cast<uint32_t>(Clock::Real() / CookieSlot);
    return cookie == Cookie(address, slot) || cookie == Cookie(address, slot - 1);
}

bool Gate::Admits(ENetHost& host)
{
    const uint8_t* data = host.receivedData;
    const size_t size = host.receivedDataLength;
    if (size == sizeof(Hello))
        if (auto hello = ReadAs<Hello>(data); hello.IsMarked())
        {
            // Only the cookie is filled in. `Question` goes back as it came, and the answer ends
            // before the padding.
            hello.Cookie = Cookie(host.receivedAddress, static_cast<uint32_t>(Clock::Real() / CookieSlot));
            const ENetBuffer answer{&hello, AnswerSize};
            enet_socket_send(host.socket, &host.receivedAddress, &answer, 1);
            return false;
        }

    if (size < sizeof(ENetProtocolHeader))
        return false;
    const uint16_t head = ENET_NET_TO_HOST_16(ReadAs<uint16_t>(data));
    // The commands begin after 4 bytes when the sender's time is included, otherwise after 2.
    const size_t start = head & ENET_PROTOCOL_HEADER_FLAG_SENT_TIME ? sizeof(ENetProtocolHeader) : sizeof(uint16_t);
    // `IsHonest` reads the commands as they stand and couldn't walk compressed ones.
    if (head & ENET_PROTOCOL_HEADER_FLAG_COMPRESSED)
        return false;

    const uint16_t number = head & 0x0FFF;
    if (number == NobodyYet)
    {
        // The request must be alone in its datagram: further commands would reach ENet without
        // having been walked.
        if (size != start + sizeof(ENetProtocolConnect))
            return false;
        const auto connect = ReadAs<ENetProtocolConnect>(data + start);
        if ((connect.header.command & ENET_PROTOCOL_COMMAND_MASK) != ENET_PROTOCOL_COMMAND_CONNECT ||
            connect.incomingBandwidth != 0 || connect.outgoingBandwidth != 0 ||
            !IsInvited(host.receivedAddress, ENET_NET_TO_HOST_32(connect.data)))
            return false;
        // The id stays in network byte order, as ENet stores it in the peer, so that `MakeRoom`
        // can compare the two.
        MakeRoom(host, connect.connectID);
        return true;
    }

    if (number >= host.peerCount || number >= _guests.size())
        return false;
    const ENetPeer& peer = host.peers[number];
    // Comes before the allowances, so that a datagram from another address can't use up those of
    // this peer.
    if (peer.state == ENET_PEER_STATE_DISCONNECTED || peer.address.host != host.receivedAddress.host ||
        peer.address.port != host.receivedAddress.port)
        return false;
    Guest& guest = _guests[number];
    // Another connection has taken the place, and it starts with fresh allowances.
    if (guest.ConnectId != peer.connectID)
        guest = {.ConnectId = peer.connectID};
    const double now = Clock::Real();
    // Stops at the first refusal: a datagram over the count isn't charged to the bytes, and only
    // one within both is walked.
    return guest.Datagrams.Take(now) && guest.Bytes.Take(now, static_cast<double>(size)) &&
           IsHonest(peer, data + start, size - start);
}

/// For the connection that begins now. If there is no place for it, it takes that of one that was never completed, or doesn't answer the
/// server's goodbye: the oldest from the address that has most of them, so that a flood only gets in its own way.
void Gate::MakeRoom(ENetHost& host, uint32_t connectId)
{
    const std::span places(host.peers, std::min(host.peerCount, _knockedAt.size()));
    const ENetAddress& from = host.receivedAddress;
    const auto isFree = [](const ENetPeer& peer) { return peer.state == ENET_PEER_STATE_DISCONNECTED; };
    // Established connections aren't among these. If nobody else holds a place, nobody is evicted
    // and ENet finds no room for the newcomer.
    const auto mayGo = [](const ENetPeer& peer)
    {
        return peer.state == ENET_PEER_STATE_ACKNOWLEDGING_CONNECT || peer.state == ENET_PEER_STATE_DISCONNECT_LATER ||
               peer.state == ENET_PEER_STATE_DISCONNECTING;
    };
    const auto isRepeat = [&](const ENetPeer& peer)
    {
        return !isFree(peer) && peer.address.host == from.host && peer.address.port == from.port && peer.connectID == connectId;
    };
    // A client repeats its request until it is answered. The repeat belongs to the place it
    // already has and must neither evict anybody nor mark another place.
    if (std::ranges::any_of(places, isRepeat))
        return;

    const auto fromHere = std::ranges::count_if(places, [&](const ENetPeer& peer) { return !isFree(peer) && peer.address.host == from.host; });
    // ENet refuses a further connection from an address at this limit even when places are free,
    // so in that case only one from the same address can make way.
    const bool isAddressFull = static_cast<size_t>(fromHere) >= host.duplicatePeers;
    if (isAddressFull || std::ranges::none_of(places, isFree))
    {
        ENetPeer* leaves = nullptr;
        std::pair<std::ptrdiff_t, double> most;    // How many from the same address may go, then the age.
        for (ENetPeer& peer : places)
        {
            if (!mayGo(peer) || (isAddressFull && peer.address.host != from.host))
                continue;
            const auto crowd =
                std::ranges::count_if(places, [&](const ENetPeer& other) { return mayGo(other) && other.address.host == peer.address.host; });
            // The time is negated so that older ranks higher. If one address has five that may go,
            // knocked at 30 to 70, and another has one from 10, the crowd of five decides first,
            // then the 30.
            if (const std::pair rank(crowd, -_knockedAt[peer.incomingPeerID]); !leaves || rank > most)
            {
                leaves = &peer;
                most = rank;
            }
        }
        if (leaves)
        {
            // Must hear of it before the reset, which wipes the peer and raises no event.
            _evicted(*leaves);
            enet_peer_reset(leaves);
        }
    }

    // ENet takes the first free place.
    if (const auto free = std::ranges::find_if(places, isFree); free != places.end())
        _knockedAt[free->incomingPeerID] = Clock::Real();
}

/// Walks the commands of a datagram.
bool Gate::IsHonest(const ENetPeer& peer, const uint8_t* data, size_t size) const
{
    while (size > 0)
    {
        const int kind = data[0] & ENET_PROTOCOL_COMMAND_MASK;
        size_t length = enet_protocol_command_size(data[0]);
        // The fixed part must lie within the datagram before the cases below read it.
        if (length == 0 || length > size)
            return false;

        // Not too far ahead of the stream. Data from behind it does no harm: it is only acknowledged again.
        const auto isNear = [&](uint16_t sequence)
        {
            const uint8_t channel = data[1];
            if (channel >= peer.channelCount)
                return false;
            // Wraps at 16 bits: with the stream at 65530, sequence 10 is 16 ahead. With the stream
            // at 10, sequence 5 gives 65531, which counts as behind.
            const auto ahead = static_cast<uint16_t>(sequence - peer.channels[channel].incomingReliableSequenceNumber);
            return ahead <= FarthestAhead || ahead >= 0x8000;
        };

        switch (kind)
        {
        case ENET_PROTOCOL_COMMAND_ACKNOWLEDGE:
        case ENET_PROTOCOL_COMMAND_PING:
        case ENET_PROTOCOL_COMMAND_DISCONNECT:
            break;
        case ENET_PROTOCOL_COMMAND_BANDWIDTH_LIMIT:
        {
            const auto limit = ReadAs<ENetProtocolBandwidthLimit>(data);
            // Zero means no limit to ENet; any other value would let the client slow down what the
            // server sends.
            if (limit.incomingBandwidth != 0 || limit.outgoingBandwidth != 0)
                return false;
            break;
        }
        case ENET_PROTOCOL_COMMAND_SEND_UNSEQUENCED:
            // No check of the sequence here, as ENet delivers these without waiting for earlier
            // ones.
            length += ENET_NET_TO_HOST_16(ReadAs<ENetProtocolSendUnsequenced>(data).dataLength);
            break;
        case ENET_PROTOCOL_COMMAND_SEND_RELIABLE:
        {
            const auto send = ReadAs<ENetProtocolSendReliable>(data);
            length += ENET_NET_TO_HOST_16(send.dataLength);
            if (send.dataLength == 0 || !isNear(ENET_NET_TO_HOST_16(send.header.reliableSequenceNumber)))
                return false;
            break;
        }
        case ENET_PROTOCOL_COMMAND_SEND_FRAGMENT:
        {
            // At the first fragment, room is set aside for the whole and for a mark per fragment: both must be earned.
            const auto send = ReadAs<ENetProtocolSendFragment>(data);
            length += ENET_NET_TO_HOST_16(send.dataLength);
            const uint32_t total = ENET_NET_TO_HOST_32(send.totalLength), count = ENET_NET_TO_HOST_32(send.fragmentCount);
            // 1200 bytes may come in at most 3 fragments. The distance is measured to the first
            // fragment's number, so the later ones of a long transfer aren't refused for their
            // own.
            if (send.dataLength == 0 || count > total / 500 + 1 || !isNear(ENET_NET_TO_HOST_16(send.startSequenceNumber)))
                return false;
            break;
        }
        default:
            return false;    // Nothing else comes from our own client.
        }
        // The length now includes the payload, whose size the sender claims; it must fit too, or
        // the next step would run past the end.
        if (length > size)
            return false;
        data += length;
        size -= length;
    }
    return true;
}

}
