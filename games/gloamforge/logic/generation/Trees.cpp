/*
 * Plants the biome's trees from trunks of logs, layers of leaves and some branches. PlaceTrees
 * draws and checks columns, and Grow picks the routine for the shape; most write through Tree,
 * while the pale oak needs the whole Site to keep its crown off the clearing. Leaves fill only air
 * and branches only air or leaves, but trunks overwrite whatever is there, so a column must be
 * checked before Grow is called.
 */
#include "games/gloamforge/logic/generation/Trees.h"

#include "games/gloamforge/logic/generation/Near.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr int TrunksNear = 8;

int SpacingOf(TreeShape shape)
{
    switch (shape)
    {
    case TreeShape::Cactus:
    case TreeShape::Dead: return 3;
    case TreeShape::Willow:
    case TreeShape::Mushroom: return 5;
    default: return 4;
    }
}

// Outlines of a layer of leaves, by the distance from the trunk along x and z.
bool Full(int, int) { return true; }
bool Cross(int dx, int dz) { return dx == 0 || dz == 0; }
// At radius 2 this drops just the four corners of the 25 cells.
bool NoCorners(int dx, int dz) { return dx < 2 || dz < 2; }
bool Star(int dx, int dz) { return dx + dz <= 1; }
bool Diamond3(int dx, int dz) { return dx + dz <= 3; }
bool Diamond4(int dx, int dz) { return dx + dz <= 4; }

/// Writes one tree; heights count from its foot.
struct Tree
{
    VoxelGrid& Grid;
    int X, H, Z;

    void Trunk(int logs) const
    {
        for (int i = 0; i < logs; ++i)
            Grid.SetQuiet(X, H + i, Z, Block::Log);
    }
    // The trunk's own column is offered too: a log there stays, and above the trunk the layer
    // closes the crown.
    void Layer(int i, int radius, bool (*within)(int, int)) const
    {
        for (int dz = -radius; dz <= radius; ++dz)
            for (int dx = -radius; dx <= radius; ++dx)
                if (within(std::abs(dx), std::abs(dz)))
                    Leaf(Grid, X + dx, H + i, Z + dz);
    }
    void Branch(int dx, int i, int dz) const { Wood(Grid, X + dx, H + i, Z + dz); }
};

// With 4 logs at heights 0 to 3, the wide layers lie at 2 and 3 and the narrow ones at 4 and 5.
void GrowOak(const Tree& tree, SimRandom& rng)
{
    const int tall = rng.Range(4, 6);
    tree.Trunk(tall);
    tree.Layer(tall - 2, 2, NoCorners);
    tree.Layer(tall - 1, 2, NoCorners);
    tree.Layer(tall, 1, Full);
    tree.Layer(tall + 1, 1, Cross);
}

void GrowBirch(const Tree& tree, SimRandom& rng)
{
    const int tall = rng.Range(5, 8);
    tree.Trunk(tall);
    tree.Layer(tall - 3, 1, Full);
    tree.Layer(tall - 2, 2, NoCorners);
    tree.Layer(tall - 1, 2, NoCorners);
    tree.Layer(tall, 1, Cross);
}

void GrowSpruce(const Tree& tree, SimRandom& rng)
{
    const int tall = rng.Range(6, 9);
    tree.Trunk(tall);
    // Wide and narrow layers take turns, the topmost wide one three below `tall`: with 7 logs, 2
    // and 4 are wide and 3, 5 and 6 narrow.
    for (int i = 2; i < tall; ++i)
        tree.Layer(i, 2, i % 2 != tall % 2 && i < tall - 2 ? Diamond3 : Star);
    tree.Layer(tall, 0, Full);
    tree.Layer(tall + 1, 0, Full);
}

