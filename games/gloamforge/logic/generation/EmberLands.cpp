/*
 * Adds what the soul valley and the basalt deltas have of their own, and hangs stalactites and
 * glowing stone from the roof. Both lands read a snapshot of animal spots, crystals and spawners
 * taken when their builder is made, so these must be in the world before. Steps build on one
 * another: flames need the sand laid before them, fossils avoid the flames, and pools need bare
 * stone that no basalt column covers. Several features are tried at random first and then, if too
 * few, swept for across the map.
 */
#include <optional>

#include "games/gloamforge/logic/generation/DeepLayer.h"
#include "games/gloamforge/logic/generation/Ember.h"
#include "games/gloamforge/logic/generation/Near.h"
#include "games/gloamforge/logic/generation/Noise.h"
#include "games/gloamforge/logic/rules/CraftScale.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr uint64_t EmberGlowStream = 0xEFBE4786384F25E3;
constexpr float SoulSandBelow = 0.62f;
constexpr int SoulFlamesLeast = 600, SoulFlamesMost = 1500;
constexpr int FossilLegs = 3;    ///< cells that a rib may reach down to lower ground
constexpr int DeltaPoolsLeast = 225, DeltaPoolsMost = 450;
constexpr int GlowClustersLeast = 750, GlowClustersMost = 1800;
constexpr int GlowCellsLeast = 2, GlowCellsMost = 6;
constexpr int CageGap = 7;

/// What the features of a land keep away from.
struct EmberAround
{
    // Crystals and animal spots are filed from the world's lists, while a dungeon is filed by its
    // spawner's cell. What is added to the world later is not seen here.
    EmberAround(const Site& site)
        : Boars(site.Spec.SizeX, site.Spec.SizeZ, EmberBucket, site.World.AnimalSpots),
          Cages(site.Spec.SizeX, site.Spec.SizeZ, EmberBucket),
          Crystals(site.Spec.SizeX, site.Spec.SizeZ, EmberBucket, site.World.Crystals)
    {
        for (const Dungeon& dungeon : site.World.Dungeons)
            Cages.Add(dungeon.Spawner);
    }

    bool NearCage(const Cell& c) const
    {
        // The look-up goes by column, so the callback also measures height: a spawner straight
        // below counts as near up to 6 cells down, and no longer at 7.
        return Cages.Any(c.X, c.Z, CageGap, [&](const Cell& cage) { return SquaredDistance(cage, c) < CageGap * CageGap; });
    }

    Near Boars, Cages, Crystals;
};

// Holds references to the site, the kept cells and the random numbers, which must outlive it. The
// three steps are meant to run in the order sand, flames, fossils.
class SoulValley
{
public:
    SoulValley(EmberSite& site, const CellSet& keep, SimRandom& rng)
        : _site(site), _grid(site.Grid), _keep(keep), _rng(rng), _around(site),
          _flames(site.Spec.SizeX, site.Spec.SizeZ, EmberBucket)
    {
    }

    void LaySand();
    void LightFlames();
    void EmberFossils();

private:
    void EmberFlame(int x, int z);
    /// The bones of one animal that lay down here, or none when they don't fit.
    std::optional<std::vector<Cell>> Skeleton(int x, int z, int radius, int ribs, bool alongX) const;
    bool EmberBonesFit(const Cell& c) const;

    EmberSite& _site;
    VoxelGrid& _grid;
    const CellSet& _keep;
    SimRandom& _rng;
    EmberAround _around;
    Near _flames;
    int _flameCount = 0;
};

void SoulValley::LaySand()
{
    const uint64_t sand = _rng.NextULong(), deep = _rng.NextULong();
    for (int z = 0; z < _grid.SizeZ(); ++z)
        for (int x = 0; x < _grid.SizeX(); ++x)
        {
            if (!_site.IsLand(x, z) || _site.OverClearing(x, z) || Noise(x, z, 6.0f, sand) > SoulSandBelow ||
                _around.Boars.AnyBeside(x, z, 0))
                continue;
            const int h = _site.HeightAt(x, z), depth = Hash(x, z, deep) < 0.5f ? 2 : 3;
            // Works down from the top block and stops at the first cell that is kept or not soil,
            // so sand doesn't continue beneath a cave or an ore. With a height of 17 and a depth
            // of 3, it covers 16, 15 and 14.
            for (int y = h - 1; y >= std::max(1, h - depth); --y)
            {
                if (!IsSoil(_grid.Get(x, y, z)) || _keep.Has(_grid.Index(x, y, z)))
                    break;
                _grid.SetQuiet(x, y, z, Block::SoulSand);
            }
        }
}

