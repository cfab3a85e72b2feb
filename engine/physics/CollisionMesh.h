#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "base/Math.h"

class btBvhTriangleMeshShape;
class btTriangleIndexVertexArray;

namespace Zuvo
{

/// Triangles to collide with, sorted for searching. Any number of colliders share one, each at its own place and scale.
/// Making it is the slow part, and may be done on another thread.
///
/// A triangle stops what comes from its front, where its corners run clockwise, and lets through what comes from behind.
class CollisionMesh
{
public:
    /// Three indices per triangle. Slivers, as at a ball's poles, are left out: they face anywhere.
    CollisionMesh(std::span<const Vec3> positions, std::span<const uint32_t> indices);
    ~CollisionMesh();
    CollisionMesh(const CollisionMesh&) = delete;
    CollisionMesh& operator=(const CollisionMesh&) = delete;

    const std::vector<Vec3>& Positions() const { return _positions; }
    const std::vector<uint32_t>& Indices() const { return _indices; }
    const Bounds& LocalBounds() const { return _bounds; }
    /// No corner lies in front of any triangle: a closed, solid shape without dents. Found on first use.
    bool IsConvex() const;

    /// Adds the first corner of each triangle near the box, as a place in `Indices`. All in the mesh's own space.
    void FindNear(const Bounds& box, std::vector<uint32_t>& triangles) const;
    /// The fraction of the way at which a ray first meets a front.
    std::optional<float> FindRayHit(const Vec3& origin, const Vec3& way) const;

private:
    std::vector<Vec3> _positions;
    std::vector<uint32_t> _indices;
    Bounds _bounds;
    mutable std::optional<bool> _convex;
    std::unique_ptr<btTriangleIndexVertexArray> _access;
    std::unique_ptr<btBvhTriangleMeshShape> _tree;
};

}
