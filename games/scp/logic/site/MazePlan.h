#pragma once

#include <array>
#include <vector>

#include "base/Math.h"
#include "games/scp/logic/site/Links.h"

namespace Zuvo::Games::Scp::Logic
{

/// One of the ways out of the cabinet maze; only one is open at a time.
struct MazeEntrance
{
    int Id = 0;
    int Node = 0;    ///< on the border
    Links Side = Links::None;
    int Door = 0;
    Vec3 Panel{};
    int EscapeX0 = 0, EscapeZ0 = 0, EscapeX1 = 0, EscapeZ1 = 0;    ///< tiles beyond the door, both ends included
    std::array<Vec3, 4> Spawns{};
    float Yaw = 0.0f;    ///< players start facing this way
};

/// A pipe along a corridor wall: tiles, both ends included. Only drawn.
struct MazePipe
{
    int X0 = 0, Z0 = 0, X1 = 0, Z1 = 0;
    Links Wall = Links::None;
};

/// The corridors inside the cabinet: a grid of nodes, each two tiles wide, one tile of wall apart.
struct MazePlan
{
    static constexpr int Origin = 4;    ///< tile of node 0's corner
    static constexpr int Pitch = 3;     ///< tiles from node to node
    static constexpr int Width = 2;
    static constexpr float Ceiling = 2.7f;

    int NX = 0, NZ = 0;
    std::vector<Logic::Links> Links;    ///< by node, always on both nodes of a pair
    std::vector<MazeEntrance> Entrances;
    std::vector<MazePipe> Pipes;
    std::vector<int> BulbNodes;

    int Count() const { return NX * NZ; }
    int Index(int i, int j) const { return i + j * NX; }
    static constexpr int TileOf(int i) { return Pitch * i + Origin; }
    Vec3 Center(int node) const;
    /// The node whose tiles, or whose walls to the north and east, hold the point; -1 off the maze.
    int NodeAt(const Vec3& p) const;
    int Degree(int node) const { return Logic::Degree(Links[node]); }
    bool DeadEnd(int node) const { return Degree(node) == 1; }
    /// Whether one of the ways out lies there.
    bool EntranceAt(int node) const;
    /// -1 off the grid.
    int Neighbor(int node, Logic::Links side) const;
    /// Steps from a node to every other; the largest int where no way leads.
    std::vector<int> Steps(int from) const;
};

}
