#pragma once

#include <vector>

#include "games/scp/logic/site/SiteMap.h"

namespace Zuvo::Games::Scp::Logic
{

/// The parts into which doors divide a site. It tells at once that no way leads somewhere, where a search would have to look
/// everywhere. Made once for a map; one thread at a time.
class SiteRegions
{
public:
    explicit SiteRegions(const SiteMap& map);

    /// Whether some way leads from one tile to the other. Both must be passable.
    bool Connected(int from, int to, DoorTest doorOpen);

private:
    struct Region
    {
        int Door = -1;    ///< -1: floor
        int Seen = 0;     ///< the last question that came here
        std::vector<int> Beside;
    };

    std::vector<int> _regionAt;    ///< by tile, -1 for what is never passable
    std::vector<Region> _regions;
    std::vector<int> _open;    ///< scratch
    int _question = 0;
};

}
