#pragma once

#include <optional>
#include <vector>

#include "engine/graphics/Renderer.h"
#include "games/quillnap/art/PaletteMesh.h"

namespace Zuvo::Games::Quillnap
{

/// Copies of one sub-mesh, gathered anew each frame: `Add` each, then `Flush` once. Nothing is drawn without a mesh and a
/// material.
class InstanceBatch
{
public:
    static constexpr int Max = 1023;    ///< Copies in one draw; more go into the next.
    static constexpr int DefaultCapacity = 16;

    /// `maxScale`: the largest that copies come in, so that none vanishes at the screen's edge.
    InstanceBatch(MeshPtr mesh, int subMesh, MaterialPtr material, ShadowCasting casting = ShadowCasting::Off, float maxScale = 1.0f,
                  int capacity = DefaultCapacity);

    int Count() const { return static_cast<int>(_places.size()); }
    void Add(const Mat4& place);
    void Add(const Vec3& position, const Quat& rotation, const Vec3& scale) { Add(Compose(position, rotation, scale)); }
    void Flush();

private:
    InstancedDraw _draw;
    std::vector<Mat4> _places;
    Bounds _middles;
    float _reach;
};

/// Copies of a whole model of the kit, each part in its own material. Only lit parts cast shadows.
class InstanceSet
{
public:
    InstanceSet(const EggArtKit& kit, const MeshPtr& mesh, bool shadows = false, float maxScale = 1.0f,
                int capacity = InstanceBatch::DefaultCapacity);
    explicit InstanceSet(std::vector<InstanceBatch> parts) : _parts(std::move(parts)) {}
    /// Throws the model's shadow and stays unseen itself. None when nothing of it casts.
    static std::optional<InstanceSet> ShadowsOnly(const EggArtKit& kit, const MeshPtr& mesh, float maxScale = 1.0f,
                                                  int capacity = InstanceBatch::DefaultCapacity);

    void Add(const Mat4& place);
    void Add(const Vec3& position, const Quat& rotation, const Vec3& scale) { Add(Compose(position, rotation, scale)); }
    void Flush();

private:
    std::vector<InstanceBatch> _parts;
};

}
