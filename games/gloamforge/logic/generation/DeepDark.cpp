/*
 * Covers the floors of low caves with moss and scatters screamers and ears over it, on stages of
 * the DeepDark kind alone. DarkLand needs the caves, dungeons and crystals to be there already: it
 * reads them once, lays the moss, groups the mossy spots into regions and keeps those fit to build
 * on as stands. Screamers go down first, since each ear is placed by its distance to them. Both
 * are picked by score, and every stand's distances are updated after each placement. DarkWays
 * tries a block in the grid before it is chosen, to see that it cuts off no way.
 */
#include "games/gloamforge/logic/generation/DeepDark.h"

#include <bitset>
#include <limits>
#include <optional>

#include "games/gloamforge/logic/generation/CellSet.h"
#include "games/gloamforge/logic/generation/DeepLayer.h"
#include "games/gloamforge/logic/generation/Near.h"
#include "games/gloamforge/logic/generation/Noise.h"
#include "games/gloamforge/logic/rules/CraftScale.h"
#include "games/gloamforge/logic/world/CellMap.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

namespace
{

constexpr uint64_t DarkStream = 0xB5C0FBCFEC4D3B2F, WhisperNoise = 0x7137449123EF65CD;
constexpr int DeepDarkTop = 9;    ///< the highest spot
// The noise must exceed the mark of its layer, so the higher one leaves less moss at y 9 than at y
// 8.
constexpr float WhisperNoiseScale = 4.0f, WhisperAt8 = 0.35f, WhisperAt9 = 0.6f;
constexpr int DarkBeaconGap = 14, DarkSurfaceGap = 6;
constexpr int DarkBucket = 16;
// Ceilings that apply after ByArea and the random extra, however large the area.
constexpr int MaxEars = 450, MaxScreamers = 225;
// The search takes the wide gap first and falls back to the least one when no stand is left.
constexpr int ScreamerGap = 14, ScreamerGapLeast = 8;
constexpr int EarGap = 5, EarFromScreamer = 3;
constexpr int EarToScreamerMin = 4, EarToScreamerMax = 15;
constexpr int ListenerRoomNear = 6, ListenerRoomLeast = 2;

constexpr int Squared(int v) { return v * v; }
// Larger than any squared gap, so a stand passes the gap tests while nothing is placed, and
// std::min takes the first real distance.
constexpr int Nowhere = std::numeric_limits<int>::max();

// One more every 20 stages: 45 stages past DeepDarkFrom give 45 / 20 + 3 = 5, which ByArea then
// scales.
int EarsWanted(int stage)
{
    return CraftScale::ByArea(std::max(0, stage - StageSpec::DeepDarkFrom) / 20 + 3);
}

// One more every 30 stages: 45 stages past DeepDarkFrom give 45 / 30 + 1 = 2 before scaling.
int ScreamersWanted(int stage)
{
    return CraftScale::ByArea(std::max(0, stage - StageSpec::DeepDarkFrom) / 30 + 1);
}

/// Whether a block cuts off any way around its place. Walks stay within a small box: a detour beyond doesn't count.
class DarkWays
{
public:
    DarkWays(VoxelGrid& grid, const Cell& center) : _grid(grid), _center(center) {}

    // Searches from every standing place beside the center, sets the block for a moment and
    // searches again. Each exit must still reach all the exits it reached before; exits that were
    // never joined don't count against the block.
    bool DarkKeepsWays(Block block)
    {
        std::vector<Cell> exits;
        for (const Side& side : Sides)
            for (int dy = -3; dy <= 3; ++dy)
                if (const Cell exit = _center.Offset(side.X, dy, side.Z); _grid.CanStand(exit, 2))
                    exits.push_back(exit);
        // With one exit or none there is no way through to cut.
        if (exits.size() < 2)
            return true;
        std::vector<Reached> before;
        for (const Cell& exit : exits)
            before.push_back(DarkReachable(exit));

        const Block former = _grid.Get(_center);
        _grid.SetQuiet(_center, block);
        bool open = true;
        for (size_t i = 0; i < exits.size() && open; ++i)
        {
            const Reached after = DarkReachable(exits[i]);
            open = std::all_of(exits.begin(), exits.end(),
                               [&](const Cell& exit) { return !before[i][Bit(exit)] || after[Bit(exit)]; });
        }
        // The trial block has to come out on both outcomes, which is why the loop ends through
        // `open` and not with a return.
        _grid.SetQuiet(_center, former);
        return open;
    }

private:
    // The box is 7 cells across and 9 high, 441 bits. The rise must not fall below 3, since exits
    // are gathered up to three cells above and below the center.
    static constexpr int DarkWayReach = 3, DarkWayRise = 4;
    static constexpr int Across = 2 * DarkWayReach + 1, High = 2 * DarkWayRise + 1;
    using Reached = std::bitset<Across * Across * High>;

