#pragma once

#include <cstdint>
#include <vector>

#include "engine/graphics/GpuHandle.h"

namespace Zuvo
{

struct MeshData;

/// Where the corners, and the place of each instanced copy, enter the shaders.
enum VertexInput : uint32_t
{
    InputPosition,
    InputNormal,
    InputUv,
    InputSlotAndBone,
    InputCopy    ///< The first of three: the rows of a copy's matrix.
};

/// A mesh on the GPU. All its sub-meshes lie in one index list, one behind the other, and each corner knows its sub-mesh: so
/// one call draws several of them, each in its own colour.
class MeshBuffers
{
public:
    struct Range
    {
        uint32_t First = 0;
        uint32_t Count = 0;
    };

    std::vector<Range> SubMeshes;
    uint32_t IndexType = 0;
    uint32_t IndexSize = 0;

    bool Holds(uint64_t version) const { return _version == version && _array.Name() != 0; }
    bool IsEmpty() const { return _array.Name() == 0 || SubMeshes.empty(); }
    void Fill(const MeshData& data, uint64_t version);

    uint32_t Array() const { return _array.Name(); }
    /// The same, with inputs for copies, whose pointers are set with each draw.
    uint32_t CopiesArray() const;

private:
    void Describe(uint32_t array) const;

    GpuHandle _corners{GpuKind::Buffer};
    GpuHandle _indices{GpuKind::Buffer};
    GpuHandle _array{GpuKind::VertexArray};
    mutable GpuHandle _copiesArray{GpuKind::VertexArray};
    uint64_t _version = 0;
};

}
