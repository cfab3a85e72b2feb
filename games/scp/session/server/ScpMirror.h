#pragma once

#include <vector>

#include "games/scp/session/SiteNet.h"

namespace Zuvo::Games::Scp::Logic
{
class SiteMatch;
}

namespace Zuvo::Games::Scp
{

class ScpRunner;

/// Copies the match into what travels, and writes only what has changed since.
class ScpMirror
{
public:
    static constexpr int FogSlack = 3;    ///< Out of 255: fog drifts all the time, and nobody sees a change this small.

    ScpMirror(ScpRunner& runner, const SiteMatch& match) : _runner(runner), _match(match) {}

    /// An entry for each of the map's fixtures. Before the runner spawns, or right after.
    void Begin();
    void Copy(double startedAt);

private:
    void CopyState(double startedAt);
    void CopyFixtures();
    void CopyFog();
    uint8_t EntranceNow() const;

    ScpRunner& _runner;
    const SiteMatch& _match;
    // Scratch, kept for its memory
    std::vector<AnomalyNet> _anomalies;
    std::vector<ItemNet> _items;
    std::vector<uint16_t> _tiles;
};

}
