/*
 * Rebuilds the structure of the far isles (linked gates, hearts, obsidian pillars and separate
 * pieces of land) from a grid's blocks and the beacon's cell. One pass over the cells yields
 * heights by column and lists of hearts and gates. Later steps pair the gates, test the column
 * tops for pillars and flood the columns into isles. `Fill` stores the result in a StageWorld, and
 * `Of` copies it out again without a new scan, so blocks changed in between don't show there.
 */
#include "games/gloamforge/logic/world/IslesMap.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <limits>

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr std::array<int, 4> Dx{1, -1, 0, 0}, Dz{0, 0, 1, -1};

struct Gate
{
    // The lower cell of the gate: Survey skips a gateway cell that has another right below it.
    Cell At;
    int Front;    ///< the side one steps out to

    // Two cells out at the gate's own height. A gate at (10, 5, 10) with bedrock at x = 9 and none
    // at x = 11 faces +x, and its arrival is (12, 5, 10).
    Cell Arrival() const { return At.Offset(2 * Dx[Front], 0, 2 * Dz[Front]); }
};

int Flat2(const Cell& a, const Cell& b)
{
    // Taking a's height for both cells leaves only the horizontal distance.
    return SquaredDistance(a, {b.X, a.Y, b.Z});
}

/// A gate has bedrock at its back and none in front.
std::optional<Gate> GateAt(const VoxelGrid& grid, const Cell& c)
{
    // The sides are tried as +x, −x, +z, −z and the first that fits wins. A gateway cell without
    // such a pair of neighbours is no gate and gets dropped.
    for (int side = 0; side < 4; ++side)
        if (grid.Get(c.X + Dx[side], c.Y, c.Z + Dz[side]) != Block::Bedrock &&
            grid.Get(c.X - Dx[side], c.Y, c.Z - Dz[side]) == Block::Bedrock)
            return Gate{c, side};
    return std::nullopt;
}

/// The nearest other gate, or −1. Two in one frame aren't a pair.
int NearestGate(const std::vector<Gate>& gates, int i)
{
    int nearest = -1;
    int least = std::numeric_limits<int>::max();
    // Distances are squared, so a gate must be more than two cells away to count. Of equally near
    // gates the lowest index wins.
    for (int j = 0; j < static_cast<int>(gates.size()); ++j)
        if (const int distance = SquaredDistance(gates[i].At, gates[j].At); j != i && distance > 4 && distance < least)
        {
            nearest = j;
            least = distance;
        }
    return nearest;
}

std::vector<GatewayPair> PairUp(const std::vector<Gate>& gates, const Cell& beacon)
{
    std::vector<GatewayPair> pairs;
    for (int i = 0; i < static_cast<int>(gates.size()); ++i)
    {
        const int j = NearestGate(gates, i);
        // Only gates that are each other's nearest become a pair. The first test also covers −1
        // and keeps a pair from being added twice: gates 0 and 3 are joined at i = 0 and passed
        // over at i = 3.
        if (j <= i || NearestGate(gates, j) != i)
            continue;
        // A is the gate nearer to the beacon, height left aside; on a tie it is the one with the
        // lower index.
        const bool swap = Flat2(gates[j].At, beacon) < Flat2(gates[i].At, beacon);
        const Gate& a = gates[swap ? j : i];
        const Gate& b = gates[swap ? i : j];
        pairs.push_back({a.At, b.At, a.Arrival(), b.Arrival()});
    }
    return pairs;
}

/// What one look at every cell tells.
struct Survey
{
    // PillarTops takes its size from Surface, so Surface must stay declared before it.
    explicit Survey(const VoxelGrid& grid)
        : Surface(static_cast<size_t>(grid.SizeX()) * grid.SizeZ(), -1), PillarTops(Surface.size(), -1)
    {
        const std::span<const uint8_t> cells = grid.RawCells();
        // Layers go from the bottom up, so a higher block overwrites what a lower one left for its
        // column. A layer is one unbroken run of bytes because y runs slowest in the grid's index.
        for (int y = 0; y < grid.SizeY(); ++y)
            ReadLayer(cells.subspan(y * Surface.size(), Surface.size()), y, grid);
    }

    std::vector<int> Surface;       ///< By column: above the highest solid cell, −1 for void.
    std::vector<int> PillarTops;    ///< The highest obsidian.
    std::vector<Cell> Hearts;
    std::vector<Gate> Gates;

private:
    /// Most of it is air: eight cells at a time.
    void ReadLayer(std::span<const uint8_t> layer, int y, const VoxelGrid& grid)
    {
        size_t column = 0;
        while (column < layer.size())
        {
            uint64_t eight = 0;
            // Only a full word may be skipped. With 100 columns, twelve words are tested and
            // columns 96 to 99 are then read singly.
            if (column + sizeof(eight) <= layer.size())
            {
                std::memcpy(&eight, &layer[column], sizeof(eight));
                if (eight == 0)
                {
                    column += sizeof(eight);
                    continue;
                }
            }
            for (const size_t end = std::min(column + sizeof(eight), layer.size()); column < end; ++column)
                if (layer[column] != 0)
                    Read(static_cast<Block>(layer[column]), column, y, grid);
        }
    }

