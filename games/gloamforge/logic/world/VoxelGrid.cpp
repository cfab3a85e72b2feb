/*
 * Stores a stage's blocks and answers questions about standing, falling and sight. Reads go
 * through `Get`, which has an answer for cells outside the grid too, so the searches here need few
 * bounds checks of their own. The light sources are kept in a separate index that must follow each
 * change to the cells: single edits pass it on through `SetQuiet`, while the two bulk loads
 * rebuild it.
 */
#include "games/gloamforge/logic/world/VoxelGrid.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

namespace Zuvo::Games::Gloamforge::Logic
{

namespace
{

int CheckedSize(int size)
{
    // Checked before the cells are allocated. At most 1024 × 1024 × 1024 cells means that each
    // index fits an int.
    if (size < 1 || size > VoxelGrid::MaxSize)
        throw std::out_of_range("A grid is 1 to 1024 cells long on each side");
    return size;
}

/// One axis of a ray's walk from cell to cell.
struct Walk
{
    int Step = 0;
    float Next = std::numeric_limits<float>::infinity();    ///< how far along the ray its next border lies
    float Between = std::numeric_limits<float>::infinity();

    Walk(float origin, int cell, float direction)
    {
        // An axis the ray doesn't move along keeps its border at infinity, so it is not chosen
        // while another axis has a finite one.
        if (direction == 0.0f)
            return;
        Step = direction > 0.0f ? 1 : -1;
        Between = std::abs(1.0f / direction);
        const float at = static_cast<float>(cell);
        // With origin 2.25 in cell 2 and direction 0.5, borders lie 2 apart along the ray and the
        // first comes at 2 × (3 − 2.25) = 1.5. With direction −0.5 it comes at 2 × (2.25 − 2) =
        // 0.5.
        Next = Between * (direction > 0.0f ? at + 1.0f - origin : origin - at);
    }

    /// Crosses the border; the ray is then this long.
    float Cross(int& cell)
    {
        cell += Step;
        const float crossed = Next;
        Next += Between;
        return crossed;
    }
};

}

VoxelGrid::VoxelGrid(int sizeX, int sizeY, int sizeZ)
    : _sizeX(CheckedSize(sizeX)), _sizeY(CheckedSize(sizeY)), _sizeZ(CheckedSize(sizeZ)),
      _cells(static_cast<size_t>(sizeX) * sizeY * sizeZ), _lights(sizeX, sizeY, sizeZ)
{
}

bool VoxelGrid::Set(const Cell& c, Block b)
{
    if (!In(c))
        return false;
    const Block before = Get(c);
    if (before == b)
        return false;
    SetQuiet(c, b);
    Changed.Raise(c, before, b);
    return true;
}

bool VoxelGrid::CanStand(int x, int y, int z, int height) const
{
    // Only the feet must be inside the grid; a head may rise above its top, where there is air.
    if (!In(x, y, z) || !IsSolid(x, y - 1, z))
        return false;
    for (int up = 0; up < height; ++up)
        if (IsSolid(x, y + up, z))
            return false;
    return true;
}

int VoxelGrid::StandAtOrAbove(int x, int from, int z, int height) const
{
    for (int y = std::max(1, from); y < _sizeY; ++y)
        if (CanStand(x, y, z, height))
            return y;
    return -1;
}

int VoxelGrid::StandAtOrBelow(int x, int from, int z, int height) const
{
    for (int y = std::min(_sizeY - 1, from); y >= 1; --y)
        if (CanStand(x, y, z, height))
            return y;
    return -1;
}

bool VoxelGrid::OverVoid(int x, int z, int belowY) const
{
    if (!VoidBelow)
        return false;
    // The cell at `belowY` itself isn't looked at. Columns beside the grid are air all the way
    // down, so they count as void.
    for (int y = std::min(belowY, _sizeY) - 1; y >= 0; --y)
        if (IsSolid(x, y, z))
            return false;
    return true;
}

int VoxelGrid::Surface(int x, int z) const
{
    if (!In(x, 0, z))
        return -1;
    for (int y = _sizeY - 1; y >= 0; --y)
        if (IsSolid(x, y, z))
            return y == _sizeY - 1 ? -1 : y + 1;
    return -1;
}

std::optional<VoxelHit> VoxelGrid::Raycast(const Vec3& origin, const Vec3& direction, float maxDistance, bool solidOnly) const
{
    constexpr int MostCells = 512;
    const float square = glm::dot(direction, direction);
    if (square < 1e-10f)
        return std::nullopt;
    const Vec3 way = direction / std::sqrt(square);

    Cell at = Cell::Of(origin), before = at;
    Walk x(origin.x, at.X, way.x), y(origin.y, at.Y, way.y), z(origin.z, at.Z, way.z);
    float distance = 0.0f;
    // `distance` is where the ray entered the cell `at`, so a block counts when its near face lies
    // within the limit.
    for (int i = 0; i < MostCells && distance <= maxDistance; ++i)
    {
        const Block b = Get(at);
        if (b != Block::Air && (!solidOnly || Blocks::IsSolid(b)))
            return VoxelHit{at, before, distance, origin + way * distance};
        before = at;
        // One border is crossed per step. Where two are equally far, the later axis goes first and
        // the other follows at the same distance, so a ray through an edge still visits a cell
        // beside it.
        if (x.Next < y.Next && x.Next < z.Next)
            distance = x.Cross(at.X);
        else if (y.Next < z.Next)
            distance = y.Cross(at.Y);
        else
            distance = z.Cross(at.Z);
    }
    return std::nullopt;
}

bool VoxelGrid::LineOfSight(const Vec3& from, const Vec3& to) const
{
    const Vec3 way = to - from;
    const float length = std::sqrt(glm::dot(way, way));
    if (length < 1e-4f)
        return true;
    const std::optional<VoxelHit> hit = Raycast(from, way, length, true);
    // At a length of 10 a block met at 9.96 doesn't hide the target, while one met at 9.9 does.
    return !hit || hit->Distance >= length - 0.05f;
}

void VoxelGrid::CopyFrom(const VoxelGrid& other)
{
    if (_sizeX != other._sizeX || _sizeY != other._sizeY || _sizeZ != other._sizeZ)
        throw std::invalid_argument("Size differs");
    _cells = other._cells;
    // The cells are already the new ones, so `Get` below reads the right source. Each light is
    // entered as if it replaced air, because the index was just emptied.
    _lights.Clear();
    for (const Cell& light : other.Lights())
        _lights.Edit(light, Block::Air, Get(light), LightScale);
    _lights.RefreshAll();
}

void VoxelGrid::LoadCells(std::span<const uint8_t> cells)
{
    if (cells.size() != _cells.size())
        throw std::invalid_argument("Size differs");
    std::copy(cells.begin(), cells.end(), _cells.begin());
    _lights.Clear();
    for (int i = 0; i < CellCount(); ++i)
        if (const Block b = static_cast<Block>(_cells[i]); Blocks::LightRadius(b) > 0.0f)
            _lights.Edit(CellAt(i), Block::Air, b, LightScale);
    _lights.RefreshAll();
}

}
