#pragma once

#include <span>

#include "engine/graphics/Renderer.h"

namespace Zuvo::Games::Scp
{

/// Collects what the unit shapes can't give: boxes that taper, and forms turned on a lathe. One mesh, one colour.
class BlockMesh
{
public:
    /// Radius and height; heights rise.
    using Profile = std::span<const Vec2>;

    BlockMesh() { _data.Clear(); }

    /// With sharp edges.
    BlockMesh& Box(const Vec3& center, const Vec3& size, const Quat& rotation = NoRotation);
    /// With cut edges, which catch a flashlight. `taper` 0.4 leaves 0.6 of the width at the top, −0.4 at the bottom.
    BlockMesh& Carve(const Vec3& center, const Vec3& size, float taper = 0.0f);
    BlockMesh& Round(const Vec3& bottom, float radius, float height, int sides, bool caps);
    /// Turns the part of a profile between two heights about the y axis. No caps.
    BlockMesh& Lathe(Profile profile, float from, float to, int sides);
    static float RadiusAt(Profile profile, float y);

    std::shared_ptr<Mesh> ToMesh(std::string name) const { return MakeMesh(std::move(name), _data); }
    /// A new child that shows it and throws no shadow.
    static Object& Piece(Object& parent, std::string name, std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material);

private:
    uint32_t Count() const { return static_cast<uint32_t>(_data.Positions.size()); }
    void Add(const Vec3& position, const Vec3& normal);
    void Wind(uint32_t b);
    /// Flat, and seen from outside of a form around `inside`.
    void Face(std::span<const Vec3> corners, const Vec3& inside);
    void Wall(uint32_t first, int sides);

    MeshData _data;
};

}
