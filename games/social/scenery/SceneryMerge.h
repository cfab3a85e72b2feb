#pragma once

#include <map>
#include <span>
#include <string>
#include <vector>

#include "games/social/scenery/Pieces.h"
#include "platform/core/MeshMerge.h"

namespace Zuvo::Games::Social
{

/// Joins the many small things that never move into few meshes: one for each square of the ground, so that those out of sight
/// cost nothing and each takes the lamps around it. Places are those of the object it is finished under.
class SceneryMerge
{
public:
    static constexpr float Cell = 48.0f;    ///< Metres.

    void Add(std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material, const Vec3& position, const Vec3& scale,
             const Quat& rotation = NoRotation, bool shadows = true);
    void Add(const Piece& piece);
    /// Something of several pieces, standing there and turned to a heading.
    void Add(std::span<const Piece> pieces, const Vec3& position, float heading = 0.0f, float size = 1.0f);

    /// Shows it all, and is empty again.
    void Finish(Object& root, const std::string& name);

private:
    std::map<std::pair<int, int>, std::vector<Platform::MeshMerge::Part>> _cells;
};

}
