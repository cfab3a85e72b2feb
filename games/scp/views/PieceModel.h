#pragma once

#include <span>

#include "engine/graphics/Renderer.h"
#include "platform/scenery/MeshMerge.h"
#include "platform/scenery/Pieces.h"

namespace Zuvo::Games::Scp
{

using Platform::Piece;
using Platform::Shape;
inline constexpr float Glows = Platform::Glows;

/// Coloured shapes merged to one mesh, to be shown many times.
class PieceModel
{
public:
    PieceModel(std::string name, std::span<const Piece> pieces);

    /// On a new child. Throws no shadow.
    MeshRenderer& Show(Object& parent, const Vec3& at = Zero, const Quat& rotation = NoRotation) const;

private:
    std::string _name;
    std::shared_ptr<Mesh> _mesh;
    Platform::MeshMerge::MaterialList _materials;
};

/// A cube of its own, for what changes its look or moves.
MeshRenderer& AddCube(Object& parent, std::string name, std::shared_ptr<Material> material, const Vec3& at, const Vec3& size);
/// Materials change only when they must: batches stay as they are.
void Wear(MeshRenderer& renderer, const std::shared_ptr<Material>& material);

}
