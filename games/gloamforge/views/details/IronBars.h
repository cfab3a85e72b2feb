/*
 * Declares a block model whose shape depends on its neighbours.
 */
#pragma once

#include "games/gloamforge/views/ModelBlocks.h"

namespace Zuvo::Games::Gloamforge
{

/// Grilles on every open side of iron bars.
class IronBars final : public ModelBlocks
{
public:
    explicit IronBars(IslandView& view) : ModelBlocks(view, Logic::Block::IronBars, {"Iron bars", {view.Drawing.Lit()}, true}) {}

    // The kinds don't matter: any change may open or close a side of the bars next to it.
    void Changed(const Logic::Cell& cell, Logic::Block, Logic::Block) override { RepaintBeside(cell); }

private:
    void Paint(const Logic::Cell& cell, MeshData& mesh) const override;
};

}
