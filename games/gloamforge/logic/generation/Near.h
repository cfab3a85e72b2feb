#pragma once

#include <algorithm>
#include <vector>

#include "games/gloamforge/logic/world/Cell.h"

namespace Zuvo::Games::Gloamforge::Logic::WorldGen
{

/// Cells filed by where they stand, so that "is one near here" looks at a few of them. Cells come in a fixed order: file by
/// file, each in the order it was filled.
class Near
{
public:
    Near(int sizeX, int sizeZ, int bucket)
        : _bucket(bucket), _across(sizeX / bucket + 1), _along(sizeZ / bucket + 1),
          _buckets(static_cast<size_t>(_across) * _along)
    {
    }
    Near(int sizeX, int sizeZ, int bucket, const std::vector<Cell>& cells) : Near(sizeX, sizeZ, bucket)
    {
        for (const Cell& c : cells)
            Add(c);
    }

    void Add(const Cell& c)
    {
        _buckets[std::clamp(c.Z / _bucket, 0, _along - 1) * _across + std::clamp(c.X / _bucket, 0, _across - 1)].push_back(c);
    }

    /// Visits every cell whose column lies within reach on both axes, and some beyond, until `visit` answers true.
    template <typename Visit>
    bool Any(int x, int z, int reach, Visit&& visit) const
    {
        const int x0 = std::clamp((x - reach) / _bucket, 0, _across - 1), x1 = std::clamp((x + reach) / _bucket, 0, _across - 1);
        const int z0 = std::clamp((z - reach) / _bucket, 0, _along - 1), z1 = std::clamp((z + reach) / _bucket, 0, _along - 1);
        for (int row = z0; row <= z1; ++row)
            for (int column = x0; column <= x1; ++column)
                for (const Cell& c : _buckets[row * _across + column])
                    if (visit(c))
                        return true;
        return false;
    }

    /// Whether some cell differs by at most gap on x and on z.
    bool AnyBeside(int x, int z, int gap) const
    {
        return Any(x, z, gap, [&](const Cell& c) { return std::abs(c.X - x) <= gap && std::abs(c.Z - z) <= gap; });
    }
    /// The same on all three axes.
    bool AnyBeside(const Cell& at, int gap) const
    {
        return Any(at.X, at.Z, gap, [&](const Cell& c) {
            return std::abs(c.X - at.X) <= gap && std::abs(c.Y - at.Y) <= gap && std::abs(c.Z - at.Z) <= gap;
        });
    }

private:
    int _bucket, _across, _along;
    std::vector<std::vector<Cell>> _buckets;
};

}
