#pragma once

#include <optional>
#include <span>
#include <vector>

#include "base/Event.h"
#include "games/gloamforge/logic/world/Block.h"
#include "games/gloamforge/logic/world/Cell.h"
#include "games/gloamforge/logic/world/VoxelLights.h"

namespace Zuvo::Games::Gloamforge::Logic
{

/// What a ray met first.
struct VoxelHit
{
    Logic::Cell Cell;
    Logic::Cell Before;    ///< Where the ray was just before: the place for a new block. `Cell` itself for a ray from inside.
    float Distance = 0.0f;
    Vec3 Point{};
};

/// A stage's box of blocks, one byte a cell. Beside and above it lies air, below it bedrock, or air with `VoidBelow`.
/// Used by one thread at a time, readers included: questions about light bring their answers up to date as they go.
class VoxelGrid
{
public:
    static constexpr int MaxSize = 1024;

    /// All air. Sizes are 1 to 1024, else std::out_of_range.
    VoxelGrid(int sizeX, int sizeY, int sizeZ);
    VoxelGrid(VoxelGrid&&) = default;
    VoxelGrid& operator=(VoxelGrid&&) = default;

    /// Raised by `Set` after a cell changed: (cell, before, after). Light is up to date by then.
    Event<Cell, Block, Block> Changed;
    float LightScale = 1.0f;    ///< Factor on the reach of torches; other lights keep theirs.
    bool VoidBelow = false;

    int SizeX() const { return _sizeX; }
    int SizeY() const { return _sizeY; }
    int SizeZ() const { return _sizeZ; }
    int CellCount() const { return static_cast<int>(_cells.size()); }

    bool In(int x, int y, int z) const
    {
        return static_cast<unsigned>(x) < static_cast<unsigned>(_sizeX) &&
               static_cast<unsigned>(y) < static_cast<unsigned>(_sizeY) &&
               static_cast<unsigned>(z) < static_cast<unsigned>(_sizeZ);
    }
    bool In(const Cell& c) const { return In(c.X, c.Y, c.Z); }
    /// x runs fastest, then z, then y.
    int Index(int x, int y, int z) const { return x + _sizeX * (z + y * _sizeZ); }
    int Index(const Cell& c) const { return Index(c.X, c.Y, c.Z); }
    Cell CellAt(int index) const { return {index % _sizeX, index / _sizeX / _sizeZ, index / _sizeX % _sizeZ}; }

    Block Get(int x, int y, int z) const
    {
        if (In(x, y, z))
            return static_cast<Block>(_cells[Index(x, y, z)]);
        return y < 0 && !VoidBelow ? Block::Bedrock : Block::Air;
    }
    Block Get(const Cell& c) const { return Get(c.X, c.Y, c.Z); }
    bool IsSolid(int x, int y, int z) const { return Blocks::IsSolid(Get(x, y, z)); }
    bool IsSolid(const Cell& c) const { return IsSolid(c.X, c.Y, c.Z); }

    /// False when nothing changed: outside the grid, or the block was there already.
    bool Set(const Cell& c, Block b);
    /// For building worlds: tells nobody, and ignores cells outside.
    void SetQuiet(int x, int y, int z, Block b)
    {
        if (!In(x, y, z))
            return;
        uint8_t& cell = _cells[Index(x, y, z)];
        const Block before = static_cast<Block>(cell);
        cell = static_cast<uint8_t>(b);
        if (Blocks::LightRadius(before) > 0.0f || Blocks::LightRadius(b) > 0.0f)
            _lights.Edit({x, y, z}, before, b, LightScale);
    }
    void SetQuiet(const Cell& c, Block b) { SetQuiet(c.X, c.Y, c.Z, b); }

    /// The cells of all light sources.
    std::vector<Cell> Lights() const { return _lights.Cells(); }
    int LightCount() const { return _lights.Count(); }
    int LitWholeStamps() const { return _lights.WholeStamps; }
    /// Whether some source's light, made wider by a margin, reaches the point.
    bool InLight(const Vec3& point, float margin) const { return _lights.Reaches(point, margin, LightScale); }
    std::optional<Cell> NearestLight(const Vec3& point, float radius) const { return _lights.Nearest(point, radius); }
    /// The quick answer for a whole cell; false outside the grid.
    bool LitCell(const Cell& c) const { return In(c) && _lights.IsLit(c, LightScale); }

    /// Whether a body `height` cells tall can stand with its feet here.
    bool CanStand(int x, int y, int z, int height) const;
    bool CanStand(const Cell& c, int height) const { return CanStand(c.X, c.Y, c.Z, height); }
    /// The nearest standing height in a column at or beyond `from`, or −1; never 0.
    int StandAtOrAbove(int x, int from, int z, int height) const;
    int StandAtOrBelow(int x, int from, int z, int height) const;
    /// Whether whoever falls here from below this height falls out of the world.
    bool OverVoid(int x, int z, int belowY) const;
    /// Just above the column's highest solid cell; −1 when there is none or it is the grid's top.
    int Surface(int x, int z) const;

    /// The first block on the way that is not air, or the first solid one. Looks at 512 cells at most.
    std::optional<VoxelHit> Raycast(const Vec3& origin, const Vec3& direction, float maxDistance, bool solidOnly) const;
    /// Whether nothing solid lies between. The last 5 cm don't count, so one can look at a block's own face.
    bool LineOfSight(const Vec3& from, const Vec3& to) const;

    /// Both replace every cell and raise no event. Another size is std::invalid_argument.
    void CopyFrom(const VoxelGrid& other);
    void LoadCells(std::span<const uint8_t> cells);
    std::span<const uint8_t> RawCells() const { return _cells; }

private:
    int _sizeX, _sizeY, _sizeZ;
    std::vector<uint8_t> _cells;
    VoxelLights _lights;
};

}
