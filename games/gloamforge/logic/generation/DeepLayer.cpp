/*
 * Turns low stone into deepslate and dresses the caves with geodes, lava, icicles and lichen.
 * PlaceDeep runs the steps in a fixed order on one grid and keeps them off the dungeons through a
 * CellSet that DeepKeepOut fills. Each step of CaveDecor collects the air cells that fit, then
 * draws from them with a random stream of its own until its target is met or its tries run out.
 * Lava comes before lichen because lichen refuses cells beside it. The dungeons must be listed in
 * the world before any of this.
 */
#include "games/gloamforge/logic/generation/DeepLayer.h"

#include "games/gloamforge/logic/generation/Geodes.h"
#include "games/gloamforge/logic/generation/Near.h"
#include "games/gloamforge/logic/rules/CraftScale.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr uint64_t LavaStream = 0x59F111F1B605D019, IcicleStream = 0x923F82A4AF194F9B, LichenStream = 0xAB1C5ED5DA6D8118;
constexpr int LavaFrom = 8, IciclesFrom = 5;    ///< stages
constexpr int DeepDungeonGap = 2;
constexpr int DeepBucket = 8;

constexpr int LavaTop = 4;    ///< the highest y of a pool
constexpr int LavaCrystalGap = 2, LavaCageGap = 7, PoolGap = 3;
constexpr int PoolMost = 6, PoolTries = 6000;
constexpr int IcicleAirLeast = 2, IcicleAirMost = 3, IcicleTries = 45000;    ///< cells of air below the icicle
constexpr int LichenLeast = 750, LichenMost = 2250, LichenTries = 22500, PatchMost = 5;

/// Lava, icicles and lichen: what decorates the caves, around everything that was there before.
class CaveDecor
{
public:
    CaveDecor(Site& site, const CellSet& keep);

    void PlaceLava();
    void PlaceIcicles();
    void PlaceLichen();

private:
    bool IsFree(const Cell& c) const { return _grid.Get(c) == Block::Air && !_keep.Has(_grid.Index(c)); }
    // Strictly below the column's highest ground, so a cell on the open surface is not under
    // ground.
    bool UnderGround(const Cell& c) const { return _grid.In(c) && c.Y < _tops[_site.Column(c.X, c.Z)]; }

    bool LavaFits(const Cell& c) const;
    int LayPool(const Cell& seed, int size);
    bool IcicleFits(const Cell& c) const;
    bool LichenFits(const Cell& c) const;
    int LayPatch(const Cell& seed, int size);

    /// Every cell in a box that fits, bottom first. The box keeps `rim` cells from the sides.
    template <typename Fits>
    std::vector<Cell> Candidates(int lowest, int highest, int rim, Fits&& fits) const;

    Site& _site;
    VoxelGrid& _grid;
    // Held by reference, so the set must outlive this object.
    const CellSet& _keep;
    std::vector<int> _tops;    ///< per column: its highest ground
    Near _crystals, _cages;
};

CaveDecor::CaveDecor(Site& site, const CellSet& keep)
    : _site(site), _grid(site.Grid), _keep(keep), _tops(site.Height.size(), -1),
      _crystals(site.Spec.SizeX, site.Spec.SizeZ, DeepBucket, site.World.Crystals),
      _cages(site.Spec.SizeX, site.Spec.SizeZ, DeepBucket)
{
    // Taken once, after the geodes are in. The decor fills only air, so the highest ground of a
    // column stays where it is.
    const std::span<const uint8_t> cells = _grid.RawCells();
    const int columns = static_cast<int>(_tops.size());
    for (int y = 0, cell = 0; y < _grid.SizeY(); ++y)
        for (int column = 0; column < columns; ++column, ++cell)
            if (IsGround(static_cast<Block>(cells[cell])))
                _tops[column] = y;
    for (const Dungeon& dungeon : site.World.Dungeons)
        _cages.Add(dungeon.Spawner);
}

