#pragma once

#include <array>
#include <initializer_list>
#include <limits>
#include <optional>
#include <vector>

#include "games/gloamforge/logic/world/VoxelGrid.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// Where to find the blocks that somebody looks for. An island is read slice by slice, so that no frame stalls, and its changes are noted
/// from then on. The nearest block of a kind is found without looking at the rest of the island.
class BlockIndex
{
public:
    static constexpr int Shift = 4, Side = 1 << Shift;    ///< Columns are kept in squares of `Side` by `Side`.
    static constexpr int MostKinds = 127;
    static constexpr float Everywhere = std::numeric_limits<float>::max();

    explicit BlockIndex(const VoxelGrid& world);

    /// Makes one kind of these blocks and answers its number. A `listed` kind knows each cell, others only count. `keepGone`: a cell
    /// stays listed when its block has gone. std::logic_error when reading has begun, or when a block has a kind already.
    int Add(std::initializer_list<Block> blocks, bool listed = true, bool keepGone = false);

    bool Filled() const { return _rowY >= World.SizeY(); }
    /// Reads `cells` more cells, in whole rows. True when the island is read.
    bool FillSome(int cells);
    void Fill() { FillSome(std::numeric_limits<int>::max()); }
    /// A cell has changed.
    void Note(const Cell& c, Block before, Block after);

    // A negative kind is one that this island doesn't have
    int Count(int kind) const { return kind < 0 ? 0 : _kinds[static_cast<size_t>(kind)].Count; }
    /// The lowest cell of a kind.
    std::optional<Cell> Any(int kind) const;
    /// The kind's cells in one square, by their index in the grid; none outside the island.
    const std::vector<int>* In(int kind, int bx, int bz) const;

    /// Goes through a kind's cells square by square, in rings around a point.
    class Walk
    {
    public:
        /// The next cell, or none when all that remain are farther than the bound.
        std::optional<int> Next(float bound);

    private:
        friend class BlockIndex;
        Walk(const BlockIndex& index, int kind, float x, float z, float max);

        float RingLeast(int ring) const;
        static Int2 Offset(int ring, int t);

        const BlockIndex* _index;
        int _kind;
        float _max;
        float _edge;      ///< From the point to the nearest side of its own square.
        int _bx, _bz;
        int _rings;       ///< The last ring that may meet the island.
        int _ring = -1;
        int _t = 0;       ///< The place within the ring.
        const std::vector<int>* _list = nullptr;
        size_t _pos = 0;
    };
    Walk Near(int kind, float x, float z, float max) const { return Walk(*this, kind, x, z, max); }

    /// The cell with the least cost within `max` metres on the ground; of equal ones the lowest. `costOf` answers none for cells that
    /// don't count. Costs are at least the distance on the ground, or else `all` looks at every cell.
    template <typename CostOf>
    std::optional<Cell> Cheapest(int kind, const Vec3& from, float max, const CostOf& costOf, bool all = false) const
    {
        float least = Everywhere;
        int best = -1;
        Walk walk = Near(kind, from.x, from.z, max);
        while (const std::optional<int> index = walk.Next(all ? Everywhere : least))
        {
            const std::optional<float> cost = costOf(World.CellAt(*index));
            if (!cost || *cost > least || (*cost == least && *index > best))
                continue;
            least = *cost;
            best = *index;
        }
        return best < 0 ? std::nullopt : std::optional(World.CellAt(best));
    }

    const VoxelGrid& World;
    const int BucketsX, BucketsZ;

private:
    struct Kind
    {
        bool Listed, KeepGone;
        int Count = 0;
        std::vector<std::vector<int>> Cells;    ///< By square.
    };

    int BucketOf(int x, int z) const { return BucketsX * (z >> Shift) + (x >> Shift); }
    void Put(int kind, int index, int bucket);
    void Take(int kind, int index, int bucket);

    std::array<int8_t, 256> _kindOf;    ///< By block; −1 for none.
    std::vector<Kind> _kinds;
    int _filled = 0;                    ///< Cells that have been read.
    int _rowY = 0, _rowZ = 0;           ///< The next row.
    bool _begun = false;
};

}
