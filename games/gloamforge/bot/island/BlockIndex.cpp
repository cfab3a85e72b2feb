/*
 * Sorts the blocks of chosen kinds into squares of 16 by 16 columns and keeps them up to date.
 * Kinds are added first; then FillSome reads the grid row by row, and Note applies changes to what
 * has been read already. Both enter cells through Put, and Note removes vanished ones through
 * Take. Walk reads the squares in rings around a point and stops once the next ring lies beyond
 * the bound.
 */
#include "games/gloamforge/bot/island/BlockIndex.h"

#include <algorithm>
#include <stdexcept>

namespace Zuvo::Games::Gloamforge::Logic
{

BlockIndex::BlockIndex(const VoxelGrid& world)
    : World(world), BucketsX((world.SizeX() + Side - 1) / Side), BucketsZ((world.SizeZ() + Side - 1) / Side)
{
    _kindOf.fill(-1);
}

int BlockIndex::Add(std::initializer_list<Block> blocks, bool listed, bool keepGone)
{
    if (_begun)
        throw std::logic_error("Kinds come before the cells are read");
    if (_kinds.size() >= MostKinds)
        throw std::logic_error("Too many kinds");
    const int kind = static_cast<int>(_kinds.size());
    for (const Block b : blocks)
    {
        int8_t& known = _kindOf[static_cast<uint8_t>(b)];
        if (known >= 0)
            throw std::logic_error("One kind a block: " + std::string(Blocks::Name(b)));
        known = static_cast<int8_t>(kind);
    }
    _kinds.push_back({listed, keepGone});
    if (listed)
        _kinds.back().Cells.resize(static_cast<size_t>(BucketsX) * BucketsZ);
    return kind;
}

bool BlockIndex::FillSome(int cells)
{
    _begun = true;
    const std::span<const uint8_t> all = World.RawCells();
    for (int read = 0; read < cells && !Filled(); read += World.SizeX())
    {
        // `_filled` is the grid index of the cell as well, since the grid is stored by x, then z,
        // then y.
        for (int x = 0; x < World.SizeX(); ++x, ++_filled)
            if (const int kind = _kindOf[all[_filled]]; kind >= 0)
                Put(kind, _filled, BucketOf(x, _rowZ));
        if (++_rowZ < World.SizeZ())
            continue;
        _rowZ = 0;
        ++_rowY;
    }
    return Filled();
}

void BlockIndex::Note(const Cell& c, Block before, Block after)
{
    // Cells not yet read are left out: FillSome will find their new block, and noting them here
    // too would count them twice.
    if (!World.In(c) || World.Index(c) >= _filled)
        return;
    const int from = _kindOf[static_cast<uint8_t>(before)], to = _kindOf[static_cast<uint8_t>(after)];
    if (from == to)
        return;
    const int index = World.Index(c), bucket = BucketOf(c.X, c.Z);
    if (from >= 0)
        Take(from, index, bucket);
    if (to >= 0)
        Put(to, index, bucket);
}

void BlockIndex::Put(int kind, int index, int bucket)
{
    Kind& k = _kinds[static_cast<size_t>(kind)];
    if (k.Listed)
    {
        std::vector<int>& cells = k.Cells[static_cast<size_t>(bucket)];
        // A block put back where one has gone is still listed, and must not count again.
        if (k.KeepGone && std::ranges::find(cells, index) != cells.end())
            return;
        cells.push_back(index);
    }
    ++k.Count;
}

void BlockIndex::Take(int kind, int index, int bucket)
{
    Kind& k = _kinds[static_cast<size_t>(kind)];
    if (k.KeepGone)
        return;
    if (k.Listed)
    {
        // The last cell fills the gap, so lists have no order, and a Walk under way can miss a
        // cell when its list changes.
        std::vector<int>& cells = k.Cells[static_cast<size_t>(bucket)];
        const auto found = std::ranges::find(cells, index);
        if (found == cells.end())
            return;
        *found = cells.back();
        cells.pop_back();
    }
    --k.Count;
}

// Kinds that only count have no lists, so they answer none even when their count is above zero.
std::optional<Cell> BlockIndex::Any(int kind) const
{
    if (kind < 0)
        return std::nullopt;
    int lowest = std::numeric_limits<int>::max();
    for (const std::vector<int>& cells : _kinds[static_cast<size_t>(kind)].Cells)
        for (const int index : cells)
            lowest = std::min(lowest, index);
    return lowest == std::numeric_limits<int>::max() ? std::nullopt : std::optional(World.CellAt(lowest));
}

const std::vector<int>* BlockIndex::In(int kind, int bx, int bz) const
{
    if (kind < 0 || bx < 0 || bz < 0 || bx >= BucketsX || bz >= BucketsZ || !_kinds[static_cast<size_t>(kind)].Listed)
        return nullptr;
    return &_kinds[static_cast<size_t>(kind)].Cells[static_cast<size_t>(bx + bz * BucketsX)];
}

BlockIndex::Walk::Walk(const BlockIndex& index, int kind, float x, float z, float max)
    : _index(&index), _kind(kind), _max(max), _rings(std::max(index.BucketsX, index.BucketsZ))
{
    const Cell at = Cell::Of({x, 0.0f, z});
    _bx = std::clamp(at.X >> Shift, 0, index.BucketsX - 1);
    _bz = std::clamp(at.Z >> Shift, 0, index.BucketsZ - 1);
    const float left = static_cast<float>(_bx * Side), back = static_cast<float>(_bz * Side);
    // For x = 20, z = 35 the square starts at 16 and 32, and the nearest side is 3 m away. A point
    // outside all squares gets 0.
    _edge = std::max(0.0f, std::min({x - left, left + Side - x, z - back, back + Side - z}));
}

float BlockIndex::Walk::RingLeast(int ring) const
{
    constexpr float Rounding = 0.001f;
    // With an edge of 3 m, ring 1 starts at 3 m and ring 2 at 19 m, less the rounding.
    return ring == 0 ? 0.0f : _edge + static_cast<float>(Side * (ring - 1)) - Rounding;
}

/// First the row in front, then the one behind, then both sides.
Int2 BlockIndex::Walk::Offset(int ring, int t)
{
    const int row = 2 * ring + 1, side = 2 * ring - 1;
    if (t < row)
        return {t - ring, -ring};
    if (t < 2 * row)
        return {t - row - ring, ring};
    // In ring 1, places 0 to 5 are the two rows, 6 is (−1, 0) and 7 is (1, 0).
    t -= 2 * row;
    return t < side ? Int2(-ring, t - ring + 1) : Int2(ring, t - side - ring + 1);
}

std::optional<int> BlockIndex::Walk::Next(float bound)
{
    if (_kind < 0)
        return std::nullopt;
    while (!_list || _pos >= _list->size())
    {
        if (_ring < 0 || ++_t >= std::max(1, 8 * _ring))
        {
            ++_ring;
            _t = 0;
            // Checked only when a ring begins, so cells beyond the bound may still come out of a
            // ring that starts within it.
            if (_ring > _rings || std::min(bound, _max) < RingLeast(_ring))
                return std::nullopt;
        }
        const Int2 off = Offset(_ring, _t);
        _list = _index->In(_kind, _bx + off.x, _bz + off.y);
        _pos = 0;
    }
    return (*_list)[_pos++];
}

}