// The list is a snapshot: cells laid later may fill some of its entries, so whoever draws from it
// has to check again where that matters. It is empty if `lowest` is above `highest`.
template <typename Fits>
std::vector<Cell> CaveDecor::Candidates(int lowest, int highest, int rim, Fits&& fits) const
{
    std::vector<Cell> candidates;
    for (int y = lowest; y <= highest; ++y)
        for (int z = rim; z < _grid.SizeZ() - rim; ++z)
            for (int x = rim; x < _grid.SizeX() - rim; ++x)
                if (_grid.Get(x, y, z) == Block::Air && fits(Cell{x, y, z}))
                    candidates.push_back({x, y, z});
    return candidates;
}

// The range of y is checked first, so that there is a cell below to look at. A pool needs rock or
// bedrock under it, air over it, and distance to ore, crystals and cages.
bool CaveDecor::LavaFits(const Cell& c) const
{
    if (c.Y < 1 || c.Y > LavaTop || !_grid.In(c) || !IsFree(c) || _grid.Get(c.Offset(0, 1, 0)) != Block::Air)
        return false;
    const Block below = _grid.Get(c.Offset(0, -1, 0));
    if (!IsRock(below) && below != Block::Bedrock)
        return false;
    if (_site.OverClearing(c.X, c.Z) || !UnderGround(c) || BesideOre(_grid, c))
        return false;
    // Beside a drop it would hang in the air.
    for (const Side& side : Sides)
        if (!_grid.IsSolid(c.Offset(side.X, 0, side.Z)) && !_grid.IsSolid(c.Offset(side.X, -1, side.Z)))
            return false;
    // The cage distance is a true one and not a box: 3, 4 and 4 cells off gives 41 < 49 and is too
    // near, while 7 cells along one axis gives 49 and passes.
    return !_crystals.AnyBeside(c, LavaCrystalGap) && !_cages.Any(c.X, c.Z, LavaCageGap, [&](const Cell& cage) {
        return SquaredDistance(cage, c) < LavaCageGap * LavaCageGap;
    });
}

// Grows breadth-first on one level and may end up smaller than `size`. The cells are written only
// after all are found, so a gathered cell still reads as air; the search through `pool` is what
// keeps it from being taken twice.
int CaveDecor::LayPool(const Cell& seed, int size)
{
    const StageSpec& s = _site.Spec;
    std::vector<Cell> pool{seed};
    for (size_t next = 0; next < pool.size() && static_cast<int>(pool.size()) < size; ++next)
        for (const Side& side : Sides)
        {
            const Cell c = pool[next].Offset(side.X, 0, side.Z);
            if (c.X > 2 && c.X < s.SizeX - 3 && c.Z > 2 && c.Z < s.SizeZ - 3 && static_cast<int>(pool.size()) < size &&
                std::find(pool.begin(), pool.end(), c) == pool.end() && LavaFits(c))
                pool.push_back(c);
        }
    for (const Cell& c : pool)
    {
        _grid.SetQuiet(c, Block::Lava);
        _site.World.Lava.push_back(c);
    }
    return static_cast<int>(pool.size());
}

void CaveDecor::PlaceLava()
{
    const int target = LavaCellsOf(_site.Spec.Stage);
    if (target < 1)
        return;
    SimRandom rng = _site.Stream(LavaStream);
    // The upper limit leaves one cell of the grid above for the air test, and the rim of 3 matches
    // the limits in LayPool.
    const std::vector<Cell> candidates =
        Candidates(1, std::min(LavaTop, _grid.SizeY() - 2), 3, [this](const Cell& c) { return LavaFits(c); });
    int placed = 0;
    for (int tries = 0; tries < PoolTries && placed < target && !candidates.empty(); ++tries)
    {
        const Cell seed = candidates[rng.Range(0, static_cast<int>(candidates.size()))];
        // Draws 2 to 6 cells, cut to what is still wanted so that the target is never passed.
        if (_grid.Get(seed) == Block::Air && !NearLava(_site.World, seed, PoolGap))
            placed += LayPool(seed, std::min(target - placed, rng.Range(2, PoolMost + 1)));
    }
    // If the random pools fell short, a second pass goes through all candidates from the bottom up
    // and drops the gap between pools. LavaFits is asked again, since earlier pools have filled
    // some of these cells.
    for (const Cell& seed : candidates)
        if (placed < target && LavaFits(seed))
            placed += LayPool(seed, std::min(target - placed, PoolMost));
}

