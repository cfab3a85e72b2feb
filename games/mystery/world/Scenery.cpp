/*
 * Gathers still things with their materials and placements, then merges them into few meshes under
 * a given object, all together or by ground cell; finishing empties the list, so it can be filled
 * again.
 */
#include "games/mystery/world/Scenery.h"

namespace Zuvo::Games::Mystery
{

void Scenery::Add(const std::shared_ptr<Mesh>& mesh, const std::shared_ptr<Material>& material, const Vec3& position, const Vec3& scale,
                  const Quat& rotation)
{
    _parts.push_back({mesh, material, Compose(position, rotation, scale)});
}

void Scenery::Show(Object& root, const std::string& name, const Parts& parts)
{
    Platform::MeshMerge::MaterialList materials;
    if (auto mesh = Platform::MeshMerge::Combine(parts, materials, name))
        Platform::MeshMerge::Place(root.AddChild(name), std::move(mesh), std::move(materials), true);
}

void Scenery::Finish(Object& root, const std::string& name)
{
    Show(root, name, _parts);
    _parts.clear();
}

void Scenery::FinishCells(Object& root, const std::string& name)
{
    std::map<std::pair<int, int>, Parts> cells;
    for (Platform::MeshMerge::Part& part : _parts)
    {
        const Vec3 place(part.Transform[3]);
        // Floor and not a bare cast, which would join the cells on both sides of zero: x at -10
        // belongs to cell -1, x at 10 to cell 0.
        cells[{static_cast<int>(std::floor(place.x / Cell)), static_cast<int>(std::floor(place.z / Cell))}].push_back(std::move(part));
    }
    for (const auto& [cell, parts] : cells)
        Show(root, name, parts);
    _parts.clear();
}

}
