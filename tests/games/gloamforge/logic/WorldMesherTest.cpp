/*
 * Checks the world mesher against a second, plainer account of what a chunk must show. One FacesOf
 * walks the grid and writes each expected face as a line of text, the other turns finished
 * vertices back into the same text, and comparing multisets makes a missing, doubled or misplaced
 * face stand out. The grids come from Jumble with fixed seeds. Further tests pin the corners and
 * texture coordinates of a lone block, and that an edit changes no chunk outside the list
 * ChunksTouching gives.
 */
#include <set>

#include <gtest/gtest.h>

#include "base/Random.h"
#include "games/gloamforge/logic/world/BlockTiles.h"
#include "games/gloamforge/logic/world/VoxelMesher.h"

using namespace Zuvo;
using namespace Zuvo::Games::Gloamforge::Logic;

namespace
{

// The place in this list is the face number handed to BlockTiles and written as "way" on both
// sides, so the order must match the mesher's. Number 2 is up, which the rules below rely on.
constexpr std::array<Cell, 6> Steps{{{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}}};

/// A grid of every block there is, half of it air or stone.
VoxelGrid Jumble(Random& random)
{
    // No side is a multiple of 16, so the grid takes 3 × 2 × 3 chunks and the last one along each
    // axis is only partly filled.
    VoxelGrid grid(37, 21, 33);
    for (int y = 0; y < 21; ++y)
        for (int z = 0; z < 33; ++z)
            for (int x = 0; x < 37; ++x)
            {
                // The lower half of the range names a block directly. The upper half becomes stone
                // for multiples of three and air otherwise, so enough faces are covered and enough
                // are open.
                const int kind = random.Below(2 * Blocks::Count);
                grid.SetQuiet(x, y, z,
                              kind < Blocks::Count ? static_cast<Block>(kind)
                              : kind % 3 == 0      ? Block::Stone
                                                   : Block::Air);
            }
    return grid;
}

// A checkerboard: direct neighbours never sleep together, so a mesher that asked about the wrong
// cell would pick the wrong tile.
bool SleepsAt(int x, int y, int z)
{
    return (x + y + z) % 2 == 0;
}

/// What a chunk must show, said cell by cell: position of the face, its way, tile and list.
std::multiset<std::string> FacesOf(const VoxelGrid& grid, const Int3& chunk)
{
    std::multiset<std::string> faces;
    for (int i = 0; i < grid.CellCount(); ++i)
    {
        const Cell c = grid.CellAt(i);
        const Block b = grid.Get(c);
        if (!Blocks::IsSolid(b) || Int3(c.X / 16, c.Y / 16, c.Z / 16) != chunk)
            continue;
        for (int face = 0; face < 6; ++face)
        {
            const Cell beside = c.Offset(Steps[face].X, Steps[face].Y, Steps[face].Z);
            const Block n = grid.Get(beside);
            // A face is left out behind an opaque neighbour, between two iron bars, and on top of
            // the grid's highest layer. VoidBelow is not read here, so what it changes has to come
            // through the grid's own answers.
            if (Blocks::IsOpaque(n) || (b == Block::IronBars && n == b) || (face == 2 && c.Y == grid.SizeY() - 1))
                continue;
            const bool asleep = BlockTiles::CanSleep(b) && SleepsAt(c.X, c.Y, c.Z);
            // Lava sea hides a face when it lies right above it, or when it fills both the cell
            // beside and the one over that. A sideways face under a single layer of sea stays
            // visible.
            const bool hidden =
                b == Block::IronBars || (n == Block::LavaSea && (face == 2 || grid.Get(beside.Offset(0, 1, 0)) == n));
            const char* list = hidden ? " hidden" : !asleep && BlockTiles::Glows(b, face) ? " glow" : " lit";
            faces.insert(ToText(c) + " way " + std::to_string(face) + " tile " +
                         std::to_string(asleep ? BlockTiles::Asleep(b, face) : BlockTiles::Of(b, face)) + list);
        }
    }
    return faces;
}

/// The same read back from the finished vertices.
std::multiset<std::string> FacesOf(const ChunkMesh& mesh)
{
    std::multiset<std::string> faces;
    const auto read = [&](const std::vector<uint32_t>& triangles, const char* list) {
        for (size_t i = 0; i < triangles.size(); i += 6)
        {
            const uint32_t a = triangles[i];
            const Vec3 normal = mesh.Normals[a];
            // For a unit square wound the right way, the cross product of an edge and the diagonal
            // is exactly the unit normal. Reversed corners would give its opposite and fail.
            const Vec3 side = glm::cross(mesh.Positions[a + 1] - mesh.Positions[a], mesh.Positions[a + 2] - mesh.Positions[a]);
            EXPECT_EQ(side, normal);
            EXPECT_EQ((std::vector(triangles.begin() + i, triangles.begin() + i + 6)),
                      (std::vector{a, a + 1, a + 2, a, a + 2, a + 3}));
            // Half a step back from the middle of the face lands in the middle of its cell. The
            // east face from (6,5,5) to (6,6,6) has its middle at (6,5.5,5.5), which leads to
            // (5.5,5.5,5.5) and so to cell (5,5,5).
            const Vec3 middle = (mesh.Positions[a] + mesh.Positions[a + 2]) * 0.5f - normal * 0.5f;
            const auto way =
                std::find_if(Steps.begin(), Steps.end(), [&](const Cell& s) { return Vec3(s.X, s.Y, s.Z) == normal; });
            // The mean of two opposite corners times 16 gives column and row in a picture 16 tiles
            // wide. Tile 21 comes out as (5.5, 1.5), cut to 5 + 16 × 1.
            const Vec2 uv = (mesh.Uvs[a] + mesh.Uvs[a + 2]) * 8.0f;
            faces.insert(ToText(Cell::Of(middle)) + " way " + std::to_string(way - Steps.begin()) + " tile " +
                         std::to_string(static_cast<int>(uv.x) + 16 * static_cast<int>(uv.y)) + list);
        }
    };
    read(mesh.Lit, " lit");
    read(mesh.Glow, " glow");
    read(mesh.Hidden, " hidden");
    return faces;
}

}