bool CaveDecor::IcicleFits(const Cell& c) const
{
    if (!IsFree(c) || !IsRock(_grid.Get(c.Offset(0, 1, 0))))
        return false;
    int air = 0;
    // Counts one cell further than allowed and then stops. Rock at y 10, air at 9, 8 and 7 and a
    // floor at 6 gives 2 for the cell at 9 and fits; with four cells of air below, the count is 4
    // and too deep.
    while (air <= IcicleAirMost && _grid.Get(c.Offset(0, -1 - air, 0)) == Block::Air)
        ++air;
    if (air < IcicleAirLeast || air > IcicleAirMost || !_grid.IsSolid(c.Offset(0, -1 - air, 0)))
        return false;
    const std::array<Cell, 4>& spawns = _site.World.Spawns;
    // No icicle hangs in the column of a spawn, at whatever height.
    return !_site.OverClearing(c.X, c.Z) && !BesideOre(_grid, c) &&
           std::none_of(spawns.begin(), spawns.end(), [&](const Cell& spawn) { return spawn.X == c.X && spawn.Z == c.Z; });
}

void CaveDecor::PlaceIcicles()
{
    const size_t target = IciclesOf(_site.Spec.Stage);
    if (target < 1)
        return;
    SimRandom rng = _site.Stream(IcicleStream);
    // From y 3 up, which leaves room for two cells of air and a floor at y 0.
    std::vector<Cell> candidates = Candidates(3, _grid.SizeY() - 2, 2, [this](const Cell& c) { return IcicleFits(c); });
    std::vector<Cell>& icicles = _site.World.Icicles;
    Near placed(_grid.SizeX(), _grid.SizeZ(), DeepBucket, icicles);
    for (int tries = 0; tries < IcicleTries && icicles.size() < target && !candidates.empty(); ++tries)
    {
        Cell& drawn = candidates[rng.Range(0, static_cast<int>(candidates.size()))];
        // Takes the drawn cell out by moving the last one into its place, so no entry is drawn
        // twice and nothing has to shift.
        const Cell c = std::exchange(drawn, candidates.back());
        candidates.pop_back();
        if (placed.AnyBeside(c, 1))
            continue;
        _grid.SetQuiet(c, Block::Icicle);
        icicles.push_back(c);
        placed.Add(c);
    }
}

bool CaveDecor::LichenFits(const Cell& c) const
{
    if (!IsFree(c) || _site.OverClearing(c.X, c.Z) || !UnderGround(c))
        return false;
    // Needs rock to cling to on at least one side, and no ore or lava on any.
    return !AnyNeighbour(_grid, c, [](Block b) { return b == Block::Lava || IsOre(b); }) && AnyNeighbour(_grid, c, IsRock);
}

// Like LayPool, but spreads to all six sides, so a patch can climb a wall or cross a ceiling.
int CaveDecor::LayPatch(const Cell& seed, int size)
{
    const StageSpec& s = _site.Spec;
    std::vector<Cell> patch{seed};
    for (size_t next = 0; next < patch.size() && static_cast<int>(patch.size()) < size; ++next)
        for (const Cell& side : Sides6)
        {
            const Cell c = patch[next] + side;
            if (c.X > 0 && c.X < s.SizeX - 1 && c.Y > 0 && c.Y < s.SizeY - 1 && c.Z > 0 && c.Z < s.SizeZ - 1 &&
                static_cast<int>(patch.size()) < size && std::find(patch.begin(), patch.end(), c) == patch.end() && LichenFits(c))
                patch.push_back(c);
        }
    for (const Cell& c : patch)
        _grid.SetQuiet(c, Block::GlowLichen);
    return static_cast<int>(patch.size());
}

