#pragma once

#include "engine/graphics/Light.h"
#include "games/gloamforge/views/ModelBlocks.h"

namespace Zuvo::Games::Gloamforge
{

/// Shining patches on the walls beside a cell, or else on its ceiling or floor. Two of them give a little light.
class GlowLichen final : public ModelBlocks
{
public:
    explicit GlowLichen(IslandView& view);

    /// Walls come and go.
    void Changed(const Logic::Cell& cell, Logic::Block, Logic::Block) override { RepaintBeside(cell); }
    void Update() override;

    /// The sides of a cell that carry patches.
    static std::vector<int> Grown(const Logic::VoxelGrid& world, const Logic::Cell& cell);

private:
    void Paint(const Logic::Cell& cell, MeshData& mesh) const override;
    void PlaceLights();

    std::array<Light*, 2> _lights;
    Every _pick;
};

}
