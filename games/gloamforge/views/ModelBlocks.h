#pragma once

#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// Blocks of one kind that have a shape of their own. All of them in a piece of land are one mesh.
class ModelBlocks : public IslandDetail
{
public:
    void Placed(const Logic::Cell& cell, Logic::Block block) override;
    void Removed(const Logic::Cell& cell, Logic::Block block) override;

protected:
    ModelBlocks(IslandView& view, Logic::Block block, DrawnPart::Look look);

    /// Adds one to the mesh, which has a sub-mesh for each material.
    virtual void Paint(const Logic::Cell& cell, MeshData& mesh) const = 0;

    const std::vector<Logic::Cell>& Cells() const { return View.Cells.Of(_block); }
    /// One that is there looks different from now on.
    void Repaint(const Logic::Cell& cell) { _layer.Add(cell); }
    /// All of them around a cell, if there are any.
    void RepaintBeside(const Logic::Cell& cell);

private:
    const Logic::Block _block;
    SquareLayer& _layer;
};

/// A cell's lower south-west corner, where its model begins.
inline Vec3 CornerOf(const Logic::Cell& cell) { return Vec3(cell.X, cell.Y, cell.Z); }

}