void CaveDecor::PlaceLichen()
{
    SimRandom rng = _site.Stream(LichenStream);
    // Drawn for each stage and not derived from its number. There is no second pass, so a stage
    // with few fitting cells gets less.
    const int target = rng.Range(LichenLeast, LichenMost + 1);
    const std::vector<Cell> candidates = Candidates(1, _grid.SizeY() - 2, 1, [this](const Cell& c) { return LichenFits(c); });
    int placed = 0;
    for (int tries = 0; tries < LichenTries && placed < target && !candidates.empty(); ++tries)
    {
        const Cell seed = candidates[rng.Range(0, static_cast<int>(candidates.size()))];
        if (_grid.Get(seed) == Block::Air)
            placed += LayPatch(seed, std::min(target - placed, rng.Range(2, PatchMost + 1)));
    }
}

}

// Dungeons have to be dug before this: RoomFits accepts stone but no deepslate, and DeepKeepOut
// reads their finished list.
void PlaceDeep(Site& site, AirPieces& air)
{
    VoxelGrid& grid = site.Grid;
    for (int y = 0; y < DeepslateBelow; ++y)
        for (int z = 0; z < grid.SizeZ(); ++z)
            for (int x = 0; x < grid.SizeX(); ++x)
                if (grid.Get(x, y, z) == Block::Stone)
                    grid.SetQuiet(x, y, z, Block::Deepslate);

    CellSet keep = DeepKeepOut(site);
    if (HasGeodes(site.Spec.Kind))
        PlaceGeodes(site, air, keep);
    CaveDecor decor(site, keep);
    decor.PlaceLava();
    decor.PlaceIcicles();
    decor.PlaceLichen();
}

CellSet DeepKeepOut(const Site& site)
{
    CellSet keep(site.Grid.CellCount());
    for (const Dungeon& dungeon : site.World.Dungeons)
    {
        KeepBox(site.Grid, keep, dungeon.Min, dungeon.Max, DeepDungeonGap);
        for (const std::vector<Cell>* way : {&dungeon.Tunnel, &dungeon.Passage})
            for (const Cell& c : *way)
                KeepBox(site.Grid, keep, c, c, DeepDungeonGap);
    }
    return keep;
}

// Clipped to the grid, because CellSet doesn't check an index. With a gap of 0 it adds the bare
// box.
void KeepBox(const VoxelGrid& grid, CellSet& keep, const Cell& lo, const Cell& hi, int gap)
{
    for (int y = std::max(0, lo.Y - gap); y <= std::min(grid.SizeY() - 1, hi.Y + gap); ++y)
        for (int z = std::max(0, lo.Z - gap); z <= std::min(grid.SizeZ() - 1, hi.Z + gap); ++z)
            for (int x = std::max(0, lo.X - gap); x <= std::min(grid.SizeX() - 1, hi.X + gap); ++x)
                keep.Add(grid.Index(x, y, z));
}

// Stage 8 gives 0 / 92 + 4 = 4 before scaling. From there it grows by about one every nine stages,
// until MaxStage caps it.
int LavaCellsOf(int stage)
{
    return stage < LavaFrom ? 0 : CraftScale::ByArea((std::min(stage, StageSpec::MaxStage) * 10 - 80) / 92 + 4);
}

// Stage 5 gives 0 / 95 + 6 = 6 before scaling, with about one more every seven stages up to the
// cap.
int IciclesOf(int stage)
{
    return stage < IciclesFrom ? 0 : CraftScale::ByArea((std::min(stage, StageSpec::MaxStage) * 14 - 70) / 95 + 6);
}

// Goes through every lava cell and compares by box: with a gap of 3, a cell 3 off on all axes is
// near, and one 4 off on a single axis is not.
bool NearLava(const StageWorld& world, const Cell& at, int gap)
{
    return std::any_of(world.Lava.begin(), world.Lava.end(), [&](const Cell& c) {
        return std::abs(c.X - at.X) <= gap && std::abs(c.Y - at.Y) <= gap && std::abs(c.Z - at.Z) <= gap;
    });
}

}
