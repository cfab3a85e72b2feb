/*
 * Finishes islands of the pale garden biome and leaves others alone. It finds trunks as logs on
 * grass at the laid ground height, puts at most one heart into a tree far from the beacon, hangs
 * short strands of leaves and sets flowers on open grass. The heart's tree is handed on so that a
 * few flowers can grow by it. Trees, animal spots and dungeons must be there before, as they are
 * read here.
 */
#include "games/gloamforge/logic/generation/PaleGarden.h"

#include "games/gloamforge/logic/generation/CellSet.h"
#include "games/gloamforge/logic/generation/Near.h"
#include "games/gloamforge/logic/rules/CraftScale.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr uint64_t GardenStream = 0xCBBB9D5DC1059ED8;
const float HeartFromBeacon = Platform::Logic::MapScale::M(18.0f);
constexpr int HeartMostFromBeacon = 72;
constexpr int EyeblossomsMin = 600, EyeblossomsMax = 1500, EyeblossomsByHeart = 3;
constexpr int MossLongest = 3, MossHeadroom = 2;
constexpr float MossChance = 0.1f;
constexpr int BlossomsNear = 8;

/// Cells of one trunk's foot.
using Tree = std::vector<Cell>;

class Garden
{
public:
    explicit Garden(Site& site) : _site(site), _grid(site.Grid), _rng(site.Stream(GardenStream)) {}

    // The three steps draw from the same generator, so a change in one shifts the next.
    void Run()
    {
        const Tree heartTree = PlaceHeart();
        HangMoss();
        PlaceEyeblossoms(heartTree);
    }

private:
    bool TrunkFoot(int x, int z) const;
    std::vector<Tree> FindTrees() const;
    Tree PlaceHeart();
    void HangMoss();
    void PlaceEyeblossoms(const Tree& heartTree);

    Site& _site;
    VoxelGrid& _grid;
    SimRandom _rng;
};

bool Garden::TrunkFoot(int x, int z) const
{
    // FindTrees also asks about columns beyond the edge, for which the height lookup would read a
    // wrong entry.
    if (!_grid.In(x, 0, z))
        return false;
    const int h = _site.HeightAt(x, z);
    return _grid.Get(x, h, z) == Block::Log && _grid.Get(x, h - 1, z) == Block::Grass;
}

// A flood fill over the four sides: `tree` is both result and queue, and `claimed` keeps a column
// from entering twice. A trunk of 2 x 2 comes out as one tree of four cells, its front the one
// with the lowest x and z.
std::vector<Tree> Garden::FindTrees() const
{
    std::vector<Tree> trees;
    CellSet claimed(static_cast<int>(_site.Height.size()));
    for (int z = 0; z < _grid.SizeZ(); ++z)
        for (int x = 0; x < _grid.SizeX(); ++x)
        {
            Tree tree;
            const auto claim = [&](int cx, int cz) {
                if (!TrunkFoot(cx, cz) || claimed.Has(_site.Column(cx, cz)))
                    return;
                claimed.Add(_site.Column(cx, cz));
                tree.push_back({cx, _site.HeightAt(cx, cz), cz});
            };
            claim(x, z);
            // By index, since `claim` appends to the vector while it is walked.
            for (size_t next = 0; next < tree.size(); ++next)
                for (const Side& side : Sides)
                    claim(tree[next].X + side.X, tree[next].Z + side.Z);
            if (!tree.empty())
                trees.push_back(std::move(tree));
        }
    return trees;
}