// Lights one flame or does nothing; callers see the outcome through _flameCount. It needs soul
// sand below, two cells of air, and at least 10 cells to the beacon.
void SoulValley::EmberFlame(int x, int z)
{
    if (x < 2 || z < 2 || x >= _grid.SizeX() - 2 || z >= _grid.SizeZ() - 2 || !_site.IsLand(x, z) ||
        _site.SquaredFromCenter(x, z) < 100)
        return;
    const Cell at{x, _site.HeightAt(x, z), z};
    if (_grid.Get(at.Offset(0, -1, 0)) != Block::SoulSand || _grid.Get(at) != Block::Air ||
        _grid.Get(at.Offset(0, 1, 0)) != Block::Air || _keep.Has(_grid.Index(at)) || _around.Boars.AnyBeside(x, z, 2) ||
        _around.NearCage(at) || _flames.AnyBeside(x, z, 2))
        return;
    _grid.SetQuiet(at, Block::SoulFlame);
    _flames.Add(at);
    ++_flameCount;
}

void SoulValley::LightFlames()
{
    const int wanted = _rng.Range(SoulFlamesLeast, SoulFlamesMost + 1);
    for (int tries = 0; tries < CraftScale::ByArea(800) && _flameCount < wanted; ++tries)
    {
        const int x = _rng.Range(2, _grid.SizeX() - 2);
        const int z = _rng.Range(2, _grid.SizeZ() - 2);
        EmberFlame(x, z);
    }
    // Fills up to the least number, not to the number drawn, and can still fall short where too
    // few places fit.
    for (int z = 0; z < _grid.SizeZ(); ++z)
        for (int x = 0; x < _grid.SizeX() && _flameCount < SoulFlamesLeast; ++x)
            EmberFlame(x, z);
}

bool SoulValley::EmberBonesFit(const Cell& c) const
{
    // The height limit leaves a free cell between bones and whatever hangs from the roof. Over
    // ground at 17 hanging things may come down to 25, and bones reach 23 at most.
    if (c.X < 2 || c.Z < 2 || c.X >= _grid.SizeX() - 2 || c.Z >= _grid.SizeZ() - 2 || !_grid.In(c) || !_site.IsLand(c.X, c.Z) ||
        (std::abs(c.X - _site.CenterX) <= 6 && std::abs(c.Z - _site.CenterZ) <= 6) || _keep.Has(_grid.Index(c)) ||
        _around.Boars.AnyBeside(c.X, c.Z, 1) || c.Y >= _site.EmberClearOf(c.X, c.Z) - 1)
        return false;
    const Block b = _grid.Get(c);
    // Soil and sand are accepted because a bone may lie buried there. Air right above a flame is
    // not.
    return IsSoil(b) || b == Block::SoulSand || (b == Block::Air && _grid.Get(c.Offset(0, -1, 0)) != Block::SoulFlame);
}

// Plans a row of rib arches with a spine along the top, without touching the grid. One cell that
// doesn't fit rejects the whole skeleton, so no partial one gets built.
std::optional<std::vector<Cell>> SoulValley::Skeleton(int x, int z, int radius, int ribs, bool alongX) const
{
    const int ground = _site.HeightAt(x, z);
    if (_site.SquaredFromCenter(x, z) < 196 || ground < 10)
        return std::nullopt;
    const auto at = [&](int along, int up, int across) {
        return Cell{x + (alongX ? along : across), ground + up, z + (alongX ? across : along)};
    };
    // The ring's height at a distance from its middle.
    const auto ring = [&](float out) {
        return RoundToInt(std::sqrt(std::max(0.0f, static_cast<float>(radius * radius) - out * out)));
    };
    std::vector<Cell> bones;
    for (int rib = 0; rib < ribs; ++rib)
        for (int across = -radius; across <= radius; ++across)
        {
            // Ribs stand two cells apart around the middle: four of them at -3, -1, 1 and 3, three
            // at -2, 0 and 2.
            const int along = 2 * rib - ribs + 1, out = std::abs(across);
            // Taking the ring at both edges of a cell makes neighbouring runs meet without gaps.
            // For a radius of 3, the middle and the cells beside it get height 3, those 2 out get
            // 2 to 3, and the legs, 3 out, go from 2 down to the ground.
            const int top = ring(out == 0 ? 0.0f : static_cast<float>(out) - 0.5f);
            int low = ring(static_cast<float>(out) + 0.5f);
            if (out == radius)
            {
                const Cell foot = at(along, 0, across);
                // A leg reaches down to lower ground, by 3 cells at most. On higher ground it
                // still starts at 0, with its lower end buried.
                low = std::min(0, _site.HeightAt(foot.X, foot.Z) - ground);
                if (low < -FossilLegs)
                    return std::nullopt;
            }
            for (int up = low; up <= top; ++up)
                bones.push_back(at(along, up, across));
        }
    // The spine extends one cell beyond the first and last rib. Cells it shares with the ribs are
    // listed twice, which does no harm, as the second finds no air and is skipped.
    for (int along = -ribs; along <= ribs; ++along)
        bones.push_back(at(along, radius, 0));
    if (!std::all_of(bones.begin(), bones.end(), [this](const Cell& c) { return EmberBonesFit(c); }))
        return std::nullopt;
    return bones;
}

