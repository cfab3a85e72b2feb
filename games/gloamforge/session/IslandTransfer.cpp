#include "games/gloamforge/session/IslandTransfer.h"

namespace Zuvo::Games::Gloamforge
{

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
