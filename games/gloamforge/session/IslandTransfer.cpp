#include "games/gloamforge/session/IslandTransfer.h"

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
    if (_wire.empty() || asker.Done || asker.Copies >= CopiesMost || now - asker.ServedAt < EverySeconds)
        return nullptr;
    asker.ServedAt = now;
    ++asker.Copies;
    if (!plain)
        return &_wire;
    if (_plain.empty())
        _plain = WorldCodec::PlainWire(_packed);
    return &_plain;
}

int IslandCopies::CopiesOf(uint64_t client) const
{
    const auto found = _clients.find(client);
    return found == _clients.end() ? 0 : found->second.Copies;
}

void IslandParts::Expect(double now)
{
    _expecting = true;
    _heardAt = now;
}

void IslandParts::Take(uint16_t part, uint16_t parts, const WorldCodec::Bytes& data, double now)
{
    if (!_expecting || part >= parts || data.empty() || IsWhole())
        return;
    _heardAt = now;
    if (_parts.size() != parts)
    {
        _parts.assign(parts, {});
        _here = 0;
    }
    _here += _parts[part].empty();
    _parts[part] = data;
}

WorldCodec::Bytes IslandParts::Join()
{
    WorldCodec::Bytes all;
    for (const WorldCodec::Bytes& part : _parts)
        all.insert(all.end(), part.begin(), part.end());
    *this = {};
    return all;
}

}