void SoulValley::EmberFossils()
{
    int wanted = CraftScale::ByArea(_rng.Range(1, 4));
    for (int tries = 0; tries < CraftScale::ByArea(80) && wanted > 0; ++tries)
    {
        const int radius = _rng.Range(3, 6);
        const int ribs = _rng.Range(2, 5);
        const bool alongX = _rng.Chance(0.5f);
        const int x = _rng.Range(radius + 3, _grid.SizeX() - 3 - radius);
        const int z = _rng.Range(radius + 3, _grid.SizeZ() - 3 - radius);
        const std::optional<std::vector<Cell>> bones = Skeleton(x, z, radius, ribs, alongX);
        if (!bones)
            continue;
        // Bones that fall into soil or sand are left out, so a fossil looks half sunk into the
        // ground.
        for (const Cell& c : *bones)
            if (_grid.Get(c) == Block::Air)
                _grid.SetQuiet(c, Block::Calcite);
        --wanted;
    }
}

// Raises basalt columns before it fills pools. Like the valley's builder, it holds references and
// must not outlive what it was given.
class BasaltDeltas
{
public:
    BasaltDeltas(EmberSite& site, const CellSet& keep, SimRandom& rng)
        : _site(site), _grid(site.Grid), _keep(keep), _rng(rng), _around(site)
    {
    }

    void RaiseColumns();
    void FillPools();

private:
    bool EmberBasaltFits(int x, int z) const;
    bool EmberPoolFits(const Cell& c) const;
    bool LayEmberPool(int x, int z, int size);

    EmberSite& _site;
    VoxelGrid& _grid;
    const CellSet& _keep;
    SimRandom& _rng;
    EmberAround _around;
};

bool BasaltDeltas::EmberBasaltFits(int x, int z) const
{
    if (x < 2 || z < 2 || x >= _grid.SizeX() - 2 || z >= _grid.SizeZ() - 2 || !_site.IsLand(x, z) ||
        _site.SquaredFromCenter(x, z) <= 80)
        return false;
    const Cell at{x, _site.HeightAt(x, z), z};
    return _grid.Get(at.Offset(0, -1, 0)) == Block::Stone && _grid.Get(at) == Block::Air && !_keep.Has(_grid.Index(at)) &&
           !_around.Boars.AnyBeside(x, z, 2);
}

void BasaltDeltas::RaiseColumns()
{
    int wanted = _rng.Range(CraftScale::ByArea(14), CraftScale::ByArea(24) + 1);
    for (int tries = 0; tries < CraftScale::ByArea(400) && wanted > 0; ++tries)
    {
        // Drawn up to two cells short of the far margin, so that the neighbour at x + 1 of a wide
        // clump still lies within the bounds that EmberBasaltFits accepts.
        const int x = _rng.Range(2, _grid.SizeX() - 3);
        const int z = _rng.Range(2, _grid.SizeZ() - 3);
        const bool tall = _rng.Chance(0.35f);
        const bool wide = _rng.Chance(tall ? 0.6f : 0.3f);
        const int up = _rng.Range(2, 9);
        if (!EmberBasaltFits(x, z))
            continue;
        // The first side is the column itself, already checked. The other three join in wide
        // clumps, each if its own place fits, so a clump has one to four columns.
        for (const Side& side : {Side{0, 0}, Side{1, 0}, Side{0, 1}, Side{1, 1}})
        {
            const int cx = x + side.X, cz = z + side.Z;
            if ((side.X != 0 || side.Z != 0) && (!wide || !EmberBasaltFits(cx, cz)))
                continue;
            // Each column starts from its own ground. A tall one goes up to the roof above it, a
            // short one is 2 to 8 cells high, and both stop early at anything that isn't air.
            const int h = _site.HeightAt(cx, cz), end = tall ? _site.RoofAt(cx, cz) : h + up;
            for (int y = h; y < end && _grid.Get(cx, y, cz) == Block::Air; ++y)
                _grid.SetQuiet(cx, y, cz, Block::Deepslate);
        }
        --wanted;
    }
}

