#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "games/scp/logic/gen/SiteGen.h"
#include "platform/logic/SimRandom.h"

// What the builders of all sites share.
namespace Zuvo::Games::Scp::Logic::SiteGen
{

using Platform::Logic::SimRandom;

inline constexpr int N = SiteSpec::CellSize;

/// Tile coordinates.
struct Spot
{
    int X = 0, Z = 0;

    bool operator==(const Spot&) const = default;
};

/// An empty site with its cells numbered, and with a way to every neighbour when `open`.
SiteMap NewSite(const SiteSpec& spec, bool open);

/// Nothing happens outside the map.
void Set(SiteMap& map, int x, int z, Tile tile);
void SetRect(SiteMap& map, int x0, int z0, int x1, int z1, Tile tile);
inline Spot Corner(const SiteCell& cell) { return {N * cell.X, N * cell.Z}; }

/// The cell on that side, -1 past the edge.
int Beside(const SiteMap& map, int cell, Links side);
void Link(SiteMap& map, int cell, Links side);
/// Opens a node of the cabinet maze to its neighbour; nothing past the edge.
void Open(MazePlan& plan, int node, Links side);
/// Writes every cell's `Distance`.
void Distances(SiteMap& map, int from);

/// Joins all places of a grid: walks until it is stuck, then goes back. The larger `straight`, the longer the straight ways.
/// `next(place, side)` is the place there or -1, `join(place, side)` opens the way to it.
template <class Next, class Join>
void WalkMaze(int count, int start, float straight, SimRandom& rng, const Next& next, const Join& join)
{
    std::vector<bool> visited(static_cast<size_t>(count));
    std::vector<Links> cameBy(static_cast<size_t>(count), Links::None);
    std::vector<int> stack{start};
    visited[start] = true;
    while (!stack.empty())
    {
        const int place = stack.back();
        std::vector<Links> ways;
        for (Links side : Sides)
            if (const int beside = next(place, side); beside >= 0 && !visited[beside])
                ways.push_back(side);
        if (ways.empty())
        {
            stack.pop_back();
            continue;
        }

        Links side = ways[rng.Range(0, static_cast<int>(ways.size()))];
        if (straight > 0.0f && std::ranges::count(ways, cameBy[place]) > 0 && rng.Chance(straight))
            side = cameBy[place];
        join(place, side);
        const int beside = next(place, side);
        visited[beside] = true;
        cameBy[beside] = side;
        stack.push_back(beside);
    }
}

/// Adds all tiles that can be walked to from this one, through any door.
void Flood(const SiteMap& map, int from, std::vector<bool>& reached);

void Shuffle(std::vector<int>& list, SimRandom& rng);
/// 0 or 1 from the seed, so that equally far spots change places from stage to stage.
inline int Jitter(int spot, uint64_t seed) { return static_cast<int>(seed >> (spot % 48) & 1); }

/// Share of a wood's tiles that have a tree.
inline float TreeShare(const SiteSpec& spec) { return 0.3f + 0.12f * spec.T; }

/// Largest key first. Equal ones keep their order: every machine must sort them alike.
template <class T, class Key>
void SortDown(std::vector<T>& list, const Key& key)
{
    std::stable_sort(list.begin(), list.end(), [&](const T& a, const T& b) { return key(a) > key(b); });
}

void AddSpot(SiteMap& map, const Vec3& at, int cell);
/// A door without tiles yet.
SiteDoor& AddDoor(SiteMap& map, int cellA, int cellB, bool acrossX, float width);
void AddDoorTile(SiteMap& map, SiteDoor& door, int x, int z);
/// One lamp in a corridor, two in a room.
void AddLamps(SiteMap& map, const SiteCell& cell, bool two);

/// The gate across the exit cell, entered by the cell's link, with the way out behind it.
void Exit(SiteMap& map);
/// Where players start in the spawn cell, and the anomaly in its chamber if there is one.
void Spawns(SiteMap& map);

// The sites with builders of their own.
SiteMap BuildFacility(const SiteSpec& spec);
SiteMap BuildStore(const SiteSpec& spec);
SiteMap BuildForest(const SiteSpec& spec);
SiteMap BuildStairs(const SiteSpec& spec);
SiteMap BuildCabinet(const SiteSpec& spec);
SiteMap BuildVillage(const SiteSpec& spec);

}