    bool Holds(const Cell& c) const
    {
        return std::abs(c.X - _center.X) <= DarkWayReach && std::abs(c.Z - _center.Z) <= DarkWayReach &&
               std::abs(c.Y - _center.Y) <= DarkWayRise;
    }
    // Counts x first, then z, then y: the center gets 3 + 7 * (3 + 7 * 4) = 220. There is no range
    // check, so a cell must pass Holds first or be near the center by construction.
    size_t Bit(const Cell& c) const
    {
        return (c.X - _center.X + DarkWayReach) +
               Across * ((c.Z - _center.Z + DarkWayReach) + Across * (c.Y - _center.Y + DarkWayRise));
    }

    /// Where one step to a side leads, or none.
    std::optional<Cell> Step(const Cell& at, const Side& side) const
    {
        const Cell to = at.Offset(side.X, 0, side.Z);
        if (_grid.CanStand(to, 2))
            return to;
        // A step up also needs the cell over the head free, or the jump would end at the ceiling.
        if (_grid.CanStand(to.Offset(0, 1, 0), 2) && !_grid.IsSolid(at.Offset(0, 2, 0)))
            return to.Offset(0, 1, 0);
        if (_grid.IsSolid(to) || _grid.IsSolid(to.Offset(0, 1, 0)))
            return std::nullopt;
        // Falls three cells at most and stops at the first solid one. A drop of two or three can't
        // be climbed back in one step, so a way may lead in one direction only; that is why each
        // exit gets its own search.
        for (int drop = 1; drop <= 3 && !_grid.IsSolid(to.Offset(0, -drop, 0)); ++drop)
            if (_grid.CanStand(to.Offset(0, -drop, 0), 2))
                return to.Offset(0, -drop, 0);
        return std::nullopt;
    }

    // Breadth-first. A cell is marked when it is queued, so it enters the queue once, and the
    // queue is a member to reuse its memory from one search to the next.
    Reached DarkReachable(const Cell& start)
    {
        Reached reached;
        reached.set(Bit(start));
        _queue.assign(1, start);
        for (size_t next = 0; next < _queue.size(); ++next)
            for (const Side& side : Sides)
                if (const std::optional<Cell> to = Step(_queue[next], side); to && Holds(*to) && !reached[Bit(*to)])
                {
                    reached.set(Bit(*to));
                    _queue.push_back(*to);
                }
        return reached;
    }

    VoxelGrid& _grid;
    Cell _center;
    std::vector<Cell> _queue;
};

class DarkLand
{
public:
    explicit DarkLand(Site& site);
    void Run();

private:
    /// A mossy place for a screamer or an ear, with what its worth depends on.
    struct Stand
    {
        Cell At;
        int Region;
        int Crystals = 0;            ///< near it
        int ToScreamer = Nowhere;    ///< squared distance to the nearest
        int ToEar = Nowhere;
    };

    void LayMoss();
    std::vector<int> DarkRegions() const;
    bool DarkMayStand(const Cell& c) const;
    bool ByDungeon(const Cell& c) const;
    bool DarkListenerRoom(const Cell& c) const;
    void DarkCrystalsNear(int reach);

    void DarkScreamers(int wanted);
    Stand* BestForScreamer(int gap);
    void DarkEars(int wanted);
    Stand* BestForEar(const Cell& screamer, int region, bool strict);

