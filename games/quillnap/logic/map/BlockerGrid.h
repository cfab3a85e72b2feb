#pragma once

#include <cmath>
#include <vector>

#include "games/quillnap/logic/map/MapRecords.h"

namespace Zuvo::Games::Quillnap::Logic
{

/// The ground that a grid covers. What stands outside is filed in the border cells and still found.
struct GridArea
{
    float MinX, MaxX, MinZ, MaxZ;
    float Cell = 10.0f;
};

/// The solid circles of a map, filed by where they stand: a question costs a few cells instead of thousands of circles.
class BlockerGrid
{
public:
    BlockerGrid() = default;
    BlockerGrid(std::vector<Blocker> blockers, const GridArea& area);

    const std::vector<Blocker>& Blockers() const { return _blockers; }

    /// Every blocker whose circle comes within the range, once each, in the order met.
    void Near(const Vec3& position, float range, std::vector<Blocker>& into) const;

    /// Whether the test holds for any of them. It may see one blocker several times.
    template <typename Test>
    bool AnyNear(const Vec3& position, float range, Test&& test) const
    {
        const Cells cells = Range(position.x - range, position.z - range, position.x + range, position.z + range);
        for (int row = cells.Row0; row <= cells.Row1; ++row)
            for (int column = cells.Column0; column <= cells.Column1; ++column)
                for (int i : _cells[column + row * _columns])
                {
                    const Blocker& b = _blockers[i];
                    const float x = position.x - b.X, z = position.z - b.Z, reach = b.Radius + range;
                    if (x * x + z * z <= reach * reach && test(b))
                        return true;
                }
        return false;
    }
    bool AnyNear(const Vec3& position, float range) const
    {
        return AnyNear(position, range, [](const Blocker&) { return true; });
    }

    /// Whether a body can walk straight from a to b with this much room beside it. Out of a blocker is always free.
    bool ClearWay(const Vec3& a, const Vec3& b, float margin) const;

    /// Whether a sees b. A line may graze a rim by 15 cm, and lava hides nobody.
    bool ClearSight(const Vec3& a, const Vec3& b) const;

private:
    struct Cells
    {
        int Column0, Row0, Column1, Row1;
    };
    Cells Range(float x0, float z0, float x1, float z1) const;

    std::vector<Blocker> _blockers;
    std::vector<std::vector<int>> _cells;
    float _minX = 0.0f, _minZ = 0.0f, _cell = 1.0f;
    int _columns = 0, _rows = 0;
};

}
