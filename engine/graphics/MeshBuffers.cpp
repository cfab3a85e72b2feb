/*
 * Turns a shape's separate lists into one interleaved corner buffer and one index buffer, and
 * describes both to OpenGL. Fill marks each corner with its sub-mesh's slot, copies corners that
 * several sub-meshes share, then uploads. One vertex array serves plain draws; a second, made on
 * first request, adds inputs that advance once per copy. The lists used for packing are shared by
 * all meshes and overwritten by each Fill.
 */
#include "engine/graphics/MeshBuffers.h"

#include <cstddef>

#include <GLES3/gl3.h>

#include "engine/graphics/Mesh.h"

namespace Zuvo
{

namespace
{

constexpr size_t Most16BitCorners = 65000;
// Marks a corner that no sub-mesh has claimed yet, so real slots run from 0 to 254.
constexpr uint8_t NoSlot = 255;

struct Corner
{
    Vec3 Position;
    uint32_t Normal;    // ten bits an axis
    Vec2 Uv;
    uint8_t Slot;
    uint8_t Bone;
    uint16_t Unused;
};

uint32_t PackNormal(const Vec3& n)
{
    // The mask keeps the low ten bits of the two's complement: −1 becomes −511, stored as 513. The
    // top two bits stay 0.
    const auto part = [](float v) { return static_cast<uint32_t>(RoundToInt(std::clamp(v, -1.0f, 1.0f) * 511.0f)) & 1023u; };
    return part(n.x) | part(n.y) << 10 | part(n.z) << 20;
}

// Kept between uploads, so that meshes refilled each frame allocate nothing.
std::vector<Corner> Corners;
std::vector<uint32_t> Indices;
std::vector<uint16_t> ShortIndices;

}

void MeshBuffers::Fill(const MeshData& data, uint64_t version)
{
    _version = version;
    Corners.clear();
    Corners.reserve(data.Positions.size());
    for (size_t i = 0; i < data.Positions.size(); ++i)
        Corners.push_back({data.Positions[i], PackNormal(i < data.Normals.size() ? data.Normals[i] : Up),
                           i < data.Uvs.size() ? data.Uvs[i] : Vec2(0.0f), data.Triangles.size() > 1 ? NoSlot : uint8_t{0},
                           i < data.Bones.size() ? data.Bones[i] : uint8_t{0}, 0});

    Indices.clear();
    SubMeshes.clear();
    for (size_t slot = 0; slot < data.Triangles.size(); ++slot)
    {
        // Wraps before it can reach NoSlot: sub-mesh 255 gets slot 0 again.
        const auto own = static_cast<uint8_t>(slot % NoSlot);
        SubMeshes.push_back({static_cast<uint32_t>(Indices.size()), static_cast<uint32_t>(data.Triangles[slot].size())});
        for (uint32_t index : data.Triangles[slot])
        {
            if (Corners[index].Slot == NoSlot)
                Corners[index].Slot = own;
            else if (Corners[index].Slot != own)
            {
                // Two sub-meshes share this corner: each needs one of its own.
                Corner copy = Corners[index];
                // The first sub-mesh keeps the original. With 4 corners so far, a second sub-mesh
                // that uses corner 2 gets index 4 instead.
                copy.Slot = own;
                index = static_cast<uint32_t>(Corners.size());
                Corners.push_back(copy);
            }
            Indices.push_back(index);
        }
    }

    const bool made = _array.Make();
    _corners.Make();
    _indices.Make();
    // The array must be bound first, since it records the index buffer's binding; otherwise
    // another array would lose its own.
    glBindVertexArray(_array.Name());
    glBindBuffer(GL_ARRAY_BUFFER, _corners.Name());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices.Name());
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(Corners.size() * sizeof(Corner)), Corners.data(), GL_STATIC_DRAW);
    // Counted after the copies above were added, which can push a mesh past the limit.
    if (Corners.size() > Most16BitCorners)
    {
        IndexType = GL_UNSIGNED_INT;
        IndexSize = 4;
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(Indices.size() * 4), Indices.data(), GL_STATIC_DRAW);
    }
    else
    {
        IndexType = GL_UNSIGNED_SHORT;
        IndexSize = 2;
        ShortIndices.assign(Indices.begin(), Indices.end());
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(ShortIndices.size() * 2), ShortIndices.data(), GL_STATIC_DRAW);
    }
    if (made)
        Describe(_array.Name());
    glBindVertexArray(0);
}

uint32_t MeshBuffers::CopiesArray() const
{
    // Needs a Fill before it, as the array records the buffers by name.
    if (_copiesArray.Make())
    {
        Describe(_copiesArray.Name());
        for (uint32_t row = 0; row < 3; ++row)
        {
            glEnableVertexAttribArray(InputCopy + row);
            glVertexAttribDivisor(InputCopy + row, 1);
        }
    }
    return _copiesArray.Name();
}

void MeshBuffers::Describe(uint32_t array) const
{
    glBindVertexArray(array);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _indices.Name());
    // The array keeps no corner-buffer binding of its own: each pointer call below takes the
    // buffer bound at that moment.
    glBindBuffer(GL_ARRAY_BUFFER, _corners.Name());
    const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    glVertexAttribPointer(InputPosition, 3, GL_FLOAT, GL_FALSE, sizeof(Corner), at(offsetof(Corner, Position)));
    glVertexAttribPointer(InputNormal, 4, GL_INT_2_10_10_10_REV, GL_TRUE, sizeof(Corner), at(offsetof(Corner, Normal)));
    glVertexAttribPointer(InputUv, 2, GL_FLOAT, GL_FALSE, sizeof(Corner), at(offsetof(Corner, Uv)));
    glVertexAttribIPointer(InputSlotAndBone, 2, GL_UNSIGNED_BYTE, sizeof(Corner), at(offsetof(Corner, Slot)));
    for (const uint32_t input : {InputPosition, InputNormal, InputUv, InputSlotAndBone})
        glEnableVertexAttribArray(input);
}

}
