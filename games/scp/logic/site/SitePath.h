#pragma once

#include <array>
#include <optional>
#include <utility>
#include <vector>

#include "games/scp/logic/site/SiteRegions.h"

namespace Zuvo::Games::Scp::Logic
{

/// Walking routes over a site's tiles: A* in eight directions that keeps off walls and, in the forest, on the trail. Made
/// once for a map and used again and again, so that a search clears nothing; one thread at a time. When searches have
/// passed enough tiles to pay for it, it surveys the site: long ways then take less than half the time.
class SitePath
{
public:
    static constexpr float Diagonal = 1.4142135f;
    static constexpr float WallPenalty = 0.35f;       ///< for a tile beside a wall or furniture
    static constexpr float OffTrailPenalty = 2.5f;    ///< in the forest
    static constexpr int WholeMap = 0;

    explicit SitePath(const SiteMap& map);

    /// The way from one point to the other, straightened for a body of that radius; nothing when there is none or the
    /// search would pass more than `maxNodes` tiles.
    std::optional<std::vector<Vec3>> Find(const Vec3& from, const Vec3& to, DoorTest doorOpen, int maxNodes, float radius);
    /// The same into a list that is used again and again. False, and an empty list, when there is no way.
    bool Find(const Vec3& from, const Vec3& to, DoorTest doorOpen, int maxNodes, float radius, std::vector<Vec3>& way);
    /// Metres to walk; infinite where no way leads.
    float Distance(const Vec3& from, const Vec3& to, DoorTest doorOpen, int maxNodes);
    /// Tiles that the last search passed.
    int LastSearched() const { return _searched; }

private:
    struct Node
    {
        float Cost = 0.0f;       ///< lowest so far
        int From = 0;            ///< the tile before
        int Search = 0;          ///< that wrote the two above
        float Penalty = 0.0f;    ///< for walls close by
        uint8_t Ways = 0;        ///< bits for the eight tiles around, those with a way there when all doors are open
        bool NearDoor = false;
    };

    int StartTile(const Vec3& p, DoorTest doorOpen) const;
    /// Without a goal (-1) it goes everywhere.
    bool Search(int start, int goal, DoorTest doorOpen, int maxNodes);
    void Survey(int corner);
    float Toll(int tile) const;
    void Push(float f, int tile);
    std::pair<float, int> Pop();
    void Straighten(DoorTest doorOpen, float radius, std::vector<Vec3>& way) const;
    bool AlongTrail(const Vec3& a, const Vec3& b) const;

    const SiteMap& _map;
    SiteRegions _regions;
    std::vector<Node> _nodes;                  ///< by tile
    std::vector<std::array<float, 4>> _far;    ///< by tile: the way from four far corners of the site; empty before the survey
    int _search = 0;
    int _searched = 0;
    size_t _passed = 0;    ///< tiles in all searches before the survey
    bool _trailOnly = false;
    std::vector<std::pair<float, int>> _heap;
    std::vector<int> _tiles;      ///< of the way found, from its end
    std::vector<Vec3> _points;    ///< their middles, from its start
};

}
