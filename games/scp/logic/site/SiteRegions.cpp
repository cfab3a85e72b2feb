/*
 * Tells quickly whether two tiles connect with the doors as they are. The constructor groups
 * passable tiles into regions, with each door a region of its own, and notes which ones touch.
 * Connected then spreads over those few regions instead of over tiles.
 */
#include "games/scp/logic/site/SiteRegions.h"

#include <algorithm>

namespace Zuvo::Games::Scp::Logic
{

SiteRegions::SiteRegions(const SiteMap& map) : _regionAt(map.Tiles.size(), -1)
{
    // Four sides are enough, because a diagonal step needs both tiles beside it free.
    const auto eachBeside = [&](int tile, const auto& visit) {
        for (Links side : Sides)
            if (const int x = tile % map.W + StepX(side), z = tile / map.W + StepZ(side); map.Passable(x, z, nullptr))
                visit(map.Index(x, z));
    };
    for (int tile = 0; tile < static_cast<int>(map.Tiles.size()); ++tile)
    {
        if (_regionAt[tile] >= 0 || !map.Passable(tile, nullptr))
            continue;
        const int region = static_cast<int>(_regions.size());
        _regions.push_back({.Door = map.DoorAt[tile]});
        _regionAt[tile] = region;
        _open.assign(1, tile);
        // The list grows while it is walked, hence the index: an iterator wouldn't survive the
        // push_back.
        for (size_t i = 0; i < _open.size(); ++i)
            eachBeside(_open[i], [&](int beside) {
                // Floor tiles share -1 and a door's tiles share its number, so no region spreads
                // across a doorway.
                if (_regionAt[beside] >= 0 || map.DoorAt[beside] != map.DoorAt[tile])
                    return;
                _regionAt[beside] = region;
                _open.push_back(beside);
            });
    }
    for (int tile = 0; tile < static_cast<int>(map.Tiles.size()); ++tile)
        if (const int region = _regionAt[tile]; region >= 0)
            eachBeside(tile, [&](int beside) {
                std::vector<int>& known = _regions[region].Beside;
                if (_regionAt[beside] != region && std::ranges::find(known, _regionAt[beside]) == known.end())
                    known.push_back(_regionAt[beside]);
            });
}

bool SiteRegions::Connected(int from, int to, DoorTest doorOpen)
{
    const int goal = _regionAt[to];
    // A new number makes all earlier Seen marks stale without clearing them.
    ++_question;
    _open.assign(1, _regionAt[from]);
    for (size_t i = 0; i < _open.size(); ++i)
    {
        if (_open[i] == goal)
            return true;
        for (int beside : _regions[_open[i]].Beside)
        {
            Region& region = _regions[beside];
            if (region.Seen == _question)
                continue;
            region.Seen = _question;
            // Both tiles must belong to a region. The starting one isn't tested for a shut door;
            // the others are, once per question.
            if (region.Door < 0 || doorOpen(region.Door))
                _open.push_back(beside);
        }
    }
    return false;
}

}
