/*
 * Keeps the grid's light sources and answers which points and cells they reach. Sources live in
 * numbered slots, found by cell through a map and by area through buckets of columns. Whole cells
 * are answered from a bit mask that is brought up to date only when `IsLit` is asked. Until then
 * edits queue small boxes to mend, or mark the whole mask for redrawing when that costs less or
 * the scale isn't finite.
 */
#include "games/gloamforge/logic/world/VoxelLights.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

constexpr float Far = 1000000.0f;    ///< Positions beyond can't be turned into columns.
constexpr int MendMost = 256;     ///< With more, drawing everything anew is cheaper.

// The widest reach among sources other than the torch, whose reach depends on the scale and is
// added in MostReach. That bound holds only while the torch is the one source that `Blocks::Dims`
// names.
constexpr float BaseReach = [] {
    float reach = 0.0f;
    for (const Blocks::Rules& rules : Blocks::Table::All)
        reach = std::max(reach, rules.Name == "Torch" ? 0.0f : rules.LightRadius);
    return reach;
}();

float RadiusOf(Block source, float scale)
{
    return Blocks::LightRadius(source) * (Blocks::Dims(source) ? scale : 1.0f);
}

/// No source reaches farther.
float MostReach(float scale)
{
    return std::max(BaseReach, Blocks::LightRadius(Block::Torch) * std::abs(scale));
}

/// Whole cells, and never farther than any grid goes.
int CellsOf(float radius)
{
    // Rounded up so that a box of this size holds the whole sphere: 7.5 gives 8. Clamping comes
    // before the cast, so an infinite radius still becomes a valid int.
    return static_cast<int>(std::ceil(std::clamp(radius, 0.0f, 2048.0f)));
}

int StampReach(Block source, float scale)
{
    return CellsOf(RadiusOf(source, scale));
}

float SquaredDistance(const Vec3& a, const Vec3& b)
{
    const Vec3 d = a - b;
    return d.x * d.x + d.y * d.y + d.z * d.z;
}

}

VoxelLights::VoxelLights(int sizeX, int sizeY, int sizeZ)
    : _sizeX(sizeX), _sizeY(sizeY), _sizeZ(sizeZ), _bucketsX((sizeX + 15) >> BucketShift), _bucketsZ((sizeZ + 15) >> BucketShift),
      _buckets(static_cast<size_t>(_bucketsX) * _bucketsZ)
{
}

void VoxelLights::Edit(const Cell& at, Block before, Block after, float scale)
{
    const bool was = Blocks::LightRadius(before) > 0.0f, is = Blocks::LightRadius(after) > 0.0f;
    if (before == after)
        return;
    // A source that replaces another keeps its slot and bucket; the cell must already be in the
    // map, or `at` throws.
    if (was && is)
        _slots[_slotOf.at(Index(at.X, at.Y, at.Z))].Source = after;
    else if (is)
        Add(at, after);
    else if (was)
        Remove(at);

    // A redraw of the whole mask is already due and will include this change.
    if (_litWhole)
        return;
    if (!std::isfinite(scale) || !std::isfinite(_litScale))
        return RefreshAll();
    // The old light was drawn at the mask's scale and the new one will be drawn at the given
    // scale, so the box must hold the larger of the two.
    QueueMend(at, std::max(StampReach(before, _litScale), StampReach(after, scale)));
}

void VoxelLights::Add(const Cell& at, Block source)
{
    int slot = _freeSlot;
    // Read the next free slot before the entry is overwritten below.
    if (slot >= 0)
        _freeSlot = _slots[slot].Next;
    else
    {
        slot = static_cast<int>(_slots.size());
        _slots.emplace_back();
    }
    std::vector<int>& bucket = BucketOf(at);
    _slots[slot] = {at, source, -1, static_cast<int>(bucket.size())};
    bucket.push_back(slot);
    _slotOf[Index(at.X, at.Y, at.Z)] = slot;
    ++_lightCount;
}

void VoxelLights::Remove(const Cell& at)
{
    const auto found = _slotOf.find(Index(at.X, at.Y, at.Z));
    if (found == _slotOf.end())
        return;
    const int slot = found->second;
    _slotOf.erase(found);

    std::vector<int>& bucket = BucketOf(at);
    const int last = bucket.back();
    // The bucket's last entry fills the gap, so nothing has to be searched or shifted. Its slot
    // must learn the new place, or a later removal would take out the wrong entry. If the removed
    // light is itself the last, this changes nothing.
    bucket[_slots[slot].InBucket] = last;
    _slots[last].InBucket = _slots[slot].InBucket;
    bucket.pop_back();

    if (--_lightCount == 0)
    {
        _slots.clear();
        _freeSlot = -1;
        return;
    }
    // Buckets and the map refer to slots by number, so the others can't move up. The slot stays as
    // air, which the scans over all slots pass over, and heads the chain of free ones.
    _slots[slot].Source = Block::Air;
    _slots[slot].Next = std::exchange(_freeSlot, slot);
}

