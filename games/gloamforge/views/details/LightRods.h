#pragma once

#include "games/gloamforge/views/CraftSounds.h"
#include "games/gloamforge/views/ModelBlocks.h"

namespace Zuvo::Games::Gloamforge
{

/// Glowing posts of the far isles. The nearest hums.
class LightRods final : public ModelBlocks
{
public:
    explicit LightRods(IslandView& view);

    void Update() override { _hum.PlayNearest(Cells(), View.Focus, View.Now, 0.22f); }

private:
    void Paint(const Logic::Cell& cell, MeshData& mesh) const override;

    NearLoop _hum;
};

}
