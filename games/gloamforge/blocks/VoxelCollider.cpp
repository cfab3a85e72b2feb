/*
 * Answers the physics engine's questions about an island straight from its voxel grid, without a
 * stored mesh. Collect hands out boxes for bodies near a region, FindRayHit walks the grid for
 * rays, and Triangulate lists every face for those who need triangles. IslandGround puts such
 * colliders into the scene, with walls around the island, and a second one for cameras on a layer
 * of its own.
 */
#include "games/gloamforge/blocks/VoxelCollider.h"

#include "games/gloamforge/logic/world/VoxelMesher.h"
#include "platform/core/ZuvoLayers.h"

namespace Zuvo::Games::Gloamforge
{

using Logic::Cell;

Bounds VoxelCollider::Settle()
{
    return {Zero, Vec3(_grid->SizeX(), _grid->SizeY(), _grid->SizeZ())};
}

/// Blocks that stand on each other make one box: between two of them there is no edge to land on while falling past.
void VoxelCollider::Collect(const Bounds& region, const Vec3& origin, std::vector<NearSolid>& solids)
{
    const Cell low = Cell::Of(region.Min), high = Cell::Of(region.Max);
    // The region may reach past the island, so every axis is clamped; one that lies wholly outside
    // leaves the loops empty.
    const int x1 = std::min(high.X, _grid->SizeX() - 1), z1 = std::min(high.Z, _grid->SizeZ() - 1);
    const int y0 = std::max(low.Y, 0), y1 = std::min(high.Y, _grid->SizeY() - 1);
    for (int z = std::max(low.Z, 0); z <= z1; ++z)
        for (int x = std::max(low.X, 0); x <= x1; ++x)
            for (int y = y0; y <= y1; ++y)
            {
                const int bottom = y;
                // With blocks at 3, 4 and 5 and air at 6, the box spans 3 to 6. The loop's own
                // step then goes to 7, which skips only the cell just found open. A column that
                // goes on above the region is cut off at its top.
                while (y <= y1 && _grid->IsSolid(x, y, z) && _grid->Get(x, y, z) != _open)
                    ++y;
                if (y == bottom)
                    continue;
                const Bounds box{Vec3(x, bottom, z) - origin, Vec3(x + 1, y, z + 1) - origin};
                solids.push_back({SolidBox{box.Center(), glm::mat3(1.0f), box.Size() * 0.5f}, box, this});
            }
}

std::optional<float> VoxelCollider::FindRayHit(const Vec3& origin, const Vec3& way) const
{
    const float length = glm::length(way);
    // The length of `way` is the ray's reach, and the result is a share of it: a hit 2 m along a
    // way of 8 m gives 0.25.
    const std::optional<Logic::VoxelHit> hit = _grid->Raycast(origin, way, length, true);
    // From inside a block everything is unseen, as with other colliders.
    return hit && hit->Distance > 0.0f ? std::optional(hit->Distance / length) : std::nullopt;
}

void VoxelCollider::Triangulate(std::vector<Vec3>& corners) const
{
    Logic::ChunkMesh mesh;
    const Int3 count = Logic::VoxelMesher::Chunks(*_grid);
    for (int z = 0; z < count.z; ++z)
        for (int x = 0; x < count.x; ++x)
            for (int y = 0; y < count.y; ++y)
            {
                Logic::VoxelMesher::Build(*_grid, {x, y, z}, mesh, {}, false);
                // Hidden faces are included, as they are solid even if no one draws them. Every
                // three corners make one triangle.
                for (const std::vector<uint32_t>* triangles : {&mesh.Lit, &mesh.Glow, &mesh.Hidden})
                    for (const uint32_t corner : *triangles)
                        corners.push_back(mesh.Positions[corner]);
            }
}

void IslandGround::Build(Object& parent, std::shared_ptr<const Logic::VoxelGrid> grid)
{
    constexpr float AboveTop = 10.0f, Thick = 1.0f;
    const float x = static_cast<float>(grid->SizeX()), z = static_cast<float>(grid->SizeZ());
    const float height = static_cast<float>(grid->SizeY()) + AboveTop;
    const auto place = [&](const char* name) -> Object&
    {
        Object& object = parent.AddChild(name);
        object.SetLayer(Platform::ZuvoLayers::World());
        return object;
    };
    // Each wall stands on height 0 and rises 10 above the grid. Its inner side is flush with the
    // edge: EdgeW is centred at -0.5 and 1 thick, so it spans -1 to 0. The extra 2 in length
    // closes the corners.
    const auto wall = [&](const char* name, float atX, float atZ, float sizeX, float sizeZ)
    { place(name).Add<BoxCollider>(Vec3(sizeX, height, sizeZ), Vec3(atX, height / 2.0f, atZ)); };

    // The grid is moved away here, so its sizes have to be read before.
    place("Blocks").Add<VoxelCollider>(std::move(grid));
    wall("EdgeW", -Thick / 2.0f, z / 2.0f, Thick, z + 2.0f);
    wall("EdgeE", x + Thick / 2.0f, z / 2.0f, Thick, z + 2.0f);
    wall("EdgeS", x / 2.0f, -Thick / 2.0f, x + 2.0f, Thick);
    wall("EdgeN", x / 2.0f, z + Thick / 2.0f, x + 2.0f, Thick);
}

void IslandGround::StopCameras(Object& parent, std::shared_ptr<const Logic::VoxelGrid> grid)
{
    // The layer belongs to the object, so this collider needs one of its own. Both share one grid,
    // and an edit counts for both.
    Object& object = parent.AddChild("CameraStop");
    object.SetLayer(Platform::ZuvoLayers::Overhead());
    object.Add<VoxelCollider>(std::move(grid), Logic::Block::Leaves);
}

}
