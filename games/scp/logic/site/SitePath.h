#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "games/scp/logic/site/SiteMap.h"

namespace Zuvo::Games::Scp::Logic
{

/// Walking routes over a site's tiles: A* in eight directions that keeps off walls and, in the forest, on the trail. Made
/// once for a map and used again and again, so that a search clears nothing; one thread at a time.
class SitePath
{
public:
    static constexpr float Diagonal = 1.4142135f;
    static constexpr float WallPenalty = 0.35f;     ///< for a tile beside a wall or furniture
    static constexpr float OffTrailPenalty = 2.5f;  ///< in the forest
    static constexpr int WholeMap = 0;

    explicit SitePath(const SiteMap& map);

    /// The way from one point to the other, straightened for a body of that radius; nothing when there is none or the
    /// search would pass more than `maxNodes` tiles.
    std::optional<std::vector<Vec3>> Find(const Vec3& from, const Vec3& to, DoorTest doorOpen, int maxNodes, float radius);
    /// Metres to walk; infinite where no way leads.
    float Distance(const Vec3& from, const Vec3& to, DoorTest doorOpen, int maxNodes);
    /// Tiles that the last search passed.
    int LastSearched() const { return _searched; }

private:
    float H(int tile, int goal) const;
    int StartTile(const Vec3& p, DoorTest doorOpen) const;
    bool Search(int start, int goal, DoorTest doorOpen, int maxNodes);
    void Push(float f, int tile);
    std::pair<float, int> Pop();
    std::vector<Vec3> Straighten(const std::vector<Vec3>& points, DoorTest doorOpen, float radius) const;
    bool AlongTrail(const Vec3& a, const Vec3& b) const;

    const SiteMap& _map;
    std::vector<float> _g;    ///< best cost so far
    std::vector<int> _from;   ///< the tile before
    std::vector<int> _stamp;  ///< the search that wrote the two above
    std::vector<uint8_t> _nearWall;
    int _search = 0;
    int _searched = 0;
    bool _trailOnly = false;
    std::vector<std::pair<float, int>> _heap;
    std::vector<int> _tiles;  ///< scratch for the way found
};

}
