#pragma once

#include "games/gloamforge/views/IslandView.h"

namespace Zuvo::Games::Gloamforge
{

/// Pools of lava and the sea of the ember realm: slow glowing surfaces that bubble and throw embers.
class LavaSurface final : public IslandDetail
{
public:
    explicit LavaSurface(IslandView& view);

    /// Cells all over the sea to light it from.
    std::span<const Logic::Cell> SeaLights() const { return _seaLights; }

    void Changed(const Logic::Cell& cell, Logic::Block before, Logic::Block now) override;
    void Update() override;

    /// Every side of a square's lava that faces air.
    static void AddFaces(const Logic::VoxelGrid& world, const LandSquare& square, MeshData& mesh);

private:
    void FindSeaLights(const LandSquare& square);
    std::optional<Logic::Cell> SeaNear(float reach) const;
    void Bubble(const Logic::Cell& cell, const FloatRange& volume, const FloatRange& pitch) const;
    void ThrowEmbers(const Logic::Cell& cell) const;

    const std::shared_ptr<Material> _material;
    SquareLayer& _layer;
    bool _hasSea = false;
    std::vector<std::vector<Logic::Cell>> _lightsOf;    ///< by square
    std::vector<Logic::Cell> _seaLights;
    Every _bubble, _embers, _seaBubble, _seaEmbers;
};

}