void VoxelLights::Clear()
{
    // Leaves the mask and the queued mends alone, so a caller that empties the index must also
    // call RefreshAll.
    _slots.clear();
    _freeSlot = -1;
    _lightCount = 0;
    _slotOf.clear();
    for (std::vector<int>& bucket : _buckets)
        bucket.clear();
}

void VoxelLights::RefreshAll()
{
    // Only marks the work; the next IsLit does it. Queued mends are dropped because a full redraw
    // covers them.
    _litWhole = _litDue = true;
    _mends.clear();
    _mendCells = 0;
}

std::vector<Cell> VoxelLights::Cells() const
{
    std::vector<Cell> cells;
    cells.reserve(_lightCount);
    for (const Slot& slot : _slots)
        if (slot.Source != Block::Air)
            cells.push_back(slot.At);
    return cells;
}

std::optional<VoxelLights::Range> VoxelLights::BucketsNear(const Vec3& point, float reach) const
{
    // Asked this way round, anything that isn't a number has no range either.
    if (!(reach < Far && std::abs(point.x) < Far && std::abs(point.y) < Far && std::abs(point.z) < Far))
        return std::nullopt;
    // No value here means that the callers must go through all slots instead. The limits above
    // also keep these casts within an int.
    const int x0 = std::max(0, static_cast<int>(std::floor(point.x - reach)));
    const int x1 = std::min(_sizeX - 1, static_cast<int>(std::floor(point.x + reach)));
    const int z0 = std::max(0, static_cast<int>(std::floor(point.z - reach)));
    const int z1 = std::min(_sizeZ - 1, static_cast<int>(std::floor(point.z + reach)));
    if (x1 < x0 || z1 < z0)
        return Range{};
    return Range{x0 >> BucketShift, x1 >> BucketShift, z0 >> BucketShift, z1 >> BucketShift};
}

template <typename Visit>
bool VoxelLights::AnyIn(const Range& buckets, Visit&& visit) const
{
    // Stops at the first visit that returns true; a visitor that wants to see everything returns
    // false.
    for (int z = buckets.MinZ; z <= buckets.MaxZ; ++z)
        for (int x = buckets.MinX; x <= buckets.MaxX; ++x)
            for (int slot : _buckets[z * _bucketsX + x])
                if (visit(slot))
                    return true;
    return false;
}

bool VoxelLights::Reaches(const Vec3& point, float margin, float scale) const
{
    const auto reaches = [&](const Slot& slot) {
        const float reach = RadiusOf(slot.Source, scale) + margin;
        return slot.Source != Block::Air && SquaredDistance(point, slot.At.Center()) <= reach * reach;
    };
    // A light is filed by its cell but measured from its center, so the search goes one cell
    // farther than the widest reach.
    const std::optional<Range> buckets = BucketsNear(point, std::abs(margin) + MostReach(scale) + 1.0f);
    if (!buckets)
        return std::any_of(_slots.begin(), _slots.end(), reaches);
    return AnyIn(*buckets, [&](int slot) { return reaches(_slots[slot]); });
}

std::optional<Cell> VoxelLights::Nearest(const Vec3& point, float radius) const
{
    int best = -1;
    float bestDistance = radius * radius;
    const auto consider = [&](int slot) {
        const float distance = SquaredDistance(point, _slots[slot].At.Center());
        // With equal distances the higher slot number wins, which makes the answer independent of
        // the order in which buckets are visited. As `best` starts at −1, a light exactly at the
        // radius still counts.
        if (distance < bestDistance || (distance == bestDistance && slot > best))
        {
            bestDistance = distance;
            best = slot;
        }
        return false;
    };
    if (const std::optional<Range> buckets = BucketsNear(point, std::abs(radius) + 1.0f))
        AnyIn(*buckets, consider);
    else
        for (int slot = 0; slot < static_cast<int>(_slots.size()); ++slot)
            if (_slots[slot].Source != Block::Air)
                consider(slot);
    return best < 0 ? std::nullopt : std::optional(_slots[best].At);
}

bool VoxelLights::IsLit(const Cell& c, float scale) const
{
    // The cell must lie inside the grid, as the index isn't checked here. Cell 130 is bit 2 of
    // word 2.
    if (_litDue || _litScale != scale)
        Refresh(scale);
    const int i = Index(c.X, c.Y, c.Z);
    return _litMask[i >> 6] >> (i & 63) & 1;
}

void VoxelLights::QueueMend(const Cell& at, int reach) const
{
    const int64_t side = 2 * int64_t(reach) + 1;
    // Counts the cells of each box, overlaps included, against a quarter of the grid. A reach of 8
    // makes 17 × 17 × 17 = 4913 cells; in a grid of 128 × 64 × 128 the quarter is 262144, so the
    // 54th such mend turns into a full redraw.
    _mendCells += side * side * std::min<int64_t>(side, _sizeY);
    const int64_t cells = int64_t(_sizeX) * _sizeY * _sizeZ;
    if (_mends.size() >= MendMost || _mendCells > cells / 4)
    {
        _litWhole = _litDue = true;
        _mends.clear();
        _mendCells = 0;
        return;
    }
    _mends.push_back({at, reach});
    _litDue = true;
}