/// Far enough out that it must be looked for. Distances are doubled, so that a thick trunk has a middle.
Tree Garden::PlaceHeart()
{
    const int least = static_cast<int>(2.0f * HeartFromBeacon), most = 2 * HeartMostFromBeacon;
    const std::vector<Tree> trees = FindTrees();
    const Tree* best = nullptr;
    int64_t bestDistance = -1;
    for (const Tree& tree : trees)
    {
        int64_t x = 0, z = 0;
        for (const Cell& c : tree)
        {
            // The middle of column x is 2x + 1: columns 10 and 11 give (21 + 23) / 2 = 22, the
            // border between them.
            x += 2 * c.X + 1;
            z += 2 * c.Z + 1;
        }
        x = x / static_cast<int64_t>(tree.size()) - (2 * _site.CenterX + 1);
        z = z / static_cast<int64_t>(tree.size()) - (2 * _site.CenterZ + 1);
        // Keeps the farthest tree within the outer limit, the first found on a tie. If even that
        // one is too near, so are the rest, and one check after the loop is enough.
        if (const int64_t distance = x * x + z * z; distance <= int64_t(most) * most && distance > bestDistance)
        {
            best = &tree;
            bestDistance = distance;
        }
    }
    if (!best || bestDistance < int64_t(least) * least)
        return {};

    const int cells = static_cast<int>(best->size());
    const int start = _rng.Range(0, cells);
    const int lift = _rng.Range(1, 3);
    for (int i = 0; i < 2 * cells; ++i)
    {
        // Goes round the trunk from a drawn column and tries both heights, 1 and 2 above the foot:
        // a lift of 2 gives 2, then 1.
        const Cell at = (*best)[(start + i / 2) % cells].Offset(0, i % 2 == 0 ? lift : 3 - lift, 0);
        if (_grid.Get(at) != Block::Log)
            continue;
        _grid.SetQuiet(at, Block::Heart);
        _site.World.HasHeart = true;
        _site.World.Heart = at;
        return *best;
    }
    return {};
}

void Garden::HangMoss()
{
    for (int y = 2; y < _grid.SizeY(); ++y)
        for (int z = 0; z < _grid.SizeZ(); ++z)
            for (int x = 0; x < _grid.SizeX(); ++x)
            {
                // Layers are scanned upwards and strands hang into layers already done, so no
                // strand grows from another.
                if (_grid.Get(x, y, z) != Block::Leaves || _grid.Get(x, y - 1, z) != Block::Air || !_rng.Chance(MossChance))
                    continue;
                int free = 0;
                while (y - 1 - free >= 1 && _grid.Get(x, y - 1 - free, z) == Block::Air)
                    ++free;
                // Leaves at least two cells of air: with 4 free and 3 drawn the strand is 2 long,
                // and with 2 free or less there is none.
                const int length = std::min(_rng.Range(1, MossLongest + 1), free - MossHeadroom);
                for (int i = 1; i <= length; ++i)
                    _grid.SetQuiet(x, y - i, z, Block::Leaves);
            }
}

void Garden::PlaceEyeblossoms(const Tree& heartTree)
{
    const StageSpec& s = _site.Spec;
    const int wanted = _rng.Range(EyeblossomsMin, EyeblossomsMax + 1);
    Near flowers(s.SizeX, s.SizeZ, BlossomsNear);
    int count = 0;

    CellSet taken(_grid.CellCount());
    for (const Cell& c : _site.World.AnimalSpots)
        taken.Add(_grid.Index(c));
    for (const Dungeon& dungeon : _site.World.Dungeons)
        for (const std::vector<Cell>* way : {&dungeon.Tunnel, &dungeon.Passage})
            for (const Cell& c : *way)
                taken.Add(_grid.Index(c));

    const auto flowerAt = [&](int x, int z) {
        if (x < 1 || z < 1 || x >= s.SizeX - 1 || z >= s.SizeZ - 1 || _site.SquaredFromCenter(x, z) <= 63)
            return;
        const Cell at{x, _site.HeightAt(x, z), z};
        if (_grid.Get(x, at.Y - 1, z) != Block::Grass || _grid.Get(at) != Block::Air || flowers.AnyBeside(x, z, 1) ||
            taken.Has(_grid.Index(at)))
            return;
        _grid.SetQuiet(at, Block::Eyeblossom);
        flowers.Add(at);
        ++count;
    };
    for (int tries = 0; tries < 60 && count < EyeblossomsByHeart && !heartTree.empty(); ++tries)
    {
        // For a trunk on columns 10 and 11 this reaches from 6 to 15, four columns to either side.
        const int dx = _rng.Range(-4, 6);
        const int dz = _rng.Range(-4, 6);
        flowerAt(heartTree.front().X + dx, heartTree.front().Z + dz);
    }
    // Flowers by the heart count towards `wanted`, and the cap on tries ends the loop where too
    // little grass is free.
    for (int tries = 0; tries < CraftScale::ByArea(800) && count < wanted; ++tries)
    {
        const int x = _rng.Range(2, s.SizeX - 2);
        const int z = _rng.Range(2, s.SizeZ - 2);
        flowerAt(x, z);
    }
}

}

void PlacePaleGarden(Site& site)
{
    if (site.Spec.Biome == Biome::PaleGarden)
        Garden(site).Run();
}

}
