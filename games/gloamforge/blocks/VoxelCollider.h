#pragma once

#include <memory>

#include "engine/physics/Collider.h"
#include "games/gloamforge/logic/world/VoxelGrid.h"

namespace Zuvo::Games::Gloamforge
{

/// A whole island as one solid, read from its grid whenever somebody asks. An edit counts in the very next move or ray, the
/// ground is there wherever one arrives, and it takes neither memory nor time to build: a server holds hundreds of islands.
/// Cells are metres of the world, wherever the object stands.
class VoxelCollider final : public Collider
{
public:
    /// Bodies pass through blocks of the kind `open`. Rays don't.
    explicit VoxelCollider(std::shared_ptr<const Logic::VoxelGrid> grid, Logic::Block open = Logic::Block::Air) : _grid(std::move(grid)), _open(open)
    {}

    void Triangulate(std::vector<Vec3>& corners) const override;
    bool IsConvex() const override { return false; }

private:
    Bounds Settle() override;
    void Collect(const Bounds& region, const Vec3& origin, std::vector<NearSolid>& solids) override;
    std::optional<float> FindRayHit(const Vec3& origin, const Vec3& way) const override;

    std::shared_ptr<const Logic::VoxelGrid> _grid;
    const Logic::Block _open;
};

namespace IslandGround
{

/// Makes an island solid, below that object: its blocks, and walls around them that nobody sees or climbs.
void Build(Object& parent, std::shared_ptr<const Logic::VoxelGrid> grid);
/// Stops cameras that mind nothing but `ZuvoLayers::Overhead`: they may stand in leaves, whose insides nobody sees.
void StopCameras(Object& parent, std::shared_ptr<const Logic::VoxelGrid> grid);

}

}
