/*
 * Turns a piece's shape and tint into a mesh and a material. MeshOf takes the common shapes from
 * PrimitiveMeshes and keeps the roof, wedge, gourd and plate, which are built here from corners or
 * from a turned quad. MaterialOf picks between a glowing and a lit material.
 */
#include "platform/scenery/Pieces.h"

#include "platform/scenery/PrimitiveMeshes.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Platform
{

namespace
{

// Stands on y = 0, unlike the wedge, which is centred on the origin. Its 24 corners make eight
// triangles that share no vertex, so each can have a normal of its own.
std::shared_ptr<Mesh> MakeRoof()
{
    constexpr float H = 0.5f;
    const Vec3 a(-H, 0, -H), b(H, 0, -H), c(H, 0, H), d(-H, 0, H), left(-H, 1, 0), right(H, 1, 0);
    MeshData data;
    data.Clear();
    // Two slopes, two ends, and the underside
    for (const Vec3& corner : {a, left, right, a, right, b, c, right, left, c, left, d, d, left, a, b, right, c, a, b, c, a, c, d})
    {
        data.Triangles[0].push_back(static_cast<uint32_t>(data.Positions.size()));
        data.Positions.push_back(corner);
    }
    data.RecalculateNormals();
    return MakeMesh("Roof", std::move(data));
}

std::shared_ptr<Mesh> MakeWedge()
{
    MeshData data;
    data.Clear();
    // Adds a flat face as a fan around its first corner: four corners from index 8 on give 8, 9,
    // 10 and 8, 10, 11. No vertex is shared between faces, so the edges can stay sharp.
    const auto face = [&](std::initializer_list<Vec3> corners)
    {
        const auto first = static_cast<uint32_t>(data.Positions.size());
        data.Positions.insert(data.Positions.end(), corners);
        for (uint32_t i = 2; i < corners.size(); ++i)
            data.Triangles[0].insert(data.Triangles[0].end(), {first, first + i - 1, first + i});
    };
    constexpr float H = 0.5f;
    face({{-H, -H, -H}, {H, -H, -H}, {H, -H, H}, {-H, -H, H}});    // floor
    face({{-H, -H, H}, {H, -H, H}, {H, H, H}, {-H, H, H}});        // back
    face({{-H, -H, -H}, {-H, H, H}, {H, H, H}, {H, -H, -H}});      // slope
    face({{-H, -H, -H}, {-H, -H, H}, {-H, H, H}});
    face({{H, -H, -H}, {H, H, H}, {H, -H, H}});
    data.RecalculateNormals();
    return MakeMesh("Wedge", std::move(data));
}

std::shared_ptr<Mesh> MakePlate()
{
    MeshData data;
    data.Clear();
    // Half a turn about the vertical axis brings the quad's visible side round to +z.
    data.Append(PrimitiveMeshes::Get(PrimitiveType::Quad)->Data(), 0, Compose(Zero, AngleAxis(180, Up), One), 0);
    return MakeMesh("Plate", std::move(data));
}

std::shared_ptr<Mesh> MakeGourd()
{
    constexpr int Ribs = 10, Rings = 4;
    MeshData data;
    data.Clear();
    for (int ring = 0; ring <= Rings; ++ring)
        for (int rib = 0; rib < Ribs; ++rib)
        {
            // Odd ribs reach 0.5 and even ones 0.445, which makes the furrows. The sine leaves
            // these widths whole at the middle ring and draws all ten points together at both
            // ends.
            const float rise = 180.0f * static_cast<float>(ring) / Rings, width = std::sin(rise * DegToRad) * (rib % 2 ? 0.5f : 0.445f);
            // Drawn in at the stem and the foot
            const float height = -std::cos(rise * DegToRad) * (ring == 0 || ring == Rings ? 0.4f : 0.5f);
            data.Positions.push_back(HeadingVector(360.0f * static_cast<float>(rib) / Ribs) * width + Up * height);
        }
    // Neighbouring faces share vertices, and rib 9 joins back to rib 0, so the skin closes without
    // a seam.
    for (uint32_t ring = 0; ring < Rings; ++ring)
        for (uint32_t rib = 0; rib < Ribs; ++rib)
        {
            // The outer rings are points: one triangle there, not two
            const uint32_t a = ring * Ribs + rib, b = ring * Ribs + (rib + 1) % Ribs;
            if (ring > 0)
                data.Triangles[0].insert(data.Triangles[0].end(), {a, b, a + Ribs});
            if (ring < Rings - 1)
                data.Triangles[0].insert(data.Triangles[0].end(), {b, b + Ribs, a + Ribs});
        }
    data.RecalculateNormals();
    return MakeMesh("Gourd", std::move(data));
}

}

const std::shared_ptr<Mesh>& MeshOf(Shape shape)
{
    // All four are built on the first call, whatever shape it asks for, and live until the program
    // ends, so returned references stay valid.
    static const std::shared_ptr<Mesh> roof = MakeRoof(), wedge = MakeWedge(), gourd = MakeGourd(), plate = MakePlate();
    switch (shape)
    {
    case Shape::Cube: return PrimitiveMeshes::Get(PrimitiveType::Cube);
    case Shape::Cylinder: return PrimitiveMeshes::Get(PrimitiveType::Cylinder);
    case Shape::Sphere: return PrimitiveMeshes::Get(PrimitiveType::Sphere);
    case Shape::Ball: return PrimitiveMeshes::LowSphere();
    case Shape::Cone: return PrimitiveMeshes::Cone();
    case Shape::Roof: return roof;
    case Shape::Wedge: return wedge;
    case Shape::Gourd: return gourd;
    case Shape::Plate: break;
    }
    return plate;
}

const std::shared_ptr<Material>& MaterialOf(uint32_t tint, float smoothness)
{
    // An exact comparison is enough, as Glows is a constant passed on unchanged, not a computed
    // value.
    return smoothness == Glows ? ZuvoMaterials::Glow(Color::Hex(tint)) : ZuvoMaterials::Lit(Color::Hex(tint), smoothness);
}

}
