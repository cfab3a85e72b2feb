#pragma once

#include <map>
#include <set>

#include "games/gloamforge/logic/world/WorldCodec.h"

namespace Zuvo::Games::Gloamforge::Logic
{
struct ServerStage;
}

// Every phone builds the stage's island itself. One whose island came out different gets the server's, in parts.
namespace Zuvo::Games::Gloamforge
{

namespace WorldCodec = Logic::WorldCodec;

/// The server's island as it was made, and who has had how many copies of it.
class IslandCopies
{
public:
    static constexpr size_t PartBytes = 4000;
    static constexpr int CopiesMost = 3;           ///< So much one phone can make a server send ...
    static constexpr double EverySeconds = 3.0;    ///< ... and so often.

    void Keep(const Logic::ServerStage& made);
    uint64_t Hash() const { return _hash; }

    /// The bytes to send to a client who asks now, or none.
    const WorldCodec::Bytes* Serve(uint64_t client, bool plain, double now);
    int CopiesOf(uint64_t client) const;
    /// Their island stands: they need none any more.
    void Done(uint64_t client) { _clients[client].Done = true; }

private:
    struct Asker
    {
        double ServedAt = -EverySeconds;
        int Copies = 0;
        bool Done = false;
    };

    uint64_t _hash = 0;
    WorldCodec::Bytes _wire, _packed, _plain;
    std::map<uint64_t, Asker> _clients;
};

/// A phone's side: parts of whichever copy, until there is one of each.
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
