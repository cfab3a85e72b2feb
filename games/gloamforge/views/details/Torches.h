#pragma once

#include "games/gloamforge/views/ModelBlocks.h"

namespace Zuvo::Games::Gloamforge
{

/// Torches stand on the ground, or lean away from the wall that holds them.
class Torches final : public ModelBlocks
{
public:
    explicit Torches(IslandView& view);

    void Placed(const Logic::Cell& cell, Logic::Block block) override;
    /// Those beside it may lose their hold, or find a better one.
    void Changed(const Logic::Cell& cell, Logic::Block, Logic::Block) override { RepaintBeside(cell); }

    /// Where a torch's foot is, and how it leans.
    static Mat4 PlaceOf(const Logic::VoxelGrid& world, const Logic::Cell& cell);

private:
    void Paint(const Logic::Cell& cell, MeshData& mesh) const override;
};

}