void GrowCactus(const Tree& tree, SimRandom& rng)
{
    const int tall = rng.Range(2, 5);
    const bool arm = rng.Chance(0.55f);
    tree.Trunk(tall);
    // With two logs the range for `up` would be empty. With 4 the arm starts at 1 or 2 and ends no
    // higher than the trunk.
    if (tall < 3 || !arm)
        return;
    const Side side = EastFirst[rng.Range(0, 4)];
    const int up = rng.Range(1, tall - 1);
    tree.Branch(side.X, up, side.Z);
    tree.Branch(side.X, up + 1, side.Z);
}

void GrowWillow(const Tree& tree, SimRandom& rng)
{
    const int tall = rng.Range(4, 6);
    tree.Trunk(tall);
    tree.Layer(tall - 1, 3, Diamond4);
    tree.Layer(tall, 3, Diamond4);
    tree.Layer(tall + 1, 1, Full);
    for (int strand = 0; strand < 6; ++strand)
    {
        const int dx = rng.Range(-3, 4);
        const int dz = rng.Range(-3, 4);
        const int out = std::abs(dx) + std::abs(dz);
        // Only offsets near the rim of the crown get a strand, and the others are not drawn again,
        // so six is the most.
        if (out <= 2 || out > 4)
            continue;
        const int leaves = rng.Range(1, 3);
        for (int i = 0; i < leaves; ++i)
            Leaf(tree.Grid, tree.X + dx, tree.H + tall - 2 - i, tree.Z + dz);
    }
}

void GrowDead(const Tree& tree, SimRandom& rng)
{
    const int tall = rng.Range(3, 6);
    const Side side = EastFirst[rng.Range(0, 4)];
    const bool fork = rng.Chance(0.5f);
    tree.Trunk(tall);
    tree.Branch(side.X, tall - 2, side.Z);
    if (fork)
        tree.Branch(2 * side.X, tall - 1, 2 * side.Z);
}

void GrowMushroom(const Tree& tree, SimRandom& rng)
{
    const int tall = rng.Range(4, 7);
    tree.Trunk(tall);
    tree.Layer(tall, 2, NoCorners);
    tree.Layer(tall + 1, 1, Full);
}

/// Whether a trunk two columns thick finds grass under all four.
bool ThickFooting(const VoxelGrid& grid, int x, int h, int z)
{
    for (const Side& at : {Side{x, z}, Side{x + 1, z}, Side{x, z + 1}, Side{x + 1, z + 1}})
    {
        if (at.X < 1 || at.Z < 1 || at.X > grid.SizeX() - 2 || at.Z > grid.SizeZ() - 2)
            return false;
        const Block there = grid.Get(at.X, h, at.Z);
        // The four columns must have their grass at the same height. Leaves may be in the way, as
        // the trunk overwrites them.
        if (grid.Get(at.X, h - 1, at.Z) != Block::Grass || (there != Block::Air && there != Block::Leaves))
            return false;
    }
    return true;
}

}

void PlaceTrees(Site& site, SimRandom& rng)
{
    const StageSpec& s = site.Spec;
    const TreeShape shape = Biomes::Trees(s.Biome);
    const int spacing = SpacingOf(shape);
    const int count = RoundToInt(Biomes::TreeScale(s.Biome) * static_cast<float>(s.Trees));
    Near trunks(s.SizeX, s.SizeZ, TrunksNear);
    for (int i = 0; i < count; ++i)
        for (int tries = 0; tries < 12; ++tries)
        {
            // Three columns from the edge match the widest radius given to Layer, so those crowns
            // stay on the map.
            const int x = rng.Range(3, s.SizeX - 3);
            const int z = rng.Range(3, s.SizeZ - 3);
            const int h = site.HeightAt(x, z);
            if (site.SquaredFromCenter(x, z) < 64 || trunks.AnyBeside(x, z, spacing - 1) ||
                site.Grid.Get(x, h - 1, z) != Block::Grass || site.Grid.Get(x, h, z) != Block::Air)
                continue;
            Grow(site, rng, shape, x, h, z);
            trunks.Add({x, 0, z});
            break;
        }
}

