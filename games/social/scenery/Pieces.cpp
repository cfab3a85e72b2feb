#include "games/social/scenery/Pieces.h"

#include "platform/core/PrimitiveMeshes.h"
#include "platform/core/ZuvoMaterials.h"

namespace Zuvo::Games::Social
{

using namespace Platform;

namespace
{

MeshData RoofData()
{
    constexpr float h = 0.5f;
    const Vec3 a(-h, 0, -h), b(h, 0, -h), c(h, 0, h), d(-h, 0, h), left(-h, 1, 0), right(h, 1, 0);
    MeshData data;
    data.Clear();
    // Two slopes, two ends, and the underside
    for (const Vec3& corner : {a, left, right, a, right, b, c, right, left, c, left, d, d, left, a, b, right, c, a, b, c, a, c, d})
    {
        data.Triangles[0].push_back(static_cast<uint32_t>(data.Positions.size()));
        data.Positions.push_back(corner);
    }
    data.RecalculateNormals();
    return data;
}

}

const std::shared_ptr<Mesh>& MeshOf(Shape shape)
{
    switch (shape)
    {
    case Shape::Cylinder: return PrimitiveMeshes::Get(PrimitiveType::Cylinder);
    case Shape::Sphere: return PrimitiveMeshes::Get(PrimitiveType::Sphere);
    case Shape::Ball: return PrimitiveMeshes::LowSphere();
    case Shape::Cone: return PrimitiveMeshes::Cone();
    case Shape::Roof:
    {
        static const std::shared_ptr<Mesh> roof = MakeMesh("Roof", RoofData());
        return roof;
    }
    case Shape::Cube: break;
    }
    return PrimitiveMeshes::Get(PrimitiveType::Cube);
}

const std::shared_ptr<Material>& MaterialOf(const Piece& piece)
{
    const Color color = Color::Hex(piece.Tint);
    return piece.Smoothness < 0.0f ? ZuvoMaterials::Glow(color) : ZuvoMaterials::Lit(color, piece.Smoothness);
}

}