    void Read(Block b, size_t column, int y, const VoxelGrid& grid)
    {
        if (Blocks::IsSolid(b))
            Surface[column] = y + 1;
        if (b == Block::Obsidian)
            PillarTops[column] = y;
        if (b != Block::Heart && b != Block::Gateway)
            return;
        // Undoes x + SizeX × z: in a grid 32 wide, column 70 is x = 6, z = 2.
        const Cell c{static_cast<int>(column) % grid.SizeX(), y, static_cast<int>(column) / grid.SizeX()};
        if (b == Block::Heart)
            Hearts.push_back(c);
        else if (grid.Get(c.Offset(0, -1, 0)) != Block::Gateway)
            if (const std::optional<Gate> gate = GateAt(grid, c))
                Gates.push_back(*gate);
    }
};

/// Three by three columns of obsidian that end together, at least five high, with nothing of it around their top.
bool IsPillar(const VoxelGrid& grid, const std::vector<int>& tops, int x, int z)
{
    const int top = tops[x + grid.SizeX() * z];
    // A top below 4 has no room for four more cells of obsidian under it. This also drops columns
    // without obsidian, which hold −1.
    if (top <= 3)
        return false;
    for (int dz = -2; dz <= 2; ++dz)
        for (int dx = -2; dx <= 2; ++dx)
        {
            // The outer ring of the 5 × 5 square is asked of the grid, which also answers beyond
            // its bounds. The inner nine index `tops` directly, so x and z must lie at least one
            // column inside the border.
            const bool ring = std::abs(dx) == 2 || std::abs(dz) == 2;
            if (ring ? grid.Get(x + dx, top, z + dz) == Block::Obsidian : tops[x + dx + grid.SizeX() * (z + dz)] != top)
                return false;
        }
    for (int down = 1; down <= 4; ++down)
        if (grid.Get(x, top - down, z) != Block::Obsidian)
            return false;
    return true;
}

void ReadPillars(const VoxelGrid& grid, const std::vector<int>& tops, IslesMap& map)
{
    for (int z = 1; z < grid.SizeZ() - 1; ++z)
        for (int x = 1; x < grid.SizeX() - 1; ++x)
            if (IsPillar(grid, tops, x, z))
                map.PillarTops.push_back({x, tops[x + grid.SizeX() * z] + 1, z});
}

/// Finds the isles among columns of land and void.
class IsleReader
{
public:
    IsleReader(const std::vector<int>& surface, IslesMap& map) : _map(map), _surface(surface), _outside(surface.size())
    {
        map.IsleOf.assign(surface.size(), -1);
    }

    void Read(const Cell& beacon)
    {
        // The outside must be known before an isle is measured, because IsCoast asks for it.
        // Starting at the beacon gives its isle index 0 if that column is land. The scan then
        // numbers the rest, and columns already taken start nothing new.
        FloodOutside();
        if (In(beacon.X, beacon.Z))
            ReadFrom(beacon.X, beacon.Z);
        for (int z = 0; z < _map.SizeZ; ++z)
            for (int x = 0; x < _map.SizeX; ++x)
                ReadFrom(x, z);
    }

private:
    int Column(int x, int z) const { return x + _map.SizeX * z; }
    bool In(int x, int z) const { return x >= 0 && z >= 0 && x < _map.SizeX && z < _map.SizeZ; }
    bool IsLand(int column) const { return _surface[column] >= 0; }

    /// All columns that hang together with one through a test, which also marks them.
    template <typename Take>
    const std::vector<Cell>& Flood(int x, int z, Take&& take)
    {
        // The result is the shared queue, valid until the next Flood. `take` must refuse a column
        // it has marked before, or the walk would not end. Columns that touch only at a corner
        // don't hang together.
        _queue.clear();
        const auto visit = [&](int vx, int vz) {
            if (In(vx, vz) && take(Column(vx, vz)))
                _queue.push_back({vx, 0, vz});
        };
        visit(x, z);
        for (size_t next = 0; next < _queue.size(); ++next)
            for (int side = 0; side < 4; ++side)
                visit(_queue[next].X + Dx[side], _queue[next].Z + Dz[side]);
        return _queue;
    }

