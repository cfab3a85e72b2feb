/*
 * Turns one chunk of the grid into quads for the faces that no opaque neighbour covers. `Build`
 * packs the chunk and its margin into `Rows`, takes from it one mask per row and face direction,
 * and counts the bits to size the vertex lists once. A second pass walks the same masks, chooses
 * tile and triangle list for each face and lets `Writer` fill in the corners. Face numbers index
 * `Steps`, `FaceCorners` and the masks alike, so their order has to agree.
 */
#include "games/gloamforge/logic/world/VoxelMesher.h"

#include <array>
#include <bit>

#include "games/gloamforge/logic/world/BlockTiles.h"

namespace Zuvo::Games::Gloamforge::Logic::VoxelMesher
{

namespace
{

constexpr std::array<Cell, 6> Steps{{{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}};

/// Corners run clockwise as seen from outside; on the sides the picture stands upright.
constexpr std::array<std::array<Cell, 4>, 6> FaceCorners{{
    {{{1, 0, 0}, {1, 1, 0}, {1, 1, 1}, {1, 0, 1}}},
    {{{0, 0, 1}, {0, 1, 1}, {0, 1, 0}, {0, 0, 0}}},
    {{{0, 1, 1}, {1, 1, 1}, {1, 1, 0}, {0, 1, 0}}},
    {{{0, 0, 0}, {1, 0, 0}, {1, 0, 1}, {0, 0, 1}}},
    {{{1, 0, 1}, {1, 1, 1}, {0, 1, 1}, {0, 0, 1}}},
    {{{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}}},
}};
constexpr std::array<std::array<int, 2>, 4> FaceUvs{{{0, 0}, {0, 1}, {1, 1}, {1, 0}}};

/// The chunk's blocks as bits, a row of x each, with a margin of one cell all round: which faces show is a matter of shifts.
class Rows
{
public:
    Rows(const VoxelGrid& grid, const Cell& corner)
    {
        const std::span<const uint8_t> cells = grid.RawCells();
        // Clamped to the grid, so that the raw cells can be read in one run. Bits beyond it stay
        // 0, which leaves the faces at the x borders of the world open.
        const int x0 = std::max(0, corner.X - 1), x1 = std::min(grid.SizeX() - 1, corner.X + Chunk);
        for (int y = -1; y <= Chunk; ++y)
            for (int z = -1; z <= Chunk; ++z)
            {
                uint32_t solid = 0, opaque = 0;
                const int cy = corner.Y + y, cz = corner.Z + z;
                // A row outside the grid in y or z has no solid cells. One cell of it is asked
                // whether the whole row covers its neighbours.
                if (grid.In(0, cy, cz))
                    for (int x = x0, cell = grid.Index(x0, cy, cz); x <= x1; ++x, ++cell)
                    {
                        const Block b = static_cast<Block>(cells[cell]);
                        // Bit 0 is the margin before the chunk, bits 1 to 16 are its own cells,
                        // bit 17 is the margin after it.
                        const int bit = x - corner.X + 1;
                        solid |= uint32_t(Blocks::IsSolid(b)) << bit;
                        opaque |= uint32_t(Blocks::IsOpaque(b)) << bit;
                        HasSea |= b == Block::LavaSea;
                    }
                else if (Blocks::IsOpaque(grid.Get(0, cy, cz)))
                    opaque = ~0u;
                _solid[At(y, z)] = solid;
                _opaque[At(y, z)] = opaque;
            }
    }

    // Set by lava sea in the chunk or its margin; without it `Build` can skip `UnderSea`.
    bool HasSea = false;

    /// Per face: the solid cells of a row whose neighbour doesn't cover them, bit x.
    std::array<uint32_t, 6> Open(int y, int z) const
    {
        // After the shift, bit x of `solid` is cell x, while `here` holds the neighbour at x + 1
        // two bits up and the one at x - 1 right at bit x. With solid, opaque cells only at 0 and
        // 1, `here` is 0b110 and `solid` 0b11, so +x gives 0b10 and -x gives 0b01.
        const uint32_t solid = _solid[At(y, z)] >> 1 & 0xFFFF, here = _opaque[At(y, z)];
        return {solid & ~(here >> 2),
                solid & ~here,
                solid & ~(_opaque[At(y + 1, z)] >> 1),
                solid & ~(_opaque[At(y - 1, z)] >> 1),
                solid & ~(_opaque[At(y, z + 1)] >> 1),
                solid & ~(_opaque[At(y, z - 1)] >> 1)};
    }

private:
    static constexpr int Across = Chunk + 2;
    static constexpr int At(int y, int z) { return (y + 1) * Across + z + 1; }

    std::array<uint32_t, Across * Across> _solid, _opaque;
};

/// Faces towards the lava sea are covered by it, but for its surface.
bool UnderSea(const VoxelGrid& grid, const Cell& c, int face)
{
    // A side face is covered only where the sea goes on above the neighbouring cell; beside the
    // topmost lava it still shows.
    const Cell beside = c + Steps[face];
    return grid.Get(beside) == Block::LavaSea && (face == BlockTiles::Top || grid.Get(beside.Offset(0, 1, 0)) == Block::LavaSea);
}

/// Writes into lists that are long enough.
class Writer
{
public:
    explicit Writer(ChunkMesh& mesh) : _mesh(mesh) {}

    void Quad(const Cell& c, int face, BlockTiles::Tile tile, std::vector<uint32_t>& triangles)
    {
        const uint32_t first = static_cast<uint32_t>(_count);
        const Vec3 normal(Steps[face].X, Steps[face].Y, Steps[face].Z);
        constexpr float Tile = 1.0f / BlockTiles::PerRow, Across = Tile - 2.0f * Inset;
        const float u = static_cast<float>(tile % BlockTiles::PerRow) * Tile + Inset;
        const float v = static_cast<float>(tile / BlockTiles::PerRow) * Tile + Inset;
        for (int i = 0; i < 4; ++i, ++_count)
        {
            const Cell& corner = FaceCorners[face][i];
            _mesh.Positions[_count] = Vec3(c.X + corner.X, c.Y + corner.Y, c.Z + corner.Z);
            _mesh.Normals[_count] = normal;
            _mesh.Uvs[_count] = {FaceUvs[i][0] ? u + Across : u, FaceUvs[i][1] ? v + Across : v};
        }
        triangles.insert(triangles.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }

    size_t Count() const { return _count; }

private:
    ChunkMesh& _mesh;
    size_t _count = 0;
};

void Resize(ChunkMesh& mesh, size_t corners)
{
    mesh.Positions.resize(corners);
    mesh.Normals.resize(corners);
    mesh.Uvs.resize(corners);
}

}

void Build(const VoxelGrid& grid, const Int3& chunk, ChunkMesh& mesh, const IsDormant& isDormant, bool farIsles)
{
    const Cell corner{chunk.x * Chunk, chunk.y * Chunk, chunk.z * Chunk};
    const Rows rows(grid, corner);
    // Filled whole by the first pass. The index is y * 16 + z: entry 35 is y 2, z 3, which the
    // second pass gets back by division.
    std::array<std::array<uint32_t, 6>, Chunk * Chunk> open;
    size_t faces = 0;
    for (int y = 0; y < Chunk; ++y)
        for (int z = 0; z < Chunk; ++z)
        {
            std::array<uint32_t, 6>& row = open[y * Chunk + z];
            row = rows.Open(y, z);
            // Nobody gets above the world.
            if (corner.Y + y == grid.SizeY() - 1)
                row[BlockTiles::Top] = 0;
            for (uint32_t side : row)
                faces += std::popcount(side);
        }

    // An upper bound: faces between two iron bars are counted but not written, so the lists are
    // cut to size at the end.
    Resize(mesh, 4 * faces);
    mesh.Lit.clear();
    mesh.Lit.reserve(6 * faces);
    mesh.Glow.clear();
    mesh.Hidden.clear();
    Writer writer(mesh);
    for (int i = 0; i < Chunk * Chunk; ++i)
    {
        const std::array<uint32_t, 6>& row = open[i];
        // Visits only cells with an open face: the lowest set bit gives x, and `left & (left - 1)`
        // clears it.
        for (uint32_t left = row[0] | row[1] | row[2] | row[3] | row[4] | row[5]; left != 0; left &= left - 1)
        {
            const int x = std::countr_zero(left);
            const Cell c = corner.Offset(x, i / Chunk, i % Chunk);
            const Block b = grid.Get(c);
            const bool bars = b == Block::IronBars;
            const bool asleep = BlockTiles::CanSleep(b) && isDormant && isDormant(c.X, c.Y, c.Z);
            for (int face = 0; face < 6; ++face)
            {
                if (!(row[face] >> x & 1) || (bars && grid.Get(c + Steps[face]) == Block::IronBars))
                    continue;
                const bool hidden = bars || (rows.HasSea && UnderSea(grid, c, face));
                const bool glows = !asleep && ((farIsles && b == Block::Leaves) || BlockTiles::Glows(b, face));
                writer.Quad(c, face, asleep ? BlockTiles::Asleep(b, face) : BlockTiles::Of(b, face),
                            hidden ? mesh.Hidden : glows ? mesh.Glow : mesh.Lit);
            }
        }
    }
    Resize(mesh, writer.Count());
}

boost::container::static_vector<Int3, 4> ChunksTouching(const VoxelGrid& grid, const Cell& c)
{
    const Int3 own(c.X / Chunk, c.Y / Chunk, c.Z / Chunk), in(c.X % Chunk, c.Y % Chunk, c.Z % Chunk), count = Chunks(grid);
    boost::container::static_vector<Int3, 4> touched{own};
    for (int axis = 0; axis < 3; ++axis)
    {
        Int3 across = own;
        // Only the outer layers of a chunk border on another: x 16 is layer 0 of chunk 1 and adds
        // chunk 0, x 31 adds chunk 2 if there is one. At most one per axis makes four with its
        // own.
        across[axis] += in[axis] == 0 ? -1 : in[axis] == Chunk - 1 ? 1 : 0;
        if (across[axis] != own[axis] && across[axis] >= 0 && across[axis] < count[axis])
            touched.push_back(across);
    }
    return touched;
}

}
