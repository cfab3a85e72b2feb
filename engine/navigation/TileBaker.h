#pragma once

#include <memory>
#include <vector>

#include <Recast.h>

#include "engine/navigation/NavigationMesh.h"

namespace Zuvo
{

/// One thing that the ground is baked from.
struct BakeSource
{
    std::vector<Vec3> Corners;    ///< Three per triangle, fronts clockwise.
    Bounds Box;
    bool IsSolid;                 ///< Convex: nothing is walkable inside it.
    bool IsWalkable;
};

/// Turns the triangles over a tile into layers of walkable cells.
class TileBaker
{
public:
    TileBaker(const NavigationSettings& settings, const Bounds& world, const std::vector<BakeSource>& sources)
        : _settings(settings), _world(world), _sources(sources)
    {
    }

    struct LayersDeleter
    {
        void operator()(rcHeightfieldLayerSet* layers) const { rcFreeHeightfieldLayerSet(layers); }
    };
    using Layers = std::unique_ptr<rcHeightfieldLayerSet, LayersDeleter>;
    Layers Bake(int tileX, int tileZ);

private:
    void Add(const BakeSource& source, rcHeightfield& cells);
    void AddSolid(const BakeSource& source, rcHeightfield& cells);
    void AddTriangles(const BakeSource& source, rcHeightfield& cells);

    const NavigationSettings& _settings;
    const Bounds& _world;
    const std::vector<BakeSource>& _sources;
    std::vector<unsigned char> _areas;
    rcContext _context{false};
};

}
