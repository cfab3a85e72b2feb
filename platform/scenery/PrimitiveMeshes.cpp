/*
 * Hands out basic meshes for sharing. Get passes the request on to UnitMesh, while Cone and
 * LowSphere build their data at the first call and keep the mesh in a static. Callers get a
 * reference to that one instance, so a change to its contents would show wherever the shape is
 * used.
 */
#include "platform/scenery/PrimitiveMeshes.h"

namespace Zuvo::Platform
{

namespace
{

MeshData ConeData()
{
    constexpr int Segments = 10;
    const auto rim = [](int i)
    {
        const float turn = static_cast<float>(i) * 2.0f * Pi / Segments;
        return Vec3(0.5f * std::cos(turn), 0.0f, 0.5f * std::sin(turn));
    };
    MeshData data;
    data.Clear();
    for (int i = 0; i < Segments; ++i)
    {
        // rim(10) comes back to rim(0), up to rounding, which closes the circle.
        const Vec3 a = rim(i), b = rim(i + 1);
        // One side and one base triangle per segment, each with its own vertices, so the sides can
        // stay flat.
        for (const Vec3& corner : {a, Up, b, b, Zero, a})
        {
            data.Triangles[0].push_back(static_cast<uint32_t>(data.Positions.size()));
            data.Positions.push_back(corner);
        }
    }
    data.RecalculateNormals();
    return data;
}

MeshData LowSphereData()
{
    constexpr int Rings = 6, Columns = 10;
    MeshData data;
    data.Clear();
    std::vector<uint32_t>& triangles = data.Triangles[0];
    for (int r = 0; r <= Rings; ++r)
        for (int c = 0; c <= Columns; ++c)
        {
            // Both ends are included, for 7 rows of 11 vertices. The last column lies on the first
            // but has u = 1, so a texture doesn't run backwards across the seam.
            const float v = static_cast<float>(r) / Rings, u = static_cast<float>(c) / Columns;
            const float down = v * Pi, around = u * 2.0f * Pi;
            const Vec3 way(std::sin(down) * std::cos(around), std::cos(down), std::sin(down) * std::sin(around));
            data.Positions.push_back(way * 0.5f);
            data.Normals.push_back(Normalize(way));
            data.Uvs.push_back({u, 1.0f - v});

            // At each pole one of a cell's two triangles has no area.
            const auto k = static_cast<uint32_t>(r * (Columns + 1) + c);
            // The last row and column only close cells. A step of 11 leads to the next row: k = 11
            // gives 11, 12, 23 and 11, 23, 22.
            if (r == Rings || c == Columns)
                continue;
            if (r > 0)
                triangles.insert(triangles.end(), {k, k + 1, k + Columns + 2});
            if (r < Rings - 1)
                triangles.insert(triangles.end(), {k, k + Columns + 2, k + Columns + 1});
        }
    return data;
}

}

const std::shared_ptr<Mesh>& PrimitiveMeshes::Get(PrimitiveType type)
{
    switch (type)
    {
    case PrimitiveType::Sphere: return UnitMesh::Sphere();
    case PrimitiveType::Capsule: return UnitMesh::Capsule();
    case PrimitiveType::Cylinder: return UnitMesh::Cylinder();
    case PrimitiveType::Plane: return UnitMesh::Plane();
    case PrimitiveType::Quad: return UnitMesh::Quad();
    case PrimitiveType::Cube: break;
    }
    return UnitMesh::Cube();
}

const std::shared_ptr<Mesh>& PrimitiveMeshes::Cone()
{
    static const std::shared_ptr<Mesh> cone = MakeMesh("ZuvoCone", ConeData());
    return cone;
}

const std::shared_ptr<Mesh>& PrimitiveMeshes::LowSphere()
{
    static const std::shared_ptr<Mesh> sphere = MakeMesh("ZuvoLowSphere", LowSphereData());
    return sphere;
}

}
