#pragma once

#include <array>
#include <string_view>

/// What a building plot is: a box of cells, and the kinds of blocks that fit in. Clients ask it too, before they bother the server.
namespace Zuvo::Games::Creative::Logic::PlotRules
{

// Cells along x, up and along z
inline constexpr int Width = 35;
inline constexpr int Height = 12;
inline constexpr int Depth = 35;

inline constexpr int MaxBlocks = 500;
inline constexpr int MaxId = 2147483647;    ///< Ids of blocks are above 0 and below this.

// Where players arrive nobody builds, at any height. Both ends included
inline constexpr int SpawnX0 = 9, SpawnX1 = 10;
inline constexpr int SpawnZ0 = 0, SpawnZ1 = 1;

/// Plots are stored with these ids; on the wire a kind is its place in this list, so only ever add at the end.
inline constexpr std::array<std::string_view, 12> Kinds = {"plank", "dark_plank", "stone",   "brick",   "roof",  "glass",
                                                           "grass", "sand",       "lantern", "pumpkin", "fence", "crate"};

struct KindLimit
{
    std::string_view Kind;
    int Most;
};
/// Each lantern is a light, and phones can draw only so many.
inline constexpr std::array KindLimits = {KindLimit{"lantern", 16}};

constexpr bool InBounds(int x, int y, int z)
{
    return x >= 0 && x < Width && y >= 0 && y < Height && z >= 0 && z < Depth;
}
constexpr bool InSpawn(int x, int z)
{
    return x >= SpawnX0 && x <= SpawnX1 && z >= SpawnZ0 && z <= SpawnZ1;
}
/// One number for a cell inside the plot.
constexpr int Cell(int x, int y, int z)
{
    return (y * Depth + z) * Width + x;
}

/// −1 for a kind that doesn't exist.
int KindIndex(std::string_view kind);
/// Empty for an index that doesn't exist.
std::string_view KindAt(int index);
/// How many of a kind a plot may hold.
int MostOf(std::string_view kind);

}
