/*
 * Holds the server's island as bytes and decides who gets a copy: Keep has to come before Serve,
 * which refuses while there are none, and every copy handed out counts against that client at
 * once.
 */
#include "games/gloamforge/session/server/IslandCopies.h"

#include "games/gloamforge/logic/stage/ServerStage.h"

namespace Zuvo::Games::Gloamforge
{

void IslandCopies::Keep(const Logic::ServerStage& made)
{
    _hash = made.Hash;
    _wire = made.Wire;
    _packed = made.Packed;
}

const WorldCodec::Bytes* IslandCopies::Serve(uint64_t client, bool plain, double now)
{
    Asker& asker = _clients[client];
    // ServedAt starts at -3, so a first request passes even at time 0.
    if (_wire.empty() || asker.Done || asker.Copies >= CopiesMost || now - asker.ServedAt < EverySeconds)
        return nullptr;
    asker.ServedAt = now;
    ++asker.Copies;
    if (!plain)
        return &_wire;
    // Made for the first client who asks for plain bytes, then kept for the rest.
    if (_plain.empty())
        _plain = WorldCodec::PlainWire(_packed);
    return &_plain;
}

int IslandCopies::CopiesOf(uint64_t client) const
{
    const auto found = _clients.find(client);
    return found == _clients.end() ? 0 : found->second.Copies;
}

}