// Accepts a top block of bare stone that is solid below and on all four sides, so that the lava
// lies enclosed. Ores, crystals, spawners and animal spots must not be close.
bool BasaltDeltas::EmberPoolFits(const Cell& c) const
{
    if (c.X < 3 || c.Z < 3 || c.X >= _grid.SizeX() - 3 || c.Z >= _grid.SizeZ() - 3 || c.Y < SeaLevel ||
        _site.HeightAt(c.X, c.Z) != c.Y + 1 || _grid.Get(c) != Block::Stone || _grid.Get(c.Offset(0, 1, 0)) != Block::Air ||
        !_grid.IsSolid(c.Offset(0, -1, 0)) || _keep.Has(_grid.Index(c)) || _site.SquaredFromCenter(c.X, c.Z) < 100 ||
        BesideOre(_grid, c) || _around.Boars.AnyBeside(c.X, c.Z, 2))
        return false;
    return std::all_of(Sides.begin(), Sides.end(),
                       [&](const Side& side) { return _grid.IsSolid(c.Offset(side.X, 0, side.Z)); }) &&
           !_around.Crystals.AnyBeside(c, 2) && !_around.NearCage(c);
}

bool BasaltDeltas::LayEmberPool(int x, int z, int size)
{
    const Cell seed{x, _site.HeightAt(x, z) - 1, z};
    // The distance to recorded lava applies to the seed alone. Cells that join later are checked
    // with EmberPoolFits.
    if (!EmberPoolFits(seed) || NearLava(_site.World, seed, 3))
        return false;
    std::vector<Cell> pool{seed};
    for (size_t next = 0; next < pool.size(); ++next)
        for (const Side& side : Sides)
        {
            const Cell c = pool[next].Offset(side.X, 0, side.Z);
            // Growth keeps the seed's height and stops at the size, which is thus an upper limit.
            // Since EmberPoolFits requires the top block, a pool lies level and doesn't spread
            // over a step.
            if (static_cast<int>(pool.size()) < size && std::find(pool.begin(), pool.end(), c) == pool.end() && EmberPoolFits(c))
                pool.push_back(c);
        }
    // Lava goes in after the whole shape is known. Placed during growth, it would change the sides
    // that the next cells are tested against.
    for (const Cell& c : pool)
    {
        _grid.SetQuiet(c, Block::Lava);
        _site.World.Lava.push_back(c);
    }
    return true;
}

void BasaltDeltas::FillPools()
{
    const int wanted = _rng.Range(DeltaPoolsLeast, DeltaPoolsMost + 1);
    int pools = 0;
    for (int tries = 0; tries < CraftScale::ByArea(400) && pools < wanted; ++tries)
    {
        const int x = _rng.Range(3, _grid.SizeX() - 3);
        const int z = _rng.Range(3, _grid.SizeZ() - 3);
        pools += LayEmberPool(x, z, _rng.Range(2, 7));
    }
    // Runs if the random tries left fewer pools than the least number, with pools of up to 3
    // cells.
    for (int z = 0; z < _grid.SizeZ(); ++z)
        for (int x = 0; x < _grid.SizeX() && pools < DeltaPoolsLeast; ++x)
            pools += LayEmberPool(x, z, 3);
}

