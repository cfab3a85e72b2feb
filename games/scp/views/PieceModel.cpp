#include "games/scp/views/PieceModel.h"

#include "platform/scenery/Build.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

PieceModel::PieceModel(std::string name, std::span<const Piece> pieces) : _name(std::move(name))
{
    std::vector<MeshMerge::Part> parts;
    for (const Piece& piece : pieces)
        parts.push_back({MeshOf(piece.Form), MaterialOf(piece.Tint, piece.Smoothness),
                         Compose(piece.Position, Euler(piece.Turn), piece.Scale)});
    _mesh = MeshMerge::Combine(parts, _materials, _name);
}

MeshRenderer& PieceModel::Show(Object& parent, const Vec3& at, const Quat& rotation) const
{
    Object& thing = parent.AddChild(_name);
    thing.SetLocalPose(at, rotation);
    return MeshMerge::Place(thing, _mesh, _materials, false);
}

MeshRenderer& AddCube(Object& parent, std::string name, std::shared_ptr<Material> material, const Vec3& at, const Vec3& size)
{
    auto& renderer =
        *Build::Part(parent, std::move(name), PrimitiveType::Cube, std::move(material), at, size).Get<MeshRenderer>();
    renderer.Casting = ShadowCasting::Off;
    return renderer;
}

void Wear(MeshRenderer& renderer, const std::shared_ptr<Material>& material)
{
    if (renderer.Materials.front() != material)
        renderer.Materials.front() = material;
}

}
