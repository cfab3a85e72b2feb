/*
 * Copies a triangle mesh without its degenerate triangles, builds a Bullet tree over the copy, and
 * answers box and ray queries from it in the mesh's own space. If no triangle is left there is no
 * tree, and both queries find nothing.
 */
#include "engine/physics/CollisionMesh.h"

#include <algorithm>

#include <BulletCollision/CollisionShapes/btBvhTriangleMeshShape.h>
#include <BulletCollision/CollisionShapes/btTriangleIndexVertexArray.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>

namespace Zuvo
{

namespace
{

btVector3 ToBullet(const Vec3& v)
{
    return {v.x, v.y, v.z};
}

struct NearTriangles final : btTriangleCallback
{
    explicit NearTriangles(std::vector<uint32_t>& found) : Found(found) {}
    // Bullet passes the triangle's number; times three it is the place of its first corner in the
    // indices, so triangle 4 gives 12.
    void processTriangle(btVector3*, int, int index) override { Found.push_back(static_cast<uint32_t>(index) * 3); }

    std::vector<uint32_t>& Found;
};

struct FirstFront final : btTriangleRaycastCallback
{
    FirstFront(const btVector3& from, const btVector3& to) : btTriangleRaycastCallback(from, to, kF_FilterBackfaces) {}
    btScalar reportHit(const btVector3&, btScalar fraction, int, int) override
    {
        Found = true;
        // Bullet takes the returned fraction as the new limit, so only nearer hits are reported
        // afterwards and the last one is the first along the ray.
        return fraction;
    }

    bool Found = false;
};

}

CollisionMesh::CollisionMesh(std::span<const Vec3> positions, std::span<const uint32_t> indices)
    : _positions(positions.begin(), positions.end())
{
    _indices.reserve(indices.size());
    for (size_t i = 0; i + 2 < indices.size(); i += 3)
    {
        const Vec3 &a = positions[indices[i]], &b = positions[indices[i + 1]], &c = positions[indices[i + 2]];
        const float longest = std::max({glm::distance(a, b), glm::distance(b, c), glm::distance(c, a)});
        // The cross product's length is the longest side times the height over it, so a triangle
        // goes when that height is at most a millionth of the side, at any size of mesh. Its
        // normal would be useless.
        if (glm::length(glm::cross(b - a, c - a)) <= 1e-6f * longest * longest)
            continue;
        _indices.insert(_indices.end(), {indices[i], indices[i + 1], indices[i + 2]});
        for (const Vec3& corner : {a, b, c})
            _bounds.Grow(corner);
    }
    if (_indices.empty())
        return;
    // Bullet reads these vectors in place and copies neither, so they must not change or move
    // while the tree exists.
    _access = std::make_unique<btTriangleIndexVertexArray>(
        static_cast<int>(_indices.size() / 3), reinterpret_cast<int*>(_indices.data()), static_cast<int>(3 * sizeof(uint32_t)),
        static_cast<int>(_positions.size()), &_positions[0].x, static_cast<int>(sizeof(Vec3)));
    _tree = std::make_unique<btBvhTriangleMeshShape>(_access.get(), true);
}

CollisionMesh::~CollisionMesh() = default;

bool CollisionMesh::IsConvex() const
{
    if (_convex)
        return *_convex;
    // Corners may stand out from a triangle's plane by a thousandth of the diagonal: 2 mm on a
    // mesh of 2 m. Every triangle is tested against every corner, so the answer is kept.
    const float tolerance = 1e-3f * glm::length(_bounds.Size());
    const auto isOuter = [&](size_t i)
    {
        const Vec3 &a = _positions[_indices[i]], &b = _positions[_indices[i + 1]], &c = _positions[_indices[i + 2]];
        const Vec3 normal = glm::normalize(glm::cross(b - a, c - a));
        return std::none_of(_indices.begin(), _indices.end(),
                            [&](uint32_t corner) { return glm::dot(normal, _positions[corner] - a) > tolerance; });
    };
    bool convex = !_indices.empty();
    for (size_t i = 0; convex && i < _indices.size(); i += 3)
        convex = isOuter(i);
    _convex = convex;
    return convex;
}

void CollisionMesh::FindNear(const Bounds& box, std::vector<uint32_t>& triangles) const
{
    if (!_tree)
        return;
    NearTriangles callback(triangles);
    // Triangles are picked by their boxes, so some may not touch the region itself. They are added
    // to what the list already holds.
    _tree->processAllTriangles(&callback, ToBullet(box.Min), ToBullet(box.Max));
}

std::optional<float> CollisionMesh::FindRayHit(const Vec3& origin, const Vec3& way) const
{
    if (!_tree)
        return std::nullopt;
    const btVector3 from = ToBullet(origin), to = ToBullet(origin + way);
    FirstFront callback(from, to);
    _tree->performRaycast(&callback, from, to);
    return callback.Found ? std::optional<float>(callback.m_hitFraction) : std::nullopt;
}

}
