#pragma once

#include <algorithm>
#include <vector>

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// Says at once whether a square of columns holds a marked one.
class ColumnCounts
{
public:
    ColumnCounts(int sizeX, int sizeZ) : _sizeX(sizeX), _sizeZ(sizeZ), _sum(static_cast<size_t>(sizeX + 1) * (sizeZ + 1)) {}

    /// Marks the columns whose value is another one.
    void Count(const std::vector<int>& values, int unmarked)
    {
        for (int z = 0; z < _sizeZ; ++z)
            for (int x = 0, row = 0; x < _sizeX; ++x)
            {
                row += values[z * _sizeX + x] != unmarked;
                At(x + 1, z + 1) = At(x + 1, z) + row;
            }
    }

    /// With `onGrid` a square that sticks out holds one too.
    bool NoneAround(int x, int z, int margin, bool onGrid) const
    {
        if (onGrid && (x < margin || z < margin || x + margin >= _sizeX || z + margin >= _sizeZ))
            return false;
        const int x0 = std::max(0, x - margin), x1 = std::min(_sizeX, x + margin + 1);
        const int z0 = std::max(0, z - margin), z1 = std::min(_sizeZ, z + margin + 1);
        return x0 >= x1 || z0 >= z1 || At(x1, z1) - At(x0, z1) - At(x1, z0) + At(x0, z0) == 0;
    }

private:
    int& At(int x, int z) { return _sum[static_cast<size_t>(z) * (_sizeX + 1) + x]; }
    int At(int x, int z) const { return _sum[static_cast<size_t>(z) * (_sizeX + 1) + x]; }

    int _sizeX, _sizeZ;
    std::vector<int> _sum;    ///< marked columns before (x, z) on both axes
};

}
