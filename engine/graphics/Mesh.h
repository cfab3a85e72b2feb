#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Math.h"

namespace Zuvo
{

/// The corners and triangles of a shape. A triangle's front is where its corners run clockwise.
struct MeshData
{
    std::vector<Vec3> Positions;
    std::vector<Vec3> Normals;                       ///< One per position.
    std::vector<Vec2> Uvs;                           ///< One per position, or none at all: pictures are then read at (0, 0).
    std::vector<uint8_t> Bones;                      ///< Which bone moves the corner, wholly. Skinned meshes only; at most 64 bones.
    std::vector<Mat4> BindPoses;                     ///< Per bone: from the mesh's space into the bone's own, as it was modelled.
    std::vector<std::vector<uint32_t>> Triangles;    ///< Three corners per triangle, one list per sub-mesh.

    /// Empty, with that many sub-meshes. Keeps the memory, so refilling each frame allocates nothing.
    void Clear(int subMeshes = 1);
    /// From the triangles. Corners that triangles share become smooth, others flat.
    void RecalculateNormals();
    Bounds FindBounds() const;

    /// Adds one sub-mesh of another shape, moved by a matrix, to a sub-mesh of this one. Normals stay right under uneven
    /// scale, and mirrored parts keep their outside outside. All its corners follow `bone`, or the bones they had when −1.
    void Append(const MeshData& from, int fromSubMesh, const Mat4& place, int toSubMesh, int bone = -1);
};

class MeshBuffers;

/// A shape on the GPU that any number of renderers show. Refill it through `Edit` and they all show the new one.
class Mesh
{
public:
    Mesh(std::string name, MeshData data);
    ~Mesh();
    Mesh(const Mesh&) = delete;
    Mesh& operator=(const Mesh&) = delete;

    std::string Name;

    /// For merging and collision. Empty once released.
    const MeshData& Data() const { return _data; }
    /// To change or refill it. Reaches the GPU when it is next drawn; bounds follow by themselves.
    MeshData& Edit();
    /// Gives the copy in memory back: for large terrain that nobody merges or collides with. Bounds stay.
    void Release();
    bool IsReadable() const { return !_released; }

    /// The box around all corners.
    const Bounds& LocalBounds() const;
    int SubMeshCount() const;
    int TriangleCount() const;
    /// Never the same for two meshes, nor for one before and after an edit.
    uint64_t Version() const { return _version; }

    /// For the draw list: what lies on the GPU, up to date. None for an empty mesh and on the null device.
    const MeshBuffers* Buffers();

private:
    MeshData _data;
    uint64_t _version;
    mutable Bounds _bounds;
    mutable bool _boundsStale = true;
    bool _released = false;
    std::unique_ptr<MeshBuffers> _buffers;
};

std::shared_ptr<Mesh> MakeMesh(std::string name, MeshData data = {});

/// The unit shapes that most of the worlds are built from, made once and always readable.
namespace UnitMesh
{

const std::shared_ptr<Mesh>& Cube();        ///< Side 1.
const std::shared_ptr<Mesh>& Sphere();      ///< Diameter 1.
const std::shared_ptr<Mesh>& Cylinder();    ///< Diameter 1, height 2.
const std::shared_ptr<Mesh>& Capsule();     ///< Diameter 1, height 2 with its caps.
const std::shared_ptr<Mesh>& Quad();        ///< Side 1, upright, seen from −z.
const std::shared_ptr<Mesh>& Plane();       ///< Side 10, flat, seen from above.

}

}
