#include "games/scp/logic/site/SitePath.h"

#include <algorithm>
#include <limits>

namespace Zuvo::Games::Scp::Logic
{

SitePath::SitePath(const SiteMap& map)
    : _map(map), _g(map.Tiles.size()), _from(map.Tiles.size()), _stamp(map.Tiles.size()), _nearWall(map.Tiles.size())
{
    const auto solid = [&](int x, int z) { return map.At(x, z) == Tile::Wall || map.At(x, z) == Tile::Prop; };
    for (int z = 0; z < map.D; ++z)
        for (int x = 0; x < map.W; ++x)
            for (int dz = -1; dz <= 1; ++dz)
                for (int dx = -1; dx <= 1; ++dx)
                    if (solid(x + dx, z + dz))
                        _nearWall[map.Index(x, z)] = 1;
}

std::optional<std::vector<Vec3>> SitePath::Find(const Vec3& from, const Vec3& to, DoorTest doorOpen, int maxNodes, float radius)
{
    if (maxNodes <= WholeMap)
        maxNodes = static_cast<int>(_map.Tiles.size());
    const int start = StartTile(from, doorOpen), goal = StartTile(to, doorOpen);
    if (start < 0 || goal < 0)
        return std::nullopt;

    _trailOnly = _map.Forest() && _map.Trail[start] && _map.Trail[goal];
    bool found = Search(start, goal, doorOpen, maxNodes);
    if (!found && _trailOnly)
    {
        _trailOnly = false;
        found = Search(start, goal, doorOpen, maxNodes);
    }
    if (!found)
        return std::nullopt;

    _tiles.assign(1, goal);
    while (_tiles.back() != start)
        _tiles.push_back(_from[_tiles.back()]);
    std::vector<Vec3> points;
    points.reserve(_tiles.size());
    for (auto tile = _tiles.rbegin(); tile != _tiles.rend(); ++tile)
        points.push_back(_map.CenterOf(*tile));
    points.back() = {to.x, 0.0f, to.z};
    return Straighten(points, doorOpen, radius);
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

float SitePath::H(int tile, int goal) const
{
    const int x = std::abs(tile % _map.W - goal % _map.W), z = std::abs(tile / _map.W - goal / _map.W);
    return static_cast<float>(std::max(x, z)) + 0.41421354f * static_cast<float>(std::min(x, z));
}

/// Whoever stands in a wall or in furniture walks from the first free tile around.
int SitePath::StartTile(const Vec3& p, DoorTest doorOpen) const
{
    const int x = SiteMap::TileOf(p.x), z = SiteMap::TileOf(p.z);
    if (_map.Passable(x, z, doorOpen))
        return _map.Index(x, z);
    for (int dz = -1; dz <= 1; ++dz)
        for (int dx = -1; dx <= 1; ++dx)
            if (_map.Passable(x + dx, z + dz, doorOpen))
                return _map.Index(x + dx, z + dz);
    return -1;
}

bool SitePath::Search(int start, int goal, DoorTest doorOpen, int maxNodes)
{
    if (_search == std::numeric_limits<int>::max() - 1)
    {
        std::ranges::fill(_stamp, 0);
        _search = 0;
    }
    ++_search;
    _searched = 0;
    _heap.clear();
    _g[start] = 0.0f;
    _from[start] = start;
    _stamp[start] = _search;
    Push(H(start, goal), start);

    const auto free = [&](int x, int z) { return _map.Passable(x, z, doorOpen); };
    while (!_heap.empty())
    {
        const auto [f, tile] = Pop();
        if (tile == goal)
            return true;
        if (f - H(tile, goal) > _g[tile] + 0.001f)
            continue;  // a shorter way here was found since
        if (++_searched > maxNodes)
            return false;

        const int x = tile % _map.W, z = tile / _map.W;
        for (int dz = -1; dz <= 1; ++dz)
            for (int dx = -1; dx <= 1; ++dx)
            {
                if ((dx == 0 && dz == 0) || !free(x + dx, z + dz))
                    continue;
                const bool diagonal = dx != 0 && dz != 0;
                if (diagonal && (!free(x + dx, z) || !free(x, z + dz)))
                    continue;
                const int next = _map.Index(x + dx, z + dz);
                const bool offTrail = _map.Forest() && !_map.Trail[next];
                if (_trailOnly && offTrail)
                    continue;
                const float cost = _g[tile] + (diagonal ? Diagonal : 1.0f) + (_nearWall[next] ? WallPenalty : 0.0f) +
                                   (offTrail ? OffTrailPenalty : 0.0f);
                if (_stamp[next] == _search && cost >= _g[next])
                    continue;
                _stamp[next] = _search;
                _g[next] = cost;
                _from[next] = tile;
                Push(cost + H(next, goal), next);
            }
    }
    return false;
}

// The heap is written out because equal entries must leave it in the same order everywhere: routes are told apart by it.
void SitePath::Push(float f, int tile)
{
    size_t i = _heap.size();
    _heap.emplace_back(f, tile);
    while (i > 0 && _heap[(i - 1) / 2].first > _heap[i].first)
    {
        std::swap(_heap[i], _heap[(i - 1) / 2]);
        i = (i - 1) / 2;
    }
}

std::pair<float, int> SitePath::Pop()
{
    const std::pair<float, int> top = _heap.front();
    _heap.front() = _heap.back();
    _heap.pop_back();
    for (size_t i = 0;;)
    {
        size_t child = 2 * i + 1;
        if (child >= _heap.size())
            break;
        if (child + 1 < _heap.size() && _heap[child + 1].first < _heap[child].first)
            ++child;
        if (_heap[child].first >= _heap[i].first)
            break;
        std::swap(_heap[i], _heap[child]);
        i = child;
    }
    return top;
}

std::vector<Vec3> SitePath::Straighten(const std::vector<Vec3>& points, DoorTest doorOpen, float radius) const
{
    constexpr size_t LookAhead = 24;

    if (points.size() < 3)
        return points;
    std::vector<Vec3> straight{points.front()};
    for (size_t i = 0; i + 1 < points.size();)
    {
        size_t j = std::min(points.size() - 1, i + LookAhead);
        while (j > i + 1 && !(_map.ClearWalk(points[i], points[j], radius, doorOpen) && AlongTrail(points[i], points[j])))
            --j;
        straight.push_back(points[j]);
        i = j;
    }
    return straight;
}

bool SitePath::AlongTrail(const Vec3& a, const Vec3& b) const
{
    if (!_map.Forest() || !_map.OnTrail(a) || !_map.OnTrail(b))
        return true;
    const int parts = std::max(1, static_cast<int>(glm::distance(a, b) / 0.1f));
    for (int i = 1; i < parts; ++i)
        if (!_map.OnTrail(a + (b - a) * (static_cast<float>(i) / static_cast<float>(parts))))
            return false;
    return true;
}

}
