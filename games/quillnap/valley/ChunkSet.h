#pragma once

#include "engine/graphics/Renderer.h"
#include "games/quillnap/art/PaletteMesh.h"
#include "games/quillnap/valley/ValleyCanvas.h"

namespace Zuvo::Games::Quillnap
{

/// A rectangle of ground.
struct GroundArea
{
    float MinX, MinZ, MaxX, MaxZ;

    static GroundArea Of(const Bounds& bounds) { return {bounds.Min.x, bounds.Min.z, bounds.Max.x, bounds.Max.z}; }
    /// Squared metres on the ground, 0 inside.
    float DistanceSq(const Vec3& p) const
    {
        const float x = std::max({MinX - p.x, p.x - MaxX, 0.0f}), z = std::max({MinZ - p.z, p.z - MaxZ, 0.0f});
        return x * x + z * z;
    }
    void Grow(float x, float z, float reach)
    {
        MinX = std::min(MinX, x - reach);
        MaxX = std::max(MaxX, x + reach);
        MinZ = std::min(MinZ, z - reach);
        MaxZ = std::max(MaxZ, z + reach);
    }
    void Grow(const GroundArea& other)
    {
        Grow(other.MinX, other.MinZ, 0);
        Grow(other.MaxX, other.MaxZ, 0);
    }
};

/// Shows a built piece of landscape: in the kit's materials, or in one of its own. Null when it holds nothing. The copy in memory
/// is given back.
MeshRenderer* ShowPiece(Object& parent, const std::string& name, const PaletteMesh& piece, const MaterialPtr& material = nullptr);

/// Pieces of landscape that are shown while the camera is near.
class ChunkSet
{
public:
    void Add(MeshRenderer* renderer);
    void Add(Object& parent, const std::string& name, const ChunkGrid& grid);
    void Cull(const Vec3& camera, float distance);
    void Hide();
    /// For what neither throws nor takes shadows.
    void SetShadows(bool on);

private:
    struct Chunk
    {
        MeshRenderer* Renderer;
        GroundArea Area;
    };
    std::vector<Chunk> _chunks;
};

}