/// A spike of rock with bits at its root.
void HangStalactite(EmberSite& site, SimRandom& rng)
{
    VoxelGrid& grid = site.Grid;
    const int x = rng.Range(1, site.Spec.SizeX - 1);
    const int z = rng.Range(1, site.Spec.SizeZ - 1);
    const int length = rng.Range(2, 7), roof = site.RoofAt(x, z);
    // Hangs down from just below the roof: with the roof at 55 and a length of 4, it fills 54 to
    // 51. It ends sooner where it meets something or the clearance over the ground.
    for (int y = roof - 1; y >= std::max(site.EmberClearOf(x, z), roof - length) && grid.Get(x, y, z) == Block::Air; --y)
        grid.SetQuiet(x, y, z, Block::Stone);
    for (const Side& side : Sides)
    {
        // Drawn before the other tests, so the number of draws is the same whether or not the
        // place fits. The bit hangs from its own column's roof, which may be higher or lower.
        const bool more = rng.Chance(0.5f);
        const Cell root{x + side.X, site.RoofAt(x + side.X, z + side.Z) - 1, z + side.Z};
        if (more && root.Y >= site.EmberClearOf(root.X, root.Z) && grid.Get(root) == Block::Air)
            grid.SetQuiet(root, Block::Stone);
    }
}

/// Whether it hung at least two cells of glowing stone.
bool HangGlow(EmberSite& site, SimRandom& rng)
{
    constexpr std::array<Cell, 5> Steps{{{1, 0, 0}, {-1, 0, 0}, {0, 0, 1}, {0, 0, -1}, {0, -1, 0}}};
    VoxelGrid& grid = site.Grid;
    const int x = rng.Range(1, site.Spec.SizeX - 1);
    const int z = rng.Range(1, site.Spec.SizeZ - 1);
    const int wanted = rng.Range(GlowCellsLeast, GlowCellsMost + 1);
    // Clusters must not touch one another. The growing cluster isn't in the grid yet, or its own
    // cells would forbid the next ones.
    const auto fits = [&](const Cell& c) {
        return c.Y >= site.EmberClearOf(c.X, c.Z) && grid.Get(c) == Block::Air &&
               !AnyNeighbour(grid, c, [](Block b) { return b == Block::GlowCluster; });
    };
    int y = site.RoofAt(x, z);
    // Starts in the roof's lowest stone and moves down through a stalactite, if there is one, so
    // the cluster hangs from its tip.
    while (grid.Get(x, y, z) == Block::Stone)
        --y;
    std::vector<Cell> cluster{{x, y, z}};
    if (!fits(cluster.front()) || !grid.IsSolid(x, y + 1, z))
        return false;
    // Each try steps sideways or down from a random cell of the cluster. Refused steps use up
    // tries too, so a cluster in a tight place stays smaller than wanted.
    for (int tries = 0; tries < 40 && static_cast<int>(cluster.size()) < wanted; ++tries)
    {
        const Cell from = cluster[rng.Range(0, static_cast<int>(cluster.size()))];
        const Cell c = from + Steps[rng.Range(0, 5)];
        if (c.X > 0 && c.Z > 0 && c.X < grid.SizeX() - 1 && c.Z < grid.SizeZ() - 1 && fits(c) &&
            std::find(cluster.begin(), cluster.end(), c) == cluster.end())
            cluster.push_back(c);
    }
    // A lone cell is dropped before anything is written, so a failed attempt leaves the grid as it
    // was.
    if (cluster.size() < 2)
        return false;
    for (const Cell& c : cluster)
        grid.SetQuiet(c, Block::GlowCluster);
    return true;
}

}

void EmberSoulValley(EmberSite& site, const CellSet& keep, SimRandom& rng)
{
    SoulValley valley(site, keep, rng);
    valley.LaySand();
    valley.LightFlames();
    valley.EmberFossils();
}

void EmberDeltas(EmberSite& site, const CellSet& keep, SimRandom& rng)
{
    BasaltDeltas deltas(site, keep, rng);
    deltas.RaiseColumns();
    deltas.FillPools();
}

void EmberRoofDetail(EmberSite& site)
{
    SimRandom rng = site.Stream(EmberGlowStream);
    const int stalactites = rng.Range(CraftScale::ByArea(8), CraftScale::ByArea(16) + 1);
    // Stalactites go first because HangGlow looks for the lowest stone and can then use them.
    for (int i = 0; i < stalactites; ++i)
        HangStalactite(site, rng);

    // The wastes have the clearest sky of stone.
    constexpr int Many = CraftScale::ByArea(18);
    const bool wastes = site.Spec.Biome == Biome::EmberWastes;
    // Many divides the two ranges: the wastes get at least that many clusters and other lands at
    // most that many. The limit on tries below may leave fewer.
    const int wanted = wastes ? rng.Range(Many, GlowClustersMost + 1) : rng.Range(GlowClustersLeast, Many + 1);
    int clusters = 0;
    for (int tries = 0; tries < CraftScale::ByArea(600) && clusters < wanted; ++tries)
        clusters += HangGlow(site, rng);
}

}
