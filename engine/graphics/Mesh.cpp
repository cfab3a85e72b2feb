/*
 * Builds and merges shapes in main memory and keeps their copy on the GPU in step. Each mesh
 * carries a version that Edit renews; Buffers compares it with the one last uploaded and fills the
 * GPU again when they differ. Bounds follow the same pattern with a stale flag. Release drops the
 * copy in memory, after which counts come from the GPU's ranges until the next Edit.
 */
#include "engine/graphics/Mesh.h"

#include <utility>

#include "engine/graphics/Gpu.h"
#include "engine/graphics/MeshBuffers.h"

namespace Zuvo
{

namespace
{

// The first version is 1, so the 0 that empty buffers start with matches no mesh.
uint64_t NextVersion()
{
    static uint64_t newest = 0;
    return ++newest;
}

/// Length 1 however short it was; `Normalize` gives up on what uneven scales leave of a normal.
Vec3 Unit(const Vec3& v, const Vec3& otherwise)
{
    const float length = glm::length(v);
    return length > 0.0f ? v / length : otherwise;
}

/// Lists that one of the shapes lacks get zeros for its corners.
template <typename T>
void Pad(std::vector<T>& list, size_t size)
{
    if (!list.empty())
        list.resize(size);
}

}

void MeshData::Clear(int subMeshes)
{
    Positions.clear();
    Normals.clear();
    Uvs.clear();
    Bones.clear();
    BindPoses.clear();
    Triangles.resize(static_cast<size_t>(subMeshes));
    for (auto& triangles : Triangles)
        triangles.clear();
}

// Sums each triangle's cross product into its three corners, then scales the sums to length 1. A
// corner that no triangle uses, or whose sum is zero, gets Up.
void MeshData::RecalculateNormals()
{
    Normals.assign(Positions.size(), Zero);
    for (const auto& triangles : Triangles)
        for (size_t i = 0; i + 2 < triangles.size(); i += 3)
        {
            const uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
            // Not normalised: large triangles count for more.
            const Vec3 facing = glm::cross(Positions[b] - Positions[a], Positions[c] - Positions[a]);
            Normals[a] += facing;
            Normals[b] += facing;
            Normals[c] += facing;
        }
    for (Vec3& normal : Normals)
        normal = Unit(normal, Up);
}

Bounds MeshData::FindBounds() const
{
    Bounds bounds;
    for (const Vec3& position : Positions)
        bounds.Grow(position);
    return bounds;
}

void MeshData::Append(const MeshData& from, int fromSubMesh, const Mat4& place, int toSubMesh, int bone)
{
    if (fromSubMesh >= static_cast<int>(from.Triangles.size()))
        return;
    if (toSubMesh >= static_cast<int>(Triangles.size()))
        Triangles.resize(static_cast<size_t>(toSubMesh) + 1);
    const std::vector<uint32_t>& source = from.Triangles[static_cast<size_t>(fromSubMesh)];
    std::vector<uint32_t>& triangles = Triangles[static_cast<size_t>(toSubMesh)];

    // The cofactors turn normals as the inverse transpose would, but also where a scale is zero.
    const glm::mat3 m(place);
    // Mirroring makes the determinant negative and flips the cofactors, which this sign undoes.
    // Scale (2, 1, 1) gives factors (1, 2, 2), so normals lean away from the stretched axis.
    const float side = glm::determinant(m) < 0.0f ? -1.0f : 1.0f;
    const glm::mat3 turn = glm::mat3(glm::cross(m[1], m[2]), glm::cross(m[2], m[0]), glm::cross(m[0], m[1])) * side;

    // Corners already here get zeros, so that the entries pushed below line up with their
    // positions.
    if (Uvs.empty() && !from.Uvs.empty())
        Uvs.resize(Positions.size());
    if (Bones.empty() && (bone >= 0 || !from.Bones.empty()))
        Bones.resize(Positions.size());

    constexpr uint32_t Unused = ~0u;
    // Maps each source corner to its new index, so corners shared within the sub-mesh stay shared
    // and unused ones are not copied.
    thread_local std::vector<uint32_t> moved;
    moved.assign(from.Positions.size(), Unused);
    const size_t first = triangles.size();
    for (const uint32_t corner : source)
    {
        if (moved[corner] == Unused)
        {
            moved[corner] = static_cast<uint32_t>(Positions.size());
            Positions.push_back(TransformPoint(place, from.Positions[corner]));
            Normals.push_back(from.Normals.empty() ? Zero : Unit(turn * from.Normals[corner], Zero));
            if (!from.Uvs.empty())
                Uvs.push_back(from.Uvs[corner]);
            if (bone >= 0 || !from.Bones.empty())
                Bones.push_back(bone >= 0 ? static_cast<uint8_t>(bone) : from.Bones[corner]);
        }
        triangles.push_back(moved[corner]);
    }
    Pad(Uvs, Positions.size());
    Pad(Bones, Positions.size());
    // Mirroring turns the new triangles inside out; swapping two corners makes them run clockwise
    // again.
    if (side < 0.0f)
        for (size_t i = first; i + 2 < triangles.size(); i += 3)
            std::swap(triangles[i + 1], triangles[i + 2]);
}

Mesh::Mesh(std::string name, MeshData data) : Name(std::move(name)), _data(std::move(data)), _version(NextVersion()) {}

Mesh::~Mesh() = default;

// Call it again for each round of changes: what is written through a kept reference after the next
// upload goes unnoticed. After a release the data is empty but for its bind poses and must be
// refilled.
MeshData& Mesh::Edit()
{
    _version = NextVersion();
    _boundsStale = true;
    _released = false;
    return _data;
}

void Mesh::Release()
{
    // Both read the data, so they must run before it goes.
    LocalBounds();
    Buffers();
    std::vector<Mat4> poses = std::move(_data.BindPoses);
    _data = {};
    _data.BindPoses = std::move(poses);    // figures need them in every frame
    _released = true;
}

const Bounds& Mesh::LocalBounds() const
{
    if (std::exchange(_boundsStale, false))
        _bounds = _data.FindBounds();
    return _bounds;
}

int Mesh::SubMeshCount() const
{
    return static_cast<int>(_released && _buffers ? _buffers->SubMeshes.size() : _data.Triangles.size());
}

int Mesh::TriangleCount() const
{
    size_t corners = 0;
    // After a release the lists in memory are empty, so just one of the two loops adds anything.
    if (_released && _buffers)
        for (const MeshBuffers::Range& range : _buffers->SubMeshes)
            corners += range.Count;
    for (const auto& triangles : _data.Triangles)
        corners += triangles.size();
    return static_cast<int>(corners / 3);
}

const MeshBuffers* Mesh::Buffers()
{
    if (!Gpu::IsOpen())
        return nullptr;
    if (!_buffers)
        _buffers = std::make_unique<MeshBuffers>();
    // Released data is empty and must not overwrite what was uploaded.
    if (!_released && !_buffers->Holds(_version))
        _buffers->Fill(_data, _version);
    return _buffers->IsEmpty() ? nullptr : _buffers.get();
}

std::shared_ptr<Mesh> MakeMesh(std::string name, MeshData data)
{
    return std::make_shared<Mesh>(std::move(name), std::move(data));
}

}
