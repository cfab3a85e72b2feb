#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>

#include "platform/core/MeshMerge.h"
#include "platform/core/PrimitiveMeshes.h"

namespace Zuvo::Games::Mystery
{

using Platform::PrimitiveType;

/// Collects the many small things that never move, and shows them as few meshes. Places are those of the object it is finished
/// under.
class Scenery
{
public:
    static constexpr float Cell = 48.0f;    ///< Metres: what lies further apart is drawn apart.

    void Add(const std::shared_ptr<Mesh>& mesh, const std::shared_ptr<Material>& material, const Vec3& position, const Vec3& scale = One,
             const Quat& rotation = NoRotation);
    void Add(PrimitiveType shape, const std::shared_ptr<Material>& material, const Vec3& position, const Vec3& scale = One,
             const Quat& rotation = NoRotation)
    {
        Add(Platform::PrimitiveMeshes::Get(shape), material, position, scale, rotation);
    }

    /// One mesh for each square cell of the ground, and empty again.
    void FinishCells(Object& root, const std::string& name);
    /// All in one mesh: for a room, which has lamps of its own.
    void Finish(Object& root, const std::string& name);

private:
    using Parts = std::vector<Platform::MeshMerge::Part>;
    static void Show(Object& root, const std::string& name, const Parts& parts);

    Parts _parts;
};

}
