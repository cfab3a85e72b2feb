#pragma once

#include <span>
#include <string>
#include <vector>

#include "platform/scenery/MeshMerge.h"
#include "platform/scenery/Pieces.h"
#include "platform/scenery/PrimitiveMeshes.h"

namespace Zuvo::Platform
{

/// Collects the many small shapes that a world is made of, to show them as few meshes. Places are those of the object it is
/// finished on.
class Scenery
{
public:
    static constexpr float Cell = 48.0f;    ///< Metres: what lies further apart is drawn apart.

    void Add(std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material, const Vec3& position, const Vec3& scale = One,
             const Quat& rotation = NoRotation);
    void Add(PrimitiveType shape, std::shared_ptr<Material> material, const Vec3& position, const Vec3& scale = One,
             const Quat& rotation = NoRotation)
    {
        Add(PrimitiveMeshes::Get(shape), std::move(material), position, scale, rotation);
    }
    void Add(const Piece& piece, const Mat4& place = Mat4(1.0f)) { Add(std::span(&piece, 1), place); }
    /// Something of several pieces.
    void Add(std::span<const Piece> pieces, const Mat4& place);
    void Add(std::span<const Piece> pieces, const Vec3& position, float heading = 0.0f, float size = 1.0f)
    {
        Add(pieces, Compose(position, AngleAxis(heading, Up), Vec3(size)));
    }
    /// From now on everything is placed relative to that point and heading.
    void MoveTo(const Vec3& origin, float heading = 0.0f) { _origin = Compose(origin, AngleAxis(heading, Up), One); }

    // Both leave it empty again
    /// One mesh, on the object itself: for what moves as a whole.
    void Finish(Object& object, bool shadows = true);
    /// One mesh for each square cell of the ground, on children of that name. What is out of sight costs nothing then.
    void FinishCells(Object& root, const std::string& name, bool shadows = true);

private:
    std::vector<MeshMerge::Part> _parts;
    Mat4 _origin{1.0f};
};

}
