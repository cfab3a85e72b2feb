/*
 * Bakes one tile of walkable ground from collider triangles, by way of Recast. Bake lays a grid
 * over the tile and a border around it, has Add draw every source that touches it, then filters
 * the grid, keeps it clear of walls and splits it into layers that the caller owns. A step that
 * fails throws, and the grids made so far free themselves. Settings, bounds and sources are held
 * by reference and have to outlive the baker.
 */
#include "engine/navigation/TileBaker.h"

#include <stdexcept>

namespace Zuvo
{

namespace
{

struct CellsDeleter
{
    void operator()(rcHeightfield* cells) const { rcFreeHeightField(cells); }
    void operator()(rcCompactHeightfield* cells) const { rcFreeCompactHeightfield(cells); }
};

void Check(bool done)
{
    if (!done)
        throw std::runtime_error("The ground can't be baked: out of memory");
}

std::unique_ptr<rcHeightfield, CellsDeleter> MakeCells(rcContext& context, int width, int depth, const Vec3& min, const Vec3& max,
                                                       const NavigationSettings& settings)
{
    std::unique_ptr<rcHeightfield, CellsDeleter> cells(rcAllocHeightfield());
    Check(cells && rcCreateHeightfield(&context, *cells, width, depth, &min.x, &max.x, settings.CellSize, settings.CellHeight));
    return cells;
}

}

TileBaker::Layers TileBaker::Bake(int tileX, int tileZ)
{
    // Climb rounds down, height and radius round up, so that whole cells don't grant a higher step
    // or less room than was asked for. The defaults give 2, 15 and 2 cells.
    const int climb = static_cast<int>(_settings.Climb / _settings.CellHeight);
    const int height = static_cast<int>(std::ceil(_settings.Height / _settings.CellHeight));
    const int radius = static_cast<int>(std::ceil(_settings.Radius / _settings.CellSize));
    // Shows the tile what stands just beyond its edge, and takes the erosion that starts at the
    // grid's own rim. By default it is 5 cells, so a side has 96 + 10 = 106. The layers leave it
    // out again.
    const int border = radius + 3;
    const int side = _settings.TileCells + 2 * border;
    const float margin = static_cast<float>(border) * _settings.CellSize;

    Vec3 min = _world.Min + Vec3(static_cast<float>(tileX), 0.0f, static_cast<float>(tileZ)) * _settings.TileSize();
    min -= Vec3(margin, 0.0f, margin);
    const float reach = static_cast<float>(side) * _settings.CellSize;
    const Vec3 max{min.x + reach, _world.Max.y, min.z + reach};

    const auto solid = MakeCells(_context, side, side, min, max, _settings);
    for (const BakeSource& source : _sources)
        if (source.Box.Intersects({min, max}))
            Add(source, *solid);
    // The order matters: this makes low obstacles walkable where a step reaches them, and the next
    // two take away ledges and places without headroom. Run last, it could bring back what they
    // removed.
    rcFilterLowHangingWalkableObstacles(&_context, climb, *solid);
    rcFilterLedgeSpans(&_context, height, climb, *solid);
    rcFilterWalkableLowHeightSpans(&_context, height, *solid);

    const std::unique_ptr<rcCompactHeightfield, CellsDeleter> open(rcAllocCompactHeightfield());
    Check(open && rcBuildCompactHeightfield(&_context, height, climb, *solid, *open));
    Check(rcErodeWalkableArea(&_context, radius, *open));
    Layers layers(rcAllocHeightfieldLayerSet());
    Check(layers && rcBuildHeightfieldLayers(&_context, *open, border, height, *layers));
    return layers;
}

void TileBaker::Add(const BakeSource& source, rcHeightfield& cells)
{
    if (source.IsSolid)
        AddSolid(source, cells);
    else
        AddTriangles(source, cells);
}

void TileBaker::AddTriangles(const BakeSource& source, rcHeightfield& cells)
{
    const int count = static_cast<int>(source.Corners.size() / 3);
    // Triangles that are too steep are still drawn, without being walkable. At 45 degrees a
    // normal's y has to exceed about 0.707, so one that faces down fails too.
    _areas.assign(count, RC_NULL_AREA);
    const float walkable = std::cos(_settings.Slope * DegToRad);
    for (int i = 0; i < count; ++i)
    {
        const Vec3* corner = &source.Corners[i * 3];
        if (source.IsWalkable && Normalize(glm::cross(corner[1] - corner[0], corner[2] - corner[0])).y > walkable)
            _areas[i] = RC_WALKABLE_AREA;
    }
    const int climb = static_cast<int>(_settings.Climb / _settings.CellHeight);
    Check(rcRasterizeTriangles(&_context, &source.Corners[0].x, _areas.data(), count, cells, climb));
}

/// Its surface alone would leave floor inside: whoever is set down on a hill's foot would stand in a cave. So each column is
/// filled from the lowest to the highest cell.
void TileBaker::AddSolid(const BakeSource& source, rcHeightfield& cells)
{
    const auto cellAt = [&](float place, float start, int count)
    { return std::clamp(static_cast<int>(std::floor((place - start) / cells.cs)), 0, count - 1); };
    const Bounds& box = source.Box;
    // Clamped, for the box may reach beyond the grid. The + 1 makes right and far exclusive, and
    // the small grid at least one cell wide.
    const int left = cellAt(box.Min.x, cells.bmin[0], cells.width), right = cellAt(box.Max.x, cells.bmin[0], cells.width) + 1;
    const int near = cellAt(box.Min.z, cells.bmin[2], cells.height), far = cellAt(box.Max.z, cells.bmin[2], cells.height) + 1;
    const auto cornerOf = [&](int x, int z, float y)
    { return Vec3(cells.bmin[0] + static_cast<float>(x) * cells.cs, y, cells.bmin[2] + static_cast<float>(z) * cells.cs); };
    // Cell borders and lowest height are those of the big grid, so spans move over by adding left
    // and near, their heights unchanged.
    const Vec3 min = cornerOf(left, near, cells.bmin[1]), max = cornerOf(right, far, cells.bmax[1]);

    const auto surface = MakeCells(_context, right - left, far - near, min, max, _settings);
    AddTriangles(source, *surface);
    const int climb = static_cast<int>(_settings.Climb / _settings.CellHeight);
    for (int z = 0; z < surface->height; ++z)
        for (int x = 0; x < surface->width; ++x)
        {
            const rcSpan* lowest = surface->spans[x + z * surface->width];
            if (!lowest)
                continue;
            const rcSpan* highest = lowest;
            while (highest->next)
                highest = highest->next;
            // Spans from 4 to 5 and from 20 to 21 become one from 4 to 21; the top one decides
            // whether it is walkable.
            Check(rcAddSpan(&_context, cells, left + x, near + z, static_cast<unsigned short>(lowest->smin),
                            static_cast<unsigned short>(highest->smax), static_cast<unsigned char>(highest->area), climb));
        }
}

}