void Grow(Site& site, SimRandom& rng, TreeShape shape, int x, int h, int z)
{
    const Tree tree{site.Grid, x, h, z};
    switch (shape)
    {
    case TreeShape::Birch: return GrowBirch(tree, rng);
    case TreeShape::Spruce: return GrowSpruce(tree, rng);
    case TreeShape::Cactus: return GrowCactus(tree, rng);
    case TreeShape::Willow: return GrowWillow(tree, rng);
    case TreeShape::Dead: return GrowDead(tree, rng);
    case TreeShape::Mushroom: return GrowMushroom(tree, rng);
    case TreeShape::PaleOak: return GrowPaleOak(site, rng, x, h, z);
    default: return GrowOak(tree, rng);
    }
}

void GrowPaleOak(Site& site, SimRandom& rng, int x, int h, int z)
{
    constexpr float RaggedRim = 0.3f;
    VoxelGrid& grid = site.Grid;
    const int top = h + rng.Range(5, 8);
    const int radius = rng.Range(3, 5);

    int width = 1, x0 = x, z0 = z;
    // Tries the four squares that hold the drawn column, shifted by (0, 0), (-1, 0), (0, -1) and
    // (-1, -1), and takes the first with footing. With none the trunk stays one column thick.
    for (int i = 0; i < 4 && width == 1; ++i)
        if (ThickFooting(grid, x - i % 2, h, z - i / 2))
        {
            width = 2;
            x0 = x - i % 2;
            z0 = z - i / 2;
        }
    for (int dz = 0; dz < width; ++dz)
        for (int dx = 0; dx < width; ++dx)
            for (int y = h; y < top; ++y)
                grid.SetQuiet(x0 + dx, y, z0 + dz, Block::Log);

    // Lengths are doubled, so that the crown of a thick trunk is centred between its columns.
    const std::array<int, 4> reaches{2 * radius, 2 * radius + 1, 2 * radius - 2, 2 * radius - 4};
    // With radius 3 the layers reach 3, 3.5, 2 and 1 columns, from `top` - 2 upwards; the trunk
    // ends at `top` - 1.
    for (int layer = 0; layer < 4; ++layer)
        for (int lz = z0 - radius - 1; lz <= z0 + width + radius; ++lz)
            for (int lx = x0 - radius - 1; lx <= x0 + width + radius; ++lx)
            {
                // The two columns of a thick trunk get -1 and 1, a thin one gets 0.
                const int dx = 2 * (lx - x0) - (width - 1), dz = 2 * (lz - z0) - (width - 1);
                const int square = dx * dx + dz * dz, reach = reaches[layer];
                // Cells in the outer ring, one column wide, are left out by chance. `reach` must
                // not go below 2, or the squared inner bound would grow again; the smallest here
                // is 2 * 3 - 4 = 2.
                if (square > reach * reach || (square > (reach - 2) * (reach - 2) && rng.Chance(RaggedRim)))
                    continue;
                // Asked after the draw, so the clearing does not change the random sequence.
                if (!site.OverClearing(lx, lz))
                    Leaf(grid, lx, top - 2 + layer, lz);
            }

    const int branches = rng.Range(1, 3);
    for (int i = 0; i < branches; ++i)
    {
        const Side side = EastFirst[rng.Range(0, 4)];
        // Branches start from the outer face: east of a trunk two thick this is x0 + 1, and the
        // first log lies at x0 + 2.
        const int bx = side.X > 0 ? x0 + width - 1 : x0, bz = side.Z > 0 ? z0 + width - 1 : z0;
        if (site.OverClearing(bx + 2 * side.X, bz + 2 * side.Z))
            continue;
        Wood(grid, bx + side.X, top - 3, bz + side.Z);
        Wood(grid, bx + 2 * side.X, top - 2, bz + 2 * side.Z);
    }
}

}
