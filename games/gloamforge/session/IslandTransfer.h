#pragma once

#include <vector>

#include "games/gloamforge/logic/world/WorldCodec.h"

namespace Zuvo::Games::Gloamforge
{

namespace WorldCodec = Logic::WorldCodec;

/// The server's island on its way to a phone whose own came out different. Parts may come from several
/// copies; it's whole once there is one of each.
class IslandParts
{
public:
    /// Forgets what has come, and takes parts from now on.
    void Expect(double now);
    void Take(uint16_t part, uint16_t parts, const WorldCodec::Bytes& data, double now);

    bool IsWhole() const { return !_parts.empty() && _here == _parts.size(); }
    /// All parts in a row; no more are taken then.
    WorldCodec::Bytes Join();
    /// When the last part came, or since when parts are expected.
    double HeardAt() const { return _heardAt; }
    size_t Here() const { return _here; }
    size_t Count() const { return _parts.size(); }

private:
    bool _expecting = false;
    std::vector<WorldCodec::Bytes> _parts;
    size_t _here = 0;
    double _heardAt = 0.0;
};

}
