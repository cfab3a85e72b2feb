/*
 * Sorts round blockers into a grid of square cells and answers from it what stands near a point
 * and whether a straight way or line of sight is free. The constructor files each blocker under
 * every cell that its bounding square touches, and the queries hand their tests to `AnyNear`. One
 * blocker can therefore lie in several cells.
 */
#include "games/quillnap/logic/map/BlockerGrid.h"

#include <algorithm>

#include "games/quillnap/logic/map/Cm.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Quillnap::Logic
{

using Platform::Logic::Flat::DistanceXZ;

BlockerGrid::BlockerGrid(std::vector<Blocker> blockers, const GridArea& area)
    : _blockers(std::move(blockers)), _minX(area.MinX), _minZ(area.MinZ), _cell(area.Cell),
      _columns(std::max(1, static_cast<int>(std::ceil((area.MaxX - area.MinX) / area.Cell)))),
      _rows(std::max(1, static_cast<int>(std::ceil((area.MaxZ - area.MinZ) / area.Cell))))
{
    // Cells hold positions in `_blockers`, not copies, so that list must keep its order. An area
    // 100 wide with cells of 30 gets 4 columns.
    _cells.resize(static_cast<size_t>(_columns) * _rows);
    for (int i = 0; i < static_cast<int>(_blockers.size()); ++i)
    {
        const Blocker& b = _blockers[i];
        const Cells cells = Range(b.X - b.Radius, b.Z - b.Radius, b.X + b.Radius, b.Z + b.Radius);
        for (int row = cells.Row0; row <= cells.Row1; ++row)
            for (int column = cells.Column0; column <= cells.Column1; ++column)
                _cells[column + row * _columns].push_back(i);
    }
}

BlockerGrid::Cells BlockerGrid::Range(float x0, float z0, float x1, float z1) const
{
    // Clamping before the cast puts whatever lies outside the area into a border cell: with 4
    // columns, -2 becomes 0 and 9 becomes 3.
    const auto cell = [this](float v, float min, int count) {
        // In this order a position that isn't a number falls into the first cell, not out of the grid.
        return static_cast<int>(std::max(0.0f, std::min(std::floor((v - min) / _cell), static_cast<float>(count - 1))));
    };
    return {cell(x0, _minX, _columns), cell(z0, _minZ, _rows), cell(x1, _minX, _columns), cell(z1, _minZ, _rows)};
}

void BlockerGrid::Near(const Vec3& position, float range, std::vector<Blocker>& into) const
{
    into.clear();
    AnyNear(position, range, [&into](const Blocker& b) {
        // A blocker that spans several cells may turn up again, so its `Index` is compared with
        // those already collected.
        if (std::none_of(into.begin(), into.end(), [&b](const Blocker& known) { return known.Index == b.Index; }))
            into.push_back(b);
        return false;
    });
}

bool BlockerGrid::ClearWay(const Vec3& a, const Vec3& b, float margin) const
{
    const Vec3 middle{(a.x + b.x) / 2.0f, 0.0f, (a.z + b.z) / 2.0f};
    return !AnyNear(middle, DistanceXZ(a, b) / 2.0f + margin + 0.01f, [&](const Blocker& c) {
        const float reach = c.Radius + margin;
        // Whoever already stands within reach is stopped only when heading inwards, and can still
        // walk out. With the centre at x 0 and a at x 1, going to x 5 gives 4 and is free; going
        // to x -5 gives -6 and is blocked.
        if (DistanceXZ(a, c.Centre()) < reach)
            return (b.x - a.x) * (a.x - c.X) + (b.z - a.z) * (a.z - c.Z) < 0.0f;
        return SegmentDistance(a, b, c.Centre()) < reach;
    });
}

bool BlockerGrid::ClearSight(const Vec3& a, const Vec3& b) const
{
    constexpr float Graze = 0.15f;
    const float length = DistanceXZ(a, b);
    if (length < 0.0001f)
        return true;
    const Vec3 middle{(a.x + b.x) / 2.0f, 0.0f, (a.z + b.z) / 2.0f};
    return !AnyNear(middle, length / 2.0f + 0.01f, [&](const Blocker& c) {
        // A line may clip the outer 0.15 of a blocker and still count as clear, so blockers of
        // that radius or less hide nothing, nor does lava.
        const float hidden = c.Radius - Graze;
        return !c.Lava && hidden > 0.0f && SegmentDistance(a, b, c.Centre()) < hidden;
    });
}

}
