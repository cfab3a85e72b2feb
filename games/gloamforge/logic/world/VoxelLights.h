#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>
#include <vector>

#include "games/gloamforge/logic/world/Block.h"
#include "games/gloamforge/logic/world/Cell.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// The light sources of a grid and the cells they light. Sources are filed by 16 × 16 columns, so no question scans them
/// all; the lit cells are a bit mask, mended around edits when it is next read. `scale` is the grid's `LightScale`.
class VoxelLights
{
public:
    VoxelLights(int sizeX, int sizeY, int sizeZ);

    /// After a cell's block changed from or to one that gives light.
    void Edit(const Cell& at, Block before, Block after, float scale);
    void Clear();
    /// After cells were replaced wholesale and their sources added.
    void RefreshAll();

    int Count() const { return _lightCount; }
    /// The sources, in the order of their slots.
    std::vector<Cell> Cells() const;

    bool Reaches(const Vec3& point, float margin, float scale) const;
    /// The nearest source within the radius. Of two equally near ones the later slot wins.
    std::optional<Cell> Nearest(const Vec3& point, float radius) const;
    bool IsLit(const Cell& c, float scale) const;

    mutable int WholeStamps = 0;    ///< How often the whole mask was drawn anew: for tests and figures.

private:
    struct Slot
    {
        Cell At;
        Block Source = Block::Air;    ///< Air: free
        int Next = -1;                ///< the next free slot
        int InBucket = 0;
    };
    struct Mend
    {
        Cell At;
        int Reach;
    };
    /// Cells or buckets, both ends included; empty when Max lies below Min.
    struct Range
    {
        int MinX = 0, MaxX = -1, MinZ = 0, MaxZ = -1;
    };
    struct Box
    {
        Cell Min, Max;
    };

    int Index(int x, int y, int z) const { return x + _sizeX * (z + y * _sizeZ); }
    std::vector<int>& BucketOf(const Cell& c) { return _buckets[(c.Z >> BucketShift) * _bucketsX + (c.X >> BucketShift)]; }
    void Add(const Cell& at, Block source);
    void Remove(const Cell& at);
    /// The buckets that a point's reach touches, or none when it is too far out to say: then every source must be asked.
    std::optional<Range> BucketsNear(const Vec3& point, float reach) const;
    template <typename Visit>
    bool AnyIn(const Range& buckets, Visit&& visit) const;

    void QueueMend(const Cell& at, int reach) const;
    void Refresh(float scale) const;
    void StampAll(float scale) const;
    void MendAround(const Mend& mend, float scale) const;
    void Stamp(const Slot& slot, const Box& within, float scale) const;
    Box Around(const Cell& c, int reach) const;

    static constexpr int BucketShift = 4;

    int _sizeX, _sizeY, _sizeZ;
    int _bucketsX, _bucketsZ;
    std::vector<Slot> _slots;
    int _freeSlot = -1;
    int _lightCount = 0;
    std::unordered_map<int, int> _slotOf;    ///< by cell index
    std::vector<std::vector<int>> _buckets;    ///< slots

    mutable std::vector<uint64_t> _litMask;
    mutable std::vector<Mend> _mends;
    mutable int64_t _mendCells = 0;
    mutable float _litScale = -1.0f;    ///< the scale that the mask was drawn with
    mutable bool _litWhole = true;
    mutable bool _litDue = true;
};

}
