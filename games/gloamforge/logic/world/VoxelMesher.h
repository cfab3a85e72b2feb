#pragma once

#include <functional>

#include <boost/container/static_vector.hpp>

#include "games/gloamforge/logic/world/VoxelGrid.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The quads of one chunk: four corners a face, and triangles in three lists. Whatever shows the world copies it as it is.
/// Refilling one keeps its memory.
struct ChunkMesh
{
    std::vector<Vec3> Positions, Normals;
    std::vector<Vec2> Uvs;
    std::vector<uint32_t> Lit;       ///< lit by the world's light
    std::vector<uint32_t> Glow;      ///< shining by themselves
    std::vector<uint32_t> Hidden;    ///< never drawn, but bodies collide with them

    int Faces() const { return static_cast<int>(Positions.size() / 4); }
};

/// Turns the grid into chunks of 16 × 16 × 16 cells, one quad for every face that a body could touch.
namespace VoxelMesher
{

inline constexpr int Chunk = 16;
/// Faces keep half a pixel from the edge of their tile in the atlas, or its neighbours would bleed in.
inline constexpr float Inset = 1.0f / 512.0f;

constexpr int ChunksAcross(int cells) { return (cells + Chunk - 1) / Chunk; }
inline Int3 Chunks(const VoxelGrid& grid)
{
    return {ChunksAcross(grid.SizeX()), ChunksAcross(grid.SizeY()), ChunksAcross(grid.SizeZ())};
}

/// Whether a block that can sleep does so now.
using IsDormant = std::function<bool(int x, int y, int z)>;

/// `isDormant` may be empty: nothing sleeps then. Foliage of the far isles glows.
void Build(const VoxelGrid& grid, const Int3& chunk, ChunkMesh& mesh, const IsDormant& isDormant, bool farIsles);

/// The chunks that an edited cell may change: its own first, and those across the borders it touches.
boost::container::static_vector<Int3, 4> ChunksTouching(const VoxelGrid& grid, const Cell& c);

}

}
