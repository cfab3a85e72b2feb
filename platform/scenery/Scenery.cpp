#include "platform/scenery/Scenery.h"

#include <map>

#include "engine/world/Object.h"

namespace Zuvo::Platform
{

namespace
{

void Show(Object& object, const std::vector<MeshMerge::Part>& parts, bool shadows)
{
    MeshMerge::MaterialList materials;
    if (auto mesh = MeshMerge::Combine(parts, materials, object.Name))
        MeshMerge::Place(object, std::move(mesh), std::move(materials), shadows).IsScenery = true;
}

}

void Scenery::Add(std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material, const Vec3& position, const Vec3& scale,
                  const Quat& rotation)
{
    _parts.push_back({std::move(mesh), std::move(material), _origin * Compose(position, rotation, scale)});
}

void Scenery::Add(std::span<const Piece> pieces, const Mat4& place)
{
    for (const Piece& piece : pieces)
        _parts.push_back({MeshOf(piece.Form), MaterialOf(piece.Tint, piece.Smoothness),
                          _origin * place * Compose(piece.Position, Euler(piece.Turn), piece.Scale)});
}

void Scenery::Finish(Object& object, bool shadows)
{
    Show(object, _parts, shadows);
    _parts.clear();
}

void Scenery::FinishCells(Object& root, const std::string& name, bool shadows)
{
    std::map<std::pair<int, int>, std::vector<MeshMerge::Part>> cells;
    for (MeshMerge::Part& part : _parts)
    {
        const Vec3 place(part.Transform[3]);
        cells[{RoundToInt(place.x / Cell), RoundToInt(place.z / Cell)}].push_back(std::move(part));
    }
    for (const auto& [cell, parts] : cells)
        Show(root.AddChild(name), parts, shadows);
    _parts.clear();
}

}
