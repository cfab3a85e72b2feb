#pragma once

#include "games/gloamforge/views/CraftSounds.h"
#include "games/gloamforge/views/ModelBlocks.h"

namespace Zuvo::Games::Gloamforge
{

/// The isles' gateways: a disc of void in each that faces where travellers step out.
class Gates final : public ModelBlocks
{
public:
    explicit Gates(IslandView& view);

    /// The lower cell of each gate that shows.
    std::span<const Logic::Cell> Feet() const { return _feet; }
    /// In front of the disc.
    Vec3 LightSpot(const Logic::Cell& feet) const;

    void Changed(const Logic::Cell& cell, Logic::Block before, Logic::Block now) override;
    void Update() override;

    /// The side that a gate faces: toward its exit, else away from the wall behind it.
    static std::optional<Logic::Cell> FrontOf(const Logic::StageWorld& gen, const Logic::Cell& feet);

private:
    Gates(IslandView& view, std::shared_ptr<Material> material);
    void Paint(const Logic::Cell& cell, MeshData& mesh) const override;
    bool IsFeet(const Logic::Cell& cell) const { return View.World.Get(cell.Offset(0, -1, 0)) != Logic::Block::Gateway; }

    const std::shared_ptr<Material> _void;
    std::vector<Logic::Cell> _feet;
    bool _counted = false;
    NearLoop _hum;
};

}
