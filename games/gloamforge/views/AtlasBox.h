#pragma once

#include "engine/graphics/Renderer.h"

namespace Zuvo::Games::Gloamforge
{

/// Adds a box that is painted with a tile of the block atlas, 16 of its pixels a metre. Each side shows the tile from that pixel on,
/// so that boxes next to each other don't look alike.
void AtlasBox(MeshData& mesh, const Vec3& min, const Vec3& max, int tile, int x = 0, int y = 0);

/// One mesh that is filled anew whenever what it shows has changed.
class LiveMesh
{
public:
    LiveMesh(Object& root, const char* name, std::shared_ptr<Material> material);

    /// Empty, to be filled.
    MeshData& Refill();
    void Show(bool shown) { _renderer.SetEnabled(shown); }
    Mesh& Shape() { return *_renderer.Mesh; }

private:
    MeshRenderer& _renderer;    // lives as long as the root
};

}