    Site& _site;
    VoxelGrid& _grid;
    SimRandom _rng;
    std::vector<int> _highest;    ///< solid cell of each column, −1 for none
    // Rooms are kept with a margin of one cell, ways as their bare cells; ByDungeon adds the
    // margin of the ways itself.
    CellSet _rooms, _ways;
    Near _crystals;
    std::vector<Cell> _spots;
    // Filled once in Run and not grown after, so the pointers that the two Best methods return
    // stay valid.
    std::vector<Stand> _stands;
    std::vector<int> _regionSizes, _screamersOn;
    // Runs index for index with World.Screamers, which therefore has to be empty when the run
    // starts.
    std::vector<int> _screamerRegions;
};

DarkLand::DarkLand(Site& site)
    : _site(site), _grid(site.Grid), _rng(site.Stream(DarkStream)), _highest(site.Height.size(), -1), _rooms(_grid.CellCount()),
      _ways(_grid.CellCount()), _crystals(site.Spec.SizeX, site.Spec.SizeZ, DarkBucket, site.World.Crystals)
{
    // Layers come bottom up, so the last solid cell noted for a column is its highest. This relies
    // on RawCells going layer by layer with columns in the order of Site::Column. The heights stay
    // right during the run, because moss and blocks are set only below a column's highest solid
    // cell.
    const std::span<const uint8_t> cells = _grid.RawCells();
    const int columns = static_cast<int>(_highest.size());
    for (int y = 0, cell = 0; y < _grid.SizeY(); ++y)
        for (int column = 0; column < columns; ++column, ++cell)
            if (Blocks::IsSolid(static_cast<Block>(cells[cell])))
                _highest[column] = y;
    for (const Dungeon& dungeon : site.World.Dungeons)
    {
        KeepBox(_grid, _rooms, dungeon.Min, dungeon.Max, 1);
        for (const std::vector<Cell>* way : {&dungeon.Tunnel, &dungeon.Passage})
            for (const Cell& c : *way)
                _ways.Add(_grid.Index(c));
    }
}

void DarkLand::Run()
{
    LayMoss();
    if (_spots.empty())
        return;
    const int stage = _site.Spec.Stage;
    // Range leaves out its upper end, so the extra is 0 or 1 before scaling.
    const int ears = std::min(MaxEars, EarsWanted(stage) + CraftScale::ByArea(_rng.Range(0, 2)));
    const int screamers = std::min(MaxScreamers, ScreamersWanted(stage) + CraftScale::ByArea(_rng.Range(0, 2)));

    const std::vector<int> regions = DarkRegions();
    for (size_t i = 0; i < _spots.size(); ++i)
    {
        // A region's size counts every spot, also those where nothing may stand, as it measures
        // the stretch of moss.
        _regionSizes.resize(std::max<size_t>(_regionSizes.size(), regions[i] + 1));
        ++_regionSizes[regions[i]];
        if (DarkMayStand(_spots[i]))
            _stands.push_back({_spots[i], regions[i]});
    }
    _screamersOn.resize(_regionSizes.size());
    DarkScreamers(screamers);
    DarkEars(ears);
}

// A column must have something solid above the cell, so open ground gets no moss. A cell with
// something passable in it other than air still gets moss below, but is no spot to build on.
void DarkLand::LayMoss()
{
    const StageSpec& s = _site.Spec;
    for (int y = 2; y <= DeepDarkTop; ++y)
        for (int z = 0; z < s.SizeZ; ++z)
            for (int x = 0; x < s.SizeX; ++x)
            {
                const Block here = _grid.Get(x, y, z);
                if (Blocks::IsSolid(here) || here == Block::Lava || !IsRock(_grid.Get(x, y - 1, z)) ||
                    _highest[_site.Column(x, z)] <= y)
                    continue;
                // It thins out over the two top layers.
                if (y >= 8 && Noise(x, z, WhisperNoiseScale, s.Seed ^ WhisperNoise) <= (y == 8 ? WhisperAt8 : WhisperAt9))
                    continue;
                _grid.SetQuiet(x, y - 1, z, Block::WhisperMoss);
                if (here == Block::Air)
                    _spots.push_back({x, y, z});
            }
}

/// The number of each spot's stretch of moss: spots side by side, one up or down at most.
std::vector<int> DarkLand::DarkRegions() const
{
    // From grid index to spot number, so that a neighbour is found without going through all
    // spots.
    CellMap at;
    for (int i = 0; i < static_cast<int>(_spots.size()); ++i)
        at.Set(_grid.Index(_spots[i]), i);
    std::vector<int> region(_spots.size(), -1), queue;
    int regions = 0;
    for (int start = 0; start < static_cast<int>(_spots.size()); ++start)
    {
        if (region[start] >= 0)
            continue;
        region[start] = regions;
        queue.assign(1, start);
        for (size_t next = 0; next < queue.size(); ++next)
            for (const Side& side : Sides)
                for (int dy = -1; dy <= 1; ++dy)
                {
                    const Cell to = _spots[queue[next]].Offset(side.X, dy, side.Z);
                    const int* i = _grid.In(to) ? at.Find(_grid.Index(to)) : nullptr;
                    if (!i || region[*i] >= 0)
                        continue;
                    // Numbered when queued, not when visited, or a spot with several mossy
                    // neighbours would be queued more than once.
                    region[*i] = regions;
                    queue.push_back(*i);
                }
        ++regions;
    }
    return region;
}

// The cell itself must lie in the grid; only its neighbours are checked for that, as they may
// stick out.
bool DarkLand::ByDungeon(const Cell& c) const
{
    const auto onWay = [this](const Cell& cell) { return _grid.In(cell) && _ways.Has(_grid.Index(cell)); };
    return _rooms.Has(_grid.Index(c)) || onWay(c) ||
           std::any_of(Sides6.begin(), Sides6.end(), [&](const Cell& side) { return onWay(c + side); });
}

// Refuses places near the center, beside lava, in narrow passages, by a dungeon or close to the
// surface. Three of the four sides must be free to stand on, so that a block there leaves room to
// pass.
bool DarkLand::DarkMayStand(const Cell& c) const
{
    if (_grid.Get(c.Offset(0, 1, 0)) != Block::Air || _site.SquaredFromCenter(c.X, c.Z) < Squared(DarkBeaconGap))
        return false;
    int stands = 0;
    for (const Side& side : Sides)
    {
        const Cell beside = c.Offset(side.X, 0, side.Z);
        if (_grid.Get(beside) == Block::Lava || _grid.Get(beside.Offset(0, 1, 0)) == Block::Lava)
            return false;
        stands += _grid.CanStand(beside, 2);
    }
    if (stands < 3 || ByDungeon(c))
        return false;
    for (int z = std::max(0, c.Z - DarkSurfaceGap); z <= std::min(_grid.SizeZ() - 1, c.Z + DarkSurfaceGap); ++z)
        for (int x = std::max(0, c.X - DarkSurfaceGap); x <= std::min(_grid.SizeX() - 1, c.X + DarkSurfaceGap); ++x)
        {
            const int highest = _highest[_site.Column(x, z)];
            if (highest < 0 || highest == _grid.SizeY() - 1)
                continue;
            // From the spot's middle up to the ground: half cells, so all of it is doubled.
            const int up = 2 * (highest + 1) - (2 * c.Y + 1);
            // With both sides doubled, the squares are four times as large. For a spot at y 5
            // straight below ground whose highest cell is 10, up is 22 - 11 = 11 and 121 < 144
            // refuses it; with 11 it is 13, and 169 passes.
            if (4 * (Squared(x - c.X) + Squared(z - c.Z)) + up * up < 4 * Squared(DarkSurfaceGap))
                return false;
        }
    return true;
}

/// Whether the one who comes when they scream finds places to rise.
bool DarkLand::DarkListenerRoom(const Cell& c) const
{
    // Its own column doesn't count, since the screamer will fill it. The scan ends as soon as
    // enough places are found.
    int room = 0;
    for (int dy = -3; dy <= 3; ++dy)
        for (int dz = -ListenerRoomNear; dz <= ListenerRoomNear; ++dz)
            for (int dx = -ListenerRoomNear; dx <= ListenerRoomNear; ++dx)
            {
                const Cell at = c.Offset(dx, dy, dz);
                if ((dx == 0 && dz == 0) || dx * dx + dz * dz > Squared(ListenerRoomNear) || !_grid.CanStand(at, 3) ||
                    _grid.Get(at) == Block::Lava || _grid.Get(at.Offset(0, 1, 0)) == Block::Lava ||
                    _grid.Get(at.Offset(0, 2, 0)) == Block::Lava)
                    continue;
                if (++room >= ListenerRoomLeast)
                    return true;
            }
    return false;
}

// Replaces the counts of an earlier call, as screamers and ears look for crystals within different
// distances. The callback returns false so that the search goes on to the next crystal and doesn't
// end at the first.
void DarkLand::DarkCrystalsNear(int reach)
{
    for (Stand& stand : _stands)
    {
        stand.Crystals = 0;
        _crystals.Any(stand.At.X, stand.At.Z, reach, [&](const Cell& c) {
            stand.Crystals += SquaredDistance(c, stand.At) <= Squared(reach);
            return false;
        });
    }
}

DarkLand::Stand* DarkLand::BestForScreamer(int gap)
{
    Stand* best = nullptr;
    float bestScore = -std::numeric_limits<float>::infinity();
    for (Stand& stand : _stands)
    {
        if (stand.ToScreamer < Squared(gap))
            continue;
        // Land is worth 10 at most, from 300 spots on. Each screamer already in the region takes
        // off 4, so such a region with one screamer ranks like a fresh one of 180 spots: 10 - 4 =
        // 6.
        const float land = static_cast<float>(std::min(_regionSizes[stand.Region], 300)) / 30.0f;
        const float score = 2.0f * _rng.NextFloat() + (land + static_cast<float>(stand.Crystals) * 1.5f) -
                            4.0f * static_cast<float>(_screamersOn[stand.Region]);
        // The score is compared first because the other two tests are costly. A stand that fails
        // them doesn't raise the bar for the rest.
        if (score > bestScore && DarkListenerRoom(stand.At) && DarkWays(_grid, stand.At).DarkKeepsWays(Block::Screamer))
        {
            best = &stand;
            bestScore = score;
        }
    }
    return best;
}

void DarkLand::DarkScreamers(int wanted)
{
    DarkCrystalsNear(10);
    for (int i = 0; i < wanted; ++i)
    {
        Stand* best = BestForScreamer(ScreamerGap);
        if (!best)
            best = BestForScreamer(ScreamerGapLeast);
        // Null means that every stand outside the least gap was tested and refused. Nothing has
        // changed since, so further rounds would fail as well.
        if (!best)
            return;
        const Cell at = best->At;
        _grid.SetQuiet(at, Block::Screamer);
        _site.World.Screamers.push_back(at);
        _screamerRegions.push_back(best->Region);
        ++_screamersOn[best->Region];
        // The chosen stand itself drops to distance 0, which rules it out for later screamers and
        // for ears.
        for (Stand& stand : _stands)
            stand.ToScreamer = std::min(stand.ToScreamer, SquaredDistance(stand.At, at));
    }
}

// Strict wants 4 to 15 cells to this very screamer; otherwise 15 to the nearest of any will do.
// Both keep 5 cells to other ears and 3 to every screamer.
DarkLand::Stand* DarkLand::BestForEar(const Cell& screamer, int region, bool strict)
{
    Stand* best = nullptr;
    float bestScore = -std::numeric_limits<float>::infinity();
    for (Stand& stand : _stands)
    {
        const int distance = strict ? SquaredDistance(stand.At, screamer) : stand.ToScreamer;
        if (distance > Squared(EarToScreamerMax) || (strict && distance < Squared(EarToScreamerMin)) ||
            stand.ToEar < Squared(EarGap) || stand.ToScreamer < Squared(EarFromScreamer))
            continue;
        // Crystals give 4 at most, the screamer's own region 2, and chance less than 2. One
        // crystal thus weighs as much as the right region.
        const float score = 2.0f * static_cast<float>(std::min(2, stand.Crystals)) + (stand.Region == region ? 2.0f : 0.0f) +
                            2.0f * _rng.NextFloat();
        if (score > bestScore && DarkWays(_grid, stand.At).DarkKeepsWays(Block::Ear))
        {
            best = &stand;
            bestScore = score;
        }
    }
    return best;
}

void DarkLand::DarkEars(int wanted)
{
    const std::vector<Cell>& screamers = _site.World.Screamers;
    if (screamers.empty())
        return;
    DarkCrystalsNear(8);
    for (int i = 0; i < wanted; ++i)
    {
        // Takes the screamers in turn, so that the ears spread evenly: with three of them, ears 0
        // to 4 go to 0, 1, 2, 0, 1.
        const size_t screamer = i % screamers.size();
        Stand* best = BestForEar(screamers[screamer], _screamerRegions[screamer], true);
        if (!best)
            best = BestForEar(screamers[screamer], _screamerRegions[screamer], false);
        if (!best)
            continue;
        const Cell at = best->At;
        _grid.SetQuiet(at, Block::Ear);
        _site.World.Ears.push_back(at);
        for (Stand& stand : _stands)
            stand.ToEar = std::min(stand.ToEar, SquaredDistance(stand.At, at));
    }
}

}

void PlaceDeepDark(Site& site)
{
    if (site.Spec.Kind == StageKind::DeepDark)
        DarkLand(site).Run();
}

}
