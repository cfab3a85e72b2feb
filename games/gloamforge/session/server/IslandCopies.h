#pragma once

#include <map>

#include "games/gloamforge/session/IslandTransfer.h"

namespace Zuvo::Games::Gloamforge::Logic
{
struct ServerStage;
}

namespace Zuvo::Games::Gloamforge
{

/// The server's island as it was made, and who has had how many copies of it.
class IslandCopies
{
public:
    static constexpr size_t PartBytes = 4000;
    static constexpr int CopiesMost = 3;           ///< Copies that one phone can make a server send ...
    static constexpr double EverySeconds = 3.0;    ///< ... and the time between two of them.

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

}