void VoxelLights::Refresh(float scale) const
{
    if (_litMask.empty() || _litWhole || !std::isfinite(scale) || !std::isfinite(_litScale))
        return StampAll(scale);
    if (_litScale != scale)
    {
        // A new scale changes only the sources that dim. Each box takes the larger reach, so that
        // old light is wiped when the scale shrinks and new light fits when it grows.
        const int reach = std::max(StampReach(Block::Torch, _litScale), StampReach(Block::Torch, scale));
        for (const Slot& slot : _slots)
            if (Blocks::Dims(slot.Source))
            {
                QueueMend(slot.At, reach);
                if (_litWhole)
                    return StampAll(scale);
            }
        _litScale = scale;
    }
    // The order of mends doesn't matter: each redraws its box from the sources as they are now.
    for (const Mend& mend : _mends)
        MendAround(mend, scale);
    _mends.clear();
    _mendCells = 0;
    _litDue = false;
}

void VoxelLights::StampAll(float scale) const
{
    const size_t cells = static_cast<size_t>(_sizeX) * _sizeY * _sizeZ;
    // Rounded up to whole words: 100 cells need two.
    _litMask.assign((cells + 63) / 64, 0);
    ++WholeStamps;
    _litScale = scale;
    const Box everywhere{{0, 0, 0}, {_sizeX - 1, _sizeY - 1, _sizeZ - 1}};
    for (const Slot& slot : _slots)
        Stamp(slot, everywhere, scale);
    _litWhole = _litDue = false;
    _mends.clear();
    _mendCells = 0;
}

void VoxelLights::MendAround(const Mend& mend, float scale) const
{
    // The queued reach can be too small for the source that stands here now. A torch placed at
    // scale 0.5 but asked about at 1.0, with the mask already drawn at 1.0, gets no further mend
    // from Refresh, so its present reach is taken in here.
    const auto there = _slotOf.find(Index(mend.At.X, mend.At.Y, mend.At.Z));
    const Block source = there == _slotOf.end() ? Block::Air : _slots[there->second].Source;
    const Box box = Around(mend.At, std::max(mend.Reach, StampReach(source, scale)));
    for (int y = box.Min.Y; y <= box.Max.Y; ++y)
        for (int z = box.Min.Z; z <= box.Max.Z; ++z)
            for (int i = Index(box.Min.X, y, z), end = Index(box.Max.X, y, z); i <= end; ++i)
                _litMask[i >> 6] &= ~(uint64_t(1) << (i & 63));

    // Wiping the box also erased light from sources outside it. Those within the widest reach are
    // drawn again, clipped to the box because the bits beyond it weren't touched.
    const int reach = CellsOf(MostReach(scale));
    const Range buckets{std::max(0, box.Min.X - reach) >> BucketShift, std::min(_sizeX - 1, box.Max.X + reach) >> BucketShift,
                        std::max(0, box.Min.Z - reach) >> BucketShift, std::min(_sizeZ - 1, box.Max.Z + reach) >> BucketShift};
    AnyIn(buckets, [&](int slot) {
        Stamp(_slots[slot], box, scale);
        return false;
    });
}

void VoxelLights::Stamp(const Slot& slot, const Box& within, float scale) const
{
    const float radius = RadiusOf(slot.Source, scale);
    // Written this way round, a radius that isn't a number returns too, as do free slots.
    if (!(radius > 0.0f))
        return;
    const float square = radius * radius;
    const Box around = Around(slot.At, CellsOf(radius));
    const Cell lo{std::max(within.Min.X, around.Min.X), std::max(within.Min.Y, around.Min.Y),
                  std::max(within.Min.Z, around.Min.Z)};
    const Cell hi{std::min(within.Max.X, around.Max.X), std::min(within.Max.Y, around.Max.Y),
                  std::min(within.Max.Z, around.Max.Z)};
    for (int y = lo.Y; y <= hi.Y; ++y)
        for (int z = lo.Z; z <= hi.Z; ++z)
            for (int x = lo.X; x <= hi.X; ++x)
            {
                const int dx = x - slot.At.X, dy = y - slot.At.Y, dz = z - slot.At.Z;
                // With a radius of 7.5 the limit is 56.25: an offset of (7, 2, 1) gives 54 and is
                // lit, (7, 3, 0) gives 58 and is not.
                if (static_cast<float>(dx * dx + dy * dy + dz * dz) > square)
                    continue;
                const int i = Index(x, y, z);
                _litMask[i >> 6] |= uint64_t(1) << (i & 63);
            }
}

VoxelLights::Box VoxelLights::Around(const Cell& c, int reach) const
{
    // Cut to the grid, so the loops over a box may index the mask without further checks.
    return {{std::max(0, c.X - reach), std::max(0, c.Y - reach), std::max(0, c.Z - reach)},
            {std::min(_sizeX - 1, c.X + reach), std::min(_sizeY - 1, c.Y + reach), std::min(_sizeZ - 1, c.Z + reach)}};
}

}
