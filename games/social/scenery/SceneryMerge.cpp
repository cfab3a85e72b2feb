#include "games/social/scenery/SceneryMerge.h"

#include <algorithm>

namespace Zuvo::Games::Social
{

using Platform::MeshMerge::Part;

void SceneryMerge::Add(std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material, const Vec3& position, const Vec3& scale,
                       const Quat& rotation, bool shadows)
{
    if (!mesh || !material)
        return;
    const std::pair cell(static_cast<int>(std::floor(position.x / Cell)), static_cast<int>(std::floor(position.z / Cell)));
    _cells[cell].push_back({std::move(mesh), std::move(material), Compose(position, rotation, scale), shadows});
}

void SceneryMerge::Add(const Piece& piece)
{
    Add(MeshOf(piece.Form), MaterialOf(piece), piece.Position, piece.Scale, Euler(piece.Turn));
}

void SceneryMerge::Add(std::span<const Piece> pieces, const Vec3& position, float heading, float size)
{
    const Quat turn = AngleAxis(heading, Up);
    for (const Piece& piece : pieces)
        Add(MeshOf(piece.Form), MaterialOf(piece), position + turn * (piece.Position * size), piece.Scale * size,
            turn * Euler(piece.Turn));
}

void SceneryMerge::Finish(Object& root, const std::string& name)
{
    for (const auto& [cell, parts] : _cells)
    {
        Platform::MeshMerge::MaterialList materials;
        if (auto mesh = Platform::MeshMerge::Combine(parts, materials, name))
            Platform::MeshMerge::Place(root.AddChild(name), std::move(mesh), std::move(materials),
                                       std::ranges::any_of(parts, &Part::Shadows));
    }
    _cells.clear();
}

}