    /// Void that the map's border reaches. Holes within an isle stay out: their rims aren't coast.
    void FloodOutside()
    {
        // Land is refused before the exchange, so only void gets marked.
        const auto take = [this](int column) { return !IsLand(column) && !std::exchange(_outside[column], true); };
        for (int x = 0; x < _map.SizeX; ++x)
            for (int z : {0, _map.SizeZ - 1})
                Flood(x, z, take);
        for (int z = 0; z < _map.SizeZ; ++z)
            for (int x : {0, _map.SizeX - 1})
                Flood(x, z, take);
    }

    void ReadFrom(int x, int z)
    {
        // The columns get this index before the isle itself is added, so nothing else may be added
        // to `Isles` in between.
        const int id = static_cast<int>(_map.Isles.size());
        const std::vector<Cell>& columns = Flood(x, z, [&](int column) {
            if (!IsLand(column) || _map.IsleOf[column] >= 0)
                return false;
            _map.IsleOf[column] = id;
            return true;
        });
        if (columns.empty())
            return;
        double sumX = 0.0, sumZ = 0.0;
        std::vector<int> tops;
        for (const Cell& c : columns)
        {
            sumX += c.X + 0.5;
            sumZ += c.Z + 0.5;
            tops.push_back(_surface[Column(c.X, c.Z)]);
        }
        const double centerX = sumX / static_cast<double>(columns.size()), centerZ = sumZ / static_cast<double>(columns.size());
        // The radius is the coast columns' mean distance from the center, plus half a column to
        // reach their outer edge. In a 3 × 3 isle four of them lie at 1 and four at 1.41, which
        // gives 1.21 + 0.5 = 1.71. An isle inside another's enclosed hole has no coast in this
        // sense and gets 0.5.
        double rim = 0.0;
        int edges = 0;
        for (const Cell& c : columns)
            if (IsCoast(c.X, c.Z))
            {
                rim += std::hypot(c.X + 0.5 - centerX, c.Z + 0.5 - centerZ);
                ++edges;
            }
        // The median keeps a few tall columns from lifting the isle's height: of 5, 5, 6 and 40 it
        // takes 6.
        std::nth_element(tops.begin(), tops.begin() + tops.size() / 2, tops.end());
        _map.Isles.push_back({static_cast<float>(centerX), static_cast<float>(centerZ),
                              static_cast<float>(edges > 0 ? rim / edges + 0.5 : 0.5), tops[tops.size() / 2]});
    }

    bool IsCoast(int x, int z) const
    {
        // Beyond the map counts as outside. Testing `In` first also keeps the index into
        // `_outside` valid.
        for (int side = 0; side < 4; ++side)
            if (!In(x + Dx[side], z + Dz[side]) || _outside[Column(x + Dx[side], z + Dz[side])])
                return true;
        return false;
    }

    IslesMap& _map;
    const std::vector<int>& _surface;
    std::vector<char> _outside;
    std::vector<Cell> _queue;
};

}

IslesMap IslesMap::Read(const VoxelGrid& grid, const Cell& beacon)
{
    IslesMap map;
    map.SizeX = grid.SizeX();
    map.SizeZ = grid.SizeZ();
    Survey survey(grid);
    map.Gates = PairUp(survey.Gates, beacon);
    map.Hearts = std::move(survey.Hearts);
    ReadPillars(grid, survey.PillarTops, map);
    IsleReader(survey.Surface, map).Read(beacon);
    return map;
}

void IslesMap::Fill(StageWorld& world)
{
    IslesMap map = Read(world.World, world.Beacon);
    world.Gateways = std::move(map.Gates);
    world.Pillars = std::move(map.PillarTops);
    world.FinaleHearts = std::move(map.Hearts);
    world.Isles = std::move(map.Isles);
    world.IsleOf = std::move(map.IsleOf);
}

IslesMap IslesMap::Of(const StageWorld& world)
{
    // The values must follow the order in which IslesMap declares its members.
    return {world.Gateways, world.FinaleHearts, world.Pillars, world.Isles, world.IsleOf, world.World.SizeX(), world.World.SizeZ()};
}

int IslesMap::IsleAt(int x, int z) const
{
    // The list is empty in a world whose isles haven't been read; each column then gives −1.
    return x < 0 || z < 0 || x >= SizeX || z >= SizeZ || IsleOf.empty() ? -1 : IsleOf[x + SizeX * z];
}

std::optional<IslesMap::Exit> IslesMap::Partner(const Cell& gate) const
{
    // Gates are matched by the one cell stored for each, so asking with a gate's upper cell finds
    // nothing.
    for (const GatewayPair& pair : Gates)
    {
        if (pair.A == gate)
            return Exit{pair.B, pair.OutB};
        if (pair.B == gate)
            return Exit{pair.A, pair.OutA};
    }
    return std::nullopt;
}

}
