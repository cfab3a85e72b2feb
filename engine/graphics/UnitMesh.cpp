/*
 * Builds the vertices and triangles of six basic shapes and hands them out as shared meshes. Flat
 * sides come from `AddFace`, round ones from `AddTurned`; both append to the data they are given,
 * so a shape can be put together from several calls. Data starts out from `Empty`, since both
 * helpers write into triangle list 0. The accessors at the end build their mesh on the first call
 * and keep it in a static, so all callers share one object.
 */
#include "engine/graphics/Mesh.h"

namespace Zuvo
{

namespace
{

/// Four corners, clockwise to the viewer from the lower left, with the whole picture on them.
void AddFace(MeshData& data, const Vec3& center, const Vec3& right, const Vec3& up)
{
    const auto first = static_cast<uint32_t>(data.Positions.size());
    const Vec3 facing = glm::cross(up, right);
    for (const Vec2& corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)})
    {
        data.Positions.push_back(center + right * (corner.x - 0.5f) + up * (corner.y - 0.5f));
        // The cross product grows with the face: its length is 100 for the 10 × 10 plane.
        data.Normals.push_back(glm::normalize(facing));
        data.Uvs.push_back(corner);
    }
    data.Triangles[0].insert(data.Triangles[0].end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

struct Ring
{
    float Radius;
    float Height;
    Vec2 Normal;    // outward, up
    float V;
};

/// Turns a profile, top to bottom, around the y axis. Rings of no radius are poles.
void AddTurned(MeshData& data, std::initializer_list<Ring> rings, int sides)
{
    const Ring* before = nullptr;
    for (const Ring& ring : rings)
    {
        const auto row = static_cast<uint32_t>(data.Positions.size());
        // One vertex more than sides: the last lies on the first but has u = 1 instead of 0. If
        // they were shared, the last strip would run the picture backwards.
        for (int side = 0; side <= sides; ++side)
        {
            const float u = static_cast<float>(side) / static_cast<float>(sides), angle = u * 2.0f * Pi;
            const Vec3 out{std::cos(angle), 0.0f, std::sin(angle)};
            data.Positions.push_back(out * ring.Radius + Up * ring.Height);
            data.Normals.push_back(glm::normalize(out * ring.Normal.x + Up * ring.Normal.y));
            data.Uvs.push_back({u, ring.V});
        }
        if (before)
            for (uint32_t side = 0; side < static_cast<uint32_t>(sides); ++side)
            {
                // The vertex straight above, one ring earlier: with 14 sides a ring has 15, so 15
                // lies under 0.
                const uint32_t low = row + side, high = low - static_cast<uint32_t>(sides) - 1;
                // Two corners of this triangle are on the upper ring. On a pole they coincide and
                // leave no area. The next test does the same for the lower ring.
                if (before->Radius > 0.0f)
                    data.Triangles[0].insert(data.Triangles[0].end(), {high, high + 1, low + 1});
                if (ring.Radius > 0.0f)
                    data.Triangles[0].insert(data.Triangles[0].end(), {high, low + 1, low});
            }
        before = &ring;
    }
}

MeshData Empty()
{
    MeshData data;
    data.Clear(1);
    return data;
}

/// A ring of a half or whole ball of radius 0.5, by its angle from the top.
Ring BallRing(float degrees, float lift, float v)
{
    // Exactly 0 at the poles, as `AddTurned` compares the radius with 0 and a float sine of 180
    // degrees is not exact.
    const float sine = degrees <= 0.0f || degrees >= 180.0f ? 0.0f : std::sin(degrees * DegToRad);
    const float cosine = std::cos(degrees * DegToRad);
    return {0.5f * sine, 0.5f * cosine + lift, {sine, cosine}, v};
}

MeshData MakeCube()
{
    MeshData data = Empty();
    for (const float side : {-0.5f, 0.5f})
    {
        // −1 or 1. It mirrors one axis of a face and so turns its normal round; without it, three
        // of the six would face inwards.
        const float turn = side * 2.0f;
        AddFace(data, Forward * side, Right * -turn, Up);
        AddFace(data, Right * side, Forward * turn, Up);
        AddFace(data, Up * side, Right, Forward * turn);
    }
    return data;
}

MeshData MakeSphere()
{
    MeshData data = Empty();
    constexpr float Step = 22.5f;
    AddTurned(data,
              {BallRing(0, 0, 1), BallRing(Step, 0, 0.875f), BallRing(2 * Step, 0, 0.75f), BallRing(3 * Step, 0, 0.625f),
               BallRing(4 * Step, 0, 0.5f), BallRing(5 * Step, 0, 0.375f), BallRing(6 * Step, 0, 0.25f),
               BallRing(7 * Step, 0, 0.125f), BallRing(180, 0, 0)},
              14);
    return data;
}

MeshData MakeCylinder()
{
    MeshData data = Empty();
    constexpr int Sides = 20;
    // Wall and caps have rims of their own, since a shared vertex has one normal and would round
    // the edge. The bottom cap runs from rim to centre, which keeps it facing down.
    AddTurned(data, {{0.5f, 1.0f, {1, 0}, 1}, {0.5f, -1.0f, {1, 0}, 0}}, Sides);
    AddTurned(data, {{0.0f, 1.0f, {0, 1}, 1}, {0.5f, 1.0f, {0, 1}, 0}}, Sides);
    AddTurned(data, {{0.5f, -1.0f, {0, -1}, 1}, {0.0f, -1.0f, {0, -1}, 0}}, Sides);
    return data;
}

MeshData MakeCapsule()
{
    MeshData data = Empty();
    // The rings at 90 degrees are lifted to 0.5 and −0.5, so the strip between them is the
    // straight wall: 1 long, 2 with both caps.
    AddTurned(data,
              {BallRing(0, 0.5f, 1), BallRing(30, 0.5f, 0.92f), BallRing(60, 0.5f, 0.84f), BallRing(90, 0.5f, 0.75f),
               BallRing(90, -0.5f, 0.25f), BallRing(120, -0.5f, 0.16f), BallRing(150, -0.5f, 0.08f), BallRing(180, -0.5f, 0)},
              14);
    return data;
}

MeshData MakeFlat(const Vec3& right, const Vec3& up)
{
    MeshData data = Empty();
    AddFace(data, Zero, right, up);
    return data;
}

}

const std::shared_ptr<Mesh>& UnitMesh::Cube()
{
    static const auto mesh = MakeMesh("Cube", MakeCube());
    return mesh;
}

const std::shared_ptr<Mesh>& UnitMesh::Sphere()
{
    static const auto mesh = MakeMesh("Sphere", MakeSphere());
    return mesh;
}

const std::shared_ptr<Mesh>& UnitMesh::Cylinder()
{
    static const auto mesh = MakeMesh("Cylinder", MakeCylinder());
    return mesh;
}

const std::shared_ptr<Mesh>& UnitMesh::Capsule()
{
    static const auto mesh = MakeMesh("Capsule", MakeCapsule());
    return mesh;
}

const std::shared_ptr<Mesh>& UnitMesh::Quad()
{
    static const auto mesh = MakeMesh("Quad", MakeFlat(Right, Up));
    return mesh;
}

const std::shared_ptr<Mesh>& UnitMesh::Plane()
{
    static const auto mesh = MakeMesh("Plane", MakeFlat(Right * 10.0f, Forward * 10.0f));
    return mesh;
}

}