TEST(WorldMesher, ShowsEveryOpenFaceOnce)
{
    Random random(5);
    VoxelGrid grid = Jumble(random);
    ChunkMesh mesh;
    for (bool voidBelow : {false, true})
    {
        grid.VoidBelow = voidBelow;
        for (int i = 0; i < 3 * 2 * 3; ++i)
        {
            const Int3 chunk(i % 3, i / 3 % 2, i / 6);
            // The same mesh is filled again for each chunk, so faces left over from the one before
            // would break the comparison.
            VoxelMesher::Build(grid, chunk, mesh, SleepsAt, false);
            ASSERT_EQ(FacesOf(mesh), FacesOf(grid, chunk)) << i;
            EXPECT_EQ(mesh.Faces() * 6u, mesh.Lit.size() + mesh.Glow.size() + mesh.Hidden.size());
        }
    }
}

TEST(WorldMesher, KeepsPicturesUprightAndApart)
{
    VoxelGrid grid(16, 16, 16);
    grid.SetQuiet(5, 5, 5, Block::FurnaceLit);
    ChunkMesh mesh;
    VoxelMesher::Build(grid, {0, 0, 0}, mesh, {}, false);
    ASSERT_EQ(mesh.Faces(), 6);
    // The first face looks east: its corners run from the foot up and around, within tile 21 by half a pixel.
    EXPECT_EQ(mesh.Positions[0], Vec3(6, 5, 5));
    EXPECT_EQ(mesh.Positions[1], Vec3(6, 6, 5));
    // Column 5 starts at 5/16 = 0.3125, and the half pixel adds 1/512. The opposite corner below
    // ends 1/512 short of 6/16.
    EXPECT_EQ(mesh.Uvs[0], Vec2(0.314453125f, 0.064453125f));
    EXPECT_EQ(mesh.Uvs[2], Vec2(0.373046875f, 0.123046875f));

    grid.SetQuiet(5, 5, 5, Block::Leaves);
    // The last argument alone moves the leaves to the glowing list: six faces of six indices make
    // 36, and without it none.
    VoxelMesher::Build(grid, {0, 0, 0}, mesh, {}, true);
    EXPECT_EQ(mesh.Glow.size(), 36u);
    VoxelMesher::Build(grid, {0, 0, 0}, mesh, {}, false);
    EXPECT_EQ(mesh.Glow.size(), 0u);
}

TEST(WorldMesher, AnEditChangesOnlyTheChunksItTouches)
{
    Random random(11);
    VoxelGrid grid = Jumble(random);
    const auto build = [&](int i) {
        ChunkMesh mesh;
        VoxelMesher::Build(grid, {i % 3, i / 3 % 2, i / 6}, mesh, SleepsAt, false);
        return mesh;
    };
    std::vector<ChunkMesh> meshes;
    for (int i = 0; i < 18; ++i)
        meshes.push_back(build(i));
    for (int edit = 0; edit < 300; ++edit)
    {
        // Mostly where chunks meet. Not the lava sea, which covers faces one cell down too: it lies too low for that to meet a border.
        const auto at = [&](int size) {
            // Two times in three this picks 15, 16, 31 or 32, the cells on either side of a chunk
            // border, cut to the last cell of the axis. For size 21 that leaves 15, 16 or 20.
            return random.Below(3) == 0 ? random.Below(size) : std::min(size - 1, 15 + random.Below(2) + 16 * random.Below(2));
        };
        const Cell c{at(37), at(21), at(33)};
        const Block b = static_cast<Block>(random.Below(Blocks::Count));
        if (grid.Get(c) == Block::LavaSea || b == Block::LavaSea)
            continue;
        grid.Set(c, b);
        const auto touched = VoxelMesher::ChunksTouching(grid, c);
        EXPECT_EQ(touched.front(), Int3(c.X / 16, c.Y / 16, c.Z / 16));
        for (int i = 0; i < 18; ++i)
        {
            ChunkMesh mesh = build(i);
            const bool same = mesh.Positions == meshes[i].Positions && mesh.Uvs == meshes[i].Uvs && mesh.Lit == meshes[i].Lit &&
                              mesh.Glow == meshes[i].Glow;
            const bool told = std::find(touched.begin(), touched.end(), Int3(i % 3, i / 3 % 2, i / 6)) != touched.end();
            // Only one direction is asked for: a changed chunk must be in the list, but a listed
            // one may come out the same, as when the edit opens or closes no face of it.
            ASSERT_TRUE(same || told) << "chunk " << i << " after " << ToText(c);
            // The new mesh becomes the one to compare with, so the next edit is judged alone.
            meshes[i] = std::move(mesh);
        }
    }
    // x 16 is the first cell of its chunk and z 31 the last of its own, so two neighbours join the
    // chunk itself. The cell at the origin has no chunk before it.
    EXPECT_EQ(VoxelMesher::ChunksTouching(VoxelGrid(64, 64, 64), {16, 5, 31}).size(), 3u);
    EXPECT_EQ(VoxelMesher::ChunksTouching(VoxelGrid(64, 64, 64), {0, 0, 0}).size(), 1u);
}
