/*
 * Keeps a layer of meshes in step with the blocks of one kind: placed, removed and repainted cells
 * go to the layer, whose callback has the subclass paint a square's cells.
 */
#include "games/gloamforge/views/ModelBlocks.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

// The callback uses `_layer` and the pure virtual `Paint`, so it must not run before construction
// is complete.
ModelBlocks::ModelBlocks(IslandView& view, Block block, DrawnPart::Look look)
    : IslandDetail(view),
      _block(block),
      _layer(view.Drawing.AddLayer(look, [this, parts = look.Materials.size()](const LandSquare& square, MeshData& mesh)
      {
          mesh.Triangles.resize(parts);
          for (const Cell& cell : _layer.CellsOf(square.Index))
              Paint(cell, mesh);
      }))
{
}

void ModelBlocks::Placed(const Cell& cell, Block block)
{
    if (block == _block)
        _layer.Add(cell);
}

void ModelBlocks::Removed(const Cell& cell, Block block)
{
    if (block == _block)
        _layer.Remove(cell);
}

void ModelBlocks::RepaintBeside(const Cell& cell)
{
    for (const Cell& side : Sides)
        if (View.World.Get(cell + side) == _block)
            Repaint(cell + side);
}

}
