/*
 * Finds walking routes by A* over the tiles and straightens them. The constructor works out once
 * which neighbours each tile leads to and what it costs to enter. Find turns both points into
 * tiles, asks the regions whether they connect at all, searches, follows the From links back from
 * the goal and hands the tile middles to Straighten. Nodes keep the results of old searches, and
 * those count only while their Search number equals the current one. Once enough tiles have been
 * passed, Survey stores costs from four far corners, which sharpen the estimate in later searches.
 */
#include "games/scp/logic/site/SitePath.h"

#include <algorithm>
#include <array>
#include <bit>
#include <limits>
#include <tuple>

#include "platform/logic/Flat.h"

namespace Zuvo::Games::Scp::Logic
{

using Platform::Logic::Flat::DistanceXZ;

namespace
{

struct Way
{
    int X, Z;
    float Length = 1.0f;
};
constexpr float Diagonal = SitePath::Diagonal;
/// The order in which a search looks around: routes depend on it.
constexpr std::array<Way, 8> Around{
    {{-1, -1, Diagonal}, {0, -1}, {1, -1, Diagonal}, {-1, 0}, {1, 0}, {-1, 1, Diagonal}, {0, 1}, {1, 1, Diagonal}}};

/// Nobody cuts corners.
template <class Free>
bool Leads(int x, int z, const Way& way, const Free& free)
{
    // A diagonal needs both tiles it squeezes between: from (2, 2) to (3, 3), tiles (3, 2) and (2,
    // 3) must be free as well.
    return free(x + way.X, z + way.Z) && (way.Length == 1.0f || (free(x + way.X, z) && free(x, z + way.Z)));
}

}

SitePath::SitePath(const SiteMap& map) : _map(map), _regions(map), _nodes(map.Tiles.size())
{
    // Doors count as open here, so that Ways holds whatever they do later. Walls and furniture are
    // read just this once; a later change to them wouldn't reach Ways or Penalty.
    const auto free = [&](int x, int z) { return map.Passable(x, z, nullptr); };
    for (int z = 0; z < map.D; ++z)
        for (int x = 0; x < map.W; ++x)
        {
            Node& node = _nodes[map.Index(x, z)];
            bool nearWall = !free(x, z);
            for (size_t i = 0; i < Around.size(); ++i)
            {
                const int besideX = x + Around[i].X, besideZ = z + Around[i].Z;
                nearWall = nearWall || !free(besideX, besideZ);
                // A step touches nothing but tiles around this one, so a tile without a door
                // beside it needs no door test during a search.
                node.NearDoor = node.NearDoor || map.At(besideX, besideZ) == Tile::Door;
                // Bit i stands for Around[i]; Search reads the bits back by the same numbering.
                if (Leads(x, z, Around[i], free))
                    node.Ways |= static_cast<uint8_t>(1 << i);
            }
            node.Penalty = nearWall ? WallPenalty : 0.0f;
        }
}

std::optional<std::vector<Vec3>> SitePath::Find(const Vec3& from, const Vec3& to, DoorTest doorOpen, int maxNodes, float radius)
{
    std::vector<Vec3> way;
    return Find(from, to, doorOpen, maxNodes, radius, way) ? std::optional(std::move(way)) : std::nullopt;
}

bool SitePath::Find(const Vec3& from, const Vec3& to, DoorTest doorOpen, int maxNodes, float radius, std::vector<Vec3>& way)
{
    way.clear();
    _searched = 0;
    if (maxNodes <= WholeMap)
        maxNodes = static_cast<int>(_map.Tiles.size());
    const int start = StartTile(from, doorOpen), goal = StartTile(to, doorOpen);
    // The tiles are checked first because Connected uses them as indices. Asking the regions
    // spares a search that would flood everything reachable before it failed.
    if (start < 0 || goal < 0 || !_regions.Connected(start, goal, doorOpen))
        return false;

    // On 10,000 tiles this waits for more than 40,000 passed. The survey runs Search itself and
    // overwrites nodes and counters, so it must come before the real search, and while _trailOnly
    // is still false, or its costs would cover the trail alone.
    if (_far.empty() && _passed > 4 * _nodes.size())
        Survey(start);
    // With both ends on the trail, the first attempt stays on it. If that fails, the second may
    // leave it, with the full limit again.
    _trailOnly = _map.Forest() && _map.Trail[start] && _map.Trail[goal];
    bool found = Search(start, goal, doorOpen, maxNodes);
    if (!found && _trailOnly)
    {
        _trailOnly = false;
        found = Search(start, goal, doorOpen, maxNodes);
    }
    _trailOnly = false;
    _passed += static_cast<size_t>(_searched);
    if (!found)
        return false;

    // The start's From is itself, so the walk back ends there. The list runs from goal to start
    // and is turned round below.
    _tiles.assign(1, goal);
    while (_tiles.back() != start)
        _tiles.push_back(_nodes[_tiles.back()].From);
    _points.clear();
    for (auto tile = _tiles.rbegin(); tile != _tiles.rend(); ++tile)
        _points.push_back(_map.CenterOf(*tile));
    // The way ends at the exact target but begins at the middle of the start tile. If both ends
    // share a tile, this is the one point, and Distance gives 0.
    _points.back() = {to.x, 0.0f, to.z};
    Straighten(doorOpen, radius, way);
    return true;
}

float SitePath::Distance(const Vec3& from, const Vec3& to, DoorTest doorOpen, int maxNodes)
{
    const auto path = Find(from, to, doorOpen, maxNodes, 0.4f);
    if (!path)
        return std::numeric_limits<float>::infinity();
    float length = 0.0f;
    for (size_t i = 1; i < path->size(); ++i)
        length += glm::distance((*path)[i - 1], (*path)[i]);
    return length;
}

/// Whoever stands in a wall or in furniture walks from the nearest free tile around; whoever leans on a shut door, from their side of it.
int SitePath::StartTile(const Vec3& p, DoorTest doorOpen) const
{
    const int x = SiteMap::TileOf(p.x), z = SiteMap::TileOf(p.z);
    if (_map.Passable(x, z, doorOpen))
        return _map.Index(x, z);
    int nearest = -1;
    float least = std::numeric_limits<float>::max();
    // Someone at x = 5.3 in the shut door tile 5 is 0.8 from the middle of tile 4 and 1.2 from
    // that of tile 6, so they start on the side of tile 4. With nothing free around, the result is
    // -1.
    for (int dz = -1; dz <= 1; ++dz)
        for (int dx = -1; dx <= 1; ++dx)
            if (const float away = DistanceXZ(p, SiteMap::Center(x + dx, z + dz)); away < least && _map.Passable(x + dx, z + dz, doorOpen))
                std::tie(nearest, least) = std::pair(_map.Index(x + dx, z + dz), away);
    return nearest;
}

bool SitePath::Search(int start, int goal, DoorTest doorOpen, int maxNodes)
{
    // Numbers are about to run out: all nodes go back to 0, which no search uses, as the first one
    // after this is 1.
    if (_search == std::numeric_limits<int>::max() - 1)
    {
        for (Node& node : _nodes)
            node.Search = 0;
        _search = 0;
    }
    ++_search;
    _searched = 0;
    _heap.clear();
    _nodes[start].Cost = 0.0f;
    _nodes[start].From = start;
    _nodes[start].Search = _search;
    const int width = _map.W, goalX = goal % width, goalZ = goal / width;
    const std::array<float, 4> far = goal >= 0 && !_far.empty() ? _far[goal] : std::array<float, 4>{};
    const float goalToll = goal >= 0 ? Toll(goal) : 0.0f;
    /// What is left to the goal at least: the way through the air, or what the survey knows.
    const auto ahead = [&](int tile, int x, int z) {
        if (goal < 0)
            return 0.0f;
        const int dx = std::abs(x - goalX), dz = std::abs(z - goalZ);
        // Straight steps plus the extra for diagonals: 5 by 2 tiles gives 5.83, the same as three
        // straight and two diagonal steps.
        float least = static_cast<float>(std::max(dx, dz)) + 0.41421354f * static_cast<float>(std::min(dx, dz));
        // Neither detour over a corner can beat the direct way, so the difference between two
        // corner costs is a lower bound. Stored costs lead away from the corner and include the
        // toll of the tile entered; for the opposite direction the tile's toll is taken off and
        // the goal's added. Shut doors only lengthen ways, so costs surveyed with open doors still
        // hold.
        if (!_far.empty())
            for (size_t i = 0; i < far.size(); ++i)
                least = std::max({least, far[i] - _far[tile][i], _far[tile][i] - Toll(tile) - far[i] + goalToll});
        return least;
    };
    Push(ahead(start, start % width, start / width), start);

    const bool forest = _map.Forest();
    const auto free = [&](int x, int z) { return _map.Passable(x, z, doorOpen); };
    while (!_heap.empty())
    {
        const auto [f, tile] = Pop();
        if (tile == goal)
            return true;
        const Node& node = _nodes[tile];
        const int z = tile / width, x = tile - z * width;
        // f less the estimate is the cost this entry was pushed with. The margin keeps rounding
        // from discarding an entry that is still current.
        if (f - ahead(tile, x, z) > node.Cost + 0.001f)
            continue;    // a shorter way here was found since
        if (++_searched > maxNodes)
            return false;

        // Takes the set bits from the lowest up, clearing one each time: bits 1, 4 and 6 give
        // Around[1], Around[4] and Around[6].
        for (unsigned ways = node.Ways; ways != 0; ways &= ways - 1)
        {
            const Way& way = Around[std::countr_zero(ways)];
            if (node.NearDoor && !Leads(x, z, way, free))
                continue;
            // Can't wrap into another row, since Ways has no bit for a tile outside the map.
            const int next = tile + way.X + way.Z * width;
            const bool offTrail = forest && !_map.Trail[next];
            if (_trailOnly && offTrail)
                continue;
            Node& there = _nodes[next];
            // Penalty and trail surcharge must add up to what Toll gives, or the survey's bounds
            // could exceed the real cost and routes would no longer be the cheapest.
            const float cost = node.Cost + way.Length + there.Penalty + (offTrail ? OffTrailPenalty : 0.0f);
            if (there.Search == _search && cost >= there.Cost)
                continue;
            there.Search = _search;
            there.Cost = cost;
            there.From = tile;
            Push(cost + ahead(next, x + way.X, z + way.Z), next);
        }
    }
    return false;
}

/// Cost of entering a tile, besides its length.
float SitePath::Toll(int tile) const
{
    return _nodes[tile].Penalty + (_map.Forest() && !_map.Trail[tile] ? OffTrailPenalty : 0.0f);
}

/// Begins anywhere. Each corner is the place farthest from the ones before.
void SitePath::Survey(int corner)
{
    std::vector<std::array<float, 4>> far(_nodes.size());
    std::vector<float> nearest(_nodes.size(), std::numeric_limits<float>::max());
    // Round -1 stores nothing and just finds the first corner. Rounds 0 to 3 each store the costs
    // from their corner, then pick the next one: the tile whose nearest corner so far is farthest
    // away.
    for (int i = -1; i < 4; ++i)
    {
        Search(corner, -1, nullptr, static_cast<int>(_nodes.size()));
        float farthest = -1.0f;
        for (size_t tile = 0; tile < _nodes.size(); ++tile)
        {
            if (_nodes[tile].Search != _search)
                continue;
            const float cost = _nodes[tile].Cost;
            if (i >= 0)
            {
                far[tile][static_cast<size_t>(i)] = cost;
                nearest[tile] = std::min(nearest[tile], cost);
            }
            if (const float away = i < 0 ? cost : nearest[tile]; away > farthest)
            {
                farthest = away;
                corner = static_cast<int>(tile);
            }
        }
    }
    _far = std::move(far);
}

// The heap is written out because equal entries must leave it in the same order everywhere: routes are told apart by it.
void SitePath::Push(float f, int tile)
{
    size_t i = _heap.size();
    _heap.emplace_back();
    // Larger parents move down into the gap. An equal parent stays where it is, so the newcomer
    // remains below it.
    for (; i > 0 && _heap[(i - 1) / 2].first > f; i = (i - 1) / 2)
        _heap[i] = _heap[(i - 1) / 2];
    _heap[i] = {f, tile};
}

std::pair<float, int> SitePath::Pop()
{
    const std::pair<float, int> top = _heap.front(), last = _heap.back();
    _heap.pop_back();
    const size_t size = _heap.size();
    size_t i = 0;
    for (size_t child = 1; child < size; child = 2 * i + 1)
    {
        // Adds 1 when the right child is strictly smaller; on a tie the left one moves up.
        child += child + 1 < size && _heap[child + 1].first < _heap[child].first;
        if (_heap[child].first >= last.first)
            break;
        _heap[i] = _heap[child];
        i = child;
    }
    // If the heap held a single entry, that was the top, and nothing is left to put back.
    if (size > 0)
        _heap[i] = last;
    return top;
}

void SitePath::Straighten(DoorTest doorOpen, float radius, std::vector<Vec3>& way) const
{
    constexpr size_t LookAhead = 24;

    way.push_back(_points.front());
    for (size_t i = 0; i + 1 < _points.size();)
    {
        size_t j = std::min(_points.size() - 1, i + LookAhead);
        // Tries the farthest point first, at most 24 ahead, and comes closer until the line is
        // clear. The next point is taken without a test, as the search already stepped there, so
        // the loop moves on every time.
        while (j > i + 1 && !(_map.ClearWalk(_points[i], _points[j], radius, doorOpen) && AlongTrail(_points[i], _points[j])))
            --j;
        way.push_back(_points[j]);
        i = j;
    }
}

bool SitePath::AlongTrail(const Vec3& a, const Vec3& b) const
{
    // A leg with an end off the trail isn't held to it, so ways through the wood can be
    // straightened too.
    if (!_map.Forest() || !_map.OnTrail(a) || !_map.OnTrail(b))
        return true;
    // Samples about every 0.1 along the leg: 2.55 gives 25 parts and 24 points between the ends,
    // which were tested above.
    const int parts = std::max(1, static_cast<int>(glm::distance(a, b) / 0.1f));
    for (int i = 1; i < parts; ++i)
        if (!_map.OnTrail(a + (b - a) * (static_cast<float>(i) / static_cast<float>(parts))))
            return false;
    return true;
}

}
